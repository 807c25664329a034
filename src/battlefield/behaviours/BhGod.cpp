/*
 * Keeps the presenter's effect in step with GetGodTime, checking again when the record, the model
 * or the zoom layer changes.
 */
#include "battlefield/behaviours/BhGod.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/presenters/Presenter.hpp"

namespace kx {

void BhGod::Listen() {
  RecheckOnChangeAndModel();
  _actor->OnLayerChange.Add(this, &BhGod::CheckBuildingState);
}

void BhGod::CheckBuildingState() {
  Presenter* presenter = _actor->PresenterAs<Presenter>();
  if (!presenter || !_actor->IsVisible()) return;
  const int64_t seconds = _actor->GetGodTime();
  // Called at zero seconds too, since that is what switches the effect off.
  presenter->ShowGodEffect(seconds > 0, !IsFarLayer(), seconds, _actor->LastSyncTime());
}

}  // namespace kx
