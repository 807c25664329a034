#pragma once

#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// A pose that a flight passes through.
struct MyTransform {
  Vec3 position;  ///< in logic units
  Quaternion rotation;
  float _time = 0;  ///< seconds since the pose before, or since the start
};

/// Flies its object through a row of poses: places along a Catmull-Rom curve, rotations along a spherical one.
class PathFly : public Component {
  COMPONENT_CLASS(PathFly);

 public:
  /// Replaces the flight under way. Until the time of the first pose, the object is on the curve's continuation before
  /// it. Throws std::invalid_argument for fewer than two poses.
  void StartFly(const std::vector<MyTransform>& trans, Callback<> endCallback, bool bRotations);

 private:
  struct PathFlySplineNode {
    Vec3 Point;
    Quaternion Rot;
    float Time = 0;  ///< seconds from the start to this node
  };

  void Frame() override;
  void Put(const Vec3& point, const Quaternion& rotation);
  // At `t`, from 0 to 1, of the segment that begins at this node.
  Vec3 GetHermiteInternal(size_t idxFirstPoint, float t) const;
  Quaternion GetSquad(size_t idxFirstPoint, float t) const;

  std::vector<PathFlySplineNode> mNodes;  ///< the first and the last twice, for the tangents at the ends
  bool _isFlying = false;
  bool mRotations = false;
  Callback<> mOnEndCallback;
  float mCurrentTime = 0;
  size_t mCurrentIdx = 1;
};

}  // namespace kx
