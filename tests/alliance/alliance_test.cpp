// The lobby's alliance as players go through it.

#include <gmock/gmock.h>

#include "alliance/GangEntryManager.hpp"
#include "alliance/GangSceneManager.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/base/GangSceneCamera.hpp"
#include "alliance/widgets/BadgeRow.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "resources/Localization.hpp"
#include "server/lobby/alliances/alliances.hpp"
#include "tests/alliance/windows.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::gang;
using server::Alliance;
using server::AllianceCode;

// Plays one alliance from two sides: the windows of the client, and the server's world through
// WithAlliance and Found. The member id ties them together, so it has to be set, by Found or from
// MyGang(), before WithAlliance is used.
struct AllianceTest : AllianceWindowsTest {
  // Ten frames go by first, so that a window just opened or changed is drawn as it will stay.
  void Shot(const std::string& name) {
    Frame(10);
    Picture("alliance_" + name);
  }
  // The default argument is evaluated where the test calls this, so a failed wait can name the
  // test's line and not this one.
  bool WaitForRefusal(int32_t code, Caller caller = Caller::current()) {
    return WaitFor(Localization::GetErrMsg(code), caller);
  }
  // Moves the server's clock and lets the server act at once on what has become due. The client's
  // own time doesn't move; a test that needs that lets frames pass.
  void Skip(int64_t time) {
    server->Visit([&](server::World& world) {
      world.clock.Jump(time);
      world.Step();
    });
  }
  // The reference is good during the visit only. FindAlliance's result is used without a check, so
  // the alliance must still exist.
  template <class Visit>
  void WithAlliance(const Visit& visit) {
    server->Visit([&](server::World& world) { visit(world, *server::FindAlliance(world, id)); });
  }
  /// "Otters", behind the client's back.
  void Found(int64_t chief, int64_t member = 0) {
    // A member of 0 leaves the chief alone. The client takes no part in this, so a test that needs
    // MyGang() soon afterwards calls RequestSynRoleInfo and waits for the id to arrive.
    server->Visit([&](server::World& world) {
      Alliance& alliance = server::FoundAlliance(world, world.GetRole(chief), "Otters", "gang_Badge_1002");
      if (member) server::AddMember(world, alliance, world.GetRole(member));
      id = alliance.id;
    });
  }
  // Ends when no answer is outstanding, so a test can go on without a late one from the opening
  // changing the window under it.
  void OpenOwn() {
    Press("Alliance");
    WaitFor("Key facts");
    WaitFor("Otters");
    WaitForAnswers();
  }
  static int64_t Me() { return GameLobbyManager::EnterBattleData.roleId; }
  // The tests take 0 or less to mean that the player is in no alliance.
  static int64_t MyGang() { return GameLobbyManager::EnterBattleData.gangId; }
  /// No pushes from here on: their banners would cover the windows' tabs.
  void Quieten() { UIManager::Instance()->GetObject().FindDeep("panelPushNotify(Clone)")->Destroy(); }

  int64_t id = 0;
};

