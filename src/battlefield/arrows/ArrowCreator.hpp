#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Shows where an order goes: blue for moves, red for attacks.
///
///     ArrowCreator::Instance()->PlayArrow(troop._logicPos, goal, ArrowCreator::ArrowType::Blue);
class ArrowCreator : public Component {
  COMPONENT_CLASS(ArrowCreator);

 public:
  enum class ArrowType { Red, Blue };

  /// Made when first asked for in a scene.
  static Ref<ArrowCreator> Instance();

  /// Lets the marker flash at the end point, in the near zoom layers.
  void PlayArrow(const Vec3& startLogicPos, const Vec3& endLogicPos, ArrowType at);
  /// A straight arrow between two places of the world, which goes by itself.
  void BuildArrow(const Vec3& startPos, const Vec3& endPos, ArrowType at);

 private:
  void Wake() override;

  static inline Ref<ArrowCreator> _instance;

  float _speed = 100;
  std::string _redTex, _blueTex;
  std::string _clickTex;  ///< the blue marker in its left half, the red one in its right

  Ref<Object> _protoArrow, _clickArrow;
};

}  // namespace kx
