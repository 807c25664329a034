/*
 * Checks which orders go out, which buttons the bar offers and what the player reads, using units
 * entered from made-up records. A test enters its units, selects some, taps a command and perhaps
 * a place, and then compares the traced messages or the visible texts. The traces share one log
 * that is emptied once it has been read, so tracing has to be on before the tap, and asking for
 * one message also discards the others. Several tests push server answers themselves, above all
 * those about the execute queue.
 */
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/bar/PanelExecuteQueue.hpp"
#include "battlefield/command/troops/bases.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "protocol/ls/supply.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/battlefield/units.hpp"

#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;

/// What is sent for made-up objects; the server's refusals don't matter.
struct CommandRulesTest : UnitsTest {
  static void Select(const std::vector<Ref<Actor>>& actors) { OrdersTest::Select(actors); }
  static std::vector<std::string> Offered() { return OrdersTest::Offered(); }

  // The place is an offset from the origin on the ground, its second number going to z: {20, -20}
  // becomes origin + {20, 0, -20}. The command has to be tapped first, because the tap on the map
  // is what gives it its goal.
  void Order(const std::string& command, Vec2 place) {
    SocketWorker::IsTracing = true;
    Tap(command);
    Tap(PixelsOf(origin + Vec3{place.x, 0, place.y}));
    Pass(0.4f);
  }
  /// The traces of the messages of this name that went out since the last question.
  std::vector<std::string> Sent(const std::string& message) {
    ActorManager::RequestAllActorExeQueue();  // its answer comes after all others
    // Without this wait, a test that expects no message could pass merely because the message
    // hadn't been logged yet.
    Wait([&] { return Logged().find("QueryAllEventListRep") != std::string::npos; });
    std::vector<std::string> lines;
    std::istringstream log(Logged());
    for (std::string line; std::getline(log, line);) {
      // The " at" behind the name keeps out longer names that merely begin the same way.
      if (line.find("<<-- Send") != line.npos && line.find(message + " at") != line.npos) lines.push_back(line);
    }
    ClearLog();
    return lines;
  }
  Ref<Actor> Known(const EnterAttr& attr) {
    const auto actor = Enter(attr);
    Scout();
    return actor;
  }
  /// The server can't tell how the switches of a made-up centre stand, which the drop depends on.
  void BeginAirDrop(const Ref<Actor>& centre) {
    Select({centre});
    Tap("Supply");
    // This has to arrive between the two taps. Fields other than the id keep their defaults.
    Push<ls::protocol::supply::SupplyListRes>({.id = centre->Id()});
    Tap("Air drop");
  }
};

TEST_F(CommandRulesTest, EveryCommandOfTheTableHasItsClass) {
  for (const CommandType& row : ResourceLoader::ConfigSets()._configCommands) {
    // The row's id is the key under which the command is looked up; the script name is printed so
    // that a failure tells which row lacks its class.
    EXPECT_TRUE(CommandManager::Instance()->Commands().Contains(row.id)) << row.script.Stored();
  }
}

TEST_F(CommandRulesTest, OnlyThoseWhoCanHarmAnEnemyAreSentAfterIt) {
  const auto fighter = Known(Record(me, Kind::SPITFIRE, {-60, 0})),
             howitzer = Known(Record(me, Kind::FIELD_GUN, {-60, 30}));
  const auto plane = Known(Record(FOE, Kind::SPITFIRE, {20, 0}));
  // If a howitzer could harm a plane, its request would rightly name the target and the last
  // expectation would be pointless.
  ASSERT_FALSE(howitzer->CanDamage(plane->ArmyType()));
  Select({fighter, howitzer});
  SocketWorker::IsTracing = true;
  Tap("Attack");
  // The waiting attack gets its target through the selector, so no tap has to hit the plane.
  Selector::Instance()->SetSingleSelection(PickInfo::Of(*plane));
  const std::string target = std::to_string(plane->InstId());
  // The requests come in the order of selection. The howitzer sends one as well, but the plane
  // isn't named in it.
  EXPECT_THAT(Sent("AttackToReq"), ElementsAre(HasSubstr(target), Not(HasSubstr(target))));
}

TEST_F(CommandRulesTest, WhoAttacksACommanderWhoIsNoEnemyReadsWhatBecomesOfIt) {
  const auto tank = Known(Record(me, Kind::SHERMAN, {-60, 0}));
  // Each round enters a city of the given owner and attacks it. The two cities lie 60 apart, so
  // that the second tap doesn't meet the first city.
  const auto expectNews = [&](int64_t owner, Vec2 place, const char* news) {
    Known(Record(owner, Kind::CITY, place));
    Select({tank});
    Order("Attack", place);
    EXPECT_TRUE(Shows(Localization::Get(news)));
  };
  expectNews(STRANGER, {40, 0}, "ATTACK_AT_PEACE");
  expectNews(FRIEND, {40, 60}, "ATTACK_ON_ALLY");
}