TEST_F(AllianceTest, IsFoundedAndGetsItsBadgeNoticeAndRule) {
  Press("Alliance");
  ASSERT_TRUE(WaitFor("Found your own"));
  Shot("offer");
  Press("Found your own");
  ASSERT_TRUE(WaitFor("200"));
  // There is no name yet, so this leads to a box and founds nothing. Its OK puts the cursor in the
  // name field, which is why Type needs no tap.
  Press("Found the alliance");
  Press("OK");
  Type("Otters");  // the field has the cursor now
  // This step is where the leastHonour of 1 checked further down comes from; RuleRight changes the
  // rule alone.
  PressNamed("LevelRight");
  Shot("found");
  Press("Found the alliance");
  Press("OK");
  ASSERT_TRUE(WaitFor("Nobody has written a notice yet."));
  id = MyGang();
  // The price shown was 200, so 300 left means that 500 were there before.
  EXPECT_TRUE(Wait([] { return GameLobbyManager::RoleData.gem == 300; }));

  PressNamed("EditNotice");
  const auto notice = World::Current().First<PanelGangMessageBox>()->InputAffiche();
  // One character more than the field takes. The first OK cuts the text to 150 and keeps the box
  // open, and the notice goes out with a later OK.
  notice->SetText(std::string(151, 'w'));
  Press("OK");
  EXPECT_EQ(notice->Text().size(), 150u) << "cut, and not sent";
  // Starts with what could be read as a colour tag; Verbatim expects it on the page just as it was
  // written.
  notice->SetText("[ff0000]Hold the river");
  Shot("notice");
  Press("OK");
  EXPECT_TRUE(WaitFor(Verbatim("[ff0000]Hold the river")));

  PressNamed("EditBadge");
  const auto badges = World::Current().First<BadgeRow>();
  const auto choose = [&](const char* cell) { Tap(badges->GetObject().FindDeep(cell)); };
  choose("2");
  Pass(1);
  choose("4");
  Pass(1);
  Shot("badge");
  Press("Save");
  // The server refuses cell 4, and the window stays open with the old badge in force. Cell 3 can
  // then be saved, and it is the gang_Badge_1004 that the server is asked for below.
  EXPECT_TRUE(WaitForRefusal(AllianceCode::BadgeLocked));
  choose("3");
  Press("Save");
  Press("Joining");
  EXPECT_TRUE(Shows("At once") && Shows("Unproven"));
  PressNamed("RuleRight");
  Shot("rule");
  Press("Save");
  Press("Privacy");
  PressNamed("1");
  Shot("privacy");
  Press("Save");
  Shot("own");
  // Looks at the server and not at the windows, since a window could show a choice that was never
  // stored.
  WithAlliance([](server::World&, Alliance& alliance) {
    EXPECT_EQ(alliance.badge.Stored(), "gang_Badge_1004");
    EXPECT_EQ(alliance.rule, Alliance::BY_APPROVAL);
    EXPECT_EQ(alliance.leastHonour, 1);
    EXPECT_TRUE(alliance.Chief().isAnonymous);
  });

  // Disbanding can be taken back until its time is over.
  Press("Leave alliance");
  Press("OK");
  ASSERT_TRUE(Wait([] { return !PanelLobbyManageGang::IsOpened(); }));
  WaitForAnswers();
  Press("Alliance");
  ASSERT_TRUE(WaitFor("Stop disbanding"));
  Shot("disbanding");
  Press("Stop disbanding");
  ASSERT_TRUE(WaitFor("Leave alliance"));
  Press("Leave alliance");
  Press("OK");
  ASSERT_TRUE(Wait([] { return !PanelLobbyManageGang::IsOpened(); }));
  // The first disbanding was stopped, so the hour counts for the second one. When it is over the
  // server dissolves the alliance, and the client hears of it by the news.
  Skip(server::HOUR);
  WaitForNews();
  EXPECT_TRUE(Wait([] { return !PanelLobbyManageGang::IsOpened() && MyGang() <= 0; }));
}

TEST_F(AllianceTest, WhoIsDismissedInTheBaseIsLedOutWithoutATap) {
  Found(monty->roleId, Me());
  OpenOwn();
  Press("Base");
  // The technology window and the study's box now lie over the base. The dismissal has to clear
  // both and leave the base as well, after a single OK.
  OpenPopup("panelGangTechTree");
  Press("Common cause");
  ASSERT_TRUE(WaitFor("Study"));
  // The extra parentheses keep the macro from taking the comma between the template arguments for
  // one of its own.
  EXPECT_EQ((MontyAsks<LobbyKickGangMemberReq, LobbyKickGangMemberRep>({.targetId = Me()}).retCode), 0);
  WaitForNews();
  ASSERT_TRUE(WaitFor("You are no longer a member of your alliance."));
  Press("OK");
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping() && !GangSceneManager::Instance()->IsEntered(); }));
}

