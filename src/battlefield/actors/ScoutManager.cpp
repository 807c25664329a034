/*
 * Works out in rounds which actors are exposed to the player's side. `Refresh` takes a snapshot of
 * allies and of actors to check, and `Check` then goes through the second list over several
 * frames, passing the verdict of `IsSeen` to `SetExposed`. A change of camera layer starts a new
 * round early. The lists outlive the frame, so actors that have left the scene meanwhile are
 * skipped by `IsRegistered`.
 */
#include "battlefield/actors/ScoutManager.hpp"

#include "app/testers/CheatConfig.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/session/FrameUpdateManager.hpp"
#include "config/combat.hpp"

namespace kx {

COMPONENT(ScoutManager) {}

bool ScoutManager::IsAlly(const Actor& actor) { return IsFriendly(actor.Relation()); }

void ScoutManager::Start() { TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange); }

void ScoutManager::Frame() {
  // `ActorManager` sets this level while actors wait for their behaviours; scouting resumes when
  // none do.
  if (FrameUpdateManager::Instance().GetLevelState(UpdaterLevel::level2)) return;
  if (_step == ProcessStep::Refreshing) return Refresh();
  Check();
}

void ScoutManager::Refresh() {
  _listAlly.clear();
  _listOther.clear();
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (IsAlly(*actor)) _listAlly.push_back(actor);
    const bool isLandmark = actor->IsBuilding() && actor->WeaponInfo().globalShow;
    if (actor->scoutInitialized && !isLandmark) _listOther.push_back(actor);
  }
  // When the camera has come closer, it is here that troops get the models they didn't need before.
  const TerrainCamera& camera = *TerrainCamera::Instance();
  const Rect seen = camera.CalculateVisibleRectInLogicLayer();
  // Stable, so that within each half the actors keep the order of the map.
  std::ranges::stable_partition(_listOther, [&](const Ref<Actor>& actor) {
    return TerrainCamera::IsLogicPosInLayerVisibleRect(actor->TransformPosLogic(), seen);
  });
  _index = 0;
  _step = ProcessStep::Checking;
}

void ScoutManager::Check() {
  if (_index < _listOther.size())
    _smartPerFrame = FrameUpdateManager::GetSmartPerFrameCount(_smartPerFrame, MAXCHECK, 1);
  // Ten actors at four a frame are checked as 4, 4 and 2, and the last batch switches back to
  // `Refreshing`. An empty list does so at once.
  const size_t end = std::min(_index + _smartPerFrame, _listOther.size());
  if (end == _listOther.size()) _step = ProcessStep::Refreshing;
  while (_index < end) {
    const Ref<Actor>& actor = _listOther[_index++];
    if (actor && actor->IsRegistered()) actor->SetExposed(IsSeen(*actor));
  }
}

template <class Test>
bool ScoutManager::AnyAlly(const Test& test) const {
  return std::ranges::any_of(_listAlly,
                             [&](const Ref<Actor>& ally) { return ally && ally->IsRegistered() && test(*ally); });
}

bool ScoutManager::IsSeen(const Actor& actor) const {
  // The cheap answers come first; the walk over all allies is left for last.
  if (IsAlly(actor) || actor.WeaponInfo().globalShow || CheatConfig::Instance().BOpenAllView) return true;
  if (actor.HasState(MapObjState::ATTACK) && IsBetrayedByAttack(actor)) return true;
  return AnyAlly([&](const Actor& ally) {
    // Squares are compared to spare a root, and height is ignored. With a scout range of 10, an
    // actor at exactly 10 is not seen.
    return SqrLength(Flat(ally.PredictedPos - actor.PredictedPos)) < ally.ScoutRange() * ally.ScoutRange();
  });
}

/// Who fires at the player's side is seen; so is who fires at a place close to it, for as long as he keeps firing.
bool ScoutManager::IsBetrayedByAttack(const Actor& actor) const {
  // A known target settles the matter. Without one the place fired at counts: for a scout range of
  // 50, it must lie within 5 of the ally.
  if (const auto target = actor.Target()) return IsAlly(*target);
  constexpr float CLOSE = 0.1f;  // of the scout range
  return actor.Exposed() || AnyAlly([&](const Actor& ally) {
           const float reach = CLOSE * ally.ScoutRange();
           return SqrLength(actor.TargetLogicPos() - ally.TransformPosLogic()) <= reach * reach;
         });
}

}  // namespace kx
