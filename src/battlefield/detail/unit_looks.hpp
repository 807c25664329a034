#pragma once

#include "battlefield/actors/ActorKinds.hpp"
#include "engine/draw/texture.hpp"

namespace kx {

/// The picture of a unit or a building; the missing picture without a weapon.
engine::TexturePtr PortraitOf(const WeaponInfoBean* weapon);

/// The name of a unit or an owner, ready for a label. It may be the key of a text, or what a player wrote.
std::string NameToShow(const kxio::Text& name);

/// A troop's name and behind it the formation that its size makes it.
std::string TroopTitle(const kxio::Text& name, int32_t units, int32_t weaponId);

}  // namespace kx
