#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Lets the player choose an account: that of the device or of the platform, or one with a name and a password where
/// developers sign in. `AccountManager` opens it, and closes it when the role is known.
class PanelLoginAccount : public Component {
  COMPONENT_CLASS(PanelLoginAccount);

 public:
  void OnTourisClick();
  void OnGameCenterClick();
  /// Developers alone.
  void SendLogin();
  void OnRegister();

 private:
  void Wake() override;
  void OnSignIn(bool isSuccess, const std::string& nickName, const std::string& account);

  Ref<Object> _panelRoot, _panelAccount;  ///< for developers, and for players
  Ref<Object> _gamecenter;
  Ref<Label> _lbVersion, _lbMessage;
  Ref<TextInput> _userName, _passWord;
  Ref<Toggle> _tgSavePwd;
};

}  // namespace kx
