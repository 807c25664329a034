#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/accountBind.hpp"

namespace kx {

/// The page of the role's window about the account, where that is the device's, the platform's or a store's: binds a
/// further account to the role, or changes to another one.
class PanelBindAccountOption : public Component {
  COMPONENT_CLASS(PanelBindAccountOption);

 public:
  enum class AccountType { GameCenter = 1, Facebook = 2, GooglePlay = 3, FacebookLike = 10 };

  void UpdateView();
  /// Has the player sign in with the channel of this build, and binds that account as one of this kind.
  void StartBind(AccountType type);
  /// Nothing reminds a player of binding any more once he has done so.
  static void HideHomeAccoutBtn();

 private:
  using BindAccount = lobby::protocol::accountBind::BindAccount;

  void OnBindClick();
  void OnChangeAccountClick();
  void RequestInfo(AccountType type);
  void InitItem(AccountType type);
  const BindAccount* Bound(AccountType type) const { return _data.Find(static_cast<int32_t>(type)); }

  // The steps of a binding, in their order.
  void RequestCheck();
  void RequestAccountInfo();
  void OnAccountInfo(const BindAccount& other);
  void RequestConfire(AccountType type, const std::string& accountName, Callback<> onConfirmed);
  void RequestBind();

  Ref<Object> _row, _bindButton;
  Ref<Label> _rowTitle, _rowState;
  Map<int32_t, BindAccount> _data;  ///< by kind
  bool _hasAsked = false;

  // The binding under way.
  AccountType _curType = AccountType::GameCenter;
  std::string _curNickName, _newCurrent;
  int32_t _oldUserId = 0;  ///< who has that account already
};

}  // namespace kx
