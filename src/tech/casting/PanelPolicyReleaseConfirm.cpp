/*
 * Holds a policy, its entry and two callbacks until a button is pressed, then runs the matching
 * callback and closes the popup.
 */
#include "tech/casting/PanelPolicyReleaseConfirm.hpp"

#include "tech/policies/policy_looks.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelPolicyReleaseConfirm) { Bind<&Self::OnConfirm, &Self::OnCancel>(type); }

void PanelPolicyReleaseConfirm::InitData(const path::Policy& p, Ref<PanelPolicesBarItem> trans,
                                         PanelPolicesBarItem::ReleaseAction onLearnAction, Callback<> cancelAction) {
  _onCommitAction = std::move(onLearnAction);
  _cancelAction = std::move(cancelAction);
  // Just the address is kept, so the policy row must outlive the dialog.
  _policy = &p;
  _trans = trans;
  ShowPolicyFacts(*GetObject().FindDeep("Des"), p);
  WriteIn(GetObject().FindDeep("Des"), "costVal", std::to_string(p.battleCostPoint));
}

void PanelPolicyReleaseConfirm::OnConfirm() {
  // Before InitData there is no policy, and confirming merely closes the popup.
  if (_policy) _onCommitAction(*_policy, _trans);
  ClosePopup(this);
}

void PanelPolicyReleaseConfirm::OnCancel() {
  _cancelAction();
  ClosePopup(this);
}

}  // namespace kx
