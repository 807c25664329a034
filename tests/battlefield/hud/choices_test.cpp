/*
 * Checks windows in which the player chooses from a list: a new home city for a village, a city
 * for a transport, and officers after an update. Each test brings the server or the window into a
 * known state, taps as a player would and then looks for the result where it belongs. That is the
 * server's state for the village and the officers, and the window underneath for the transport.
 * Answers from the server arrive later than the tap, so those results are waited for.
 */
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/hud/cities/PanelOwenerShipChange.hpp"
#include "battlefield/hud/cities/PanelPlayerCityList.hpp"
#include "battlefield/hud/update/PanelBattleUpdateFlag.hpp"
#include "battlefield/hud/update/update_items.hpp"
#include "city/transport/PanelTransportAdd.hpp"
#include "config/tech.hpp"
#include "protocol/ls/gang.hpp"
#include "protocol/ls/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/commanders/officers.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/world.hpp"
#include "tests/battlefield/hud/hud.hpp"

namespace kx {
namespace {

using Picker = PanelPlayerCityList;

// The button must exist in the open popup, as the result of the search is used unchecked.
bool CanPress(std::string_view button) { return HudTest::InPopup(button)->Get<Button>()->IsEnabled(); }

TEST_F(HudTest, AVillageGoesToAnotherCity) {
  ASSERT_TRUE(EnterBattle());
  MapObjId village, newCity;
  OnServer([&](server::Commander& player) {
    server::Unit& city = *server::Stage(player, {.kind = Kind::CITY, .offset = {900, 0}}).front();
    server::Unit& district = *server::Stage(player, {.kind = Kind::VILLAGE, .offset = {0, 300}}).front();
    city.seen.name = "Newtown";
    // The village starts out with the capital, so that moving it to Newtown is a real change.
    district.home = player.Capital()->Id().instance;
    village = district.Id(), newCity = city.Id();
  });
  // A unit staged on the server reaches the client later. The next line uses the actor without a
  // check, so it has to be there first.
  ASSERT_TRUE(Wait([&] { return bool(ActorManager::Instance()->TryGetActor(village)); }));
  Selector::Instance()->SetMultiSelections({PickInfo::Of(*ActorManager::Instance()->TryGetActor(village))});
  OpenPopup<PanelOwenerShipChange>({.panel = "panelOwnership"})->Init(village);
  ASSERT_TRUE(WaitFor("Newtown"));
  EXPECT_FALSE(CanPress("commit"));
  Tap("Newtown");
  Picture("ownership");
  Tap("Change");
  EXPECT_FALSE(UIManager::Popuping());
  // The window closes on the tap itself, before the server has answered. Its state is therefore
  // polled, and the label on the client is looked at last.
  EXPECT_TRUE(Wait([&] {
    bool hasMoved = false;
    OnServer([&](server::Commander& player) { hasMoved = player.Own(village).home == newCity.instance; });
    return hasMoved;
  }));
  EXPECT_TRUE(WaitFor("Belongs to: Newtown"));
}

TEST_F(HudTest, CitiesAreChosenForATransport) {
  ASSERT_TRUE(EnterBattle());
  // The id decides the special cases: 1 is the capital and 5 has surrendered.
  const auto city = [](int32_t id, const char* name, const char* owner) {
    return PlayerCityListItem{
        .roleNname = owner, .cityId = {1, id}, .name = name, .cityLevel = 2, .surrender = id == 5, .capital = id == 1};
  };
  const List<PlayerCityListItem> mine{city(1, "Home", "Me"), city(2, "Port", "Me")};
  const List<PlayerCityListItem> allies{city(3, "Alder", "Ann"), city(5, "Birch", "Bob"), city(4, "Ash", "Ann")};
  const auto transport = OpenPopup<PanelTransportAdd>({.panel = "panelTransportLineAdd"});
  transport->OnSelectSrcCityCallBack(mine[0]);
  const auto open = [&](Picker::SelectSide side, int32_t kind, Picker::Cities first, Picker::Cities second) {
    // The transport window is put aside and not closed, because the picker hands its choice back
    // to it.
    UIManager::CollapsPopupPanel(&transport->GetObject());
    OpenPopup<Picker>({.panel = "panelPlayerCityList"})
        ->Init(first, second, {}, {}, transport, side, MapObjId{1, 1}, kind);
    Frame(2);
  };

  // Home is the source already and carries the id given to the picker, so it isn't offered as a
  // destination.
  open(Picker::SelectSide::Dist, Picker::OWN_LINE, mine, allies);
  EXPECT_TRUE(Shows("Port  (Lv.2)") && !Shows("Home  (Lv.2)"));
  Tap(InPopup("btConfirm"));  // nothing is chosen yet
  Tap("Allies");
  // Cities are counted by owner even where they aren't neighbours in the list: Ann's are the first
  // and the third. Tapping her count then leaves Bob's Birch out.
  EXPECT_THAT(ShownTexts(InPopup("members")), testing::ElementsAre("All(3)", "Ann", "x2", "Bob", "x1"));
  Tap("x2");
  EXPECT_FALSE(Shows("Birch  (Lv.2)"));
  Tap("Ash  (Lv.2)");
  Picture("city_picker");
  Tap(InPopup("btConfirm"));
  EXPECT_THAT(ShownTexts(InPopup("Destination")), testing::ElementsAre("Ash"));
  EXPECT_TRUE(transport->GetObject().IsActive());
  // Leaving Home out of the picker must not remove it from the list that the caller passed in.
  EXPECT_EQ(mine.Size(), 2u);

  // With this kind there is a single list under its own heading, without the division into own and
  // allied cities.
  open(Picker::SelectSide::Dist, Picker::ALLOTMENT, allies, {});
  EXPECT_TRUE(Shows("All cities") && Shows("Birch  (Lv.2)"));
  EXPECT_THAT(ShownTexts(InPopup("panelPlayerCityList(Clone)")), testing::Not(testing::Contains("My cities")));
  Tap(InPopup("Close"));

  open(Picker::SelectSide::Src, Picker::GANG_LINE, List<PlayerCityListItem>{mine[0]}, {});
  EXPECT_TRUE(Shows("Alliance cities") && !Shows("Allies"));
  EXPECT_FALSE(CanPress("btConfirm"));
}

TEST_F(HudTest, OfficersAreChosenAfterAnUpdate) {
  ASSERT_TRUE(EnterBattle());
  const auto flag = World::Current().First<PanelBattleUpdateFlag>();
  Tap("Update");
  EXPECT_FALSE(UIManager::Popuping()) << "nothing has changed yet";
  OnServer([](server::Commander& player) {
    player.role.level = 9;  // which brings seven
    player.State<server::Detachment>().isChosen = true;
  });
  // The level was changed behind the client's back; this request makes the server's news reach it,
  // which raises the flag.
  SocketWorker::Send<ls::protocol::role::NoticeTechChangeReq>({});
  ASSERT_TRUE(Wait([&] { return flag->HasUpdated(); }));
  Tap("Update");
  ASSERT_TRUE(WaitFor("0/5"));
  // Opening the window takes the news as seen, so the flag is down again.
  EXPECT_FALSE(flag->HasUpdated());
  Picture("update");

  Tap("Choose");
  ASSERT_TRUE(WaitFor("0/7"));
  Tap("Choose the best");
  // The automatic choice stops at the five that may be sent, though seven are on offer.
  EXPECT_TRUE(Shows("5/7"));
  Picture("update_officers");
  const auto list = UIManager::TopPopup()->Below<PanelScrollView>();
  // The seventh entry isn't among the chosen five, so the tap adds it. Six are over the limit:
  // after the server's answer the window is still open with the choice as it was.
  Tap(list->Find(6));
  Tap("Send them");  // too many
  ASSERT_TRUE(Wait([] { return !UIManager::IsWaiting(); }));
  EXPECT_TRUE(Shows("6/7"));

  Tap("Clear");
  Tap("Air force");
  Tap(list->Find(0));
  Tap("Send them");
  EXPECT_TRUE(WaitFor("1/5"));
  // The count on the screen is compared with what the server has stored.
  OnServer([](server::Commander& player) { EXPECT_EQ(player.State<server::Detachment>().officers.Size(), 1u); });

  // The rows of changes are filled by hand to check how they look. The equipment passed with false
  // gets the downward arrow; for the policy 987654 nothing is expected beyond getting through.
  InPopup("changes")->SetActive(true);
  const path::Policy& policy = *ResourceLoader::ConfigSets()._configPolicy.begin();
  InPopup("effect")->Get<PanelBattleUpdate_Effect>()->SetData(policy.id, true);
  InPopup("equip")->Get<PanelItem>()->SetData(ls::protocol::gang::PBEquipUpdate{Kind::SHERMAN, false});
  InPopup("policy")->Get<PanelItem>()->SetData(ls::protocol::gang::PBPolicyUpdate{987654, true});
  EXPECT_TRUE(Shows(policy.name));
  EXPECT_EQ(InPopup("equip")->Child(1)->Get<SpriteWidget>()->SpriteName(), "arrow_down3");
}

}  // namespace
}  // namespace kx
