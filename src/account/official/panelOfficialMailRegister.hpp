#pragma once

#include "account/official/CodeField.hpp"
#include "account/official/OfficialPanel.hpp"

namespace kx {

/// Gives a mail address a password, once the code sent to it has proved that it is the player's.
class panelOfficialMailRegister : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialMailRegister);

 public:
  /// `closeFunc` is called when the player goes back to where he came from, `registerSucFunc` after a success.
  void Init(OfficialUIType type, Callback<> closeFunc, OfficialManager::MailCallback registerSucFunc);

 private:
  void OnGetYZMClicked();
  void OnReadClicked();
  void OnRegisterClicked();
  bool CheckForm() const;
  void RecvRegister(const std::string& mail, const std::string& password);
  void CloseOnceBound();
  void OnCloseClicked();

  Ref<TextInput> _mailInput, _secretInput, _ensureSecretInput;
  Ref<CodeField> _code;
  Ref<Label> _title, _sureButtonLabel;
  Ref<Toggle> _readToggle;
  Ref<Object> _agreement, _lobbyBlack;
  OfficialUIType _uiType = OfficialUIType::Common;
  Callback<> _closeFunc;
  OfficialManager::MailCallback _registerSucFunc;
};

}  // namespace kx
