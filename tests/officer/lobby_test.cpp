/*
 * Follows a player through the officers' windows of the lobby, from hiring to equipment and
 * training. OnRole changes the role or the world directly on the server, while taps go through the
 * client. The client may notice such a change later, so the waits between the steps belong to the
 * order and can't be dropped. Clocks are moved forward to let an offer end and a drill of thirty
 * minutes finish within a test.
 */
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/kinds.hpp"
#include "config/officer.hpp"
#include "mission/lobby/mission_shortcuts.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/staff/PanelOfficer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/officers/officers.hpp"
#include "tests/app/client.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

struct LobbyOfficersTest : ClientTest {
  static Ref<Object> OnTop(const char* name) { return UIManager::TopPopup()->FindDeep(name); }
  // Looks at the top window alone, so the same text in a window beneath it doesn't count.
  static bool TopShows(const std::string& text) { return std::ranges::count(ShownTexts(UIManager::TopPopup()), text); }
  void Close() { Tap(OnTop("Close")); }
  void OpenOfficers() {
    Tap("Officers");
    Wait([] { return Shows("Colonel Pemberton") && Shows("CNY 6.99") && !UIManager::IsWaiting(); });
  }
  // The level is set on the server first; the wait ends when the client's own copy agrees, so
  // callers can rely on it on both sides.
  void Promote(int32_t level) {
    OnRole([&](server::World&, server::Role& role) { role.level = level; });
    GameUtils::SynPlayerGem();
    Wait([&] { return GameLobbyManager::RoleData.level == level; });
  }
};

TEST_F(LobbyOfficersTest, StaffIsHiredForGoodsDiamondsAndMoney) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World& world, server::Role& role) { server::Grant(world, role, {{Good::TRAINING_BOOK, 17}}); });
  OpenOfficers();
  EXPECT_FALSE(Shows("On duty"));
  Picture("officers_lobby");

  ScrollTo("Captain MacRae");
  Tap("Captain MacRae");
  ASSERT_TRUE(WaitFor("Lv.10 Max"));
  EXPECT_TRUE(Shows("+2%") && Shows("(+18%)"));
  Picture("officer_for_hire");
  Tap(OnTop("btBuy1"));
  ASSERT_TRUE(WaitFor("Reporting for duty"));
  Picture("officer_hired");
  Tap("Welcome aboard");
  EXPECT_TRUE(TopShows("17")) << "he was paid in diamonds";
  ASSERT_TRUE(WaitFor("0/100"));
  EXPECT_TRUE(Wait([] { return TopShows("300"); }));
  Picture("officer_owned");
  Close();

  ScrollTo("Air Marshal Ashdown");
  Tap("Air Marshal Ashdown");
  // The window before showed 300 left, which is less than this price, so no welcome follows.
  Tap(OnTop("btBuy1"));  // 500
  Tap("OK");
  EXPECT_FALSE(Shows("Reporting for duty"));
  Close();

  ScrollTo("Marshal Duval");
  Tap("Marshal Duval");
  Picture("officer_for_money");
  Tap(OnTop("btBuy3"));
  ASSERT_TRUE(WaitLong([] { return Shows("Reporting for duty"); }));
  Tap("Continue");  // to a higher VIP level
  Tap("Welcome aboard");
  ASSERT_TRUE(WaitFor("0/180"));
  Close();
  // MacRae and Duval; the hire of Ashdown was refused.
  OnRole([](server::World&, server::Role& role) { EXPECT_EQ(2u, role.State<server::OwnedOfficers>().byId.Size()); });

  // An offer that ends leaves the list.
  ResourceLoader::ConfigSets().GetConfig<path::TOfficerInfoNew>().GetToEdit(101)->endTime =
      FormatDate(GameLobbyManager::ServerDateTimeNow() + 600 * TICKS_PER_SECOND, "yyyy-MM-dd HH:mm:ss");
  // The table was changed behind the window's back, so the list must be updated before it can show
  // that the offer ends.
  UIManager::TopPopup()->Below<PanelOfficer>()->UpdateView();
  ScrollTo("Colonel Pemberton");
  EXPECT_TRUE(Shows("Leaves in"));
  Picture("officers_ending");
  EXPECT_TRUE(Wait([] {
    // In milliseconds, one second more than the 600 seconds that the offer had left.
    GameLobbyManager::SetServerTime(GameLobbyManager::ServerTime() + 601'000);  // each time: a poll sets it back
    return !Shows("Colonel Pemberton");
  }));
}

