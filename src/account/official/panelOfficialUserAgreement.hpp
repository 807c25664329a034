#pragma once

#include "account/official/OfficialPanel.hpp"

namespace kx {

/// The user agreement.
class panelOfficialUserAgreement : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialUserAgreement);

 public:
  enum UIType {
    Common,    ///< the player has asked for it
    ForceRead  ///< he sees it before his first sign-in, and can only accept it
  };
  void Init(UIType type) { _close->SetActive(type == Common); }

 private:
  void OnSureClicked() { ClosePopup(this); }

  Ref<Object> _close;
};

}  // namespace kx
