/*
 * Keeps the ghost look of a model in step with the actor's spawn flag and runs a countdown that
 * clears the flag. CheckState is the one way in, from records and new models alike.
 */
#include "battlefield/behaviours/BhSpawn.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "resources/ResourceLoader.hpp"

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
  AwaitEnd();
  if (!_actor->CurrentPresenter() || _actor->IsSpawn() == _isSpawn) return;
  _isSpawn = _actor->IsSpawn();
  PresenterTools::ShowSpawnSate(*_actor, _isSpawn);
}

/// Not every server reports it.
void BhSpawn::AwaitEnd() {
  // The old countdown must go first, or it could end a newer deployment too early.
  _ending.Stop();
  const MapObjAttr& figures = _actor->Attr().objAttr;
  if (!_actor->IsSpawn() || figures.extTime <= 0) return;
  const float left = static_cast<float>(figures.extTime - figures.extStartTime) / 1000;
  // A span of 5000 ms is 5 seconds from the last sync; if 2 have passed since, 3 are left to wait.
  _ending = Run(EndSpawn(_actor->LastSyncTime() + left - static_cast<float>(World::Current().GameTime())));
}

Task BhSpawn::EndSpawn(float seconds) {
  co_await Seconds(std::max(seconds, 0.f));
  _actor->SetIsSpawn(false);
  // The flag is cleared for a hidden actor as well; it only goes without the effect.
  if (!_actor->IsVisible()) co_return;
  const auto effect =
      PresenterTools::AddChild(nullptr, ResourceLoader::LoadFromKernelBundle("Effect", "ChengShi_shengji"));
  if (effect) effect->SetPosition(_actor->TransformPos());
}

}  // namespace kx
