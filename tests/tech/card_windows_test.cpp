/*
 * Drives the windows for technology and policy cards by taps and compares what they show with what
 * the server holds for the role. CardWindowTest opens a window directly and changes the role
 * inside server visits, so client and server have to agree on the time first. CardJourneyTest
 * starts in the lobby and reaches the cards by the hints and buttons there, while PolicyPointsTest
 * plays inside a battle. The client's config tables outlive a test, so a test that edits them has
 * to put the old value back.
 */
#include "app/session/GameLobbyManager.hpp"
#include "protocol/lobby/gang.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/codes.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/goods.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/policies/PanelLearnPolicyGroupItem.hpp"
#include "tech/policies/PanelPolicyCardUse.hpp"
#include "tech/sale/panelSaleActivity.hpp"
#include "tech/tree/panelTechnologyTree.hpp"
#include "tests/app/client.hpp"
#include "tests/battlefield/battle.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

constexpr int32_t TRENCHES = 2007, BARRAGE = 2009;

// Cards are goods of their own, numbered by what they unlock: the cards of TRENCHES, 2007, are
// goods 12007.
int32_t CardsOf(int32_t id) { return 10'000 + id; }
Ref<Object> InTopWindow(std::string_view name) { return UIManager::TopPopup()->FindDeep(name); }

struct CardWindowTest : OnlineTest {
  // Offers are judged by the client's idea of the server time, so it is set to the clock of the
  // server's world before a window opens.
  CardWindowTest() {
    server.Visit([](server::World& world) { GameLobbyManager::SetServerTime(world.clock.Now()); });
    GameLobbyManager::RoleData.level = 1;
  }
  template <class Call>
  void WithRole(const Call& call) {
    server.Visit([&](server::World& world) { call(world, world.roles.at(player.roleId)); });
  }
  void Give(const server::GoodsCounts& goods) {
    WithRole([&](server::World& world, server::Role& role) { server::Grant(world, role, goods); });
  }
  // The count leaves the visit through the captured variable, so the visit has to be over before
  // the return.
  int32_t Held(int32_t goods) {
    int32_t count = 0;
    WithRole([&](server::World&, server::Role& role) { count = server::Owned(role, goods); });
    return count;
  }
  // Waits until the right side is active and no request is pending, then draws three more frames
  // before a test taps. The popup has to exist as soon as OpenUI returns, because the first look
  // already searches it.
  void OpenCard(CardKind kind, int32_t id) {
    PanelTechAndPolicy::OpenUI(kind, {}, id);
    Wait([] { return InTopWindow("Right")->IsActive() && !UIManager::IsWaiting(); });
    Frame(3);
  }
};

TEST_F(CardWindowTest, ARefusedUnlockAnnouncesNothingAndKeepsTheOffers) {
  // This card is on sale for 20 diamonds, so 19 is one short: the unlock can still be tapped, and
  // the refusal comes as an error from the server.
  WithRole([](server::World&, server::Role& role) { role.gem = 19; });
  OpenCard(CardKind::Tech, Kind::ENGINEERS);
  Tap(InTopWindow("btUpdate"));
  Tap(InTopWindow("BtnUnlock"));
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::NotEnoughGems)));
  Tap("Cancel");
  // Asks for the tree again, so that the checks below see the server's state and not merely what
  // the client kept.
  TechAndPolicyManager::RequestTree(CardKind::Tech);
  WaitForAnswers();
  EXPECT_EQ(UIManager::PopupNum(), 1);
  EXPECT_FALSE(Shows("New"));
  EXPECT_TRUE(TechAndPolicyManager::GetFreelimitInfoById(Kind::ENGINEERS) && Shows("Free to use"));
  EXPECT_EQ(Held(Good::GOLD), 10'000);
}

