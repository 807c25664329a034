#include "battlefield/behaviours/BhSpawn.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

void BhSpawn::Begin() {
  CheckState();
  _actor->OnChanged.Add(this, &BhSpawn::CheckState);
  _actor->OnModelChange.Add(this, &BhSpawn::OnModelChange);
}

void BhSpawn::OnModelChange(const Ref<BasePresenter>&, const Ref<BasePresenter>&) {
  _isSpawn = false;  // a model comes out of its pool plain
  CheckState();
}

void BhSpawn::CheckState() {
  if (_actor->Attr().lastUpdateTime < _lastUpdateTime) return;
  _lastUpdateTime = _actor->Attr().lastUpdateTime;
  if (!_actor->CurrentPresenter() || _actor->IsSpawn() == _isSpawn) return;
  _isSpawn = _actor->IsSpawn();
  PresenterTools::ShowSpawnSate(*_actor, _isSpawn);
}

}  // namespace kx
