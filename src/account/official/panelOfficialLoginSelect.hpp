#pragma once

#include "account/official/OfficialPanel.hpp"

namespace kx {

/// The choice between a guest, a mail address and a phone.
class panelOfficialLoginSelect : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialLoginSelect);

 private:
  void Start() override;
  void RecvBind();
  void OnFastClicked();
  void OnMailClicked();
  void OnPhoneClicked();

  Ref<Button> _fastBtn;
  Ref<Object> _FastTjObj, _MailTjObj, _PhoneTjObj;  ///< recommendations
  Ref<Object> _boundNote;
  bool _hasBind = true;  ///< the guest has bound a phone or an address; assumed until the answer has come
};

}  // namespace kx
