#include "account/AccountManager.hpp"

#include "app/GameUtils.hpp"
#include "engine/data/storage.hpp"

namespace kx {
namespace {

constexpr const char* CURRENT_ACCOUNT = "CurAccount";

}  // namespace

COMPONENT(AccountManager) {}

std::string AccountManager::CurrentAccount() {
  const std::string stored = GetPreferences().GetText(CURRENT_ACCOUNT);
  std::string account;
  if (!stored.empty()) Guard("CurAccount", [&] { account = GameUtils::Decrypt(stored, GameUtils::AesKey()); });
  return account;
}

void AccountManager::SetCurrentAccount(const std::string& account) {
  GetPreferences().SetText(CURRENT_ACCOUNT, account.empty() ? "" : GameUtils::Encrypt(account, GameUtils::AesKey()));
}

}  // namespace kx
