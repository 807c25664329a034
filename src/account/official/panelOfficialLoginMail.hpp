/*
 * Declares the mail sign-in popup, which beside its two inputs holds only the entry last
 * submitted.
 */
#pragma once

#include "account/official/OfficialPanel.hpp"
#include "account/official/SavedNameField.hpp"

namespace kx {

/// Signs in with a mail address and its password.
class panelOfficialLoginMail : public OfficialPanel {
  COMPONENT_CLASS(panelOfficialLoginMail);

 private:
  void Start() override;
  void OnSignedIn() override;
  void OnLoginClicked();
  void OnRegisterClicked();
  void OnForgetClicked();
  void BackFromRegisterSuc(const std::string& mail, const std::string& password);
  void OnCloseClicked();

  Ref<SavedNameField> _mail;
  Ref<TextInput> _passwordInput;
  // Overwritten on each click, before the check for empty fields, so it may hold a pair that was
  // never sent.
  SavedSignIns::Entry _sent;
};

}  // namespace kx
