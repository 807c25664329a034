/*
 * Reads and writes small values in the device's preferences under keys made for the current
 * account, and decides from them whether the role goes back to its battle. The key is made anew at
 * each access, so after a change of account the same constants give the other account's values.
 */
#include "app/session/GameDataManager.hpp"

#include "account/AccountManager.hpp"
#include "engine/data/digest.hpp"
#include "engine/data/storage.hpp"

namespace kx {
namespace {

constexpr int32_t TRIES = 2;
constexpr AccountValue<bool> isInBattle{"IsInBattle"};

/// An account's id can sign it in, so it stands in no key as it is.
std::string KeyOf(const char* name) {
  const std::string account = AccountManager::CurrentAccount();
  // With nobody signed in the key is just "_IsInBattle", apart from those of the accounts.
  return (account.empty() ? "" : engine::Md5(account)) + "_" + name;
}

}  // namespace

template <class T>
AccountValue<T>::operator T() const {
  const engine::Preferences& preferences = engine::GetPreferences();
  if constexpr (std::same_as<T, std::string>) {
    return preferences.GetText(KeyOf(_key));
  } else {
    return static_cast<T>(preferences.GetInt(KeyOf(_key)));
  }
}

template <class T>
const AccountValue<T>& AccountValue<T>::operator=(const T& value) const {
  if constexpr (std::same_as<T, std::string>) {
    engine::GetPreferences().SetText(KeyOf(_key), value);
  } else {
    engine::GetPreferences().SetInt(KeyOf(_key), value);
  }
  return *this;
}

template <class T>
void AccountValue<T>::DeleteData() const {
  engine::GetPreferences().Remove(KeyOf(_key));
}

// The members are defined in this source, so a value of another type needs its own line here to
// link.
template class AccountValue<bool>;
template class AccountValue<int32_t>;
template class AccountValue<std::string>;

bool GameDataManager::IsInBattle() {
  // Tries 0 and 1 let the role go back; at 2 it stays out.
  return isInBattle && !AccountManager::CurrentAccount().empty() && BattleInstanceId > 0 && TryEnterTime < TRIES;
}

void GameDataManager::SetIsInBattle(bool value) {
  isInBattle = value;
  // Setting true keeps the count, or the tries would never add up.
  if (!value) TryEnterTime = 0;
}

void GameDataManager::ClearData() {
  LoopServerIp.DeleteData();
  LoopServerPort.DeleteData();
  BattleInstanceId.DeleteData();
  TryEnterTime.DeleteData();
  isInBattle.DeleteData();
}

}  // namespace kx
