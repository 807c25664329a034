/*
 * Links the guides with the battle map: it moves the camera, searches the actors, selects one for
 * the player and reads places and ids from configured text. Logic positions lie on the ground in x
 * and z, with y as height, so the camera's flat target takes x and z. The camera, actor and
 * selector singletons have to exist before the calls that use them.
 */
#include "mission/guide/guide_map.hpp"

#include "base/text.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "mission/guide/GuidePointer.hpp"
#include "mission/guide/controls.hpp"

namespace kx {

void LookFromGuidesLayer(const Vec3& logicPos) {
  TerrainCamera& camera = *TerrainCamera::Instance();
  camera.SetViewParam({.target = {logicPos.x, logicPos.z}, .distance = camera.Layers().at(GUIDES_LAYER)._disMiddle});
  camera.LookAtLogicPosImmediate({logicPos.x, 0, logicPos.z});
}

// When several actors pass, the order of the manager's collection decides which one is returned.
Ref<Actor> FirstActorWhere(const std::function<bool(const Actor&)>& test) {
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    if (test(*actor)) return actor;
  }
  return {};
}

bool SeesOwnTroops() {
  return bool(FirstActorWhere([](const Actor& actor) {
    // Troops that are occupying or already sent to capture don't count, even in full view.
    return actor.IsMy() && actor.IsTroop() && IsOnScreen(GuidePointer::PlaceOf(actor.TransformPosLogic())) &&
           !actor.HasState(MapObjState::Occupying) && !Selector::IsSentToCapture(PickInfo::Of(actor));
  }));
}

void SelectForPlayer(const Actor& actor) {
  PickInfo pick = PickInfo::Of(actor);
  pick._pickRange = -1;
  // The selection comes from code and not from a press on the map.
  pick._pickedInScene = false;
  Selector::Instance()->SetSingleSelection(pick);
}

// The second number becomes z: "12.5,40" gives {12.5, 0, 40}. Further parts are ignored; fewer
// than two, or one that isn't a number, give none.
std::optional<Vec3> ParseGuidePlace(std::string_view text) {
  const std::vector<std::string> parts = Split(text, ",");
  if (parts.size() < 2) return {};
  const auto x = TryParse<float>(parts[0]), z = TryParse<float>(parts[1]);
  return x && z ? std::optional(Vec3{*x, 0, *z}) : std::nullopt;
}

std::optional<MapObjId> ParseGuideObject(std::string_view text) {
  const std::vector<std::string> parts = Split(text, ",");
  if (parts.size() < 2) return {};
  // The owner needs 64 bits, the instance 32: "7,42" is instance 42 of owner 7.
  const auto owner = TryParse<int64_t>(parts[0]);
  const auto instance = TryParse<int32_t>(parts[1]);
  return owner && instance ? std::optional(MapObjId{*owner, *instance}) : std::nullopt;
}

}  // namespace kx
