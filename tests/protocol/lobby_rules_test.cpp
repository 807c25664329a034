/*
 * Checks the small decisions that the lobby's records make about their own fields: whose poll
 * reply counts, what is on sale, how much a role may buy, which mark an item carries. The records
 * are plain aggregates, so a test names just the fields it cares about and the rest keep their
 * defaults. The cases sit on the borders of each rule, such as a missing key, a price of 0 or
 * malformed text.
 */
#include <gmock/gmock.h>

#include "protocol/lobby/common.hpp"
#include "protocol/lobby/mission.hpp"
#include "protocol/lobby/officer.hpp"
#include "protocol/lobby/pay.hpp"
#include "protocol/lobby/role.hpp"
#include "protocol/lobby/shop.hpp"
#include "protocol/lobby/social.hpp"

namespace kx::lobby::protocol {
namespace {

using common::LobbySynPoolRep;
using common::RemindKey;

// The value "sessionError" marks a failed reply, so it does not match even a session of the same
// name.
TEST(LobbyPoll, OnlyItsOwnSessionStands) {
  LobbySynPoolRep::Data reply{.sessionId = "s1"};
  EXPECT_TRUE(reply.IsOfSession("s1"));
  EXPECT_FALSE(reply.IsOfSession("s2"));
  reply.sessionId = "sessionError";
  EXPECT_FALSE(reply.IsOfSession("sessionError"));
}

// The push count of 0 overrides the true in the map, and the pushMessage flag adds MessageNotice,
// which the map lacks.
TEST(LobbyPoll, TheRemindMapTakesWhatTheReplyTellsBesideIt) {
  const LobbySynPoolRep::Data reply{.totalPushNum = 0, .remindMap = {{RemindKey::Push, true}}, .pushMessage = true};
  const Map<int32_t, bool> reminders = reply.Reminders();
  EXPECT_FALSE(RemindKey::IsOn(reminders, RemindKey::Push));
  EXPECT_TRUE(RemindKey::IsOn(reminders, RemindKey::MessageNotice));
  EXPECT_FALSE(RemindKey::IsOn(reminders, RemindKey::Mail)) << "a key that is missing is off";
}

// Unless keys 25 and 26 are both present the answer is 0. With both, 25 counts as 2 and 26 as 1,
// which gives 3 when both are on.
TEST(LobbyPoll, ASaleCountsWhenBothKindsOfCardsAreTold) {
  const struct {
    Map<int32_t, bool> remindMap;
    int32_t type;
  } cases[] = {
      {{{25, true}}, 0},
      {{{25, false}, {26, false}}, 0},
      {{{25, false}, {26, true}}, 1},
      {{{25, true}, {26, false}}, 2},
      {{{25, true}, {26, true}}, 3},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(LobbySynPoolRep::Data{.remindMap = each.remindMap}.SaleType(), each.type);
  }
}

// Empty pieces and those without a colon are skipped, and the others keep the order of the text:
// 30 stays before 10.
TEST(LobbyMission, ChestsAreReadFromTheirText) {
  const auto chests = mission::StarChests("30:1001||10:1002|bad|7");
  ASSERT_EQ(chests.size(), 2u);
  EXPECT_EQ(chests[0].stars, 30);
  EXPECT_EQ(chests[1].chestId, 1002);
}

TEST(LobbyOfficer, AGoodsKeyMayNameAMedal) {
  EXPECT_EQ(officer::MedalOf(0x1000000 + 1), 1);
  EXPECT_EQ(officer::MedalOf(8017), 0);
}

// The level is the number at the end of the name, or 0 where there is none.
TEST(LobbyRole, TheBadgeTellsTheBattleScoreLevel) {
  const std::pair<const char*, int> cases[] = {{"rank_badge_12", 12}, {"7", 7}, {"badge", 0}, {"badge_", 0}, {"", 0}};
  for (const auto& [icon, level] : cases) {
    EXPECT_EQ(role::HonorInfoBean{.scoreIcon = icon}.BattleScoreLevel(), level) << icon;
  }
}

// The first purchase bonus replaces the usual gift and is not added to it: 100 + 100 = 200, not
// 210.
TEST(LobbyPay, TheFirstPurchaseHasItsOwnBonus) {
  EXPECT_EQ((pay::GemItemBean{.gem = 100, .giftGem = 10, .firstGiftGem = 100}).Diamonds(), 200);
  EXPECT_EQ((pay::GemItemBean{.gem = 100, .giftGem = 10}).Diamonds(), 110);
}

// With 100 to spend, a price of 30 buys 3 and a special price of 10 buys 10, but the special price
// counts just while isDiscount is set. A limit then caps the number, and an item whose time is up
// gives 0. A price of 0 must not be divided by, so there the limit alone decides.
TEST(LobbyShop, WhatTheRoleMayBuy) {
  using shop::ShopItemBean;
  const struct {
    ShopItemBean item;
    int32_t most;
  } cases[] = {
      {{.originalPrice = 30, .specialPrice = 10}, 3},
      {{.isDiscount = 1, .originalPrice = 30, .specialPrice = 10}, 10},
      {{.originalPrice = 30, .isLimitSingleCnt = 1, .remainSingleCnt = 2, .isLimitServerCnt = 1}, 2},
      {{.originalPrice = 30, .isLimitServerCnt = 1, .remainServerCnt = 1}, 1},
      {{.originalPrice = 30, .isLimitTime = 1, .remainTime = 0}, 0},
      {{.originalPrice = 0, .isLimitSingleCnt = 1, .remainSingleCnt = 5}, 5},
  };
  for (const auto& each : cases) EXPECT_EQ(each.item.MostFor(100), each.most) << &each - cases;
}

// A mark code wins over the flags, and among the flags the server limit wins over the time limit.
TEST(LobbyShop, TheMarkFollowsTheCodeThenTheFlags) {
  using shop::ShopItemBean;
  EXPECT_EQ((ShopItemBean{.coner_mark = 3, .isHot = 1}).Mark(), "GameStore_Discount");
  EXPECT_EQ((ShopItemBean{.isLimitTime = 1, .isLimitServerCnt = 1}).Mark(), "GameStore_ServerLimit");
  EXPECT_EQ(ShopItemBean{}.Mark(), "");
}

// Both values mean the same moment, and the result is in seconds.
TEST(LobbySocial, ALoginTimeMayComeInMilliseconds) {
  const int64_t now = 1'500'000'600;
  EXPECT_EQ((social::LobbyFriendResume{.lastLoginTime = 1'500'000'000'000}).LastLogin(now), 1'500'000'000);
  EXPECT_EQ((social::LobbyFriendResume{.lastLoginTime = 1'500'000'000}).LastLogin(now), 1'500'000'000);
}

}  // namespace
}  // namespace kx::lobby::protocol