TEST_F(AllianceTest, AnApplicantStaysOutsideUntilHeIsAdmittedAndWaitsAfterLeaving) {
  Quieten();
  Found(monty->roleId);
  // With this rule "Apply" leaves an application behind; RedLancers, further down, takes the
  // player in at once.
  WithAlliance([](server::World&, Alliance& alliance) { alliance.rule = Alliance::BY_APPROVAL; });
  Press("Alliance");
  Press("Find an alliance");
  ASSERT_TRUE(WaitFor("NorthernStar"));
  EXPECT_FALSE(Shows("Ironsides")) << "is full";
  Shot("list");
  Press("NorthernStar");
  Shot("stranger");
  PressNamed("bt2GangMember");
  Shot("stranger_members");
  Press("Apply");
  EXPECT_TRUE(WaitForRefusal(AllianceCode::HonourTooLow));
  PressNamed("Close");

  PressNamed("Search");
  Type("otter");
  Press("Search");
  Press("Otters");
  Press("Apply");
  ASSERT_TRUE(WaitFor("NorthernStar")) << "the list is there again";
  Press("Applied to");
  ASSERT_TRUE(WaitFor("Applied"));
  WaitForAnswers();
  // Applying makes nobody a member: the id stays empty and the alliance's own window stays shut
  // until the chief has agreed.
  EXPECT_LE(MyGang(), 0);
  EXPECT_FALSE(PanelLobbyManageGang::IsOpened());
  Press("Otters");
  EXPECT_FALSE(Shows("Apply")) << "once is enough";
  PressNamed("Close");
  PressNamed("Close");

  EXPECT_EQ((MontyAsks<LobbyGangApplyHandleReq, LobbyGangApplyHandleRep>({.targetId = Me()}).retCode), 0);
  Press("Alliance");
  ASSERT_TRUE(WaitFor("You are a member of an alliance now. Welcome!"));
  Press("OK");
  ASSERT_TRUE(WaitFor("Key facts"));
  Press("Joining");
  PressNamed("RuleLeft");
  Press("Save");
  // A plain member can turn the rule in the window, but the server refuses to save it. Opening the
  // window anew must show the rule in force, not the one he tried.
  EXPECT_TRUE(WaitForRefusal(AllianceCode::NoRight));
  PressNamed("Close");
  Press("Joining");
  EXPECT_TRUE(Shows("By approval")) << "a refused rule isn't kept";
  PressNamed("Close");

  Press("Leave alliance");
  Press("OK");
  Press("Alliance");
  ASSERT_TRUE(Wait([] { return !PanelJoinGangMessageBox::showJoinGang && Shows("Find an alliance"); }));
  EXPECT_FALSE(Named("bt1")->Get<Button>()->IsEnabled());
  Shot("cool_down");
  Skip(server::HOUR);
  // Skip has moved the server alone, so the client's own countdown still has to run. From 0 to 600
  // in steps of ten this makes 61 frames, or 610 seconds.
  for (int second = 0; second <= 600; second += 10) Frame(1, 10);
  ASSERT_TRUE(WaitLong([] { return Named("bt1")->Get<Button>()->IsEnabled(); }));
  Press("Find an alliance");
  PressNamed("Search");
  Type("ironsides");
  Press("Search");
  EXPECT_TRUE(WaitFor("Ironsides")) << "though it is full";
  Press("Recommended");
  Press("Show others");
  Press("Show others");  // the first ones again
  Press("RedLancers");
  Press("Apply");
  // Joining closes the list and the stranger's window and leaves the player's own alliance as the
  // one popup.
  ASSERT_TRUE(Wait([] { return PanelLobbyManageGang::IsOpened() && UIManager::PopupNum() == 1; }));
  WaitForAnswers();
  PressNamed("bt2GangMember");
  Shot("members");
}

TEST_F(AllianceTest, WhoIsRefusedOrDismissedStaysAwayWhenAnOlderListComesLate) {
  Quieten();
  server::Player other{*server};
  other.SignIn("D@other");
  Found(Me(), other.roleId);
  WithAlliance([](server::World&, Alliance& alliance) { alliance.rule = Alliance::BY_APPROVAL; });
  MontyAsks<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.gangId = id});
  OpenOwn();
  Press("Applications");
  ASSERT_TRUE(WaitFor("Monty"));
  // Asks for the list while Monty is still on it, but the answer arrives after he has been
  // refused. The page must not put him back when it comes.
  const uint32_t applications = AskSlowly<LobbyGangApprovalInfoReq>("LobbyGangApprovalInfoReq");
  Press("Refuse");
  ASSERT_TRUE(WaitFor(Localization::Get("GANG_NO_APPLICATIONS")));
  ASSERT_TRUE(WaitForAnswerTo(applications));
  EXPECT_FALSE(Shows("Monty"));

  PressNamed("bt2GangMember");
  ASSERT_TRUE(WaitFor("Members 2/25"));
  // The same race for the members: the slow answer still counts two, the quick one asked for below
  // counts one. When the slow one arrives last, the page has to stay at 1/25.
  const uint32_t members = AskSlowly<LobbySelfGangInfoReq>("LobbySelfGangInfoReq");
  WithAlliance([&](server::World& world, Alliance& alliance) {
    server::RemoveMember(world, alliance, world.GetRole(other.roleId));
  });
  Tell<LobbySelfGangInfoReq>({});
  ASSERT_TRUE(WaitFor("Members 1/25"));
  ASSERT_TRUE(WaitForAnswerTo(members));
  EXPECT_TRUE(Shows("Members 1/25"));
}

