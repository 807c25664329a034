#pragma once

#include "app/Callback.hpp"
#include "tech/policies/policy_looks.hpp"

namespace kx {

/// All about one policy, and perhaps a button to learn it.
class PanelPolicyDetail : public Component {
  COMPONENT_CLASS(PanelPolicyDetail);

 public:
  /// `onLearnAction` gets the policy's id.
  void InitData(const path::Policy& p, bool showLearnBtn, Callback<int32_t> onLearnAction, bool showLock);

 private:
  void OnLearnBtnClick();
  void OnCancel();

  Ref<Object> _learnBtn, _locked;
  int32_t _id = 0;
  std::string _policyName;
  Callback<int32_t> _onLearnAction;
};

}  // namespace kx
