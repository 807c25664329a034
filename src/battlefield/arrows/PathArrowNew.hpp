#pragma once

#include "battlefield/arrows/PathArrow.hpp"
#include "protocol/client.hpp"

namespace kx {

/// Draws on the ground, in every zoom layer, either the rest of the selected troop's way or that of its queued orders.
class PathArrowNew : public PathArrow {
  COMPONENT_CLASS(PathArrowNew);

 public:
  using Queue = List<client::protocol::ExecuteListBean>;

  bool isNewPathArrow = true;  ///< it shows the queue

  void RebuildExeQueuePathMesh(const Queue& executeList) { DrawQueue({}, executeList, 0); }
  void OnLayerChange(int32_t oldLayer, int32_t newLayer);
  /// Looks at the selection as a `PathArrow` does.
  void Update_Obsolete() { FollowSelectionWhenNear(); }

 private:
  static constexpr float HEIGHT = 1;

  void Start() override;
  void Refresh() override { isNewPathArrow ? FollowQueue() : FollowSelection(); }
  float HeightOf(float) const override { return HEIGHT; }
  void FollowQueue();
  /// Goes on from `points` with the orders from `first` on.
  void DrawQueue(std::vector<Vec3> points, const Queue& queue, size_t first);
};

}  // namespace kx
