/*
 * Redraws the way of a marching troop at intervals, so that the ribbon shortens as the troop
 * advances. Refresh decides what to show; it ends in Draw, which converts logic points to world
 * points for the leader beside it, or in Hide, which only switches the renderer off. Derived
 * classes change the choice through Refresh and the height through HeightOf.
 */
#include "battlefield/arrows/PathArrow.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/arrows/DynamicLeader.hpp"
#include "battlefield/behaviours/BhMove.hpp"
#include "battlefield/command/Selector.hpp"

namespace kx {

COMPONENT(PathArrow) {}

DynamicLeader& PathArrow::Leader() const { return *GetObject().Get<DynamicLeader>(); }

void PathArrow::Attach(const Ref<Actor>& actor) {
  if (IsFarLayer() || !actor || !actor->IsMy() || !actor->HasState(MapObjState::MOVE)) return;
  GetObject().SetActive(true);
  RebuildMesh(*actor);
}

void PathArrow::Frame() {
  if (++_rebuildStep <= REBUILD_INTERVAL) return;
  _rebuildStep = 0;
  Refresh();
}

void PathArrow::FollowSelectionWhenNear() { IsFarLayer() ? Hide() : FollowSelection(); }

void PathArrow::FollowSelection() {
  const PickInfo* pick = Selector::Instance()->ActiveSelection();
  const auto actor = pick ? pick->FindActor() : nullptr;
  // Wider than Attach, which takes only the player's own troops: here IsMyGang is enough as well.
  if (actor && (actor->IsMy() || actor->IsMyGang()) && actor->HasState(MapObjState::MOVE)) return RebuildMesh(*actor);
  Hide();
}

void PathArrow::RebuildMesh(const Actor& actor) {
  const auto march = actor.GetObject().Get<BhMove>();
  // With no waypoint left the mesh is emptied, but the renderer stays enabled.
  if (!march || march->NextWayPointInx() >= march->DestList().Size()) return Leader().Clear();

  // The ribbon starts where the troop is now. Waypoints are flat, so their y becomes the z of the
  // point.
  const Vec3& place = actor.TransformPosLogic();
  std::vector<Vec3> points = {{place.x, HeightOf(place.y), place.z}};
  for (size_t i = march->NextWayPointInx(); i < march->DestList().Size(); ++i)
    points.push_back({march->DestList()[i].x, HeightOf(actor.Altitude()), march->DestList()[i].y});
  // Measured on the ground in logic units, and only when one waypoint is left: at a distance of 10
  // (100 < 101) the ribbon goes, at 11 (121) it is still drawn.
  const bool isAlmostThere =
      points.size() == 2 && SqrLength(Flat(points[1] - place)) < ARROW_HEAD_LENGTH * ARROW_HEAD_LENGTH + 1;
  if (isAlmostThere) return Leader().Clear();
  Draw(std::move(points));
}

void PathArrow::Draw(std::vector<Vec3> logicPoints) {
  DynamicLeader& leader = Leader();
  leader.Clear();  // a single point would leave the last ribbon standing
  for (Vec3& point : logicPoints) point = TerrainCamera::LogicPosToWorldPos(point);
  leader._path = std::move(logicPoints);
  leader.RebuildMesh();
  // Undoes an earlier Hide.
  leader.Renderer().SetEnabled(true);
}

void PathArrow::Hide() { Leader().Renderer().SetEnabled(false); }

}  // namespace kx
