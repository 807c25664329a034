#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "battlefield/actors/Actor.hpp"

// What guides do on the map.
namespace kx {

/// The zoom layer that shows a city with all around it.
constexpr int32_t GUIDES_LAYER = 1;

void LookFromGuidesLayer(const Vec3& logicPos);
Ref<Actor> FirstActorWhere(const std::function<bool(const Actor&)>& test);
/// Whether any of the player's troops are on the screen, where a button selects them all.
bool SeesOwnTroops();
/// Selects it as if the player had picked it from a list.
void SelectForPlayer(const Actor& actor);

/// "x,z".
std::optional<Vec3> ParseGuidePlace(std::string_view text);
/// "owner,instance".
std::optional<MapObjId> ParseGuideObject(std::string_view text);

}  // namespace kx
