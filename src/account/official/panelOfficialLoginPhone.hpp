#pragma once

#include "account/official/CodeField.hpp"
#include "account/official/OfficialPanel.hpp"
#include "account/official/SavedNameField.hpp"

namespace kx {

/// Signs in with a phone number and the code sent to it, or binds the number to an account.
class panelOfficialLoginPhone : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialLoginPhone);

 public:
  void SetUIType(OfficialUIType type);

 private:
  void OnSignedIn() override;
  void OnGetYZMClicked();
  void OnRegisterClicked();
  void Submit(const std::string& code);
  void CloseOnceBound();
  void OnCloseClicked();

  Ref<SavedNameField> _phone;
  Ref<CodeField> _code;
  Ref<Label> _title, _sureButtonLabel;
  Ref<Object> _lobbyBlack;
  OfficialUIType _uiType = OfficialUIType::Common;
  std::string _curPhone;  ///< that was sent last
};

}  // namespace kx
