#pragma once

#include "app/kx.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The picture of a unit or a building; the missing picture without a weapon.
engine::TexturePtr PortraitOf(const WeaponInfoBean* weapon);

/// The name of a unit or an owner, ready for a label. It may be the key of a text, or what a player wrote.
std::string NameToShow(const kxio::Text& name);

/// A troop's name and behind it the formation that its size makes it.
std::string TroopTitle(const kxio::Text& name, int32_t units, int32_t weaponId);

/// The level of its owner's technology, on the flag of the card's quality. It has nothing to do with the troop's own
/// level. Both are hidden for others' troops, of which it isn't told.
void ShowTechOf(const MapObjId& troop, int32_t weaponId, const Ref<Label>& level, const Ref<SpriteWidget>& quality);

}  // namespace kx
