/*
 * Checks the rules for cards, meaning technologies and policies, without a server: what they cost,
 * which offers count, which level and figures are shown and when a policy can be tapped. The
 * fixture loads the tables and fixes the time; Hear feeds encoded messages to the client as if
 * they had come from the server. Most results are then read from the static functions of
 * TechAndPolicyManager, so the order in which messages are heard matters.
 */
#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/clock.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/CardFace.hpp"
#include "tech/CardState.hpp"
#include "tech/GameLobbyPolicyManager.hpp"
#include "tech/card_values.hpp"
#include "tech/policies/PanelPolicesBarItem.hpp"
#include "tech/tree/tech_power.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using lobby::protocol::gang::LobbyTechInfoLevelUpRep;
using lobby::protocol::gang::LobbyTechInfoTreeRep;
using lobby::protocol::role::LobbyRoleFreeLimitOrDiscountRep;
using Cards = TechAndPolicyManager;

struct CardRulesTest : PanelTest {
  // Times are in milliseconds, and LATER is one day after NOW.
  static constexpr int64_t NOW = 1'000'000'000'000, LATER = NOW + 86'400'000;

  CardRulesTest() {
    LoadTables();
    GameLobbyManager::SetServerTime(NOW);
    GameLobbyManager::EnterBattleData.roleId = 7;
    // The manager has to exist before the first message is heard.
    Cards::Instance();
  }
  template <class Message>
  static void Hear(const typename Message::Data& data) {
    // Encodes the data and passes it through the socket's own entry point, so decoding and
    // dispatch are tested too.
    SocketWorker::ProcessProtocol(kxio::Encode(data).Used(), Message::PROTOCOL_TYPE);
  }
  // Fills the same four maps whatever the type, so a test can tell which of them the type brings
  // into force. In both free maps one offer runs until LATER and one ended a second before NOW.
  static void HearOffers(int32_t type) {
    Hear<LobbyRoleFreeLimitOrDiscountRep>(
        {.type = type,
         .freeLimitPolicyMap = {{2006, {2, LATER}}, {2007, {1, NOW - 1000}}},
         .freeLimitTechMap = {{Kind::ENGINEERS, {3, LATER}}, {Kind::TIGER, {2, NOW - 1000}}},
         .discountPolicyMap = {{2008, {0, LATER, 8000}}},
         .discountTechMap = {{Kind::ENGINEERS, {0, LATER, 5000}}, {Kind::SHERMAN, {0, LATER, 7000}}}});
  }
};

TEST_F(CardRulesTest, DiamondsMakeUpForWhatIsMissingAndAreRoundedUp) {
  auto& tables = ResourceLoader::ConfigSets();
  const Card card = *FindCard(tables, CardKind::Tech, Kind::ENGINEERS);
  // The amount of gold that counts is 500, as 495 is short by 5. The cards needed are 5.
  const CardCost cost = GetCurCost("13|100,15403|5,13|500", card.itemId);
  const struct {
    int32_t cards, money, price, salePrice;
  } cases[] = {{2, 500, 8, 6}, {2, 495, 8, 7}, {5, 500, 0, 0}, {9, 0, 10, 8}, {9, 9000, 0, 0}};
  // With 2 cards, three are short at 2.5 each: 7.5 rounds up to 8, and 80% of it is exactly 6.
  // Being 5 gold short as well adds a fraction of a diamond, which stays within 8 but lifts the
  // sale price just over 6, so to 7. Spare cards don't pay for gold.
  for (const auto& each : cases) {
    Shortfall missing(tables, card, cost, each.cards, each.money);
    missing.cardPrice = 2.5f;
    EXPECT_EQ(missing.Price(), each.price) << each.cards << " cards, " << each.money << " gold";
    EXPECT_EQ(missing.SalePrice(8000), each.salePrice) << each.cards << " cards, " << each.money << " gold";
  }
  // The unreadable part is passed over, and without an amount for the card's item the need is one
  // card.
  EXPECT_EQ(GetCurCost("13|500,nonsense", card.itemId).weaponCost, 1);
}

TEST_F(CardRulesTest, MoneyBeyondWhatAFloatCountsIsTakenFromTheRole) {
  GameLobbyManager::RoleData.money = 16'777'217;
  // A float can't hold 16,777,217 and gives 16,777,216, so the exact amount comes from the role.
  // Below, 12.9 is cut to 12 and 3e9 is capped at the largest int32_t.
  EXPECT_EQ((CardTree{.goods = {{Good::GOLD, 16'777'216.f}}}.CountOf(Good::GOLD)), 16'777'217);
  EXPECT_EQ((CardTree{.goods = {{Good::GOLD, 12.9f}}}.CountOf(Good::GOLD)), 12);
  EXPECT_EQ((CardTree{.goods = {{Good::GOLD, 3e9f}}}.CountOf(Good::GOLD)), INT32_MAX);
}

