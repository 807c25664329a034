/*
 * Fits the ribbon's width to the zoom layer and, on each refresh of the base class, draws the
 * queued orders or the selected troop's march. Both ways end in the base class's Draw, with logic
 * points at one fixed height. A new width shows at the next redraw, not at the change of layer
 * itself.
 */
#include "battlefield/arrows/PathArrowNew.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/arrows/DynamicLeader.hpp"
#include "battlefield/command/Selector.hpp"

namespace kx {

COMPONENT(PathArrowNew) {
  type.Extends<PathArrow>();
  Bind<&Self::isNewPathArrow>(type);
}

void PathArrowNew::Start() {
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
  // The event tells only of changes, so the present layer is applied by hand.
  OnLayerChange(0, ZoomLayerIndex());
}

void PathArrowNew::OnLayerChange(int32_t, int32_t newLayer) {
  constexpr float NEAR_WIDTH = 10, WIDER_BY_LAYER = 15;
  DynamicLeader& leader = Leader();
  // A far layer 4 gives 10 + 4 * 15 = 70; near layers keep 10.
  leader._width = NEAR_WIDTH + (newLayer >= FIRST_FAR_LAYER ? static_cast<float>(newLayer) * WIDER_BY_LAYER : 0);
  leader._headLength = leader._width;  // so that the head keeps its shape
}

void PathArrowNew::FollowQueue() {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  const Queue* queue = pick ? pick->QueuedOrders() : nullptr;
  if (!queue || queue->Size() == 0) return Hide();
  if (!pick->FindActor()) return RebuildExeQueuePathMesh(*queue);

  // A troop in view is carrying out the first order, whose way has an arrow of its own.
  if (queue->Size() < 2) return Hide();
  // The ribbon begins at the first order's goal and goes on with the second order, so it joins on
  // where the current march ends.
  const Vector2D& goal = (*queue)[0].despos;
  DrawQueue({{goal.x, HEIGHT, goal.y}}, *queue, 1);
}

void PathArrowNew::DrawQueue(std::vector<Vec3> points, const Queue& queue, size_t first) {
  for (size_t i = first; i < queue.Size(); ++i) {
    // Orders without a path add nothing. If fewer than two points come together, Draw leaves the
    // ribbon empty.
    for (const Vector2D& point : queue[i].pathList) points.push_back({point.x, HEIGHT, point.y});
  }
  Draw(std::move(points));
}

}  // namespace kx
