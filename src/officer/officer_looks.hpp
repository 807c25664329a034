#pragma once

#include <string>

#include "config/officer.hpp"
#include "engine/draw/texture.hpp"

/// How officers are shown, wherever that is.
namespace kx {

/// Null when the table has no such commander.
const path::Officer* FindOfficerRow(int32_t prototypeId);
/// Null when the table lacks it.
const path::OfficerRankPro* FindOfficerRank(const path::Officer& officer, int32_t rank);

engine::TexturePtr OfficerPortrait(const path::Officer& officer);
engine::TexturePtr OfficerPortrait(const path::OfficerInfoNew& officer);
/// His name in the colour of his quality, and how far he is enhanced.
std::string OfficerTitle(const path::Officer& officer, int32_t enhanceLevel);
/// Empty for a service that isn't known.
std::string ServiceSprite(int32_t serviceType);

}  // namespace kx