TEST_F(AllianceTest, NewApplicantsStandOnTopWhenTheChiefComesBackToThem) {
  Quieten();
  Found(Me());
  // Puts an application straight into the alliance. The clock moves on a second first, so that two
  // applicants never share a time and the later one is clearly newer. Ann comes before Zoe, so a
  // list sorted by name would fail the test.
  const auto apply = [&](const char* name) {
    WithAlliance([&](server::World& world, Alliance& alliance) {
      world.clock.Jump(server::SECOND);
      alliance.applications.Set(world.AddRole(world.AddAccount(), name).id, world.clock.Now());
    });
  };
  // The y axis points up, so the greater value is the higher row.
  const auto heightOf = [](const char* name) { return LabelOf(name)->GetObject().WorldPosition().y; };
  apply("Ann");
  OpenOwn();
  Press("Applications");
  ASSERT_TRUE(WaitFor("Ann"));
  PressNamed("bt2GangMember");
  apply("Zoe");
  Request<LobbyGangApprovalInfoReq, LobbyGangApprovalInfoRep>(UIManager::Instance().Get(), {});
  WaitForAnswers();  // the page takes the list while another one is shown
  Press("Applications");
  ASSERT_TRUE(WaitFor("Zoe"));
  EXPECT_GT(heightOf("Zoe"), heightOf("Ann"));
}

TEST_F(AllianceTest, TheChiefAdmitsPromotesWithdrawsAPrivilegeAndHandsOver) {
  Quieten();
  Found(Me());
  WithAlliance([](server::World&, Alliance& alliance) { alliance.rule = Alliance::BY_APPROVAL; });
  MontyAsks<LobbyApplyJoinGangReq, LobbyApplyJoinGangRep>({.gangId = id});
  OpenOwn();
  WaitForNews();
  ASSERT_TRUE(Wait([] { return static_cast<bool>(Named("NewApproval")); }));
  Press("Applications");
  ASSERT_TRUE(WaitFor("Monty"));
  Shot("applications");
  Press("Admit");
  ASSERT_TRUE(WaitFor(Localization::Get("GANG_NO_APPLICATIONS")));
  Press("Log");
  ASSERT_TRUE(WaitFor("Monty has joined."));
  Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(UIManager::Instance().Get(), {});
  WaitForAnswers();
  EXPECT_TRUE(Shows("Monty has joined.")) << "a late record leaves the reader where he is";
  Press("Select all");
  Shot("log");
  // Takes the tick from one entry, which turns out to be Monty's: the next Delete removes the
  // player's own entry and spares his. A Delete with nothing ticked must then change nothing.
  PressNamed("SelectBox");
  Press("Delete");
  ASSERT_TRUE(Wait([] { return !Shows(MyName() + " has joined."); }));
  Press("Delete");
  EXPECT_TRUE(Shows("Monty has joined.")) << "the entry that was spared isn't ticked again";
  Press("Select all");
  Press("Delete");
  EXPECT_TRUE(WaitFor("Nothing of this kind has happened yet."));

  PressNamed("bt2GangMember");
  // The alliance's public page opens over the list of members and is closed again; the rows below
  // must still answer to taps afterwards.
  GangEntryManager::LookOverGangInfo(id, true);
  WaitForAnswers();
  PressNamed("Close");
  Press("Monty");
  Press("Change duty");
  Shot("menu");
  // The list changes below the open menu, and Monty's row is somebody else's.
  server::Player other{*server};
  other.SignIn("D@other");
  WithAlliance([&](server::World& world, Alliance& alliance) {
    server::AddMember(world, alliance, world.GetRole(other.roleId));
    // The contribution lifts the newcomer above Monty. The menu has to keep to the role it was
    // opened for: writeNotice() below returns 0 only if Monty himself has become deputy.
    alliance.FindMember(other.roleId)->contribution = 9;
  });
  Tell<LobbySelfGangInfoReq>({});
  ASSERT_TRUE(WaitFor("Members 3/25"));
  Press("Deputy");
  // Monty tries to write a notice, and the code he gets back tells whether his duty has that right
  // at the moment: first granted, then withdrawn, then restored.
  const auto writeNotice = [&] {
    return MontyAsks<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>({.announcement = "Hi"}).retCode;
  };
  EXPECT_EQ(writeNotice(), 0);

  Press("Privileges");
  Press("Deputy");
  Press("Write the notice");
  Shot("privileges");
  Press("Save");
  EXPECT_EQ(writeNotice(), AllianceCode::NoRight);
  Press("Restore defaults");
  Press("OK");
  EXPECT_EQ(writeNotice(), 0);

  PressNamed("bt2GangMember");
  Press("Monty");
  Press("Change duty");
  Tap(&Named("second")->Below<Button>()->GetObject());
  ASSERT_TRUE(WaitFor("Make Monty the leader? This can't be undone."));
  Press("OK");

  // The new chief sends the old one away while he has a box open.
  Press("Overview");
  Press("Privacy");
  // The client may still believe it is a member when "Save" is tapped. Whether it learns of the
  // dismissal from the refusal or from the news, the box and the alliance's window both have to
  // go.
  EXPECT_EQ((MontyAsks<LobbyKickGangMemberReq, LobbyKickGangMemberRep>({.targetId = Me()}).retCode), 0);
  Tap("Save");
  ASSERT_TRUE(WaitFor("You are no longer a member of your alliance."));
  EXPECT_TRUE(Wait([] { return !PanelLobbyManageGang::IsOpened() && !Shows("Stay anonymous"); }));
}

