/*
 * Checks that the values in GameDataManager belong to the signed-in account, and what has to hold
 * before a battle counts as one to return to. SetCurrentAccount decides whose values later reads
 * and writes reach, so it comes first in each test.
 */
#include <gtest/gtest.h>

#include "account/AccountManager.hpp"
#include "app/session/GameDataManager.hpp"
#include "engine/data/files.hpp"
#include "engine/data/storage.hpp"

namespace kx {
namespace {

struct AccountValuesTest : testing::Test {
  World world;
};

TEST_F(AccountValuesTest, EachAccountHasItsOwn) {
  AccountManager::SetCurrentAccount("D@one");
  GameDataManager::LoopServerIp = "10.0.0.1";
  GameDataManager::IsIWaitEnterBattle = true;
  AccountManager::SetCurrentAccount("D@two");
  // An account that has stored nothing reads defaults, here empty text and false, instead of what
  // "D@one" left.
  EXPECT_EQ(std::string(GameDataManager::LoopServerIp), "");
  EXPECT_FALSE(GameDataManager::IsIWaitEnterBattle);
  AccountManager::SetCurrentAccount("D@one");
  EXPECT_EQ(std::string(GameDataManager::LoopServerIp), "10.0.0.1");
  EXPECT_TRUE(GameDataManager::IsIWaitEnterBattle);
}

TEST_F(AccountValuesTest, ABattleIsRejoinedTwiceAtMost) {
  AccountManager::SetCurrentAccount("D@one");
  GameDataManager::SetIsInBattle(true);
  // The flag alone is not enough: a battle instance other than 0 is needed too, and fewer than two
  // tries to enter.
  EXPECT_FALSE(GameDataManager::IsInBattle()) << "nobody knows which one";
  GameDataManager::BattleInstanceId = 5;
  EXPECT_TRUE(GameDataManager::IsInBattle());
  GameDataManager::TryEnterTime = 2;
  EXPECT_FALSE(GameDataManager::IsInBattle());
  // Leaving also resets the count of tries; with the 2 kept, the next battle could not be
  // rejoined.
  GameDataManager::SetIsInBattle(false);
  EXPECT_EQ(GameDataManager::TryEnterTime, 0);
  GameDataManager::SetIsInBattle(true);
  AccountManager::SetCurrentAccount("");
  // Both values are set again without an account, and still IsInBattle says no.
  GameDataManager::SetIsInBattle(true);
  GameDataManager::BattleInstanceId = 5;
  EXPECT_FALSE(GameDataManager::IsInBattle()) << "nobody is signed in";
}

TEST_F(AccountValuesTest, CanBeForgotten) {
  AccountManager::SetCurrentAccount("D@one");
  GameDataManager::SetIsInBattle(true);
  GameDataManager::BattleInstanceId = 5;
  GameDataManager::LoopServerPort = 80;
  GameDataManager::ClearData();
  EXPECT_FALSE(GameDataManager::IsInBattle());
  EXPECT_EQ(GameDataManager::BattleInstanceId, 0);
  EXPECT_EQ(GameDataManager::LoopServerPort, 0);
}

}  // namespace
}  // namespace kx
