/*
 * Pins down the bytes, hashes, equality and lookups of configuration rows, and the small rules
 * that two row types carry themselves. A golden case gives a row and its bytes in hex, and for
 * some keys the printed form and the hash too. Tables are filled with Append and asked with Get,
 * which answers with a pointer to the row inside the table, or null.
 */
#include "config/alliance.hpp"
#include "config/client.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/mission.hpp"
#include "config/production.hpp"
#include "config/rewards.hpp"
#include "config/role.hpp"
#include "config/store.hpp"
#include "config/tech.hpp"
#include "tests/protocol/golden.hpp"

namespace kx::path {
namespace {

using namespace resouce::tech;

TEST(Rows, HaveTheirWireForms) {
  // Numbers take four bytes, the highest first; a text is its length in bytes and then UTF-16 with
  // the low byte first, so "0" is 02 3000. A key's hash multiplies by 31 before each further part:
  // {5, 3} gives 5 * 31 + 3 = 158.
  ExpectGolden({
      {ArmyDesignation(), "00000000 02 3000"},
      {Drops(), "00"},
      {Tech(), "00 00 00 00"},
      {Drops{{{9, {1, "a", 2}}}}, "01 00000009 00000001 02 6100 00000002"},  // the key need not be the row's id
      {SupplyProductKey{3, 301, 2, 101}, "00000003 0000012D 00000002 00000065", "(3,301,2,101)",
       ((3 * 31 + 301) * 31 + 2) * 31 + 101},
      {InputGuideKey{5, 3}, "00000005 00000003", "(5,3)", 158},
      {ArmyBuildingProductKey{1, 301, 2}, "00000001 0000012D 00000002", {}, 961 + 301 * 31 + 2},
      {GangPrivilege{1, "", 2, {{3, true}}}, "00000001 00 00000002 01 00000003 01 01 00"},
      {PolicyKey(), "00000000 00000000", {}, 0},
  });
  EXPECT_EQ(WireSize<AudioEffectCmd>(), 178u);
  EXPECT_EQ(WireSize<ArmyProductCost>(), 28u);
  EXPECT_EQ(WireSize<SupplyProduct>(), 76u);
}

TEST(Rows, DifferInAnyBit) {
  const SupplyProduct supply{.battlefieldId = 3};
  SupplyProduct other = supply;
  EXPECT_TRUE(Equals(supply, other));
  // -0.0f == 0.0f holds in C++, so a comparison by value would miss this; the sign bit alone
  // differs.
  other.costMoney = -0.0f;
  EXPECT_FALSE(Equals(supply, other));
  EXPECT_NE(GetHashCode(supply), GetHashCode(other));
}

TEST(Rows, AreTrueOnlyForOne) {
  std::vector<uint8_t> bytes = Encode(WeaponLockCost{.defaultUnLock = true}).GetBytes();
  EXPECT_TRUE(Decode<WeaponLockCost>(bytes).defaultUnLock);
  // A 2 is not read as true here, though C++ converts non-zero numbers to it.
  bytes.back() = 2;
  EXPECT_FALSE(Decode<WeaponLockCost>(bytes).defaultUnLock);
}

TEST(Rows, AreFoundByTheirKeys) {
  TClientConfig settings;
  settings.Append({{"eshowDrop", "1"}});
  EXPECT_EQ(settings.Get("eshowDrop")->value, "1");
  EXPECT_EQ(settings.Get("eShowDrop"), nullptr);

  TBuildingCost costs;
  costs.Append({{3, 7, 2}, {3, 7, 3}});
  EXPECT_EQ(costs.Get(3, 7, 2), &costs[0]);
  EXPECT_EQ(costs.Get(BuildingCostKey{3, 7, 3}), &costs[1]);
  EXPECT_EQ(costs.Get(3, 7, 9), nullptr);

  TBattlefieldDayReward rewards;
  rewards.Append({{7, "#1"}, {7, "#2"}});
  EXPECT_EQ(rewards.Get(7, "#2"), &rewards[1]);
  // Rows may share the 7 as long as the text differs; the same pair again is refused.
  EXPECT_THROW(rewards.Append({{7, "#1"}}), base::KeyError);

  TLobbyGold prices;
  prices.Append({{.num = 4, .diamond = 10}});
  EXPECT_EQ(prices.Get(4)->diamond, 10);
}

TEST(AudioEffectCmd, KnowsTheSoundOfACommand) {
  // The singleton outlives this test, which is why the last line takes the translator out again.
  Localization::instance().Init([](const std::string& key) { return key.starts_with("##") ? "shown" : key; });
  AudioEffectCmd sounds;
  sounds.cmdSelect = "##ready";
  sounds.cmd2 = "go";
  sounds.cmd5 = "##fire";
  sounds.cmd75 = "last";
  EXPECT_EQ(SoundOf(sounds, 0), "shown");
  EXPECT_EQ(SoundOf(sounds, 2), "go");
  // Number 5 comes back as it was set, though number 0 was translated; 90 gives the sound of 2.
  EXPECT_EQ(SoundOf(sounds, 5), "##fire");
  EXPECT_EQ(SoundOf(sounds, 75), "last");
  EXPECT_EQ(SoundOf(sounds, 90), "go");
  for (int32_t none : {-1, 34, 51, 76, 89, 91, 100}) EXPECT_EQ(SoundOf(sounds, none), std::nullopt) << none;
  Localization::instance().Init({});
}

// The values fall, so a Goal() that took the first or the largest would fail: 5, 4 and 2 give 2.
TEST(LobbyAchievementSteps, HasOneGoal) {
  EXPECT_EQ((LobbyAchievementSteps{.value1 = 5}.Goal()), 5);
  EXPECT_EQ((LobbyAchievementSteps{.value1 = 5, .value2 = 4}.Goal()), 4);
  EXPECT_EQ((LobbyAchievementSteps{.value1 = 5, .value2 = 4, .value3 = 2}.Goal()), 2);
}

}  // namespace
}  // namespace kx::path