TEST_F(AllianceTest, WhoMayNotWriteToAllIsToldBeforeHeWrites) {
  Quieten();
  Found(monty->roleId, Me());
  OpenOwn();
  Press("Write");
  // The missing right is noticed on the button itself, so nobody writes a mail that would be
  // refused afterwards.
  EXPECT_TRUE(WaitFor(Localization::Get("GANG_MAIL_NO_RIGHT")));
  EXPECT_FALSE(Shows("New mail"));

  PressNamed("bt2GangMember");
  Press("Monty");
  ASSERT_TRUE(WaitFor("Write a mail"));
  Key("Escape");
  EXPECT_TRUE(Wait([] { return !Shows("Write a mail"); }));
  EXPECT_TRUE(PanelLobbyManageGang::IsOpened()) << "only the menu closes";
}

TEST_F(AllianceTest, WhoTakesOverTheLeadKeepsWithdrawnRightsWithdrawn) {
  Quieten();
  Found(monty->roleId, Me());
  OpenOwn();
  Press("Privileges");
  ASSERT_TRUE(WaitFor("Write the notice"));
  // Reads a right of the deputies from the server, after whatever the client has saved.
  const auto isGranted = [&](server::Right right) {
    bool isGranted = false;
    WithAlliance([&](server::World& world, Alliance& alliance) {
      isGranted = server::HasRight(world, alliance, server::GangDuty::DeputyChief, right);
    });
    return isGranted;
  };
  ASSERT_TRUE(isGranted(server::Right::Notice));
  // The privileges page has been open already, and it showed the deputies with the right to write
  // the notice. Monty withdraws that right and then hands over the lead. When the new chief
  // changes only "Write to all" and saves, the page must not send the older grant along, so both
  // rights have to be gone at the end.
  MontyAsks<LobbyChangeDutyPrivilegeReq, LobbyChangeDutyPrivilegeRep>(
      {.targetDuty = server::GangDuty::DeputyChief,
       .targetPrivilege = {{static_cast<int32_t>(server::Right::Notice), 0}}});
  MontyAsks<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>({.targetId = Me(), .duty = {server::GangDuty::Chief}});

  Press("Overview");
  Press("Privileges");
  Press("Deputy");
  Press("Write to all");
  Press("Save");
  EXPECT_FALSE(isGranted(server::Right::Mail));
  EXPECT_FALSE(isGranted(server::Right::Notice));
}

