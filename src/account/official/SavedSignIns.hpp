#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/AccountManager.hpp"

namespace kx {

/// What the device remembers of the game's own accounts. Names and secrets are kept encrypted; what can't be decrypted
/// reads as empty.
struct SavedSignIns {
  struct AutoLogin {
    OfficialLoginType type = OfficialLoginType::Guest;
    std::string name;
    std::string password;  ///< for a phone, the token that stands for its code
  };
  static std::optional<AutoLogin> GetAutoLogin();
  static void SaveAutoLogin(const AutoLogin& login);

  /// A phone number, or a mail address with its password.
  struct Entry {
    std::string name, password;
    bool operator==(const Entry&) const = default;
  };
  /// The latest five of a kind, the most recent one first.
  static std::vector<Entry> Get(OfficialLoginType type);
  static void Remember(OfficialLoginType type, const Entry& entry);
  static void Forget(OfficialLoginType type, const std::string& name);

  // Each is true once on a device.
  static bool IsFirstOpen();
  static bool GetIsFirtGuest();
};

}  // namespace kx
