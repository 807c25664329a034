/*
 * Plays through the life of a push: the server sends it, the banner shows it, the list keeps it by
 * groups, and a tap answers it or leads to its place. Server state is set up and read through
 * OnRole, while the client is driven by taps and read by the texts on screen, so between the two a
 * test has to wait for news or answers. Several tests break requests or hold back answers on
 * purpose, to see that the client keeps or drops a push correctly. The fixture builds on
 * SocialTest, which brings Monty, a second player.
 */
#include <gmock/gmock.h>

#include "config/client.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/room/PanelLobbyRoom.hpp"
#include "mail/PanelMessages.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/lobby/push.hpp"
#include "pushes/PanelPushMessages_Msg.hpp"
#include "pushes/PanelPushNotify.hpp"
#include "pushes/push_actions.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/rooms/rooms.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"
#include "tests/mail/social.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::push;
using namespace lobby::protocol::social;

struct PushesTest : SocialTest {
  // Goes through the server's own SendPush, so the push is stored and delivered like a real one,
  // unlike a reply pushed straight to the client.
  void Send(const server::Push& push) {
    OnRole([&](server::World& world, server::Role& me) { server::SendPush(world, me, push); });
  }
  // Waiting for the answers is part of opening, as the badges and entries depend on the list the
  // lobby sends.
  void OpenList() {
    PanelMessages::Open()->SelectTab(PanelMessages::Tab::PushMsg);
    WaitForAnswers();
  }
  /// Of a group's tab; empty while it has none.
  static std::string Badge(const std::string& group) {
    const auto label = Named(group)->Find("Badge")->Below<Label>();
    return label ? label->Text() : "";
  }
  // Builds an entry as the lobby would list it. The default params are an empty JSON object, so
  // such an entry names no battle and no sender.
  static LobbyPushInfo Info(PushMsgType type, const std::string& content, const std::string& params = "{}") {
    return {.type = static_cast<int32_t>(type), .paramObj = params, .content = content};
  }
};

// The number of kinds is pinned, so a new row in the table has to be counted here. A title that
// still starts with ## is a key that found no text.
TEST_F(PushesTest, AllKindsHaveTitlesAndIcons) {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TPushSwitch>();
  EXPECT_EQ(table.size(), 77u);
  for (const auto& kind : table) {
    const std::string title = GetPushTitle(static_cast<PushMsgType>(kind.id));
    EXPECT_FALSE(title.empty() || title.starts_with("##")) << kind.id;
    EXPECT_TRUE(SpriteWidget::Has(kind.icon.Stored())) << kind.id;
  }
  // A type without a group of its own falls into Other.
  EXPECT_EQ(GetMsgGroup(static_cast<PushMsgType>(65)), PushMsgGroup::Other);
  const auto proposal = [](auto params) {
    return GetPushTitle(Info(PushMsgType::PersonalDiplomaticRequest, "", params));
  };
  // The relation must be a number. Unknown members are ignored, but a number given as text or
  // broken JSON leads to an empty title and not to an exception.
  EXPECT_EQ(proposal(R"({"personalRelationType": 3, "unknown": []})"), "Offer of peace");
  EXPECT_EQ(proposal(R"({"personalRelationType": "3"})"), "");
  EXPECT_EQ(proposal("{broken"), "");
}

// Puts the longest likely names into the texts and checks that the banner's label can hold them. A
// single push opens the banner, and then its text is swapped, which spares a push and a wait for
// each of the texts.
TEST_F(PushesTest, NewsFromTheFrontFitOnTheBanner) {
  const std::string gun = "25-pounder field gun", tank = "M3 Stuart";
  const std::string place = "Little Merlwick", city = "Caldhaven", enemy = "Volunteer Corps";
  // A text made from words may be a part of another one, so the village is built first and then
  // passed in as a place.
  const kxio::Text village = server::Words("PUSH_VILLAGE", place);
  const kxio::Text news[] = {
      server::Words("PUSH_UNDER_ATTACK", village, enemy),
      server::Words("PUSH_TROOPS_ATTACKED", gun, enemy, place),
      server::Words("PUSH_AIR_ATTACK", "Bofors 40 mm", place),
      server::Words("PUSH_TROOP_LOST", gun, enemy, place),
      server::Words("PUSH_TROOPS_LOST", 12, enemy, place),
      server::Words("PUSH_CITY_TOO_STRONG", gun, city, 120, tank),
      server::Words("PUSH_ARMY_COMES", gun, place, "StormLancer", 120, tank),
      server::Words("PUSH_TROOP_WAITS", gun, place),
      server::Words("PUSH_TROOPS_WAIT", 12, place),
      server::Words("PUSH_STRUCK", "Rolling barrage", enemy, 12, place),
      server::Words("PUSH_PLACE_LOST", village, enemy),
      server::Words("PUSH_CAPTURE_BROKEN_OFF", place),
      server::Words("PUSH_TROOP_FORMED", gun, "Army base", place),
  };
  Send({.type = PushMsgType::CityLose, .content = "Sample"});
  ASSERT_TRUE(WaitFor("Sample"));
  // The label is looked up once and kept, since after the first swap it could no longer be found
  // by "Sample".
  const auto content = LabelOf("Sample");
  for (const kxio::Text& text : news) {
    content->SetText(text);
    // Gives the layout a moment to fit the new text before it is judged.
    Pass(0.1f);
    EXPECT_FALSE(content->IsCramped()) << content->Text();
  }
}