TEST_F(CardRulesTest, OffersCountForTheirKindWhileTheyRunAndTheCardIsLocked) {
  HearOffers(4);
  HearOffers(1);
  // Type 1 puts only the free policies into force, although the message also carries technologies.
  EXPECT_TRUE(Cards::GetHasFreePolicy() && !Cards::GetHasFreeTech());
  HearOffers(2);
  EXPECT_EQ(Cards::GetFreeTimeAndLevelById(Kind::ENGINEERS).freeLevel, 3);
  EXPECT_EQ(Cards::GetFreeTimeAndLevelById(Kind::TIGER).freeLevel, 0) << "it is over";
  EXPECT_FALSE(Cards::GetFreelimitInfoById(2007));
  EXPECT_EQ(Cards::GetSalePercentById(2008), 8000);
  EXPECT_EQ(Cards::GetSalePercentById(Kind::TIGER), FULL_PRICE);

  Hear<LobbyTechInfoTreeRep>({.techMap = {{Kind::SHERMAN, 1}}});
  using testing::Field;
  // The Sherman is owned since the message above, so its sale is no longer listed. Technologies
  // come before policies.
  EXPECT_THAT(Cards::GetSaleActiveInfos(),
              testing::ElementsAre(Field(&SaleInfo::_goodId, 15403), Field(&SaleInfo::_goodId, 12008)));
  Cards::UnLockTechAndPolice(Kind::ENGINEERS);
  EXPECT_EQ(Cards::GetSaleActiveInfos().size(), 1);
  // The engineers were the only free technology still running, so unlocking them puts out that
  // hint but not the other two.
  EXPECT_TRUE(!Cards::blueFreeTech && Cards::blueFreePolicy && Cards::blueSaleActivity);
}

TEST_F(CardRulesTest, AHintComesAgainWhenItWasFollowedOnAnotherDay) {
  HearOffers(3);
  Cards::ClicedSaleActivity();
  // The key ends in the role id 7 that the fixture has set.
  const Preference<int32_t> followed{"sale_day7"};
  HearOffers(3);
  EXPECT_FALSE(Cards::blueSaleActivity);
  EXPECT_EQ(followed.Get(), base::Date(base::Clock::UtcNow()).day);
  // Gives a different day in every case, and one that each month has: 5 becomes 6, 28 becomes 1
  // and 31 becomes 4.
  followed = followed.Get() % 28 + 1;
  HearOffers(3);
  EXPECT_TRUE(Cards::blueSaleActivity);
}

TEST_F(CardRulesTest, AStepReplacesTheTreeUnlessItFailedOrThereIsNone) {
  Hear<LobbyTechInfoLevelUpRep>({.techMap = {{Kind::ENGINEERS, 1}}});
  EXPECT_FALSE(Cards::Tree(CardKind::Tech));
  Hear<LobbyTechInfoTreeRep>({.techMap = {{Kind::MILITIA, 2}}});
  Hear<LobbyTechInfoLevelUpRep>({.resCode = 1551});
  EXPECT_EQ(Cards::GetTechAndPolicyLevel(Kind::MILITIA), 2);
  Hear<LobbyTechInfoLevelUpRep>({.techMap = {{Kind::ENGINEERS, 1}}});
  // The new map replaces the old one instead of being merged into it, so the militia's level is
  // gone.
  EXPECT_EQ(Cards::GetTechAndPolicyLevel(Kind::MILITIA), 0);
}

TEST_F(CardRulesTest, TroopsShowTheOwnedOrFreeLevelAndAtLeastOne) {
  const auto badge = OpenText("<TechFlag/>", false);
  HearOffers(3);
  Hear<LobbyTechInfoTreeRep>({.techMap = {{Kind::MILITIA, 4}, {Kind::RIFLEMEN, 0}}});
  // The levels come from four cases: owned at 4, owned at 0 and raised to 1, free at 3, and an
  // offer that has ended, which leaves 1.
  for (const auto& [weapon, level] :
       {std::pair{Kind::MILITIA, "4"}, {Kind::RIFLEMEN, "1"}, {Kind::ENGINEERS, "3"}, {Kind::TIGER, "1"}}) {
    Cards::SetTechUI(weapon, badge->Below<Label>(true), badge->Below<SpriteWidget>(true));
    EXPECT_TRUE(Shows(level)) << weapon;
  }
  Cards::SetTechUI(Kind::CITY, badge->Below<Label>(true), badge->Below<SpriteWidget>(true));
  EXPECT_THAT(ShownTexts(), testing::IsEmpty()) << "a city has no card";
}