TEST_F(AllianceTest, WhatAnotherOfficerHasSetMeanwhileStays) {
  Quieten();
  Found(Me(), monty->roleId);
  WithAlliance([](server::World&, Alliance& alliance) { alliance.research.studied = {1, 2}; });
  // The alliance was founded without the client, which has to learn its id before the technology
  // window is opened.
  GameLobbyManager::RequestSynRoleInfo();
  ASSERT_TRUE(Wait([] { return MyGang() > 0; }));
  OpenPopup("PanelGangTechStore");
  Press("Common cause");
  // The open window still knows of no effect in force. Putting 1 in force must add to what the
  // server has: {2} becomes {1, 2}, and the window shows 2/5, not 1/5.
  WithAlliance([](server::World&, Alliance& alliance) { alliance.research.effects = {2}; });
  Press("Put in force");
  ASSERT_TRUE(WaitFor("2/5"));
  WithAlliance([](server::World&, Alliance& alliance) {
    EXPECT_THAT(alliance.research.effects, testing::UnorderedElementsAre(1, 2));
    EXPECT_EQ(alliance.gold, 1800);
  });
  PressNamed("Close");

  OpenOwn();
  // Changed after the window was opened, so what the client holds is out of date. Each box has to
  // start from the server's values: saving the badge untouched keeps 1003, and turning the rule
  // keeps the honour of 2.
  WithAlliance([](server::World&, Alliance& alliance) {
    alliance.notice = "Hold the river";
    alliance.badge = "gang_Badge_1003";
    alliance.leastHonour = 2;
  });
  PressNamed("EditNotice");
  EXPECT_EQ(World::Current().First<PanelGangMessageBox>()->InputAffiche()->Text(), "Hold the river");
  PressNamed("Close");
  PressNamed("EditBadge");
  Press("Save");
  Press("Joining");
  PressNamed("RuleRight");
  Press("Save");
  WithAlliance([](server::World&, Alliance& alliance) {
    EXPECT_EQ(alliance.badge.Stored(), "gang_Badge_1003");
    EXPECT_EQ(alliance.leastHonour, 2);
  });
}

TEST_F(AllianceTest, IsFoundedOnlyAtAPriceThatWasShown) {
  // With this answer lost the window has no price to show, so its button stays off. OK in the
  // error box asks again, and after Mend the price arrives.
  server->Break("LobbyGangRankReq", {.loss = server::Trouble::Loss::Answer});
  Press("Alliance");
  Tap("Found your own");
  ASSERT_TRUE(WaitFor(Localization::Get("ConnectError_WaitingTimeOut")));
  EXPECT_FALSE(Shows("200"));
  EXPECT_FALSE(LabelOf("Found the alliance")->GetObject().Parent()->Get<Button>()->IsEnabled());
  server->Mend();
  Press("OK");
  EXPECT_TRUE(WaitFor("200"));
}