// Four pushes wait in line. The first leaves when its time is up, the next two are folded by hand,
// and the last is held down while the list is open.
TEST_F(PushesTest, ComeOnTheBannerOneAfterTheOther) {
  Send({.type = PushMsgType::GangGift, .content = server::Words("PUSH_FRIEND_AGREED", "[ff0000]Staff")});
  Send({.type = PushMsgType::BattleClose, .content = "Second"});
  Send({.type = PushMsgType::PersonalDiplomaticRequest, .content = server::Words("PUSH_PEACE_OFFERED", "Bea")});
  const auto offer = server::Words("PUSH_PEACE_OFFERED", "Ann");
  // The battle's name is sent as a key and the offer as a nested text, so the client has to
  // resolve both before the line reads as expected below.
  Send({.type = PushMsgType::GangMail, .content = server::Words("PUSH_FROM_BATTLE", "##BATTLE_GANNET_NAME", offer)});
  WaitForNews();
  ASSERT_TRUE(WaitFor("[ff0000]Staff is your friend now.")) << "names take no colours";
  // Stops half a second short of the change. The next step of one second then crosses it, so both
  // sides of the border are seen.
  Pass(PanelPushNotify::NOTIFY_MAX_STAY_TIME - 0.5f);
  EXPECT_FALSE(Shows("Second"));
  Pass(1);
  ASSERT_TRUE(Shows("Second"));
  // The hint where to answer belongs to offers, not to plain news like this one.
  EXPECT_FALSE(Shows(Localization::Get("PUSH_WHERE_TO_ANSWER")));
  Tap(Named("Fold"));
  ASSERT_TRUE(WaitFor("Bea offers you peace."));
  EXPECT_TRUE(Shows(Localization::Get("PUSH_WHERE_TO_ANSWER")));
  Picture("offer");
  Tap(Named("Fold"));
  ASSERT_TRUE(WaitFor("Gannet Strait: Ann offers you peace."));
  const auto banner = World::Current().First<PanelPushNotify>()->GetObject().FindDeep("Banner");
  OpenList();
  Pass(1);
  // The banner is pressed for its whole stay and still has to answer when it is let go. It leads
  // to the mail in the window that is already open, so the number of popups stays at 1.
  Hold(PixelsOf(*banner), PanelPushNotify::NOTIFY_MAX_STAY_TIME);
  EXPECT_TRUE(WaitFor("Your mailbox is empty"));
  EXPECT_EQ(UIManager::PopupNum(), 1);
}

