/*
 * Tests the page of the home affairs window on which buildings are placed, upgraded, queued and
 * cancelled. Most tests enter a cleared battle, open the page by its button and work it by taps,
 * then compare what it says with the state of the client or the server. Some change the world on
 * the server or push a reply by hand, to see how the page bears a loss or a late answer. The last
 * test feeds made-up data straight to the sorting of the list.
 */
#include "app/GameUtils.hpp"
#include "app/scenes/Game.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/troops/fighting.hpp"
#include "tests/city/affairs/affairs.hpp"
#include "tests/city/double_tap.hpp"

namespace kx {
namespace {

using build_lists::OrderType;
using testing::ElementsAre;

struct BuildingsPageTest : AffairsTest {
  static PanelInternalAffarisBuild& Page() { return *PanelInternalAffarisBuild::Instance(); }
  /// What can be built comes before what stands.
  static std::vector<Ref<Object>> Cards(const std::string& name) {
    std::vector<Ref<Object>> cards;
    for (const auto& label : In("buildings")->AllBelow<Label>()) {
      if (label->Text() == name) cards.push_back(&label->GetObject());
    }
    return cards;
  }
  // Waits until the page is the only popup and enough cards bear the name. Answers still under way
  // could rebuild the list, so they are awaited before the card is looked up again and tapped.
  void Choose(const std::string& name, size_t index = 0) {
    ASSERT_TRUE(Wait([&] { return UIManager::PopupNum() == 1 && In("buildings") && Cards(name).size() > index; }));
    WaitForAnswers();
    Tap(Cards(name)[index]);
  }
  void Construct(int32_t kind) {
    Choose(ActorKinds::GetArmyTypeString(kind));
    TapIn("55");
    Wait([] { return UIManager::PopupNum() == 2; });
    // Two taps in quick succession must still place one building. The tests see this from the
    // steel and from the count of queues.
    TapTwice(*this, [] { return Said("Build"); });
  }
  void BuyWaitingQueue() {
    TapIn("buy");
    Picture("build-offer");
    TapSaid("Buy");
    TapSaid("Got it");
    EXPECT_TRUE(Wait([] { return GameLobbyManager::costPrice == 60; })) << "VIP points";
    if (Said("Continue")) TapSaid("Continue");  // where the lobby is the first to tell of the new VIP level
  }
};

TEST_F(BuildingsPageTest, BothQueuesFillAndTheWaitingQueueIsBoughtAndEmptied) {
  speed = 0.01;  // no work ends by itself
  Enter();
  Open("build");
  Says("Get for CNY 1.99");
  Picture("build-idle");
  const int32_t steel = Steel();
  Construct(Kind::SUPPLY_DEPOT);
  // One depot costs 60 steel. A second order from the double tap would have taken more.
  Wait([&] { return Steel() == steel - 60; });
  Says("Free build queues [ffffff]1/2[-]");
  Choose(Player()._capitalName);
  TapSaid(Localization::Get("COMMAND_UPGRADE_BUILDING"));
  TapIn("bt2");
  Says("Free build queues [ffffff]0/2[-]");
  Construct(Kind::TRADE_OFFICE);
  // The depot and the upgrade hold both queues, so without a waiting queue a third work is
  // refused.
  WaitFor(Localization::GetErrMsg(server::BuildQueuesBusy));

  BuyWaitingQueue();
  Says("Waiting queue 4/4");
  const int32_t before = Steel();
  Construct(Kind::TRADE_OFFICE);
  Says("Waiting queue 3/4");
  Construct(Kind::GUN_TOWER);
  Says("Waiting queue 2/4");
  Picture("build-busy");
  // A double tap may delete just one entry: the count goes from 2/4 to 3/4 and not to 4/4.
  TapTwice(*this, [] { return In("delete"); });
  Says("Waiting queue 3/4");
  TapIn("delete");
  Says("Waiting queue 4/4");
  // Deleting waiting works gives back their full price, so both the battle's stock and the page's
  // own copy return to the earlier value.
  EXPECT_TRUE(Wait([&] { return Steel() == before && Page().GetRightData()->ress.At(3).num == before; }));

  // The depot is cancelled, and the upgrade finished for crystals.
  OnServer([](server::Commander& player) { player.role.crystal = 10, player.NoteChange(); });
  // Which of the two queues shows the depot is not taken for granted. It is looked up by its name,
  // so that the upgrade is not cancelled by mistake.
  const bool isFirst =
      std::ranges::count(ShownTexts(In("queue1")), ActorKinds::GetArmyTypeString(Kind::SUPPLY_DEPOT)) > 0;
  Tap(In(isFirst ? "queue1" : "queue2")->FindDeep("cancel"));
  TapSaid(Localization::Get("MESSAGEBOX_YES"));
  Says("Free build queues [ffffff]1/2[-]");
  Wait([&] { return Steel() == before + 60; });
  TapIn("quick");
  TapIn("bt1");
  Says("Free build queues [ffffff]2/2[-]");
  // Finishing the upgrade takes 3 of the 10 crystals, and the capital stands at level 2.
  EXPECT_TRUE(Wait([] { return Player()._crystal == 7; }));
  EXPECT_EQ(2, Page()._curSelectCenterBuildingId->level);
}

TEST_F(BuildingsPageTest, AMachineThatSleepsHoldsUpTheWorks) {
  Enter();
  // Gives the seconds left for the first work, or 0 if there is none. restTime is the moment of
  // its end in milliseconds, so the server's time is taken from it.
  const auto timeLeft = [this] {
    Says("Free build queues [ffffff]1/2[-]");
    const auto works = build_lists::ListWorks(*Page().GetRightData());
    return works.empty() ? 0 : (works[0].currState.restTime - GameLobbyManager::ServerTime()) / 1000;
  };
  Open("build");
  Construct(Kind::SUPPLY_DEPOT);
  const int64_t before = timeLeft();
  ResourceLoader::IsForceNoPause = true;  // he has looked into the help
  OneTime::Sleep(8 * 3600);
  Frame(2);
  ASSERT_TRUE(Wait([] { return GameUtils::IsInBattle(); }));
  OneTime::Sleep(60);  // once more, while the client is on its way back
  Frame(2);
  // The scene being there is not enough: the world must have been entered and the start panel must
  // be gone before the page can be opened again.
  const auto isBack = [] {
    return Game::Instance() && Game::Instance()->IsEnterWorld && !World::Current().First<PanelStartGame>();
  };
  ASSERT_TRUE(Wait(isBack) && CloseTodaysEvents()) << "without any question";
  Open("build");
  const int64_t after = timeLeft();
  EXPECT_LE(after, before);
  // Eight hours are 28,800 seconds, yet the work may have moved on by 30 at most. The battle
  // stands still while the machine sleeps.
  EXPECT_GE(after, before - 30) << "which it takes him to be back";
}

TEST_F(BuildingsPageTest, TheArsenalOfACityOutOfViewKnowsWhatItsBaseForms) {
  Enter();
  OnServer([](server::Commander& player) { server::GainExperience(player, 600); });
  // Looks 1800 units away from the capital, so that the page cannot lean on city buildings being
  // in view.
  LookAt(Capital() + Vec3{1800, 0, 0}, 0);
  Open("build");
  // The first card of this name offers a new arsenal. Index 1 is the one that stands.
  Choose("Arsenal", 1);
  TapSaid(Localization::Get("COMMAND_MANUFACTURE"));
  TapSaid("6-pounder anti-tank gun");
  Says("They are kept in stock. A new troop can have up to 30 now.");

  TapSaid(Localization::Get("MsgBox_Cancel"));
  OnServer([](server::Commander& player) {
    const auto units = player.battle.UnitsOf(player.id);
    // Takes the arsenal away on the server while the page still shows it, so the page's next
    // request names a building that is no longer his.
    player.battle.Remove(**std::ranges::find(units, Kind::ARSENAL, [](auto* unit) { return unit->kind.id; }));
    player.NoteCityChange();
  });
  const auto isRefused = [] { return Shows(Localization::GetErrMsg(server::NotYours)); };
  ASSERT_TRUE(Wait(isRefused));
  // The first refusal has to vanish before the next tap, or its text would pass for the answer to
  // that tap.
  ASSERT_TRUE(Wait([&] { return !isRefused(); }));
  TapSaid("6-pounder anti-tank gun");
  EXPECT_TRUE(Wait(isRefused)) << "the page has chosen another building";
}

TEST_F(BuildingsPageTest, AVillageOutOfViewCanBecomeAStronghold) {
  Enter();
  const MapObjId village = Win(Kind::VILLAGE);
  LookAt(Capital() + Vec3{1800, 0, 0}, 0);
  Open("build");
  // This first tap opens the village among the centres. The next one chooses the village's own
  // card, which offers the change.
  TapSaid(ActorKinds::GetArmyTypeString(Kind::VILLAGE) + "    Lv.1");
  Choose(ActorKinds::GetArmyTypeString(Kind::VILLAGE));
  TapSaid("Stronghold");
  TapSaid(Localization::Get("MESSAGEBOX_YES"));
  EXPECT_TRUE(Wait([&] {
    bool isConverted = false;
    // Asks the server for the state, and does so again on each try, because the order needs time
    // to arrive.
    OnServer(
        [&](server::Commander& player) { isConverted = player.Own(village).Is(MapObjState::RebuildingToDistrict); });
    return isConverted;
  }));
}

TEST_F(BuildingsPageTest, TheWaitingQueueStandsUnderItsTitleWheneverThePageOpens) {
  Enter();
  Open("build");
  BuyWaitingQueue();
  const auto place = [&] {
    Says("Waiting queue 4/4");
    WaitForAnswers();
    // The horizontal place must be the same after closing and opening and after a bare Show. A
    // layout that shifted its entries at each showing would drift.
    return Said("Free place")->WorldPosition().x;
  };
  const float before = place();
  UIManager::RemovePopupPanel();
  Open("build");
  EXPECT_FLOAT_EQ(before, place());
  Page().Show(false, nullptr);
  EXPECT_FLOAT_EQ(before, place());
}

TEST_F(BuildingsPageTest, ItComesBackToItsCentreAndOutlivesItsLoss) {
  width = 1024, height = 768, language = "tc";
  Enter();
  const MapObjId village = Win(Kind::VILLAGE), city = Win(Kind::CITY);
  // Gives the page a note about the village, which must be gone once the player has looked at that
  // centre.
  CommonInfoManager::AddInternalAffarisBuildPads({village});
  Open("build");
  const auto shows = [&](const MapObjId& id) {
    return Wait([&] {
      const auto page = PanelInternalAffarisBuild::Instance();
      return page && page->_curSelectCenterBuildingId && page->_curSelectCenterBuildingId->mapObjId == id;
    });
  };
  const MapObjId capital = PlayerManager::Instance()->GetCapitalCityInfo()->id;
  ASSERT_TRUE(shows(capital));
  // A copy, since the page replaces its data when another centre is chosen. It is pushed later as
  // a reply that comes too late.
  const auto ofCapital = *Page().GetRightData();
  Picture("build-tc");
  TapSaid(ActorKinds::GetArmyTypeString(Kind::VILLAGE) + "    Lv.1");
  ASSERT_TRUE(shows(village));
  EXPECT_TRUE(CommonInfoManager::GetInternalAffarisBuildPads().IsEmpty());
  EXPECT_TRUE(Said(Localization::Get("BuildQueue_Unused")));
  Push<ls::protocol::globallist::BuildListInfoRes>(ofCapital);
  EXPECT_EQ(village, Page()._curSelectCenterBuildingId->mapObjId) << "a late reply for another centre";

  Tap(In("areas")->Find("1/header"));
  ASSERT_TRUE(shows(city));
  TapIn("find");
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_THAT(SelectedIds(), ElementsAre(city));
  // Opened without naming a tab, the window must return to this page and to the city chosen last.
  Open();
  ASSERT_TRUE(shows(city));

  // Hands the city to a computer player, whose id carries the NPC kind in its top bits. The page
  // must then fall back to the capital.
  OnServer([&](server::Commander& player) { server::HandOver(player.Own(city), int64_t(MapObjId::NPC) << 60 | 1); });
  ASSERT_TRUE(shows(capital));
  const std::string lost = ActorKinds::GetArmyTypeString(Kind::VILLAGE) + "    Lv.1";
  WaitForAnswers();
  // The tap is made within the same visit as the loss, while the client still lists the village.
  // The page must cope with a choice that no longer exists.
  OnServer([&](server::Commander& player) {
    server::HandOver(player.Own(village), int64_t(MapObjId::NPC) << 60 | 1);
    TapSaid(lost);
  });
  EXPECT_TRUE(Wait([&] { return !Said(lost); }));
  OnServer([&](server::Commander& player) { server::Beat(*player.Capital(), nullptr); });
  Says(Localization::Get("BuildingStatus_22"));
  Picture("build-ruin");
  // A list without any centre must leave a page that says so, rather than one that still shows the
  // ruin.
  Push<ls::protocol::globallist::BuildCityListRep>({});
  EXPECT_TRUE(Said(Localization::Get("IA_NoCentre")));
  Picture("build-empty");
}

TEST_F(BuildingsPageTest, BuildingsAreListedByUrgencyOrByKind) {
  ASSERT_TRUE(EnterLobby());
  using ls::protocol::army::ToBuildState;
  build_lists::RightData data{.money = 100};
  // Adds a standing building whose price is that of its next level. The state is a set of bits,
  // one for each MapObjState.
  const auto stand = [&](int32_t kind, int32_t instance, int32_t level, int32_t state, int32_t price) {
    const MapObjId id{1, instance};
    data.currBuildInfoMap.Set(id, {.level = level, .weapType = kind, .state = state, .mapObjId = id, .money = price});
  };
  stand(Kind::BARRACKS, 1, 99, 0, 0);
  stand(Kind::STEELWORKS, 2, 1, 0, 101);
  stand(Kind::STEELWORKS, 3, 1, 0, 100);
  stand(Kind::GUN_TOWER, 4, 1, 1 << MapObjState::Buiding | 1 << MapObjState::Pacifying, 0);
  stand(Kind::ARSENAL, 5, 1, 1 << MapObjState::Leveluping, 0);
  stand(Kind::CITY, 6, 1, 0, 0);
  data.createUnitInfoList = {{.type = Kind::AIR_BASE, .state = {ToBuildState::locked}, .maxnum = 1},
                             {.type = Kind::NAVAL_BASE, .state = {ToBuildState::can}, .ress = {{3, 1}}, .maxnum = 1},
                             {.type = Kind::SUPPLY_DEPOT, .state = {ToBuildState::can}, .maxnum = 1},
                             {.type = Kind::TRADE_OFFICE, .state = {ToBuildState::can}, .currnum = 1, .maxnum = 1}};
  const auto listed = [&](OrderType order) {
    std::vector<int32_t> ids;
    for (const auto& entry : build_lists::ListBuildings(data, order, 1)) {
      ids.push_back(entry._isMapObj ? entry._mapInfo->mapObjId.instance : entry._buidInfo->type);
    }
    return ids;
  };
  // The city leads, then come works in progress, then what 100 money can pay. Building 3 at 100 is
  // therefore ahead of building 2 at 101. The naval base lacks its resource, the air base is
  // locked and level 99 comes last. The trade office is left out, as 1 of 1 stands.
  EXPECT_THAT(listed(OrderType::Common),
              ElementsAre(6, 4, 5, Kind::SUPPLY_DEPOT, 3, 2, Kind::NAVAL_BASE, Kind::AIR_BASE, 1));
  EXPECT_THAT(listed(OrderType::Type),
              ElementsAre(6, 5, 1, Kind::NAVAL_BASE, 2, 3, 4, Kind::SUPPLY_DEPOT, Kind::AIR_BASE));
  for (int32_t instance = 7; instance <= 12; ++instance) stand(Kind::GUN_TOWER, instance, 1, 0, 0);
  // Twelve buildings stand, and the city takes no plot, so 11 of 12 plots are used. The list has
  // those twelve and three that can still be placed, which makes 15.
  EXPECT_EQ(15u, listed(OrderType::Common).size()) << "one of twelve plots is free";
  stand(Kind::GUN_TOWER, 13, 1, 0, 0);
  // The thirteenth building fills the last plot. The three offers disappear and just the 13
  // standing ones are listed.
  EXPECT_EQ(13u, listed(OrderType::Common).size());
}

}  // namespace
}  // namespace kx