TEST_F(CommandRulesTest, ATroopThatCannotMoveStaysBehindAndThePlayerIsTold) {
  EnterAttr pinned = Record(me, Kind::SHERMAN, {-40, 0});
  // The buff goes into the record before the troop is entered, so the troop can't move from the
  // start.
  pinned.objAttr.buffs.Add(2);
  const auto free = Known(Record(me, Kind::SHERMAN, {-40, 30}));
  Select({Known(pinned), free});
  Order("Move", {40, 0});
  EXPECT_TRUE(Shows(Localization::GetErrMsg(194)));
  // Exactly one request may go out, which also proves that the pinned troop sent none.
  EXPECT_THAT(Sent("MoveFindPathReq"), ElementsAre(HasSubstr(std::to_string(free->InstId()))));
}

TEST_F(CommandRulesTest, AProtectedPlayerIsWarnedBeforeHeMarchesOnAnEnemysCity) {
  const auto tank = Known(Record(me, Kind::SHERMAN, {-90, 0}));
  Known(Record(FOE, Kind::CITY, {60, 0}));
  // The largest possible time keeps the protection from running out during the test.
  const auto protect = [] { PlayerManager::Instance()->MainPlayer()._cityProtectTimes[1] = INT64_MAX; };
  Select({tank});
  protect();
  // The goal is open ground, not the city: from {20, -20} to {60, 0} it is about 45. Marching that
  // close is enough to bring up the warning.
  Order("Move", {20, -20});
  Tap(Localization::Get("LoginNotShow_Cancer"));
  EXPECT_FALSE(CommandManager::Instance()->isShowCancel);
  EXPECT_TRUE(WaitFor(Localization::Get("ORDER_CALLED_OFF")));
  EXPECT_THAT(Sent("MoveFindPathReq"), IsEmpty());

  // Set once more, so that the second half doesn't depend on what the refused order left of the
  // protection.
  protect();
  Order("Move", {20, -20});
  Tap(Localization::Get("LoginNotShow_Sure"));
  EXPECT_THAT(Sent("MoveFindPathReq"), SizeIs(1));
}

TEST_F(CommandRulesTest, WhoRatherKeepsHisProtectionReadsThatNobodyCapturesTheRuin) {
  const auto men = Known(Record(me, Kind::RIFLEMEN, {-90, 0}));
  // The city enters whole and is then turned into a ruin, the state in which it is up for capture
  // here.
  ChangeState(Known(Record(BEATEN, Kind::CITY, {60, 0})), {MapObjState::RUIN});
  Select({men});
  PlayerManager::Instance()->MainPlayer()._cityProtectTimes[1] = INT64_MAX;
  Order("Capture", {60, 0});
  Tap(Localization::Get("LoginNotShow_Cancer"));
  EXPECT_TRUE(WaitFor(Localization::Get("ORDER_CALLED_OFF")));
  EXPECT_THAT(Sent("OccupyReq"), IsEmpty());
}

TEST_F(CommandRulesTest, OtherCommandersAreOfferedWhatTheirRelationAllows) {
  Known(Record(me, Kind::SHERMAN, {0, 30}));
  Select({Known(Record(STRANGER, Kind::SHERMAN, {0, 0}))});
  // A superset leaves room for further buttons; what must be missing is checked separately.
  EXPECT_THAT(Offered(), IsSupersetOf({"Diplomacy", "Chat", "Add friend", "Mail", "Commander"}));
  EXPECT_THAT(Offered(), Not(Contains("Move")));
  Picture("command_stranger");
  Select({Known(Record(BEATEN, Kind::CITY, {0, 0}))});
  EXPECT_THAT(Offered(), IsSupersetOf({"Capture", "Mail"}));
  EXPECT_THAT(Offered(), Not(Contains("Diplomacy")));
  Select({Known(Record(FRIEND, Kind::CITY, {0, 0}))});
  EXPECT_THAT(Offered(), Not(Contains("Capture")));

  constexpr int64_t ALLIANCE = 77;
  // The player joins an alliance to which the foe doesn't belong yet, so capturing is still
  // offered.
  PlayerManager::Instance()->MainPlayer()._ganId = ALLIANCE;
  Select({Known(Record(FOE, Kind::CITY, {0, 0}))});
  EXPECT_THAT(Offered(), Contains("Capture"));
  EXPECT_FALSE(Shows("Queue orders"));
  // The selection stays as it is, so the bar has to drop the button because of this message alone.
  Push<client::protocol::NotifyRoleGangChange>({.roleId = FOE, .gangId = ALLIANCE});
  Frame(3);
  EXPECT_THAT(Offered(), Not(Contains("Capture"))) << "he is an ally now";

  const auto barracks = Known(Record(me, Kind::BARRACKS, {0, 0}));
  Select({barracks});
  EXPECT_THAT(Offered(), IsSupersetOf({"Troops", "New troop"}));
  EXPECT_FALSE(Shows("Queue orders"));
  // Here, too, the bar has to follow a change of what is already selected.
  ChangeState(barracks, {MapObjState::RUIN});
  Frame();
  EXPECT_THAT(Offered(), Not(Contains("Troops")));
}

