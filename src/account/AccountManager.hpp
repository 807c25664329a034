#pragma once

#include "app/kx.hpp"

namespace kx {

/// Signs the player in, whoever he is.
class AccountManager : public KeptSingleton<AccountManager> {
  COMPONENT_CLASS(AccountManager);

 public:
  /// Stands for an account after the player has signed out.
  static constexpr const char* Empty_Account = "Empty";

  /// The id of the account, which is kept encrypted: it is all that a server wants to see. Empty before the first
  /// sign-in.
  static std::string CurrentAccount();
  static void SetCurrentAccount(const std::string& account);

  static inline std::string NickName;  ///< what the account's own service calls the player
};

}  // namespace kx
