#pragma once

#include <optional>

#include "app/kx.hpp"

namespace kx {

class Actor;

/// What a presenter was last told to fire at: an actor or a place, never both.
class Quarry {
 public:
  /// Each tells whether that is another than before.
  bool ChangeTo(const Ref<Actor>& target) {
    _curTargetLogicPos.reset();
    return std::exchange(_currentTarget, target) != target;
  }
  bool ChangeTo(const Vec3& logicTarget, float tolerance = 1e-5f) {
    if (_curTargetLogicPos && (*_curTargetLogicPos - logicTarget).Length() < tolerance) return false;
    _currentTarget = nullptr;
    _curTargetLogicPos = logicTarget;
    return true;
  }

 private:
  Ref<Actor> _currentTarget;
  std::optional<Vec3> _curTargetLogicPos;
};

}  // namespace kx
