/*
 * Moves an object smoothly through a row of poses, one step a frame. StartFly turns the poases
 * into nodes with times counted from the start; Frame finds the segment for the current time, and
 * Put places the object at the point and rotation worked out there. A segment also reads the node
 * before it and the one after it, so the index stays between 1 and the size less 3 during a
 * flight.
 */
#include "mission/trips/PathFly.hpp"

#include <stdexcept>

#include "base/numbers.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "mission/trips/MathUtils.hpp"

namespace kx {
namespace {

/// A rotation has two quaternions, q and -q. This is the one nearer to `before`, which makes the turn the short one.
Quaternion NearestForm(const Quaternion& q, const Quaternion& before) {
  const bool isFar = q.x * before.x + q.y * before.y + q.z * before.z + q.w * before.w < 0;
  return isFar ? Quaternion{-q.x, -q.y, -q.z, -q.w} : q;
}

}  // namespace

COMPONENT(PathFly) {}

void PathFly::StartFly(const std::vector<MyTransform>& trans, Callback<> endCallback, bool bRotations) {
  _isFlying = false;
  if (trans.size() < 2) throw std::invalid_argument("Invalid number of points");
  mNodes = {{trans[0].position, trans[0].rotation, trans[0]._time}};
  float time = 0;
  for (const MyTransform& key : trans) {
    time += key._time;
    // Compared with the stored rotation, not with the raw one in `trans`, because the stored one
    // may have had its sign turned.
    mNodes.push_back({key.position, NearestForm(key.rotation, mNodes.back().Rot), time});
  }
  // Poses with times 0, 2 and 3 give nodes at 0, 0, 2, 5 and 5. Segments begin at indices 1 and 2,
  // and reaching index 3, the size less 2, ends the flight.
  mNodes.push_back(mNodes.back());
  mRotations = bRotations;
  mOnEndCallback = std::move(endCallback);
  mCurrentTime = 0;
  mCurrentIdx = 1;
  _isFlying = true;
}

void PathFly::Frame() {
  if (!_isFlying) return;
  mCurrentTime += World::Current().FrameTime();
  if (mCurrentTime >= mNodes[mCurrentIdx + 1].Time && ++mCurrentIdx == mNodes.size() - 2) {
    // Cleared before the callback, since clearing it afterwards would stop a flight that the
    // callback has started.
    _isFlying = false;
    Put(mNodes.back().Point, mNodes.back().Rot);
    return mOnEndCallback();
  }
  const float begin = mNodes[mCurrentIdx].Time, length = mNodes[mCurrentIdx + 1].Time - begin;
  // Nodes at the same time would divide by zero. The cap at 1 matters after a long frame: the
  // index moves on by one segment a frame at most, and the object waits at the segment's end
  // meanwhile.
  const float part = IsNear(length, 0) ? 0 : std::min(1.0f, (mCurrentTime - begin) / length);
  Put(GetHermiteInternal(mCurrentIdx, part), GetSquad(mCurrentIdx, part));
}

void PathFly::Put(const Vec3& point, const Quaternion& rotation) {
  GetObject().SetWorldPosition(TerrainCamera::LogicPosToWorldPos(point));
  if (mRotations) GetObject().SetWorldRotation(rotation);
}

Vec3 PathFly::GetHermiteInternal(size_t idxFirstPoint, float t) const {
  const PathFlySplineNode* node = &mNodes[idxFirstPoint];
  const Vec3 leaving = (node[1].Point - node[-1].Point) * 0.5f, arriving = (node[2].Point - node[0].Point) * 0.5f;
  const float t2 = t * t, t3 = t2 * t;
  return node[0].Point * (2 * t3 - 3 * t2 + 1) + node[1].Point * (3 * t2 - 2 * t3) + leaving * (t3 - 2 * t2 + t) +
         arriving * (t3 - t2);
}

Quaternion PathFly::GetSquad(size_t idxFirstPoint, float t) const {
  const PathFlySplineNode* node = &mNodes[idxFirstPoint];
  return MathUtils::GetQuatSquad(t, node[0].Rot, node[1].Rot,
                                 MathUtils::GetSquadIntermediate(node[-1].Rot, node[0].Rot, node[1].Rot),
                                 MathUtils::GetSquadIntermediate(node[0].Rot, node[1].Rot, node[2].Rot));
}

}  // namespace kx
