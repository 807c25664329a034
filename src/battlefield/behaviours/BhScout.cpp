#include "battlefield/behaviours/BhScout.hpp"

#include "app/testers/CheatConfig.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/chips/ChipManager.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

bool BhScout::IsShareView(int64_t playerId, int64_t gangId, int32_t campId) {
  return CheatConfig::Instance().BOpenAllView ||
         IsFriendly(DiplomacyManager::Instance()->GetDiplomacy(playerId, gangId, campId));
}

void BhScout::Listen() {
  _weaponType = _actor->WeaponType();
  _level = _actor->InstLevel();
  _actor->OnDiplomacyChange.Add(this, &BhScout::CheckScout);
  _actor->OnVisible.Add(this, &BhScout::OnVisible);
  _actor->OnChanged.Add(this, &BhScout::OnChanged);
  _actor->scoutInitialized = true;
}

void BhScout::Begin() {
  _actor->SetExposed(_actor->WeaponInfo().globalShow);
  CheckScout();
}

/// Those that stay strangers also stay as they were last scouted, or a whole army would vanish for some seconds
/// whenever anybody's relation changes.
void BhScout::CheckScout() {
  const bool shares = IsShareView(_actor->PlayerId(), _actor->GangId(), _actor->CampId());
  if (std::exchange(_sharesView, shares) == shares) return;
  _actor->SetExposed(shares || _actor->WeaponInfo().globalShow);
  if (shares) return AddLamp();
  RemoveLamp();
}

/// As a child of the actor it follows without any work in a frame.
void BhScout::AddLamp() {
  if (_lamp) return _lamp->SetActive(true);
  _lamp = PresenterTools::AddChild(&GetObject(), ResourceLoader::LoadFromKernelBundle("Terrain", "fogLamp"));
  if (!_lamp) return;
  _lamp->SetWorldPosition({_actor->PredictedPos.x, 1, _actor->PredictedPos.z});
  FitLamp();
}

/// Officers and policies widen what a unit sees.
void BhScout::FitLamp() {
  const float width = 2 * _actor->ScoutRange();
  if (_lamp && _lamp->Scale().x != width) _lamp->SetScale({width, 1, width});
}

void BhScout::RemoveLamp() {
  if (_lamp) _lamp->SetActive(false);
}

void BhScout::OnVisible(bool show) {
  if (!_model) {
    if (show) AttachModel();
  } else if (!_actor->Exposed()) {
    DetachModel();
  } else if (_actor->CurrentPresenter()) {
    _actor->CurrentPresenter()->ShowModel(show);
  }
}

void BhScout::OnChanged() {
  FitLamp();
  if (_actor->WeaponType() != _weaponType || (_actor->IsBuilding() && _actor->InstLevel() != _level)) {
    if (_model) DetachModel();
    _weaponType = _actor->WeaponType();
    _level = _actor->InstLevel();
    if (_actor->IsVisible()) AttachModel();  // a troop under its chip gets one when the camera comes closer
  }
  CheckScout();
}

void BhScout::AttachModel() {
  const auto manager = ActorManager::Instance();
  _model = manager->AllocateModel(*_actor);
  if (!_model) return;
  _modelKey = manager->GetModelKey(*_actor);
  _model->SetParent(&GetObject());
  _model->SetPosition({});
  if (_actor->IsTroop()) {
    _model->SetRotation({});
  } else {
    _model->SetWorldRotation(Quaternion::Euler({0, 180, 0}));  // its front to the camera
  }
  const auto presenter = _model->Get<BasePresenter>();
  if (!presenter) return;
  presenter->Init(_actor);
  _actor->SetCurrentPresenter(presenter);
  ChipManager::ProcessActorLOD(*_actor);
}

void BhScout::DetachModel() {
  if (const auto& presenter = _actor->CurrentPresenter()) {
    presenter->Reset();
    presenter->ClearLook();
  }
  ActorManager::Instance()->RecycleModel(_modelKey, std::exchange(_model, nullptr));
  _actor->SetCurrentPresenter(nullptr);
}

}  // namespace kx