// Lobby holds the spoils and Monty's request, which makes 2, and Affaris holds the three barracks.
// Leaving a tab is what marks its entries as read, so the open tab keeps its badge until another
// one is chosen.
TEST_F(PushesTest, AreListedByGroupsAndReadWhenTheirTabIsLeft) {
  WaitForNews();
  GameLobbyManager::ToggleSyncPool(false);  // with the next ones the list would be asked for at any time
  for (int i = 0; i < 3; ++i) Send({.type = PushMsgType::BuildComplete, .content = "The barracks stand."});
  Send({.type = PushMsgType::ReceiveSpoils, .content = "Your share of the spoils is in the depot."});
  MontyAsks<LobbyAddFriendByPushReq, lobby::protocol::common::LobbyRequestRes>({.targetRoleName = MyName()});
  OpenList();
  ASSERT_TRUE(WaitFor("Monty would like to be your friend."));
  Picture("pushes");
  EXPECT_EQ(Badge("Lobby"), "2");
  EXPECT_EQ(Badge("Affaris"), "3");
  EXPECT_FALSE(Shows("The barracks stand."));

  Send({.type = PushMsgType::GangGift, .content = "A gift"});
  // This list is asked for before the request is declined, but its answer comes afterwards. It may
  // still hold the request, which must not come back on screen.
  const uint32_t olderList = AskSlowly<LobbyPushInfoReq>("LobbyPushInfoReq");
  Tap("Decline");
  EXPECT_FALSE(Shows("Friend request"));
  ASSERT_TRUE(WaitForAnswerTo(olderList));
  EXPECT_FALSE(Shows("Friend request"));
  EXPECT_TRUE(Wait([] { return Badge("Gang") == "1"; })) << "the list that wasn't shown has called it new";
  Tap("Home front");
  EXPECT_TRUE(Shows("The barracks stand."));
  // Lobby has been left and is read, while Affaris has just been opened and still counts as new.
  EXPECT_EQ(Badge("Lobby"), "");
  EXPECT_EQ(Badge("Affaris"), "3");
  Tap("System");
  EXPECT_TRUE(Shows("Nothing to report."));
  // Something has to arrive in Monty's own list first, so that the check for friendship does not
  // run before the lobby has dealt with the answer.
  ASSERT_TRUE(Wait([&] { return !MontyAsks<LobbyPushInfoReq, LobbyPushInfoRep>({}).lobbyPushInfoList.IsEmpty(); }));
  EXPECT_FALSE(FriendsManager::IsInFriendList("Monty"));

  List<LobbyPushInfo> flood;
  for (int i = 0; i < 150; ++i) flood.Add(Info(PushMsgType::GangGift, "A gift"));
  // The same list serves twice. First it is whole and the badge stops at 99, then entries are
  // taken from its front until 2 are left and the badge shows the true number.
  for (const size_t count : {150, 2}) {
    while (flood.Size() > count) flood.RemoveAt(0);
    Push<LobbyPushInfoRep>({flood});
    WaitForAnswers();
    EXPECT_EQ(Badge("Gang"), count == 2 ? "2" : "99");
  }
}

// The friendship is made on the server while regular syncing is off, so at first the client does
// not know of it. Opening the list has to be enough to bring the friend list up to date.
TEST_F(PushesTest, TellOfFriendsAlsoWhenTheyAreListedBeforeTheyComeAsNew) {
  WaitForNews();
  GameLobbyManager::ToggleSyncPool(false);
  OnRole([&](server::World& world, server::Role& me) {
    server::Session session{world, me};
    server::Obey(session, "befriend Monty");
  });
  Send({.type = PushMsgType::AgreeFriend, .content = "Monty is your friend now."});
  EXPECT_FALSE(FriendsManager::IsInFriendList("Monty"));
  OpenList();
  EXPECT_TRUE(Wait([] { return FriendsManager::IsInFriendList("Monty"); }));
}

// With the mail in front, the new push must not be marked as listed on the server. Otherwise it
// would have lost its badge by the time its tab is opened.
TEST_F(PushesTest, ThatComeWhileAnotherPageIsSeenStayNew) {
  OpenList();
  World::Current().First<PanelMessages>()->SelectTab(PanelMessages::Tab::Mail);
  Send({.type = PushMsgType::GangGift, .content = "A gift"});
  WaitForNews();
  WaitForAnswers();
  // Looks at the server's record itself, since the screen could not tell whether the push has been
  // listed too early.
  OnRole([](auto&, server::Role& me) { EXPECT_FALSE(me.State<server::Pushes>().kept.Last().isListed); });
  World::Current().First<PanelMessages>()->SelectTab(PanelMessages::Tab::PushMsg);
  EXPECT_TRUE(Wait([] { return Badge("Gang") == "1"; }));
}

