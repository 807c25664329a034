#pragma once

#include <cstdint>
#include <string>

namespace kx {

/// A small value that is kept for the signed-in account alone: a truth value, a number or a text. It is on the disk as
/// soon as it is set, so that it outlives a crash. From the start it is 0 or empty.
template <class T>
class AccountValue {
 public:
  explicit constexpr AccountValue(const char* key) : _key(key) {}
  operator T() const;
  const AccountValue& operator=(const T& value) const;
  void DeleteData() const;

 private:
  const char* _key;
};

/// What the client keeps for its next start.
///
///     if (GameDataManager::IsInBattle()) Rejoin(GameDataManager::BattleInstanceId);
///     GameDataManager::BattleInstanceId = copy.id;
struct GameDataManager {
  // The server that is asked for news.
  static constexpr AccountValue<std::string> LoopServerIp{"LoopServerIp"};
  static constexpr AccountValue<int32_t> LoopServerPort{"LoopServerPort"};

  // The battle that the role is in.
  static constexpr AccountValue<int32_t> BattleInstanceId{"BattleInstanceId"};
  /// How often the client has tried to come back to it.
  static constexpr AccountValue<int32_t> TryEnterTime{"TryEnterTime"};
  /// Whether the role is to go back there. After two tries in vain it stays in the lobby.
  static bool IsInBattle();
  static void SetIsInBattle(bool isInBattle);

  // The automatic way into the first battle.
  static constexpr AccountValue<bool> IsIWaitEnterBattle{"IsIWaitEnterBattle"};
  static constexpr AccountValue<bool> IsWaitIntoQueue{"IsWaitIntoQueue"};

  /// Forgets the battle, and where the lobby tells what is new.
  static void ClearData();
};

}  // namespace kx