TEST_F(CommandRulesTest, AnAirDropOfSuppliesAsksUntilItIsConfirmedAndThenEnds) {
  SocketWorker::IsTracing = true;
  const auto source = Known(Record(me, Kind::CITY, {-80, 0})), target = Known(Record(me, Kind::VILLAGE, {80, 0}));
  BeginAirDrop(source);
  // "Cancel" comes first: it only closes the question, and the command asks for a place again.
  // "OK" then sends the one request that is counted below.
  for (const char* answer : {"Cancel", "OK"}) {
    WaitFor("Drop supplies: where?");
    Select({target});
    for (const auto& label : UIManager::Instance()->panelMessageBox->AllBelow<Label>()) {
      if (label && label->Text() == answer) Tap(label->GetObject().Parent());  // the strip has a "Cancel", too
    }
  }
  EXPECT_THAT(Sent("StartSpecialSupplyReq"), SizeIs(1));
  EXPECT_THAT(Offered(), Contains("Change city")) << "the bar is the village's";
  // If the drop were still waiting for a place, selecting the source would bring up its question
  // again.
  Select({source});
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(CommandRulesTest, ButtonsThatOutlastTheirSelectionOnlyRenewTheBar) {
  Select({Known(Record(me, Kind::STEELWORKS, {0, 0}))});
  // The request stays unanswered, so the command is still under way when the selection is cleared
  // and "Demolish" is tapped.
  server->Break("CollectionResourceReq", {.isSilent = true});
  Tap("Collect");
  Selector::Instance()->ClearSelection();
  Tap("Demolish");
  EXPECT_FALSE(UIManager::Popuping());
  EXPECT_THAT(Offered(), IsEmpty());
}

TEST_F(CommandRulesTest, TheBarsComeBackWhenACommandEndsAfterTheGroundWasTapped) {
  Select({Known(Record(me, Kind::STEELWORKS, {0, 0}))});
  // The answer comes 300 ms late, so the command ends when nothing is selected any more.
  server->Break("CollectionResourceReq", {.delay = std::chrono::milliseconds(300)});
  Tap("Collect");
  Selector::Instance()->ClearSelection();
  EXPECT_TRUE(Wait([] { return CanTap("Select troops"); }));

  BeginAirDrop(Known(Record(me, Kind::CITY, {-80, 0})));
  // This time the ground is named as the place for the drop, and cancelling is what ends the
  // command.
  Tap(PixelsOf(origin + Vec3{60, 0, 20}));
  Tap("Cancel");
  EXPECT_TRUE(Wait([] { return CanTap("Select troops"); }));
}

TEST_F(CommandRulesTest, TheTutorialOffersOnlyWhatItTeaches) {
  const auto tank = Known(Record(me, Kind::SHERMAN, {0, 0}));
  Known(Record(me, Kind::SHERMAN, {50, 0}));
  GameLobbyManager::IsTeachBattle = true;
  Select({tank});
  // The list is exact, in number and order, unlike the supersets used elsewhere.
  EXPECT_THAT(Offered(), ElementsAre("Move", "Attack", "Capture"));
  EXPECT_FALSE(Shows("Queue orders"));
  MoveToEnterHandle::isOccypying = true;
  // Setting the flag doesn't redraw anything, so the bar is told to renew itself.
  CommandManager::Instance()->UpdateCommandsBar(false);
  EXPECT_THAT(Offered(), IsEmpty());
  Selector::Instance()->BoxPickTroops({0, 0}, {1, 1}, false, false);
  EXPECT_THAT(OrdersTest::SelectedIds(), IsSupersetOf({tank->Id()}));
  // The flag is static and would otherwise carry over into the tests that follow.
  GameLobbyManager::IsTeachBattle = false;
}

TEST_F(CommandRulesTest, TroopsShareAQueueWhileTheirGoalsLieTogether) {
  const auto first = Known(Record(me, Kind::SHERMAN, {0, 0})), second = Known(Record(me, Kind::SHERMAN, {30, 0}));
  Select({first, second});
  // Gives one troop a list of equal moves to x and returns how many orders the selected troops
  // then have in common. The pushed list replaces the former one.
  const auto queue = [&](const Ref<Actor>& troop, float x, int count) {
    List<ExecuteListBean> orders;
    while (count--) orders.Add({.eventType = ExecuteListBean::Move, .despos = At({x, 0})});
    Push<client::protocol::AddExecuteListRep>({.id = troop->Id(), .eventList = orders});
    return PanelExecuteQueue::GetCurExecuteList().Size();
  };
  // The second troop has no orders yet, so nothing is shared.
  EXPECT_EQ(queue(first, 0, 2), 0u);
  // Goals at 0 and 10 count as the same, those at 0 and 20 in the next step don't.
  EXPECT_EQ(queue(second, 10, 2), 2u);
  EXPECT_EQ(queue(second, 20, 2), 0u);
  // The goals coincide, but two orders against three make no common queue.
  EXPECT_EQ(queue(second, 0, 3), 0u);
  Frame();
  EXPECT_TRUE(Shows("(2/3)")) << "what some of them have taken";
}

TEST_F(CommandRulesTest, TheQueueShowsAlsoCapturesThatDifferentTroopsHaveTaken) {
  constexpr int32_t MOVE = ExecuteListBean::Move, ATTACK = ExecuteListBean::Attack, CAPTURE = ExecuteListBean::Capture;
  const MapObjId port{1, 1}, mine{1, 2};
  const auto first = Known(Record(me, Kind::SHERMAN, {0, 0})), second = Known(Record(me, Kind::SHERMAN, {30, 0}));
  const auto queue = [](const Ref<Actor>& troop, const std::vector<std::pair<int32_t, MapObjId>>& orders) {
    client::protocol::AddExecuteListRep::Data reply{.id = troop->Id()};
    for (const auto& [kind, target] : orders) reply.eventList.Add({.eventType = kind, .targetId = target});
    Push<client::protocol::AddExecuteListRep>(reply);
  };
  const auto shown = [] {
    std::vector<std::string> icons;
    // The grid also holds icons that are switched off, so only active ones are counted as shown.
    for (const auto& icon : OrdersTest::Bar()->FindDeep("cmdGrid")->AllBelow<SpriteWidget>(true)) {
      if (icon->GetObject().name == "icon" && icon->GetObject().IsActiveSelf()) icons.push_back(icon->SpriteName());
    }
    return icons;
  };
  // The kind of an order doubles as the id of its command in the table.
  const auto iconOf = [](int32_t kind) { return ResourceLoader::ConfigSets()._configCommands.Get(kind)->icon.Get(); };
  Select({second, first});
  queue(first, {{ATTACK, port}, {CAPTURE, port}, {ATTACK, mine}});
  queue(second, {{ATTACK, port}, {ATTACK, mine}, {CAPTURE, mine}});
  Frame();
  EXPECT_TRUE(Shows("(3/3)"));
  // Together the troops have four different orders: attack and capture for the port and for the
  // mine. Three icons appear, with one of the attacks left out.
  EXPECT_THAT(shown(), ElementsAre(iconOf(CAPTURE), iconOf(ATTACK), iconOf(CAPTURE)));

  // A fourth order for the first troop must not push the count beyond three.
  queue(first, {{ATTACK, port}, {CAPTURE, port}, {ATTACK, mine}, {MOVE, {}}});
  Frame();
  EXPECT_TRUE(Shows("(3/3)")) << "there are more than one troop has room for";
}

TEST_F(CommandRulesTest, InAnAreaEachServiceFindsItsBase) {
  using path::eArmyType;
  // All three stand on the same spot, so distance can't decide which one is chosen.
  const auto barracks = Enter(Record(me, Kind::BARRACKS, {0, 0})), docks = Enter(Record(me, Kind::NAVAL_BASE, {0, 0})),
             airfield = Enter(Record(me, Kind::AIR_BASE, {0, 0}));
  EXPECT_EQ(BaseFor(eArmyType::Infantry, {docks, airfield, barracks}), barracks);
  EXPECT_EQ(BaseFor(eArmyType::Infantry, {airfield, docks}), airfield);
  // Without an airfield the docks take the fighter, though the barracks come first in the list. A
  // destroyer has no such substitute.
  EXPECT_EQ(BaseFor(eArmyType::Fighter, {barracks, docks}), docks);
  EXPECT_EQ(BaseFor(eArmyType::Destroyer, {barracks, airfield}), nullptr);
  EXPECT_THAT(GetClassifyTroopBaseList({{._armyType = eArmyType::Transport}}), ElementsAre(airfield));
  // 5 is 4 + 1: two bases set two separate bits.
  EXPECT_EQ(GetTroopBaseMask({barracks, docks}), 5);
}

}  // namespace
}  // namespace kx