TEST_F(AllianceTest, GainsALevelOpensItsChestAndStudiesInTheBase) {
  OneTime::PassMidnight();
  Quieten();
  Found(Me(), monty->roleId);
  OpenOwn();
  Press("Chests");
  Shot("no_chests");
  PressNamed("Close");
  Press("Level up");
  Press("Give materials");
  Shot("give");
  Press("OK");
  ASSERT_TRUE(WaitLong([] { return Shows("100/1500"); }));
  Shot("level");
  PressNamed("Close");

  // The day passes before Monty's chest is shared, so his is fresh while an older one has expired.
  // "Remove expired" must leave his, and opening it empties the list.
  Skip(server::DAY);
  WithAlliance(
      [&](server::World& world, Alliance& alliance) { server::ShareChest(world, alliance, monty->roleId, 1001); });
  Press("Chests");
  ASSERT_TRUE(WaitFor("Expired"));
  Shot("chests");
  PressNamed("Info");
  Shot("chest_origins");
  PressNamed("Close");
  Press("Remove expired");
  EXPECT_TRUE(Wait([] { return !Shows("Expired"); }));
  Press("Open");
  ASSERT_TRUE(WaitFor(Localization::Get("GANG_NO_CHESTS")));
  UIManager::RemovePopupPanel();
  PressNamed("Close");

  Press("Base");
  ASSERT_TRUE(WaitFor("Technology centre"));
  EXPECT_TRUE(Shows("Lv.2"));
  const auto camera = World::Current().First<GangSceneCamera>()->GetObject().Get<Camera>();
  // Buildings stand in the scene and not in a window, so the base's camera turns their place into
  // pixels. The point lies 8 units above the building's origin, and a second passes before and
  // after the tap.
  const auto tapBuilding = [&](const char* name) {
    Pass(1);
    Tap(PixelsOf(*camera, GangSceneManager::Instance()->GetObject().FindDeep(name)->WorldPosition() + Vec3{0, 8, 0}));
    Pass(1);
  };
  const Vec3 home = camera->GetObject().Position();
  // Pulls 440 pixels to the right, far enough to carry the camera past its limit of 45 units from
  // home. The limit gives way while dragging and draws the camera back after it.
  Drag({560, 330}, {1000, 330}, 20);
  EXPECT_GT(camera->GetObject().Position().x, home.x + 45);
  Pass(2);
  EXPECT_LE(camera->GetObject().Position().x, home.x + 45) << "drifts back";
  Drag({700, 330}, {600, 330}, 20);
  tapBuilding("Headquarters");
  EXPECT_TRUE(Shows("Manage"));
  tapBuilding("Technology");
  // The menu of one building has to close when another is tapped.
  EXPECT_FALSE(Shows("Manage"));
  Shot("base");
  WithAlliance([](server::World&, Alliance& alliance) { alliance.level = 3; });  // by another member's gift
  // The level was set directly in the server's world, so the client has to ask by itself within
  // this time to find out.
  Pass(21);
  ASSERT_TRUE(WaitFor("Lv.3"));

  Press("Studies");
  Press("Common cause");
  Shot("tech");
  Press("Study");
  Shot("tree");
  Press("Common cause");
  Press("Stop the study");
  Press("OK");
  ASSERT_TRUE(WaitFor("5000")) << "the gold is back";
  Press("Common cause");
  Press("Study");
  PressNamed("Close");
  // Long enough for the study to end on the server; what has been studied can then be put in force
  // under "Effects".
  Skip(2 * server::HOUR);
  Press("Effects");
  Press("Common cause");
  Press("Put in force");
  EXPECT_TRUE(WaitFor("1/5") && Shows("3800"));
  Shot("effects");
  PressNamed("Close");
  Press(Localization::Get("HOME_RETURN"));
  EXPECT_FALSE(Shows("Technology centre") || Shows("Studies") || GangSceneManager::Instance()->IsEntered());
}

TEST_F(AllianceTest, ItsEffectsShowInABattleUntilOneLeavesItThere) {
  Found(monty->roleId, Me());
  WithAlliance([](server::World&, Alliance& alliance) { alliance.research.effects = {1, 2}; });
  GameLobbyManager::RequestSynRoleInfo();
  ASSERT_TRUE(Wait([] { return MyGang() > 0; }));
  ASSERT_TRUE(EnterBattle());
  Quieten();
  // The alliance's effects have no end, and this sign stands where a time would be. Leaving the
  // alliance during the battle has to take it away again.
  ASSERT_TRUE(WaitFor("∞"));
  Shot("buffs");
  PanelLobbyManageGang::Open();
  Press("Leave alliance");
  Press("OK");
  EXPECT_TRUE(Wait([] { return !PanelLobbyManageGang::IsOpened() && MyGang() <= 0 && !Shows("∞"); }));
}

using AllianceOfferTest = BattleTest;

TEST_F(AllianceOfferTest, ABattleBeginsWithIt) {
  // Without this flag the battle starts without the offer, which is why the next test opens the
  // window itself.
  offersAlliance = true;
  ASSERT_TRUE(EnterLobby());
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step13);  // or the guide to the map comes first
  ASSERT_TRUE(EnterBattle());
  EXPECT_TRUE(WaitFor("Find an alliance"));
}

TEST_F(AllianceOfferTest, NeedsNoAnswerToBeClosedAgain) {
  ASSERT_TRUE(EnterLobby());
  LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step13);
  ASSERT_TRUE(EnterBattle());
  // The request stays without an answer from here on. The window has to appear all the same, and
  // to close without leaving a popup behind.
  server->Break("LobbySynRoleInfoReq", {.isSilent = true});
  PanelJoinGangMessageBox::Open();
  Pass(1);
  ASSERT_TRUE(Shows("Find an alliance"));
  Tap(UIManager::TopPopup()->FindDeep("Close"));
  EXPECT_FALSE(UIManager::Popuping());
}

}  // namespace
}  // namespace kx
