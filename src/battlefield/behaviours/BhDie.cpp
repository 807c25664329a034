#include "battlefield/behaviours/BhDie.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/presenters/Corpse.hpp"

namespace kx {

void BhDie::Listen() { _actor->OnChanged.Add(this, &BhDie::OnChanged); }

void BhDie::OnChanged() {
  const bool isDead = _actor->HasState(MapObjState::DEAD);
  if (std::exchange(_dying, isDead) == isDead) return;
  if (!isDead) return Revive();
  Run(Dying());
}

Task BhDie::Dying() {
  _actor->OnDie();
  if (_actor->CurrentPresenter()) {
    _actor->CurrentPresenter()->PlayDying();
    co_await Seconds(Common::ACTOR_CORPSE_TIME);
  }
  // Once it has left the view, its id may be another actor's.
  if (_actor->IsRegistered() && _actor->HasState(MapObjState::DEAD))
    ActorManager::Instance()->RemoveActor(_actor->Id());
}

/// The server has told of a living object under the same id.
void BhDie::Revive() {
  StopTasks();
  for (const Ref<Corpse>& corpse : GetObject().AllBelow<Corpse>()) corpse->GetObject().Destroy();
  const Ref<BasePresenter> presenter = _actor->CurrentPresenter();
  if (!presenter) return;
  presenter->Reset();
  presenter->ShowModel(_actor->IsVisible());
  _actor->ApplyChange();  // the other behaviours pose it anew
}

}  // namespace kx
