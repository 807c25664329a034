/*
 * Chooses a building's model from its state bits and plays one-off effects by comparing the
 * present state with the remembered one. A check draws first and calls Remember last, since the
 * effects depend on the difference between the two.
 */
#include "battlefield/behaviours/BhStateChangeEffect.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

// The order decides when several bits are set: work goes before pacifying, and both before ruin,
// so a ruin that is being rebuilt shows as a construction.
Presenter::StateModelType StateModelOf(const Actor& building) {
  using enum Presenter::StateModelType;
  using S = MapObjState;
  constexpr int32_t WORKS =
      StateMask(S::Buiding, S::Leveluping, S::Destroying, S::RebuildingToCity, S::RebuildingToDistrict);
  if (building.StateValue() & WORKS) return building.IsCenterBuilding() ? ConstructionBig : Construction;
  if (building.HasState(S::Pacifying)) return building.IsSubBuilding() ? Construction : Pacify;
  if (!building.HasState(S::RUIN)) return Normal;
  return building.IsSubBuilding() ? SubBuildRuin : building.IsMiracle() ? RuinMiracle : Ruin;
}

/// It ends by itself.
void PlayStateEffect(std::string_view name, const Vec3& place) {
  const auto effect = PresenterTools::AddChild(nullptr, ResourceLoader::LoadFromKernelBundle("Effect", name));
  if (effect) effect->SetPosition(place);
}

}  // namespace

void BhStateChangeEffect::Listen() {
  RecheckOnChangeAndModel();
  _actor->OnLayerChange.Add(this, &BhStateChangeEffect::CheckBuildingState);
  // Without this the remembered state would be 0 at the first check, and a building that has long
  // been a ruin would blow up on coming into view.
  Remember();
}

void BhStateChangeEffect::CheckBuildingState() {
  Presenter* presenter = _actor->PresenterAs<Presenter>();
  // Leaving before Remember keeps the old state for a later comparison.
  if (!presenter || !_actor->IsVisible()) return;
  const Presenter::StateModelType model = StateModelOf(*_actor);
  presenter->ShowRuinIcon(!_actor->IsSubBuilding() && _actor->HasState(MapObjState::RUIN));
  if (IsFarLayer()) {
    // No effect is played from afar, but the state is still remembered, so zooming in later
    // doesn't play it belatedly.
    presenter->SetModel(Presenter::StateModelType::Normal);
  } else {
    presenter->SetModel(model);
    const bool isLarge = _actor->IsCenterBuilding();
    const Vec3& place = _actor->TransformPos();
    if (HasJustFallen()) PlayStateEffect(isLarge ? "BUD_boom_b" : "BUD_boom_m", place + Vec3{0, 15, 0});
    if (HasJustFinishedWork()) PlayStateEffect(isLarge ? "ChengShi_shengji_da" : "ChengShi_shengji", place);
  }
  Remember();
}

bool BhStateChangeEffect::HasJustFallen() const {
  return _actor->HasState(MapObjState::RUIN) && !MapObjState::Has(_lastActorState, MapObjState::RUIN);
}

/// Not when it was cancelled or has failed.
bool BhStateChangeEffect::HasJustFinishedWork() const {
  using S = MapObjState;
  constexpr int32_t REBUILDING = StateMask(S::RebuildingToCity, S::RebuildingToDistrict);
  // As long as one of these works goes on, nothing counts as finished.
  if (_actor->StateValue() & (REBUILDING | StateMask(S::Buiding, S::Leveluping, S::Pacifying))) return false;
  // The end of a work shows in its result: a level-up from 3 must have led to 4 or more, and a
  // rebuilding to another weapon type. Only plain building needs no proof beyond its bit being
  // gone.
  return S::Has(_lastActorState, S::Buiding) ||
         (S::Has(_lastActorState, S::Leveluping) && _lastLevel < _actor->InstLevel()) ||
         (S::Has(_lastActorState, S::Pacifying) && !_actor->HasState(S::RUIN)) ||
         (_lastActorState & REBUILDING && _lastWeaponType != _actor->WeaponType());
}

void BhStateChangeEffect::Remember() {
  _lastActorState = _actor->StateValue();
  _lastLevel = _actor->InstLevel();
  _lastWeaponType = _actor->WeaponType();
}

}  // namespace kx
