#pragma once

#include <string>

#include "config/officer.hpp"
#include "engine/draw/texture.hpp"

/// What all screens use to show officers.
namespace kx {

/// The row of a commander; null when the table has none.
const path::Officer* FindOfficerRow(int32_t prototypeId);
/// The row of his rank; null when the table has none.
const path::OfficerRankPro* FindOfficerRank(const path::Officer& officer, int32_t rank);

engine::TexturePtr OfficerPortrait(const path::Officer& officer);
engine::TexturePtr OfficerPortrait(const path::OfficerInfoNew& officer);
/// His name in the colour of his quality, followed by his enhancement: "Hargreave +2".
std::string OfficerTitle(const path::Officer& officer, int32_t enhanceLevel);
/// Empty for an unknown service.
std::string ServiceSprite(int32_t serviceType);

}  // namespace kx