TEST_F(CardWindowTest, WhereDiamondsCannotPayItOnlyTellsWhatIsMissing) {
  // Server and client each have their own tables, so the same entry is edited in both to keep them
  // in agreement.
  const auto allow = [](ConfigSets& tables, bool isAllowed) {
    tables._configLobbyTechInfo.GetToEdit(Kind::TIGER)->unlockByDiamond = isAllowed;
  };
  server.Visit([&](server::World& world) { allow(world.tables, false); });
  allow(ResourceLoader::ConfigSets(), false);
  OpenCard(CardKind::Tech, Kind::TIGER);
  allow(ResourceLoader::ConfigSets(), true);  // other tests read the same tables
  EXPECT_TRUE(CanTap(InTopWindow("5412"))) << "the list has come to it";
  Tap(InTopWindow("btUpdate"));
  EXPECT_TRUE(WaitFor("Not ready to unlock") && Shows("0/30"));
  Picture("cards_lock");

  using namespace lobby::protocol::gang;
  // Asks the server past the window. A known card without enough cards in hand and an id that no
  // card has are refused with different codes.
  for (const auto& [card, code] : {std::pair{Kind::TIGER, server::NotEnoughCards}, {1, server::NoSuchCard}}) {
    const LobbyTechInfoLevelUpReq::Data ask{.sessionId = player.role.sessionId, .techId = card};
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's arguments.
    EXPECT_EQ((player.Ask<LobbyTechInfoLevelUpReq, LobbyTechInfoLevelUpRep>(ask).resCode), code);
  }
}

TEST_F(CardWindowTest, OffersEndBeforeThePlayersEyes) {
  OpenCard(CardKind::Tech, Kind::ENGINEERS);
  Tap(InTopWindow("btUpdate"));
  ASSERT_TRUE(Wait([] { return InTopWindow("BtnUnlock") && Shows("20"); }));
  EXPECT_TRUE(Shows(Text("CARDS_FREE_NOW")));
  // Just the client's clock passes the end of the sale, the server's world stays where it is. The
  // window has to drop the offers by itself.
  GameLobbyManager::SetServerTime(TechAndPolicyManager::GetSaleTimeById(Kind::ENGINEERS) + 1000);
  Frame(3);
  // The sale took half off, so the price goes back from 20 to 40. ElementsAre also fails on a
  // leftover label or a changed order.
  EXPECT_THAT(ShownTexts(InTopWindow("bottom")), testing::ElementsAre("40", "Unlock"));
  for (const char* gone : {"Unlock on sale", "Free to use", "Free"}) EXPECT_FALSE(Shows(gone)) << gone;
  EXPECT_FALSE(Shows(Text("CARDS_FREE_NOW")));

  UIManager::AddFlatPanel(ui->_anchorCenter, "Panels", "panelSaleActivity")->Below<panelSaleActivity>()->SetData();
  EXPECT_FALSE(Shows("View"));
}

TEST_F(CardWindowTest, TheChosenOrderLastsAndTheHighestLevelEndsIt) {
  // Thirty cards are enough for the four raises up to level 5, as the untouched 500 diamonds
  // confirm below.
  Give({{CardsOf(Kind::RIFLEMEN), 30}});
  OpenCard(CardKind::Tech, Kind::RIFLEMEN);
  Tap("By quality");
  Picture("cards_order");
  Tap("By ownership");
  EXPECT_TRUE(WaitFor("Yours") && Shows("Locked"));
  for (int level = 2; level <= 5; ++level) {
    Tap(InTopWindow("btUpdate"));
    Tap(InTopWindow("BtnUnlock"));
    Tap("OK");
  }
  EXPECT_TRUE(Shows("Highest level") && !InTopWindow("btUpdate")->Get<Button>()->IsEnabled());
  EXPECT_EQ(Held(Good::DIAMONDS), 500);
  Picture("cards_highest");

  Tap("Policy");
  EXPECT_TRUE(WaitFor("Artillery barrage"));
  WaitForAnswers();
  // Closes the window and opens a new one for the other kind of card, to show that the chosen
  // order outlasts both.
  UIManager::RemovePopupPanel();
  OpenCard(CardKind::Policy, BARRAGE);
  EXPECT_TRUE(Shows("By ownership"));
  Tap("Overview");
  EXPECT_TRUE(WaitFor("All policies") && WaitFor("Militia 450"));
  Picture("policy_tree");
}

