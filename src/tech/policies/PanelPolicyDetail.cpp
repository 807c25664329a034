/*
 * Shows the facts of one policy and hands its id to the caller's action when the learn button is
 * pressed. `InitData` copies the id and the name, so a later press doesn't need the table row.
 */
#include "tech/policies/PanelPolicyDetail.hpp"

#include "analytics/Monitor.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelPolicyDetail) { Bind<&Self::_learnBtn, &Self::_locked, &Self::OnLearnBtnClick, &Self::OnCancel>(type); }

void PanelPolicyDetail::InitData(const path::Policy& p, bool showLearnBtn, Callback<int32_t> onLearnAction,
                                 bool showLock) {
  _id = p.id;
  _policyName = p.name;
  _onLearnAction = std::move(onLearnAction);
  ShowPolicyFacts(GetObject(), p);
  _learnBtn->SetActive(showLearnBtn);
  _locked->SetActive(showLock);
}

void PanelPolicyDetail::OnLearnBtnClick() {
  // Without an action nothing is learnt, so nothing is reported.
  if (_onLearnAction) Monitor::LearnPolicy(_policyName);
  _onLearnAction(_id);
  ClosePopup(this);
}

void PanelPolicyDetail::OnCancel() { ClosePopup(this); }

}  // namespace kx
