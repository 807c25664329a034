/*
 * Fills one entry of the card list from a copy of its CardState. Init stores that state before
 * anything else, since Id, ShowFace and ShowProcess read it. ShowFace draws the picture with the
 * sale and free marks and can run again by itself through a countdown, while ShowProcess sets the
 * bar, its text and the tweens.
 */
#include "tech/window/TechAndPolicyItem.hpp"

#include "engine/motion/tween.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

/// One that doesn't run rests at its start.
void SetRunning(const Ref<Tween>& tween, bool isRunning) {
  if (!isRunning) tween->SetFactor(0);
  tween->SetEnabled(isRunning);
}

}  // namespace

COMPONENT(TechAndPolicyItem) {
  Bind<&Self::_face, &Self::_name, &Self::_processLb, &Self::_freeTime, &Self::_process, &Self::_spSelected,
       &Self::_freeObj, &Self::_saleObj, &Self::_max, &Self::_canUpdate>(type);
}

void TechAndPolicyItem::Init(const CardState& state, bool isNew) {
  _state = state;
  GetObject().name = std::to_string(Id());
  _name->SetText(state.Goods().name);
  ShowFace();
  if (isNew) _face->MarkNew();
  ShowProcess();
}

/// Once more when its free period ends.
void TechAndPolicyItem::ShowFace() {
  const bool isFree = _state.IsFree();
  _face->Show(_state.Goods(), _state.GetShowLevel());
  _saleObj->SetActive(_state.GetIsSale());
  _freeObj->SetActive(isFree);
  if (isFree) Countdown::Until(_freeTime, _state.free.freeTime, {this, &Self::ShowFace});
}

void TechAndPolicyItem::ShowProcess() {
  const bool isMax = _state.isMaxLevel;
  // Full at the top level or once CanUpdate holds, whatever the counts say.
  _process->SetValue(isMax || _state.CanUpdate() ? 1 : ShareOf(_state.curNum, _state.cost.weaponCost));
  // CanUpdate is asked first, so green wins over the look of the top level.
  _process->foreground->SetSprite(_state.CanUpdate() ? "process_green" : isMax ? "fill" : "progress_front");
  _processLb->SetText(isMax ? "" : Format("{0}/{1}", _state.curNum, _state.cost.weaponCost));
  _max->SetActive(isMax);
  // The arrow can show while it rests: it needs CanUpdate, but its motion needs IsReady.
  _canUpdate->SetActive(_state.CanUpdate() && !_state.IsLock());
  // Arrow and bar beckon when the money is there, too.
  const bool isBeckoning = _state.IsReady() && !_state.IsLock();
  SetRunning(_canUpdate->Below<TweenPosition>(true), isBeckoning);
  SetRunning(_process->foreground->GetObject().Get<TweenColor>(), isBeckoning);
}

}  // namespace kx