TEST_F(CardWindowTest, TheTreeUnlocksAndRaisesWithoutDiamonds) {
  Give({{CardsOf(Kind::ENGINEERS), 10}});
  OpenCard(CardKind::Tech, Kind::RIFLEMEN);
  Tap("Overview");
  WaitForAnswers();
  Picture("tech_tree");
  // Compares whole label texts in the top popup alone, so the same words in a window beneath don't
  // count. Gives the first match, or an empty Ref.
  const auto inTopWindow = [](const std::string& text) -> Ref<Object> {
    for (const auto& label : UIManager::TopPopup()->AllBelow<Label>()) {
      if (label->Text() == text) return &label->GetObject();
    }
    return {};
  };
  Tap(inTopWindow("Assault engineers"));
  Tap(inTopWindow("Unlock"));
  ASSERT_TRUE(WaitFor("Take into service"));
  WaitForAnswers();
  Picture("tech_confirm");
  Tap("Take into service");
  WaitForAnswers();
  Tap(inTopWindow("Upgrade"));
  WaitForAnswers();
  EXPECT_EQ(TechAndPolicyManager::GetTechAndPolicyLevel(Kind::ENGINEERS), 2);
  EXPECT_FALSE(inTopWindow("Upgrade")->Above<Button>()->IsEnabled()) << "the cards are used up";
  EXPECT_EQ(Held(Good::DIAMONDS), 500);
  Pass(2);
  Picture("tech_deblock");
}

TEST_F(CardWindowTest, TheTreeCountsDownForALobbyWhoseUnlocksTakeTimeAndPoints) {
  using lobby::protocol::gang::LobbysynTechInfoRep;
  const auto tree = OpenPopup<panelTechnologyTree>();
  WaitForAnswers();
  Tap("Riflemen");
  WaitForAnswers();
  // Handed straight to the client's protocol handler, so the server needn't have a lobby with such
  // rules. The time of 30 is what shows as (30s).
  LobbysynTechInfoRep::Data points{.max = 5, .time = 30, .techPoint = 2};
  SocketWorker::ProcessProtocol(Encode(points).Used(), LobbysynTechInfoRep::PROTOCOL_TYPE);
  EXPECT_TRUE(WaitFor("(30s)"));
  Picture("tech_points");
  Tap(InTopWindow("Close"));

  // Calls the handler itself with just 3 seconds, which keeps the wait for the end of the
  // countdown short.
  tree->OnUnlockBegun({.weaponId = Kind::ENGINEERS, .time = 3});
  EXPECT_TRUE(Shows("3s"));
  Picture("tech_unlocking");
  EXPECT_TRUE(WaitLong([] { return Shows("Take into service"); }));
  WaitForAnswers();
}

TEST_F(CardWindowTest, ATreeOfManyPhasesGoesSidewaysWithItsHeadings) {
  auto& techs = ResourceLoader::ConfigSets().GetConfig<path::TLobbyTechInfo>();
  int32_t& phase = techs.GetToEdit(Kind::TIGER)->phase;
  // Phase 10 makes the tree wide enough to scroll. The shared table stays changed until the last
  // line of the test, so use EXPECT in between: a failed ASSERT would return early and leave the
  // 10 behind.
  const int32_t usual = std::exchange(phase, 10);
  const auto tree = OpenPopup<panelTechnologyTree>();
  WaitForAnswers();
  Picture("tech_tree_wide");
  EXPECT_TRUE(CanTap(&LabelOf("Riflemen")->GetObject())) << "it begins with the first phase";
  tree->MoveToAppointTech(Kind::TIGER);
  Frame(2);
  Picture("tech_tree_wide_end");
  EXPECT_TRUE(CanTap(&LabelOf("Tiger I")->GetObject()));
  // X heads phase 10. It has to scroll along with its column and stay within 60 pixels of the card
  // sideways.
  EXPECT_NEAR(PixelsOf(LabelOf("X")->GetObject()).x, PixelsOf(LabelOf("Tiger I")->GetObject()).x, 60);
  phase = usual;
}

