/*
 * Drives the window in which a player chooses his portrait, against a server that stores the
 * choice. `Open` fills the window with a starting head and a number of achievement points, `Drag`
 * moves the row, and the save button takes whichever head is in the middle. A choice that is
 * allowed goes two ways: the opener hears of it through `taken` at once, while the server stores
 * it later, so `HeadAtServer` is polled with `Wait`. A locked head gives a message instead and
 * leaves the window open.
 */
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/officer.hpp"
#include "lobby/role/PanelChangCharacterIcon.hpp"
#include "server/lobby/deeds.hpp"
#include "server/world.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct HeadTest : OnlineTest {
  void Open(const std::string& head, int32_t points) {
    OpenPopup<PanelChangCharacterIcon>()->Init(head, points,
                                               {nullptr, [this](const std::string& id) { taken.push_back(id); }});
    WaitForAnswers();
    Settle();
  }
  void Settle() { Pass(2); }
  std::string HeadAtServer() {
    std::string head;
    server.Visit([&](server::World& world) { head = world.roles.at(player.roleId).headId.Stored(); });
    return head;
  }
  /// Drags the row by so many heads.
  void Drag(float heads) {
    // One head is 188 * 720 / 768 = 176.25 pixels wide on the screen, so `Drag(2)` pulls 352.5
    // pixels to the left. A negative number pulls to the right.
    const Vec2 from = PixelsOf(*ui->_anchorCenter->FindDeep("Frame")), to = from - Vec2{heads * 188 * 720 / 768, 0};
    Down(from);
    for (int i = 1; i <= 10; ++i) Move(Lerp(from, to, static_cast<float>(i) / 10));
    Frame(3);
    Up(to);
    Settle();
  }

  std::vector<std::string> taken;  ///< that the opener was told
};

TEST_F(HeadTest, TakesTheHeadInTheMiddle) {
  Open("role_icon_3", 150);
  Picture("heads");
  EXPECT_TRUE(Shows("Sergeant Lund") && Shows("3 / 12"));
  Drag(2);
  EXPECT_TRUE(Shows("Major Varga"));
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_THAT(taken, ElementsAre("role_icon_5"));
  EXPECT_TRUE(Wait([&] { return HeadAtServer() == "role_icon_5"; }));
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

TEST_F(HeadTest, KeepsLockedOnesForThoseWhoHaveAchievedMore) {
  constexpr int32_t BUILDER = 3;
  server.Visit([&](server::World& world) { Count(world, world.roles.at(player.roleId), server::Deed::Build, {100}); });
  int32_t points = 0;
  // Each request collects one step of the same achievement. Only the total from the last answer
  // matters, as it includes the steps before.
  for (int step = 0; step < 3; ++step) {
    points = player
                 .Ask<server::LobbyAchievementReceiveReq, server::LobbyAchievementReceiveRep>(
                     {.sessionId = player.role.sessionId, .achievementId = BUILDER})
                 .achievementPoints;
  }
  Open("role_icon_11", points);
  Picture("heads_locked");
  EXPECT_TRUE(Shows("General Ossian") && Shows("400"));
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_TRUE(Shows(Text("CharacterHeadPanel_MSG")));
  EXPECT_EQ(HeadAtServer(), "role_icon_1");
  // One head back needs 100 points instead of 400, which the collected steps cover.
  Drag(-1);
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_TRUE(Wait([&] { return HeadAtServer() == "role_icon_10"; })) << "that one took 100 points";
}

TEST_F(HeadTest, BorrowsTheFacesOfOfficers) {
  Open("officer_2_b", 0);
  Picture("heads_officers");
  EXPECT_TRUE(Shows("Hugh Tennant") && Shows("2 / 8"));
  Drag(1);
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_TRUE(Shows(Text("CharacterHeadPanel_MSG"))) << "Danylo Koval has better things to do";
  Drag(3);
  // The drags add up from the second head: 2 + 1 + 3 + 2 = 8, the last of the eight.
  Drag(2);
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_THAT(taken, ElementsAre("officer_8_b"));
  EXPECT_TRUE(Wait([&] { return HeadAtServer() == "officer_8_b"; }));
}

TEST_F(HeadTest, BorrowsMoreFacesOnceMoreOfficersServe) {
  // At this level the third officer can be chosen; for the role as it starts, the test above is
  // refused the same face.
  server.Visit([&](server::World& world) { world.roles.at(player.roleId).level = 11; });
  Open("officer_3_b", 0);
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_THAT(taken, ElementsAre("officer_3_b"));
}

TEST_F(HeadTest, SaysWhenThereAreNoOfficers) {
  server.Visit([](server::World& world) { world.tables.GetConfig<path::TOfficer>().officerMap.Clear(); });
  Open("role_icon_2", 0);
  Tap(Text("SELECT_USER_ICON_OFFICERS"));
  Picture("heads_none");
  EXPECT_TRUE(Shows(Text("SELECT_USER_ICON_NO_OFFICERS")));
  Tap(Text("OFFICER_RECURIT"));
  Tap(Text("SELECT_USER_ICON_OWN"));
  Settle();
  EXPECT_TRUE(Shows("Lieutenant Okoro")) << "the other page keeps its head";
  EXPECT_THAT(taken, IsEmpty());
}

TEST_F(HeadTest, WaitsForNoAnswer) {
  // The server never answers here, yet the opener is told and the window closes.
  server.Break("LobbySaveHeadReq", {.isSilent = true});
  Open("role_icon_2", 0);
  Tap(Text("SELECT_USER_ICON_SAVE_BTN"));
  EXPECT_THAT(taken, ElementsAre("role_icon_2"));
  EXPECT_FALSE(UIManager::IsWaiting());
  EXPECT_EQ(UIManager::PopupNum(), 0);
}

}  // namespace
}  // namespace kx
