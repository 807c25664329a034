/*
 * Plays a formation by passing each state on to the soldier presenters in its places, and shows
 * one of several looks by switching three child objects. Wake has to come first: it finds the
 * children and fills the list of soldiers that the other methods loop over. The look is kept in
 * _curState2, apart from the state, so troops that have dug in can still fire.
 */
#include "battlefield/presenters/units/TroopsPresenter.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/effects/FixForward.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/presenters/units/SoldierPresenter.hpp"

namespace kx {

COMPONENT(TroopsPresenter) {
  type.Extends<StatefulPresenter>();
  BindOptional<&Self::_model, &Self::_models>(type);
}

void TroopsPresenter::Wake() {
  _troopMode = GetObject().Find("troop");
  _buildingMode = GetObject().Find("building");
  _wallMode = GetObject().Find("wall");
  _buildingMode->SetActive(false);
  _wallMode->SetActive(false);
  _fixForward = _wallMode->Add<FixForward>();
  SetUpSoldiers();
  StatefulPresenter::Wake();
}

void TroopsPresenter::SetUpSoldiers() {
  const std::vector<Ref<Object>> slots = _troopMode->Children();
  // A single place is moved to the zero position instead of staying where the layout has it.
  if (slots.size() == 1) slots.front()->SetPosition({});
  for (size_t i = 0; i < slots.size(); ++i) {
    // With two entries in _models and five places, places 0 and 1 take their own model and places
    // 2 to 4 take _model. An empty entry falls back to _model too.
    const Ref<Object>& model = i < _models.size() && _models[i] ? _models[i] : _model;
    _subPresenters.push_back(PresenterTools::AddChild(slots[i], model)->Below<SoldierPresenter>(true));
    _subPresenters.back()->Init(*this);
  }
}

void TroopsPresenter::Reset() {
  // LeavePostition does nothing if the look is Normal already, so the soldiers are switched on
  // here in any case.
  _troopMode->SetActive(true);
  LeavePostition();
  for (const auto& soldier : _subPresenters) soldier->Reset();
  StatefulPresenter::Reset();
}

void TroopsPresenter::SetTransformRot(const Quaternion& rotation) {
  for (const auto& soldier : _subPresenters) soldier->SetTransformRot(rotation);
}

void TroopsPresenter::ShowLook(MapObjectState2 look) {
  // The same look again changes nothing, not even the direction of the wall. Middle hides the
  // soldiers, while Special1 shows them together with the wall.
  if (std::exchange(_curState2, look) == look) return;
  _troopMode->SetActive(look != MapObjectState2::Middle);
  _buildingMode->SetActive(look == MapObjectState2::Middle);
  _wallMode->SetActive(look == MapObjectState2::Special1);
  _fixForward->FixObjectForward(_actor ? _actor->TransformForward() : GetObject().Forward());
}

void TroopsPresenter::PlayIdle() {
  SetCurrentState(MapObjState::IDLE);
  _hasBombarded = false;
  for (const auto& soldier : _subPresenters) soldier->PlayIdle();
}

void TroopsPresenter::PlayMoving() {
  if (CurrentState() == MapObjState::MOVE) return;
  SetCurrentState(MapObjState::MOVE, [this] {
    for (const auto& soldier : _subPresenters) soldier->ExitMoving();
  });
  for (const auto& soldier : _subPresenters) soldier->PlayMoving();
}

/// Every result of a bombardment comes here again, and guns that were laid anew each time would never fire.
void TroopsPresenter::EnterCannonade() {
  // The flag is set by each call, and the first one since idling gets past this line whatever the
  // state. A later call returns during ATTACK, but lays the guns again if the formation has since
  // gone over to moving, for example.
  if (std::exchange(_hasBombarded, true) && CurrentState() == MapObjState::ATTACK) return;
  SetCurrentState(MapObjState::SpecialBehavior2);
}

template <class Target>
void TroopsPresenter::Attack(const Target& target) {
  // The quarry is told of the target before the state is looked at, so it is up to date even when
  // the troops weren't attacking. A repeated target is skipped only while they still attack.
  if (!_quarry.ChangeTo(target) && CurrentState() == MapObjState::ATTACK) return;
  _troopMode->SetActive(true);
  SetCurrentState(MapObjState::ATTACK);
  for (const auto& soldier : _subPresenters) soldier->PlayShooting(target);
}

void TroopsPresenter::PlayShooting(const Vec3& logicTarget) { Attack(logicTarget); }
void TroopsPresenter::PlayShooting(const Ref<Actor>& target) { Attack(target); }

void TroopsPresenter::PlayDying() {
  // The Middle look may have hidden the soldiers, and their death has to be seen.
  _troopMode->SetActive(true);
  Run(ProcessDying());
}

Task TroopsPresenter::ProcessDying() {
  SetCurrentState(MapObjState::DEAD);
  for (const auto& soldier : _subPresenters) soldier->PlayDying();
  const Ref<SoldierPresenter> first = _subPresenters.empty() ? nullptr : _subPresenters.front();
  // The first soldier's clip sets the wait for the whole formation, and his corpse is the one
  // left. With no soldiers there is no wait and a null corpse.
  if (first) co_await Seconds(first->DeadAniLength());
  LeaveCorpse(first ? first->Dying()._corpse : nullptr);
}

void TroopsPresenter::Check() {
  for (const auto& soldier : _subPresenters) soldier->Check();
}

}  // namespace kx