TEST_F(CardWindowTest, AMissionLeadsThroughThePoliciesToLearnToTheirCard) {
  OpenPopup("panelLearnPolicy");
  WaitForAnswers();
  EXPECT_FALSE(Shows("Forced march")) << "it is learnt";
  Picture("policies_to_learn");
  const auto group = UIManager::TopPopup()->Below<PanelLearnPolicyGroupItem>();
  // The group's state is set by hand, so the role needn't have learnt one of its policies. With
  // the flag set the policy shows its points but no Learn; the default data further down brings
  // the button back.
  group->ResetData({true});
  Tap("Trenches and wire");
  EXPECT_TRUE(WaitFor("12 points") && !Shows("Learn")) << "one of a group is enough";
  Tap(InTopWindow("Close"));
  group->ResetData({});
  Tap("Trenches and wire");
  Picture("policy_detail");
  Tap("Learn");
  EXPECT_TRUE(WaitFor("Unlock on sale") && Shows("30% off"));
}

struct CardJourneyTest : ClientTest {
  void Give(const server::GoodsCounts& goods) {
    OnRole([&](server::World& world, server::Role& role) { server::Grant(world, role, goods); });
  }
  void ExpectPurse(int32_t money, int32_t diamonds) {
    OnRole([&](server::World&, server::Role& role) {
      EXPECT_EQ(role.money, money);
      EXPECT_EQ(role.gem, diamonds);
    });
  }
  static Ref<Object> AtHome(std::string_view name) { return UIManager::Instance()->_anchorCenter->FindDeep(name); }
  // Follows a tap and not OpenUI, so the right side may not exist yet and is looked for before its
  // state is read.
  void WaitForCards() {
    Wait([] { return InTopWindow("Right") && InTopWindow("Right")->IsActive() && !UIManager::IsWaiting(); });
    Frame(3);
  }
  // Goes from the card through the confirmation to the notice. The price has to stand exactly once
  // at the bottom, and an empty one has to be found zero times. A failed ASSERT leaves just this
  // method, and the calling test goes on.
  void TakeStep(const std::string& title, const std::string& price, const std::string& notice,
                const std::string& picture) {
    Tap(InTopWindow("btUpdate"));
    ASSERT_TRUE(WaitFor(title));
    EXPECT_EQ(std::ranges::count(ShownTexts(InTopWindow("bottom")), price), price.empty() ? 0 : 1);
    Picture(picture);
    Tap(InTopWindow("BtnUnlock"));
    ASSERT_TRUE(WaitFor(notice));
    Picture(picture + "_done");
    Tap(Localization::Get("OK"));
  }
};

TEST_F(CardJourneyTest, ACardIsUnlockedRaisedWithDiamondsAndKept) {
  ASSERT_TRUE(EnterLobby());
  Give({{CardsOf(Kind::SHERMAN), 9}});
  // Chosen so that the gold runs short: the unlock takes 500 and leaves 201, the raise costs 300,
  // and the missing 99 are paid in diamonds.
  OnRole([](server::World&, server::Role& role) { role.money = 701; });
  ASSERT_TRUE(Wait([] { return TechAndPolicyManager::blueFreeTech; }));
  Tap(AtHome("3_btTech"));
  WaitForCards();
  EXPECT_TRUE(Shows("Free to use")) << "the hint leads to the free card";
  EXPECT_TRUE(
      Shows("On trial: you can make it in a battle without this card. It takes Arsenal level 2, City level 3.\n"
            "Its tools cost extra, once in each battle."));
  Picture("cards_tech");

  ScrollTo("M4 Sherman");
  Tap("M4 Sherman");
  TakeStep("Unlock technology", "", "Unlocked!", "cards_unlock");
  ExpectPurse(201, 500);
  EXPECT_TRUE(Shows("New"));
  // One card at 5 diamonds, and 99 gold at 0.02.
  TakeStep("Upgrade technology with diamonds", "7", "Upgraded!", "cards_level_up");
  ExpectPurse(0, 493);
  Tap(InTopWindow("Close"));
  EXPECT_TRUE(WaitFor("493"));

  // Client and server both start anew, so the level has to come from what was stored.
  Quit();
  StartServer();
  Start();
  ASSERT_TRUE(WaitForLobby());
  EXPECT_TRUE(Wait([] { return TechAndPolicyManager::GetTechAndPolicyLevel(Kind::SHERMAN) == 2; }));
}

