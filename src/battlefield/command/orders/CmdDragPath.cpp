/*
 * Turns a finger's swipe into a route of evenly spaced points and sends it as a move when the
 * finger lifts. The start of a swipe must hit the selected troop and sets the first point; each
 * further movement extends the path towards the finger and redraws the arrow; the end sends and
 * clears it. The handlers share `_path`, and its being empty tells them that no drag is under way.
 * Points are logic positions, converted to world positions only for the arrow.
 */
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/arrows/DynamicLeader.hpp"
#include "battlefield/behaviours/BhPick.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Command.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "engine/input/gestures.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

/// Lets the player draw a route from the selected troop with his finger. It has no button, runs while no other command
/// does, and never finishes.
class CmdDragPath : public Command {
  using Self = CmdDragPath;
  using EventBroadcast = Selector::EventBroadcast;

  // In logic units. The limit allows 75 segments, so at most 76 points with the first one.
  static constexpr float SEGMENT_LENGTH = 4, LENGTH_LIMIT = 300;

  void Run() override;
  void Stop() override;
  void HandleSelectorOnSwipeStart(const Gesture& gesture, EventBroadcast& filter);
  void HandleSelectorOnSwipe(const Gesture& gesture, EventBroadcast& filter);
  void HandleSelectorOnSwipeEnd(const Gesture& gesture, EventBroadcast& filter);
  static bool CanWalkOn(const Vec3& logicPos);
  void RebuildArrow();
  void EndDrag();

  std::vector<Vec3> _path;  ///< from where the troop stands; empty while no finger draws
  MapObjId _troop;
  Ref<DynamicLeader> _arrow;
};
COMMAND(CmdDragPath);

void CmdDragPath::Run() {
  Selector& selector = *Selector::Instance();
  selector.OnSwipeStart.Add(this, &Self::HandleSelectorOnSwipeStart);
  selector.OnSwipe.Add(this, &Self::HandleSelectorOnSwipe);
  selector.OnSwipeEnd.Add(this, &Self::HandleSelectorOnSwipeEnd);
}

void CmdDragPath::Stop() {
  // The selector may already be gone when the command is stopped.
  if (const auto selector = Selector::Instance()) {
    selector->OnSwipeStart.Remove(this, &Self::HandleSelectorOnSwipeStart);
    selector->OnSwipe.Remove(this, &Self::HandleSelectorOnSwipe);
    selector->OnSwipeEnd.Remove(this, &Self::HandleSelectorOnSwipeEnd);
  }
  // A drag that is still under way is dropped without being sent.
  EndDrag();
}

void CmdDragPath::HandleSelectorOnSwipeStart(const Gesture& gesture, EventBroadcast& filter) {
  // The path begun first stays; a second start doesn't replace it.
  if (!_path.empty()) return Log::Info("CmdDragPath: drag start twice!!");
  const auto actor = ActiveActor();
  const auto pickable = actor ? actor->GetObject().Get<BhPick>() : nullptr;
  if (!pickable) return;
  const auto hit = pickable->HitTest(TerrainCamera::Instance()->RawCamera()->ScreenRay(gesture.start), 0);
  // The swipe began beside the troop. The event isn't skipped, so it is left to other listeners.
  if (!hit) return;
  _path = {hit->_logicPos};
  _troop = actor->Id();
  filter.SkipEvent();
}

void CmdDragPath::HandleSelectorOnSwipe(const Gesture& gesture, EventBroadcast& filter) {
  if (_path.empty()) return;
  filter.SkipEvent();
  const Vec3 finger = TerrainCamera::Instance()->ScreenToFlatLayerPoint(gesture.position, _path.back().y);
  const Vec3 way = TerrainCamera::WorldPosToLogicPos(finger) - _path.back();
  // Shorter movements wait until the finger is far enough away. This also keeps the division below
  // from meeting a length of zero.
  if (way.Length() <= SEGMENT_LENGTH) return;

  const Vec3 step = way * (SEGMENT_LENGTH / way.Length());
  const size_t before = _path.size();
  // Rounds up to whole segments. A way of 10 runs with 10, 6 and 2 left and adds three points, the
  // last one 2 beyond the finger; the next movement is measured from there.
  for (float left = way.Length(); left > 0; left -= SEGMENT_LENGTH) {
    // Each new point is tested before it is added, so the route ends in front of an obstacle and
    // keeps what was drawn so far. A later movement tries again from that end.
    if (static_cast<float>(_path.size() - 1) * SEGMENT_LENGTH >= LENGTH_LIMIT || !CanWalkOn(_path.back() + step)) break;
    _path.push_back(_path.back() + step);
  }
  // Nothing was added when the very first step was blocked, and the arrow is still right.
  if (_path.size() > before) RebuildArrow();
}

void CmdDragPath::HandleSelectorOnSwipeEnd(const Gesture&, EventBroadcast&) {
  // A touch without a drawn segment orders nothing. The first point is left out below, as the
  // troop already stands there.
  if (_path.size() > 1) {
    List<Vector2D> toList;
    for (const Vec3& point : std::span(_path).subspan(1)) toList.Add({point.x, point.z});
    SocketWorker::Send<client::protocol::MoveTo>({.id = _troop, .toList = toList});
    SelectHandler::Instance()->RefreshFlagTargetOnChange();
  }
  EndDrag();
}

bool CmdDragPath::CanWalkOn(const Vec3& logicPos) {
  return TerrainDatabase::CanPass(ActivePick()->_armyType, TerrainDatabase::getPassabilityType(logicPos));
}

void CmdDragPath::RebuildArrow() {
  // Made with the first segment, so merely touching the troop shows no arrow.
  if (!_arrow) {
    const auto ribbon = Object::Copy(ResourceLoader::LoadFromKernelBundle("UI", "DragArrow"));
    ribbon->name = "DragArrow";
    _arrow = ribbon->Get<DynamicLeader>();
  }
  _arrow->_path.clear();
  for (const Vec3& point : _path) _arrow->_path.push_back(TerrainCamera::LogicPosToWorldPos(point));
  _arrow->RebuildMesh();
}

void CmdDragPath::EndDrag() {
  // This also lets the next swipe start a new path.
  _path.clear();
  if (_arrow) _arrow->GetObject().Destroy();
}

}  // namespace kx
