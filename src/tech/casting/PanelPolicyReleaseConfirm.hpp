#pragma once

#include "tech/policies/PanelPolicesBarItem.hpp"

namespace kx {

/// Asks before a policy that acts on the caster and needs no target.
class PanelPolicyReleaseConfirm : public Component {
  COMPONENT_CLASS(PanelPolicyReleaseConfirm);

 public:
  /// `trans` is the entry that was tapped; `onLearnAction` gets it back.
  void InitData(const path::Policy& p, Ref<PanelPolicesBarItem> trans, PanelPolicesBarItem::ReleaseAction onLearnAction,
                Callback<> cancelAction);

 private:
  void OnConfirm();
  void OnCancel();

  PanelPolicesBarItem::ReleaseAction _onCommitAction;
  Callback<> _cancelAction;
  const path::Policy* _policy = nullptr;
  Ref<PanelPolicesBarItem> _trans;
};

}  // namespace kx
