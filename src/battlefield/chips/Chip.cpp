/*
 * Takes a chip from being shown at its actor, through updates and piles, to being hidden for
 * reuse. It copies the actor's values, so a pick needs no actor. The troop's ground position is
 * kept apart from the chip's place in the pile, so gliding never alters it.
 */
#include "battlefield/chips/Chip.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"

namespace kx {

ChipSize Chip::GetChipSizeByLevel(int32_t level) {
  // Levels count from 1 and sizes from 0: level 3 gives L, 0 gives S and 9 gives XXL.
  return static_cast<ChipSize>(std::clamp(level, 1, static_cast<int32_t>(ChipSize::XXL) + 1) - 1);
}

// The renderers are found in the fresh copy, so `_chipTransform` must stay declared before them,
// and `_plainLogo` after `_rendererLogo`.
Chip::Chip(ChipSize size, const Ref<Object>& original, const Ref<Object>& parent)
    : _size(size),
      _chipTransform(Object::Copy(original, parent)),
      _rendererBorder(_chipTransform->FindDeep("border")->Get<MeshRenderer>()),
      _rendererLogo(_chipTransform->FindDeep("logo")->Get<MeshRenderer>()),
      _plainLogo(_rendererLogo->SharedMaterial()) {}

void Chip::Show(const Actor& actor) {
  _pilePosition = actor.TransformPos();
  _chipTransform->SetPosition(_pilePosition);
  _chipTransform->SetActive(true);
}

void Chip::Hide() {
  _pileId = NO_PILE;
  _top = false;
  _chipTransform->SetActive(false);
}

void Chip::Follow(const Actor& actor, const Vec3& scale) {
  if (_chipTransform->Scale() != scale) _chipTransform->SetScale(scale);
  _actorPosition = Flat(actor.TransformPos());
  _weaponType = actor.WeaponType();
  _armyType = actor.ArmyType();
  _gangId = actor.GangId();
  _campId = actor.CampId();
  _state = actor.StateValue();
}

void Chip::SetBorder(const MaterialPtr& material) {
  if (_rendererBorder->SharedMaterial() != material) _rendererBorder->SetSharedMaterial(material);
}

void Chip::SetLogo(const MaterialPtr& material) {
  // Without a material the old one stays on the renderer, which is just switched off below.
  if (material && _rendererLogo->SharedMaterial() != material) _rendererLogo->SetSharedMaterial(material);
  _hasLogo = material != nullptr;
  _rendererLogo->SetEnabled(_top && _hasLogo);
}

bool Chip::JoinPile(int32_t pileId, const Vec3& position, bool top) {
  _pileId = pileId;
  _top = top;
  _rendererLogo->SetEnabled(_top && _hasLogo);
  _pilePosition = position;
  // Nothing has moved yet: on true the caller has to keep calling `Glide`.
  return _chipTransform->Position() != position;
}

bool Chip::Glide(float part) {
  constexpr float THERE = 0.05f;
  const Vec3 position = Lerp(_chipTransform->Position(), _pilePosition, part);
  // The lerp alone would only come closer: with a part of 0.2, a chip 1 unit away snaps into place
  // on the 14th call.
  const bool isThere = SqrLength(position - _pilePosition) <= THERE * THERE;
  _chipTransform->SetPosition(isThere ? _pilePosition : position);
  return !isThere;
}

PickInfo Chip::Pick(const MapObjId& id) const {
  return {._id = id,
          ._logicPos = TerrainCamera::WorldPosToLogicPos(_actorPosition),
          ._weaponType = _weaponType,
          ._armyType = _armyType,
          ._gangId = _gangId,
          ._campId = _campId,
          ._state = _state};
}

}  // namespace kx