TEST_F(CardJourneyTest, TheBubbleLeadsToASaleAndNewOffersComeInTime) {
  ASSERT_TRUE(EnterLobby());
  ASSERT_TRUE(WaitFor("On sale!"));
  Picture("cards_home");
  Tap(AtHome("1_btGift"));
  // The escape takes exactly four hex digits, so the 50 behind the no-break space stays text.
  ASSERT_TRUE(WaitFor("Now\u00a050% off"));
  Picture("cards_sale_page");
  Tap(LabelOf("Assault engineers")->GetObject().Parent(2)->Find("chakan"));
  WaitForCards();
  TakeStep("Unlock technology with diamonds", "20", "Unlocked!", "cards_sale");
  ExpectPurse(9500, 480);
  EXPECT_FALSE(Shows("Free to use"));

  // Both levels are read in one visit with nothing but the jump between them. The policy isn't
  // owned, so its level falls from 1 to 0 when the free period ends.
  OnRole([&](server::World& world, server::Role& role) {
    EXPECT_EQ(server::UsableLevel(world, role, CardKind::Policy, 2006), 1) << "it is free";
    world.clock.Jump(3 * server::DAY);
    EXPECT_EQ(server::UsableLevel(world, role, CardKind::Policy, 2006), 0);
  });
  EXPECT_TRUE(WaitLong([] { return TechAndPolicyManager::GetSaleTimeById(Kind::ENGINEERS) == 0; }));
  EXPECT_TRUE(TechAndPolicyManager::blueFreeTech) << "another card is free";
}

TEST_F(CardJourneyTest, ARedPointLeadsToAPolicyThatCanBeLearnt) {
  language = "tc";
  ASSERT_TRUE(EnterLobby());
  const auto point = AtHome("4_btPolicy")->FindDeep("pad");
  EXPECT_FALSE(point->IsActive());
  Give({{CardsOf(TRENCHES), 5}});
  ASSERT_TRUE(WaitLong([&] { return point->IsActive(); }));
  Tap(AtHome("4_btPolicy"));
  WaitForCards();
  const auto tabPoint = InTopWindow("btPolicy")->Find("pad");
  EXPECT_TRUE(tabPoint->IsActive());
  ScrollTo("5/5");
  Tap(InTopWindow("2007"));
  Picture("cards_policy");
  TakeStep("學習政策", "", "解鎖成功！", "cards_learn");
  ExpectPurse(9500, 500);
  EXPECT_FALSE(tabPoint->IsActive());
}

struct PolicyPointsTest : BattleTest {};

TEST_F(PolicyPointsTest, CardsAreUsedAndBought) {
  ASSERT_TRUE(EnterBattle());
  // One card gives 30 points and may pass the limit: 20 / 20 becomes 50 / 20. The purchase below
  // adds 10 for 20 diamonds.
  OnRole([](server::World& world, server::Role& role) { server::Grant(world, role, {{Good::ORDERS_2, 1}}); });
  PanelPolicyCardUse::Open();
  ASSERT_TRUE(WaitFor("20 / 20"));
  Picture("policy_points");
  Tap("Use");
  ASSERT_TRUE(WaitFor("50 / 20"));
  EXPECT_FALSE(Shows("Use"));
  // The buttons share a name, so this climbs from the one found to the list and goes down into the
  // row named 0.
  Tap(InTopWindow("purchase")->Parent(3)->Find("0")->FindDeep("purchase"));
  Tap("OK");
  ASSERT_TRUE(WaitFor("60 / 20"));
  OnRole([](server::World&, server::Role& role) { EXPECT_EQ(role.gem, 480); });
}

}  // namespace
}  // namespace kx