// Covers two ends of an application. A refusal by the lobby must leave the entry in place, so that
// it can be answered again, and an answer given elsewhere must take it from the banner's line.
TEST_F(PushesTest, StayWhenTheLobbyRefusesTheAnswerAndGoWhenItWasGivenElsewhere) {
  const auto apply = [this](const char* name) {
    Send({.type = PushMsgType::ApplyForGang, .content = name, .params = {.fromRoleId = monty->roleId}});
  };
  apply("Monty wants to join.");
  OpenList();
  ASSERT_TRUE(WaitFor("Monty wants to join."));
  OpenList();  // a second window, as after a look at a gift
  // One of the two windows is closed again, and the one left has to handle the tap and the error
  // by itself.
  UIManager::RemovePopupPanel();
  server->Break("LobbyGangApplyHandleReq", {.code = server::AllianceCode::Full});
  Tap("Accept");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::AllianceCode::Full)));
  ASSERT_TRUE(WaitFor("Monty wants to join."));

  // This one takes the banner, so the application behind it is still waiting when it is withdrawn.
  Send({.type = PushMsgType::BattleClose, .content = "First"});
  apply("Again");
  WaitForNews();
  ASSERT_TRUE(WaitFor("First"));
  PanelPushNotify::WithdrawApplication(monty->roleId);
  Pass(2 * PanelPushNotify::NOTIFY_MAX_STAY_TIME);
  EXPECT_FALSE(World::Current().First<PanelPushNotify>()->GetObject().FindDeep("Banner")->IsActive());
}

// Two hosts invite into rooms for the same battlefield, so the client has to go by the invitation
// and not by the battlefield. A failed join keeps the invitation, while a lost answer to the reply
// must not stop the way into the room.
TEST_F(PushesTest, LeadIntoTheRoomOfWhoHasCalledAndStandUntilHeIsIn) {
  using namespace lobby::protocol::battle;
  server::Player ann(*server);
  ann.SignIn("D@ann");
  int64_t room = 0;
  for (const auto& [host, name] : {std::pair{&ann, "Ann"}, {&*monty, "Monty"}}) {
    OnRole([&](server::World& world, server::Role& me) {
      // The invitation shows this name, and it is how the entry is found further down.
      world.GetRole(host->roleId).name = name;
      server::Session session{world, me};
      server::Obey(session, std::string("befriend ") + name);
    });
    const kxio::Text& session = host->role.sessionId;
    // Each round overwrites the id, so after the loop it is that of Monty, who comes last.
    room = host->Ask<LobbyCreateRoomReq, LobbyCreateRoomRep>({.sessionId = session, .battlePrototypeId = GANNET_STRAIT})
               .roomId;
    host->Ask<LobbyRoomInviteReq, lobby::protocol::common::LobbyRequestRes>(
        {.sessionId = session, .targetRoleId = GameLobbyManager::EnterBattleData.roleId, .roomId = room});
  }
  OpenList();
  const auto accept = [this](const std::string& host) {
    const std::string call = host + " invites you into the room for Gannet Strait.";
    ASSERT_TRUE(WaitFor(call));
    // Both invitations have the same buttons. The way goes from the text up to its own entry and
    // then to the last button in it, so the other host's is not hit.
    Tap(&LabelOf(call)->GetObject().Above<PanelPushMessages_Msg>()->GetObject().AllBelow<Button>().back()->GetObject());
  };
  server->Break("LobbyJoinRoomReq", {.code = server::RoomCode::Full});
  accept("Ann");
  ASSERT_TRUE(WaitFor(Localization::GetErrMsg(server::RoomCode::Full)));
  ASSERT_TRUE(WaitFor("Ann invites you into the room for Gannet Strait."));
  // Lifts the failure set for joining before the next one is set up, or the second try would be
  // refused as well.
  server->Mend();
  server->Break("LobbyPushReplyReq", {.loss = server::Trouble::Loss::Answer});  // which needs none
  accept("Monty");
  ASSERT_TRUE(WaitLong([] { return PanelLobbyRoom::IsInRoom(); }));
  EXPECT_EQ(PanelLobbyRoom::Instance()->RoomId(), room) << "not Ann's, which is for the same battlefield";
}

// The switch concerns the banner, and it has a page of its own beside the one for the time away,
// where this kind is not offered.
TEST_F(PushesTest, OfAKindThatIsSwitchedOffGetNoBanner) {
  OpenList();
  Tap("Settings");
  ASSERT_TRUE(WaitFor("Battle news"));
  Tap(&LabelOf("Battle news")->GetObject().Parent()->Below<Toggle>()->GetObject());
  Picture("push_settings");
  Tap("While away");
  EXPECT_FALSE(Shows("Battle news"));
  Tap(Named("Close"));
  // The setting has to be on the server before the pushes are sent, or the first one could still
  // get its banner.
  ASSERT_TRUE(Wait([&] {
    bool isOff = false;
    OnRole([&](auto&, server::Role& me) { isOff = me.State<server::Pushes>().withoutBanner.Size() == 1; });
    return isOff;
  }));

  Send({.type = PushMsgType::BattleUpdated, .content = "Unwanted"});
  Send({.type = PushMsgType::BattleClose, .content = "Wanted"});
  WaitForNews();
  // The unwanted push was sent first, so if it had a banner it would come first. Waiting for
  // either text lets the next check catch that.
  ASSERT_TRUE(Wait([] { return Shows("Unwanted") || Shows("Wanted"); }));
  EXPECT_FALSE(Shows("Unwanted"));
}

