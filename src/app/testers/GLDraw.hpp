#pragma once

#include <vector>

#include "app/kx.hpp"

namespace engine {
class Camera;
class Lines;
}  // namespace engine

namespace kx {

/// Draws for testers how far actors shoot, see and notice others: circles over the picture of the camera that it stands
/// on. The switches "ShowCircle_Select" and "ShowCircle_All" turn it on.
class GLDraw : public SceneSingleton<GLDraw> {
 public:
  static constexpr const char* KEY_ShowCircle_All = "ShowCircle_All";
  static constexpr const char* KEY_ShowCircle_Select = "ShowCircle_Select";

  struct Actor {
    Vec3 position;
    Quaternion rotation;  ///< of its model
    Vec3 scale{1, 1, 1};
    float range = 0, viewRadius = 0, awareRadius = 0;
  };
  // The battlefield puts its actors in here: those that the player has selected, and all that he can see.
  static inline auto& Selected = PerWorld<std::vector<Actor> (*)()>();
  static inline auto& Exposed = PerWorld<std::vector<Actor> (*)()>();

 private:
  void Wake() override;
  void DrawActorCircle(const Camera& camera, Lines& lines);
};

}  // namespace kx
