/*
 * Feeds the testers' overlay by handing it functions instead of data. ShowActorsToTesters puts
 * four callbacks into static slots of GLDraw and PanelDebugInfo, and each of them looks up the
 * selection, the actors or the camera anew when it runs. Nothing is kept between calls, so a
 * callback gives an empty result while there is no selector, actor manager or selection.
 */
#include "battlefield/actors/tester_aids.hpp"

#include "app/testers/GLDraw.hpp"
#include "app/testers/PanelDebugInfo.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/arrows/ArrowCreator.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "engine/input/input.hpp"

namespace kx {
namespace {

const PickInfo* ActivePick() { return Selector::Instance() ? Selector::Instance()->ActiveSelection() : nullptr; }

Ref<Actor> ActiveActor() {
  const PickInfo* pick = ActivePick();
  return pick ? pick->FindActor() : nullptr;
}

GLDraw::Actor CirclesOf(const Actor& actor) {
  const MapObjAttr& figures = actor.Attr().objAttr;
  return {actor.TransformPos(), actor.TransformRot(), actor.GetObject().Scale(),
          figures.range,        figures.viewRadius,   figures.awareRadius};
}

std::vector<GLDraw::Actor> SelectedCircles() {
  if (const auto actor = ActiveActor()) return {CirclesOf(*actor)};
  return {};
}

std::vector<GLDraw::Actor> ExposedCircles() {
  std::vector<GLDraw::Actor> circles;
  if (!ActorManager::Instance()) return circles;
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (actor->Exposed()) circles.push_back(CirclesOf(*actor));
  }
  return circles;
}

/// "state:STATE_Idle  16777217"
std::string ActiveActorState() {
  // A name's place is its distance from STATE_Idle, because the loop below raises the state by one
  // for each name. A name out of order would label another state.
  constexpr const char* NAMES[] = {"Idle",   "MoveTo",   "AttackTo", "Garrison",
                                   "Patrol", "RESERVE1", "RESERVE2", "RESERVE3"};
  if (!ActivePick()) return {};
  const auto actor = ActiveActor();
  if (!actor) return "state:null";
  std::string text = "state:";
  for (int32_t state = MapObjState::STATE_Idle; const char* name : NAMES) {
    // Several states can hold at once, and each adds its name. The raw value at the end also shows
    // what has no name here.
    if (actor->HasState(state++)) text += std::string("STATE_") + name + "  ";
  }
  return text + std::to_string(actor->StateValue());
}

// Works by its side effect, an arrow for each new touch; the text it returns stays empty.
std::string MarkClick() {
  const auto camera = TerrainCamera::Instance();
  for (const Touch& touch : World::Current().Service<Input>().Touches()) {
    if (!camera || !touch.wentDown) continue;
    const Vec3 place = TerrainCamera::WorldPosToLogicPos(camera->ScreenToGroundPoint(touch.position));
    ArrowCreator::Instance()->PlayArrow({}, place, ArrowCreator::ArrowType::Blue);
  }
  return {};
}

}  // namespace

void ShowActorsToTesters() {
  GLDraw::Selected = SelectedCircles;
  GLDraw::Exposed = ExposedCircles;
  PanelDebugInfo::Updates["ShowActorState"] = ActiveActorState;
  PanelDebugInfo::Updates["ShowClickEffect"] = MarkClick;
}

}  // namespace kx
