// The tutorial's combat, scripts, replies and saves, without a battlefield.

#include "app/session/SocketWorker.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/combat_rules.hpp"
#include "mission/tutorial/scripts/TeachBattleScirptManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "mission/tutorial/tutorial_cast.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/login.hpp"
#include "tests/ui/fixture.hpp"

namespace kx::tutorial {
namespace {

struct TutorialRulesTest : PanelTest {
  TutorialRulesTest() { LoadTables(); }

  /// Each unit has a strength of 10, fires 50 far, and is aware of twice that.
  static EnterAttr Troop(int64_t owner, int32_t weapon, float x, int32_t units = 1, int32_t state = word::IDLE) {
    // Only x varies, so the distance between two troops is the difference of their x. The gang
    // equals the owner, which makes troops of two owners enemies unless a test says otherwise.
    // sumHp is 10 for each unit: 45 units have 450.
    return {
        .id = {owner, 1},
        .gangId = owner,
        .curpos = {x, 0},
        .objAttr =
            {.range = 50, .awareRadius = 100, .weaType = weapon, .curState = {state}, .curHp = 10, .sumHp = 10 * units},
        .curNum = units};
  }
};

TEST_F(TutorialRulesTest, WhoFiresAndWhoChases) {
  // Still owned by ENEMY, but in the player's gang: the gang decides who is a foe, not the owner.
  EnterAttr ally = Troop(ENEMY, Kind::RIFLEMEN, 10);
  ally.gangId = PLAYER;
  // Both limits are exclusive. With a range of 50 a target at 49 is fired at and one at 50 is not;
  // with an awareness of 100 a target at 50 is chased and one at 100 is not.
  const struct {
    const char* what;
    EnterAttr own, other;
    bool fires, chases;
  } cases[] = {
      {"in range", Troop(PLAYER, Kind::SHERMAN, 0), Troop(ENEMY, Kind::RIFLEMEN, 49), true, true},
      {"just beyond", Troop(PLAYER, Kind::SHERMAN, 0), Troop(ENEMY, Kind::RIFLEMEN, 50), false, true},
      {"far away", Troop(PLAYER, Kind::SHERMAN, 0), Troop(ENEMY, Kind::RIFLEMEN, 100), false, false},
      {"on the march", Troop(PLAYER, Kind::SHERMAN, 0, 1, word::MOVING), Troop(ENEMY, Kind::RIFLEMEN, 10), true, false},
      {"the same alliance", Troop(PLAYER, Kind::SHERMAN, 0), ally, false, false},
      {"a ruin", Troop(PLAYER, Kind::SHERMAN, 0), Troop(ENEMY, Kind::BARRACKS, 10, 1, word::RUIN), false, false},
      {"anti-tank guns at men", Troop(PLAYER, Kind::SIX_POUNDER, 0), Troop(ENEMY, Kind::RIFLEMEN, 10), false, false},
      {"rifles at aircraft", Troop(PLAYER, Kind::RIFLEMEN, 0), Troop(ENEMY, Kind::SPITFIRE, 10), false, false},
      {"flak at aircraft", Troop(PLAYER, Kind::BOFORS, 0), Troop(ENEMY, Kind::SPITFIRE, 10), true, true},
      {"a tower", Troop(PLAYER, Kind::GUN_TOWER, 0), Troop(ENEMY, Kind::SHERMAN, 10), true, false},
      {"a building site", Troop(PLAYER, Kind::GUN_TOWER, 0, 1, word::BUILDING), Troop(ENEMY, Kind::SHERMAN, 10), false,
       false},
  };
  for (const auto& each : cases) {
    // The two answers are independent: a troop on the march and a tower fire without chasing, and
    // a target just beyond the range is chased without being fired at.
    EXPECT_EQ(CanFireAt(each.own, each.other), each.fires) << each.what;
    EXPECT_EQ(CheckCanFindEnemy(each.own, each.other), each.chases) << each.what;
  }
}

TEST_F(TutorialRulesTest, WhatAHitCosts) {
  // Units lost are the old number less the whole tens that remain. 45 rifles bring 100 down to 85,
  // which holds 8 whole men, so 2 of 10 are lost. Once no man is whole the troop's strength is 0,
  // whereas a building keeps its rest: 10 falls to 7, which counts as 1 lost. The tower hits
  // although its own number is 0, and leaves 37, so 3 of 10 remain.
  const struct {
    const char* what;
    EnterAttr attacker, defender;
    int32_t lost, strengthLeft;
  } cases[] = {
      {"a wounded man counts as lost", Troop(PLAYER, Kind::RIFLEMEN, 0, 45), Troop(ENEMY, Kind::RIFLEMEN, 0, 10), 2,
       85},
      {"so does the last one", Troop(PLAYER, Kind::RIFLEMEN, 0, 15), Troop(ENEMY, Kind::RIFLEMEN, 0), 1, 0},
      {"more than there is", Troop(PLAYER, Kind::SHERMAN, 0, 30), Troop(ENEMY, Kind::RIFLEMEN, 0, 10), 10, 0},
      {"an enemy building", Troop(PLAYER, Kind::RIFLEMEN, 0, 100), Troop(ENEMY, Kind::BARRACKS, 0), 1, 7},
      {"an own building", Troop(ENEMY, Kind::SHERMAN, 0, 500), Troop(PLAYER, Kind::BARRACKS, 0, 5), 1, 40},
      {"a scratched tower", Troop(PLAYER, Kind::GUN_TOWER, 0, 0), Troop(ENEMY, Kind::STUART, 0, 10), 7, 37},
  };
  // A copy, since Hit lowers the defender's strength in place. It has to run before that strength
  // is compared.
  for (auto each : cases) {
    EXPECT_EQ(Hit(each.attacker, each.defender), each.lost) << each.what;
    EXPECT_EQ(each.defender.objAttr.sumHp, each.strengthLeft) << each.what;
  }
}

TEST_F(TutorialRulesTest, ScriptsLoseWhatCannotBeRead) {
  // An empty command, one without brackets and one of an unknown name are dropped, and those
  // behind them are still read.
  const auto commands =
      ScriptCommand::ParseAll("BhMove(32,48.5);;BhMove;BhFly(1);BhDie();BhStartNextMission(2105,50);");
  ASSERT_EQ(commands.size(), 3u);
  EXPECT_EQ(commands[0].type, ScriptType::BhMove);
  // Arguments stay text; reading them as numbers is left to whoever carries out the command.
  EXPECT_THAT(commands[0].arguments, testing::ElementsAre("32", "48.5"));
  EXPECT_EQ(commands[1].type, ScriptType::BhDie);
  EXPECT_EQ(commands[2].type, ScriptType::BhStartNextMission);
}

TEST_F(TutorialRulesTest, RepliesComeOneAFrameAndTheNewestOfAKindWins) {
  using namespace ls::protocol::army;
  // Writes down what it hears in the order of arrival, so one string shows both order and number.
  struct Ear : Component {
    void OnStock(const StockInfoRep::Data& stock) { heard += fmt::format("stock {} ", stock.food); }
    void OnList(const BuildListRes::Data&) { heard += "list "; }
    void OnMenu(const BuildingListRes::Data&) { heard += "menu "; }
    std::string heard;
  };
  const auto ear = Object::Create("ear")->Add<Ear>();
  SocketWorker::AddProtListener<StockInfoRep>(ear.Get(), &Ear::OnStock);
  SocketWorker::AddProtListener<BuildListRes>(ear.Get(), &Ear::OnList);
  SocketWorker::AddProtListener<BuildingListRes>(ear.Get(), &Ear::OnMenu);
  TeachBattleManager::Create();
  TeachBattleManager::SendProtocol<StockInfoRep>({.food = 1});
  TeachBattleManager::SendProtocol<BuildListRes>({});
  // Replaces the first stock in its place instead of queuing behind the list. Were it appended,
  // the next frame would bring the list.
  TeachBattleManager::SendProtocol<StockInfoRep>({.food = 2});
  Frame();
  EXPECT_EQ(ear->heard, "stock 2 ");
  TeachBattleManager::SendProtocol<BuildingListRes>({});  // takes the slot that has become free
  // One frame more than the two replies left, so a reply delivered twice would show up.
  Frame(3);
  EXPECT_EQ(ear->heard, "stock 2 menu list ");
}

TEST_F(TutorialRulesTest, SavesCountOnlyWhenAllAreSoundAndTheUsersOwn) {
  using client::protocol::MoveToEnter;
  using ls::protocol::army::BuildListReq;
  using ls::protocol::login::SynRoleInfo;
  const std::string world = "786535.dat";
  // Saves the seeds' world with the strength of its first troop replaced: 10 makes a sound save, 0
  // a broken one.
  const auto saveWorld = [](int32_t hp) {
    MoveToEnter::Data saved{.enterList = Seeds::Load().world};
    saved.enterList.First().objAttr.curHp = hp;
    WriteSave(MoveToEnter::PROTOCOL_TYPE, saved);
  };
  // Each case but the first spoils a single thing, and that must be enough to give up all the
  // saves.
  const struct {
    const char* what;
    std::function<void()> happens;
    bool goesOn = false;
  } cases[] = {
      {"nothing", [] {}, true},
      {"another user", [] { GetPreferences().SetText("CurrentPlayer", "8"); }},
      {"the world is cut short", [&] { GetFiles().Write(world, GetFiles().Read(world).substr(0, 100)); }},
      {"the world is gone", [&] { GetFiles().Remove(world); }},
      {"a troop has no strength", [&] { saveWorld(0); }},
      {"the role is empty", [] { GetFiles().Write("721200.dat", ""); }},
      {"the view is garbage", [] { GetFiles().Write("721197.dat", std::string(60, '\xff')); }},
      {"the scripts are no JSON", [] { GetFiles().Write("Data.dat", "{\"keys\": ["); }},
      {"the place is before the first mission", [] { MissionIndex = -1; }},
  };
  for (const auto& each : cases) {
    // Makes user 7 the current one, whatever the case before has left behind. The second call
    // below then judges only what happened in between.
    PrepareSavesFor("7");
    saveWorld(10);
    WriteSave(SynRoleInfo::PROTOCOL_TYPE, SynRoleInfo::Data{.roleId = PLAYER});
    // The reply is filed under the type of its request, not under its own.
    WriteSave(BuildListReq::PROTOCOL_TYPE, ls::protocol::army::BuildListRes::Data{.factoryId = FACTORY});
    WriteScriptSave(Seeds::Load().data);
    // Neither 0 nor the first mission, so that starting over can be told from going on.
    MissionIndex = 3;
    each.happens();
    PrepareSavesFor("7");
    EXPECT_EQ(MissionIndex.Get(), each.goesOn ? 3 : 0) << each.what;
    // Where the tutorial starts over, both files must be gone: a single one left makes the
    // condition true and the test fail.
    EXPECT_EQ(GetFiles().Has(world) || GetFiles().Has("Data.dat"), each.goesOn) << each.what;
  }
}

TEST_F(TutorialRulesTest, ScriptDataMayNameAnOwnerByItsKind) {
  GetFiles().Write("Data.dat", R"({"keys": [{"owner": 3, "instance": 7}], "values": [{"scriptId": 1, "npcType": 2}]})");
  // The owner's kind 3 becomes ENEMY and also leads the number: 3 and instance 7 give 3007.
  EXPECT_EQ(ReadScriptSave()->keys.First(), (MapObjId{ENEMY, 3007}));
}

}  // namespace
}  // namespace kx::tutorial
