/*
 * Moves a presenter from state to state, and hides its model while a corpse stands in for it.
 */
#include "battlefield/presenters/StatefulPresenter.hpp"

#include "battlefield/presenters/PresenterTools.hpp"

namespace kx {

COMPONENT(StatefulPresenter) { type.Extends<BasePresenter>(); }

void StatefulPresenter::SetCurrentState(int32_t state, std::function<void()> onFinish) {
  if (state == _currentState) return;
  // The new callback is stored before the old one runs, and `_currentState` still names the old
  // state during that call.
  if (const auto finish = std::exchange(_delegStateFinish, std::move(onFinish))) finish();
  _currentState = state;
}

void StatefulPresenter::Reset() {
  StopTasks();
  // Cleared first, because `ShowModel` keeps a replaced model hidden.
  _isReplaced = false;
  ShowModel(true);
  PlayIdle();
}

void StatefulPresenter::LeaveCorpse(const Ref<Object>& corpse) {
  _isReplaced = true;
  ShowModel(false);
  PresenterTools::CreateCorpse(GetObject().Parent(), corpse, _colorHelper.TintColor());
}

}  // namespace kx