TEST_F(CardRulesTest, FiguresTellTheGainOfTheNextLevel) {
  EXPECT_EQ(GetTechValues(Kind::RIFLEMEN, 0).front(), (CardValue{"Strength", "10", ""}));
  EXPECT_EQ(GetTechValues(Kind::RIFLEMEN, 2).front(), (CardValue{"Strength", "10.5", "[18D80E]+0.5[-]"}));
  EXPECT_EQ(GetTechValues(Kind::RIFLEMEN, 5).front(), (CardValue{"Strength", "12", ""}));

  // Parts are separated by bars and need three fields, so "short" is dropped. The second Speed
  // replaces the values of the first but keeps its place.
  const path::Policy policy{.content = "Speed,1,2|short|Losses,--,-3|Speed,+5%,-3"};
  EXPECT_THAT(GetPolicyValues(policy, false),
              testing::ElementsAre(CardValue{"Speed", "[00ff00]+5%", "[ff0000]-3"}, CardValue{"Losses", "--", "-3"}));
  EXPECT_EQ(GetPolicyValues(policy, true).front().next, "");

  EXPECT_EQ(PowerOfLevel({.hpFactor = 50.9f, .dfFactor = 2.5f, .infantryFactor = 7.5f}), 72);
  EXPECT_EQ(PowerText(Kind::RIFLEMEN, 0), "[e0dbad]58[-][e7ba31](MAX66)");
  for (const auto& [number, roman] : {std::pair{0, ""}, {14, "XIV"}, {3999, "MMMCMXCIX"}, {10001, "I"}}) {
    EXPECT_EQ(toRoman(number), roman);
  }
}

TEST_F(CardRulesTest, ANewRankTellsOfItsPoliciesUntilThePlayerLooks) {
  // Static, because the callback is a plain function pointer and can't capture anything.
  static int told;
  GameLobbyPolicyManager::OnPolicyUnLock.Add(+[] { ++told; });
  Object::Create("cards")->Add<GameLobbyPolicyManager>();
  const auto isToldAt = [&](int32_t level) {
    GameLobbyManager::RoleData.level = level;
    told = 0;
    Pass(2.5f);
    return told > 0;
  };
  EXPECT_FALSE(isToldAt(1));
  EXPECT_TRUE(isToldAt(3));
  // Being told once isn't enough to end it: at the same rank the notice comes again until the
  // button has been clicked.
  EXPECT_TRUE(isToldAt(3));
  GameLobbyPolicyManager::OnClickPolicyBtn();
  EXPECT_FALSE(isToldAt(3));
  EXPECT_FALSE(isToldAt(9)) << "no policy opens there";
}

TEST_F(CardRulesTest, ABattleListsOwnedAndFreePoliciesAndThenThoseOnSale) {
  HearOffers(1);
  PlayerInfo player;
  player.PolicyInfos = {{2001, {.level = 2}}, {2006, {.endTime = LATER}}, {2007, {.endTime = NOW - 1000}}};
  std::vector<std::pair<int32_t, PolicyType>> listed;
  for (const PolicyNewInfo& policy : GetAllPolicyInfos(player)) listed.emplace_back(policy.GetId(), policy.GetType());
  using enum PolicyType;
  EXPECT_EQ(listed, (decltype(listed){{2001, Have}, {2006, FreeLimit}, {2008, Sale}}));
  // The free policy that has ended isn't listed above, yet it can still be found by its id and
  // reports that it is finished.
  EXPECT_TRUE(GetNewPolicyById(player, 2007)->GetIsFinished());
  EXPECT_EQ(GetNewPolicyById(player, 2008)->GetLevel(), 1);
  EXPECT_FALSE(GetNewPolicyById(player, 2012));
}

TEST_F(CardRulesTest, APolicyTakesNoTapWhileItCoolsDown) {
  const auto entry = OpenText("<PolicyEntry/>", false)->Below<PanelPolicesBarItem>();
  int casts = 0;
  const auto cast = [&](const path::Policy&, Ref<PanelPolicesBarItem> item) {
    ++casts;
    // The callback starts the full cool-down, as a real cast would.
    item->ResetTime();
  };
  // The entry begins with two seconds of cool-down left, so the first tap must do nothing.
  entry->InitData(*ResourceLoader::ConfigSets()._configPolicy.Get(2003, 2), 2, {nullptr, cast}, PolicyType::FreeLimit);
  Frame();
  Tap(PixelsOf(entry->GetObject()));
  EXPECT_TRUE(Shows("2s") && Shows("Free") && casts == 0);
  // 2,100 milliseconds are just past those two seconds.
  GameLobbyManager::SetServerTime(NOW + 2100);
  Frame();
  Tap(&entry->GetObject());
  EXPECT_EQ(casts, 1);
  GameLobbyManager::SetServerTime(NOW + 100'000);
  Frame();
  Tap(PixelsOf(entry->GetObject()));
  // The cast restarted the cool-down, which is still running about 98 seconds later.
  EXPECT_EQ(casts, 1);
  Picture("policy_entry");
}

}  // namespace
}  // namespace kx