TEST_F(LobbyOfficersTest, CommandersJoinAreEquippedAndTrain) {
  ASSERT_TRUE(EnterLobby());
  OnRole([](server::World& world, server::Role& role) { server::Grant(world, role, {{Good::PISTOL, 1}}); });
  OpenOfficers();
  Tap("Training");
  ASSERT_TRUE(WaitFor("Training opens at level 2. Yours rises when a battle ends."));
  Close();

  Promote(3);
  ASSERT_TRUE(WaitLong(GameLobbyOfficerManager::HaveNewOfficer));
  OpenOfficers();
  // Searches from the panel at each call, since the entry may not be there yet when the window
  // opens.
  const auto first = [] {
    return World::Current().First<PanelOfficer>()->GetObject().Parent()->FindDeep("commanders")->FindDeep("0");
  };
  ASSERT_TRUE(Wait([&] { return bool(first()); }));
  Tap(first());
  ASSERT_TRUE(WaitFor("Rosa Adler"));
  EXPECT_TRUE(Shows("220"));
  Picture("commander");
  Tap(OnTop("slots")->Find("0"));
  ASSERT_TRUE(WaitFor("X1"));
  Picture("commander_equipment");
  // The pistol disappears on the server while the window still offers it, so the first Equip is
  // refused.
  OnRole([](server::World& world, server::Role& role) { server::Spend(world, role, {{Good::PISTOL, 1}}); });
  Tap("Equip");
  ASSERT_TRUE(WaitFor("You don't have the items that this takes."));
  OnRole([](server::World& world, server::Role& role) { server::Grant(world, role, {{Good::PISTOL, 1}}); });
  Tap("Equip");  // a refusal leaves the window as it was
  // The pistol raises the 220 from before by 10.
  ASSERT_TRUE(WaitFor("230"));
  EXPECT_TRUE(Shows("+2%")) << "the pistol's";
  Picture("commander_equipped");
  // A piece that is worn no longer counts as stock.
  EXPECT_EQ(0, GameLobbyOfficerManager::GetEquipmentNum(Good::PISTOL));
  Close();
  Close();
  EXPECT_TRUE(Wait([] { return !GameLobbyOfficerManager::HaveNewOfficer(); }));

  FollowShortcut({.Type = MissionTargetType::TrainTimes});
  ASSERT_TRUE(WaitFor("30m0s"));
  const auto parade = OnTop("drills")->Find("0");
  const auto button = parade->FindDeep("action");
  Tap(button);
  Tap("Start anyway");
  ASSERT_TRUE(WaitFor("Choose at least one officer first."));

  Tap(&parade->FindDeep("places")->Below<TouchArea>()->GetObject());
  Tap("Axel Strom");
  Tap("Choose the best");
  Tap("Hugh Tennant");  // there is no third place
  EXPECT_TRUE(TopShows("2/2"));
  Picture("training_choice");
  Tap("Confirm");
  ASSERT_TRUE(WaitFor("330"));
  Picture("training_ready");
  // The drill starts on the server but the client doesn't hear of it. Confirming the box must lead
  // to the running drill and not to an error.
  server->Break("LobbyDrillStartReq", {.isSilent = true});
  Tap(button);
  WaitForBox();
  Tap(Localization::Get("MESSAGEBOX_YES"));
  ASSERT_TRUE(WaitFor("Under way")) << "it has begun, though the answer was lost";
  Picture("training_under_way");

  // The last seconds run out on the screen.
  Close();
  // Leaves about five of the 1800 seconds. The window is closed during this jump and open during
  // the next one, which uses up the rest.
  OnRole([](server::World& world, server::Role&) { world.Skip(30 * server::MINUTE - 5 * server::SECOND); });
  FollowShortcut({.Type = MissionTargetType::TrainTimes});
  ASSERT_TRUE(WaitFor("Parade ground"));
  OnRole([](server::World& world, server::Role&) { world.Skip(5 * server::SECOND); });
  ASSERT_TRUE(WaitLong([] { return Shows("Collect"); }));
  Picture("training_done");
  // Read before collecting, or the reward would already be part of it.
  const int32_t gold = GameLobbyManager::RoleData.money;
  Tap("Collect");
  ASSERT_TRUE(WaitFor("Training complete"));
  Picture("training_reward");
  EXPECT_TRUE(Wait([&] { return GameLobbyManager::RoleData.money > gold + 50; }));
  Tap("OK");
  // With the reward collected, the full time is shown again, as before the first start.
  EXPECT_TRUE(WaitFor("30m0s"));
}

}  // namespace
}  // namespace kx