TEST_F(PushesTest, InABattleLeadToItsPlacesButNotToTheLobby) {
  ASSERT_TRUE(EnterBattle());
  const int32_t battle = GameLobbyManager::EnterBattleData.id;
  const Vec3 place = Capital() + Vec3{200, 0, 0};
  Send({.type = PushMsgType::BuildUnderAttack,
        .content = "The mill is under fire.",
        .params = {.battlePrototypeId = GANNET_STRAIT, .battleInstanceId = battle},
        .place = {place.x, place.z}});
  ASSERT_TRUE(WaitLong([] { return Shows("The mill is under fire."); }));
  Pass(1);
  Picture("push_in_battle");
  Tap("The mill is under fire.");
  // The tap has to bring the place to the middle of the view, with 5 pixels of tolerance. The
  // second place lies on the other side of the capital, so the view must really move again.
  EXPECT_TRUE(Wait([&] { return std::abs(PixelsOf(place).x - 640) < 5; }));

  // From a personal battle, of which the alliance's window in the lobby knows nothing.
  const Vec3 city = Capital() - Vec3{200, 0, 0};
  Send({.type = PushMsgType::ReinforceApply,
        .content = "Boris asks for fuel.",
        .params = {.battlePrototypeId = GANNET_STRAIT, .battleInstanceId = battle},
        .place = {city.x, city.z}});
  ASSERT_TRUE(WaitLong([] { return Shows("Boris asks for fuel."); }));
  Pass(1);
  Tap("Boris asks for fuel.");
  EXPECT_TRUE(Wait([&] { return std::abs(PixelsOf(city).x - 640) < 5; }));

  OpenList();
  // The list is pushed by hand, with entries that name no battle. The client therefore has to
  // treat the attack as one from elsewhere.
  Push<LobbyPushInfoRep>({{Info(PushMsgType::BeInvitedToRoom, "Join us"), Info(PushMsgType::ArmyUnderAttack, "Far")}});
  Tap("Headquarters");
  Tap("Accept");
  // The invitation is refused with a hint and stays in the list for later.
  EXPECT_TRUE(WaitFor("Go back to headquarters for this.") && Shows("Join us"));
  Tap("Front");
  Tap(Named("Look"));
  EXPECT_TRUE(WaitFor("This happened in another battle."));
  EXPECT_FALSE(UIManager::Popuping());
}

// Covers three stages at the end of a battle: one push on the banner, one waiting behind it and
// one still on its way. None of them may appear over the report.
TEST_F(PushesTest, OfABattleDoNotCoverItsResult) {
  ASSERT_TRUE(EnterBattle());
  const server::PushParams battle{.battlePrototypeId = GANNET_STRAIT,
                                  .battleInstanceId = GameLobbyManager::EnterBattleData.id};
  for (const char* text : {"First", "Second"})
    Send({.type = PushMsgType::ArmyUnderAttack, .content = text, .params = battle});
  ASSERT_TRUE(WaitLong([] { return Shows("First"); }));
  // The last push and the end of the battle happen in one step on the server, so the client cannot
  // have received the push before the battle is over.
  OnRole([&](server::World& world, server::Role& me) {
    server::SendPush(world, me, {.type = PushMsgType::ArmyUnderAttack, .content = "Last", .params = battle});
    world.battles.begin()->second->End();
  });
  ASSERT_TRUE(WaitFor("Battle report"));
  constexpr int NEXT_NEWS = 25;  // seconds until the last ones have come from the lobby
  // Looks once a second and not just at the end, as a banner that came and went in between would
  // be missed.
  for (int waited = 0; waited < NEXT_NEWS; ++waited) {
    Pass(1);
    EXPECT_FALSE(Shows("First") || Shows("Second") || Shows("Last"));
  }
}

}  // namespace
}  // namespace kx
