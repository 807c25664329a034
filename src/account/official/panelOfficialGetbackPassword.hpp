#pragma once

#include "account/official/OfficialPanel.hpp"

namespace kx {

/// The ways back to an account whose password is forgotten.
class panelOfficialGetbackPassword : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialGetbackPassword);

 public:
  /// `closeFunc` is called when the player is back, `onRecovered` after it when he has set another password.
  void Init(Callback<> closeFunc, OfficialManager::MailCallback onRecovered);

 private:
  void OnMailClicked();
  void OnKeFuClicked();
  void OnCloseClicked();

  Callback<> _closeFunc;
  OfficialManager::MailCallback _onRecovered;
};

}  // namespace kx
