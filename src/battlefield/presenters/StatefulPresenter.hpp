#pragma once

#include <functional>

#include "battlefield/presenters/BasePresenter.hpp"
#include "protocol/common.hpp"

namespace kx {

/// A presenter that is in one of the states of `MapObjState` at a time, and that ends as a corpse.
class StatefulPresenter : public BasePresenter {
  COMPONENT_CLASS(StatefulPresenter);

 public:
  int32_t CurrentState() const { return _currentState; }
  /// `onFinish` is called once, when the state is left. The state that it is in already changes nothing.
  void SetCurrentState(int32_t state, std::function<void()> onFinish = {});

  /// A model that its corpse has replaced stays hidden until `Reset`.
  void ShowModel(bool bShow) override { BasePresenter::ShowModel(bShow && !_isReplaced); }
  void Reset() override;

 protected:
  /// Hides the model, and leaves a copy of the template at its actor.
  void LeaveCorpse(const Ref<Object>& corpse);

 private:
  int32_t _currentState = MapObjState::IDLE;
  std::function<void()> _delegStateFinish;
  bool _isReplaced = false;
};

}  // namespace kx
