/*
 * Plays through the server's messages as a client would, from signing in to collecting the reward.
 * A Player talks to the lobby and gets a battle from QueueForFirstBattle; a Soldier made from that
 * battle enters it, sends orders and awaits the answers and broadcasts. The server runs on small
 * tables that the fixture fills by hand. Where a test needs something that no message can do, such
 * as stopping the clock or taking a city away, it reaches into the world with Visit.
 */
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/ending.hpp"
#include "server/codes.hpp"
#include "server/world.hpp"
#include "tests/server/soldier.hpp"

namespace server {
namespace {

using kx::path::eArmyType;

constexpr int32_t BATTLEFIELD = 7;

/// A server with one battlefield, and a few kinds of units to fight there.
class BattleTest : public testing::Test {
 protected:
  // Runs before any player signs in, so the battlefield and the kinds of units are there when the
  // first battle is made.
  BattleTest() {
    server.Visit([](World& world) {
      const kx::ConfigSets& tables = world.tables;
      tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Add(
          BATTLEFIELD, {.id = BATTLEFIELD, .relation = "1", .factionNpcRelation = 1, .memberType = 1});
      tables.GetConfig<kx::path::TBattlefield>().Append(
          {{.id = BATTLEFIELD, .initGoodsOfFirstCity = "3,8000|5402,300|5406,12", .missiongoalisOpen = 1}});
      auto& kinds = tables.GetConfig<kx::resouce::tech::WeaponInfo>().weapons;
      auto& types = tables.GetConfig<kx::path::TCombatArmyType>().armyTypeMap;
      // One attack value serves against all four sorts of target. The defence is stored with the
      // army type and not with the kind, and Set replaces what was there: riflemen and militia
      // share Infantry, so both must be given the same defence, or the later one would win.
      const auto add = [&](int32_t id, int32_t armyType, int32_t defence, float hp, float attack, float range,
                           float speed) {
        kinds.Add(id, {.id = id,
                       .armyType = armyType,
                       .viewRadius = 100,
                       .hpFactor = hp,
                       .infantryFactor = attack,
                       .vehicleFactor = attack,
                       .armorFactor = attack,
                       .buildFactor = attack,
                       .attackRange = range,
                       .moveSpeed = speed,
                       .maxBuildNum = 200});
        types.Set(armyType, {.id = armyType, .defenceType = defence});
      };
      add(Kind::RIFLEMEN, eArmyType::Infantry, 1, 10, 4, 30, 5);
      add(Kind::STUART, eArmyType::LightTank, 3, 170, 60, 40, 10);
      add(Kind::MILITIA, eArmyType::Infantry, 1, 8, 3, 26, 5);
      // A city has no attack, range or speed, so it neither shoots nor walks.
      add(Kind::CITY, eArmyType::CityArea, 4, 1000, 0, 0, 0);
    });
  }

  /// The first of these of this kind and owner.
  static EnterAttr Pick(const kxio::List<EnterAttr>& seen, int32_t kind, int32_t ownerKind) {
    for (const EnterAttr& each : seen) {
      if (each.objAttr.weaType == kind && MapObjId::Kind(each.id.owner) == ownerKind) return each;
    }
    throw std::runtime_error("no such unit in view");
  }

  // Time runs at 60 so that walks and fights end soon; a test can stop it with SetSpeed(0) and
  // start it again.
  PracticeServer server{{.assets = "", .speed = 60}};
};

TEST_F(BattleTest, ANewRoleGoesStraightIntoItsFirstBattle) {
  Player player(server);
  player.SignIn("D@1");
  EXPECT_EQ(BATTLEFIELD, player.role.teachBattle.battleId);
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  EXPECT_EQ(LobbyBattlecopyBean::Matched, copy.state);

  Soldier soldier(copy);
  const auto seen = soldier.Enter(player, copy).enterList;
  EXPECT_EQ(player.roleId, soldier.info.roleId);
  EXPECT_EQ(1, soldier.info.cities.Size());
  const EnterAttr city = Pick(seen, Kind::CITY, MapObjId::ROLE);
  // The id of a city is made up of its owner's role and the capital's own number.
  EXPECT_EQ((MapObjId{player.roleId, soldier.info.capitalId}), city.id);
  EXPECT_EQ(player.role.roleName, city.name);
  EXPECT_EQ(200, Pick(seen, Kind::RIFLEMEN, MapObjId::ROLE).curNum);
  Pick(seen, Kind::MILITIA, MapObjId::NPC);
  Pick(seen, Kind::STUART, MapObjId::FACTION_NPC);
}

TEST_F(BattleTest, TroopsWalkAndAreSeenByWhoeverLooksThere) {
  Player player(server), other(server);
  player.SignIn("D@1");
  other.SignIn("D@2");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  // The second player to queue is put into the same battle, without which he couldn't watch the
  // first.
  EXPECT_EQ(copy.id, other.QueueForFirstBattle().id);
  Soldier soldier(copy), watcher(copy);
  EnterAttr troop = Pick(soldier.Enter(player, copy).enterList, Kind::RIFLEMEN, MapObjId::ROLE);
  watcher.Enter(other, copy);
  const Vector2D from = troop.curpos, to = {from.x + 700, from.y};
  // A small window some 300 along a walk of 700. It holds neither end of the way, so the troop has
  // to come into view and go out of it again.
  watcher.Look({from.x + 300, from.y - 10}, {20, 20});

  soldier.Send<MoveFindPathReq>({.id = troop.id, .despos = to});
  EXPECT_EQ(to.x, soldier.Await<MoveBroadcast>().toList.Last().x);
  EXPECT_EQ(Success, soldier.Await<MoveFindPathRep>().retCode);
  watcher.Await<MoveToEnter>(
      [&](const auto& entered) { return entered.enterList.Size() == 1 && entered.enterList.First().id == troop.id; });
  watcher.Await<MoveToLeave>([&](const auto& left) { return left.leaveList.Contains(troop.id); });
  EXPECT_EQ(to.x, soldier.Await<MoveStopBroadcast>().curpos.x);

  // He can see the troop but doesn't own it, so his order is refused.
  watcher.Send<MoveFindPathReq>({.id = troop.id, .despos = from});
  EXPECT_EQ(NotYours, watcher.Await<MoveFindPathRep>().retCode);
}

TEST_F(BattleTest, OrdersAreCarriedOutOneAfterTheOther) {
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  const EnterAttr troop = Pick(soldier.Enter(player, copy).enterList, Kind::RIFLEMEN, MapObjId::ROLE);
  // Waits for the next list of this troop and counts its orders, so each call uses up one message
  // and the calls must follow the order of the changes.
  const auto orders = [&] {
    return soldier.Await<AddExecuteListRep>([&](const auto& list) { return list.id == troop.id; }).eventList.Size();
  };
  // Each leg changes one coordinate: from 300, 400 the troop goes to 300, 350 and then to 250,
  // 350. The checks below look at the one that changed.
  const Vector2D first = {troop.curpos.x, troop.curpos.y - 50}, second = {first.x - 50, first.y};
  // With the clock stopped the troop can't arrive before the second order is in; otherwise the
  // list might never hold two.
  server.Visit([](World& world) { world.clock.SetSpeed(0); });
  soldier.Send<MoveFindPathReq>({.id = troop.id, .despos = first});
  soldier.Send<AddExecuteListReq>({.eventType = ExecuteListBean::Hold, .id = troop.id, .despos = second});
  EXPECT_EQ(1, orders());
  EXPECT_EQ(2, orders());
  server.Visit([](World& world) { world.clock.SetSpeed(60); });
  EXPECT_EQ(first.y, soldier.Await<MoveStopBroadcast>().curpos.y);
  // The first order has been carried out and taken off, leaving the hold.
  EXPECT_EQ(1, orders());
  EXPECT_EQ(second.x, soldier.Await<MoveStopBroadcast>().curpos.x);
  soldier.Send<AddExecuteListReq>({.eventType = ExecuteListBean::Move, .id = troop.id, .despos = first});
  EXPECT_EQ(QueueEnded, soldier.Await<RequestPosRes>().ret);  // nothing comes after a hold
}

TEST_F(BattleTest, AnAttackGoesOnUntilOneSideIsGone) {
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  const auto seen = soldier.Enter(player, copy).enterList;
  const EnterAttr tank = Pick(seen, Kind::STUART, MapObjId::ROLE),
                  enemy = Pick(seen, Kind::RIFLEMEN, MapObjId::FACTION_NPC);

  // The neutral militia is in view but may not be attacked, while the enemy faction's riflemen
  // may.
  soldier.Send<AttackToReq>({.id = tank.id, .type = 2, .targetId = Pick(seen, Kind::MILITIA, MapObjId::NPC).id});
  EXPECT_EQ(NoTarget, soldier.Await<AttackToRep>().retCode);
  soldier.Send<AttackToReq>({.id = tank.id, .type = 2, .targetId = enemy.id});
  EXPECT_EQ(enemy.id, soldier.Await<AttackToRep>().assignedTargetId);
  const auto isTank = [&](const auto& start) { return start.fightAttrObj.attackerId == tank.id; };
  EXPECT_TRUE(soldier.Await<MapStartAttack>(isTank).curState.Has(MapObjState::ATTACK));
  int32_t left = enemy.curNum;
  // Follows the defender hit by hit, whoever strikes him. What he has left must be what he had
  // before less the loss under key 2: from 200, a loss of 30 leaves 170. A missed result would
  // break the chain, so none may be skipped. DEAD has to appear exactly when nobody is left.
  while (left > 0) {
    const auto result =
        soldier.Await<MapAttackResult>([&](const auto& hit) { return hit.fightAttrObj.defenderId == enemy.id; });
    EXPECT_EQ(left - result.defenderInfo.attrMap.At(2), result.defenderInfo.curNum);
    left = result.defenderInfo.curNum;
    EXPECT_EQ(left == 0, result.defenderInfo.curState.Has(MapObjState::DEAD));
  }
  soldier.Await<DelMapObject>([&](const auto& gone) { return gone.leaveList.Contains(enemy.id); });
}

TEST_F(BattleTest, WhoLosesHisCityIsBornAgainElsewhere) {
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  const EnterAttr city = Pick(soldier.Enter(player, copy).enterList, Kind::CITY, MapObjId::ROLE);
  soldier.Send<AreaJoinReq>({1});
  EXPECT_EQ(NotJoinable, soldier.Await<RequestRes>().ret);  // he has a city

  // Takes the city away directly, without a fight.
  server.Visit([&](World& world) { HandOver(*world.FindBattle(copy.id)->Find(city.id), RAIDERS); });
  // Waits until the server has told him that he has no city, as the same request was refused while
  // he had one.
  soldier.Await<SynCityList>([](const auto& list) { return list.cities.IsEmpty(); });
  soldier.Send<AreaJoinReq>({1});
  const SynCityList::Data list = soldier.Await<SynCityList>([](const auto& list) { return !list.cities.IsEmpty(); });
  // He gets a city in another place, and the answer to his request names that same place.
  EXPECT_NE(city.curpos.x, list.cities.First().pos.x);
  EXPECT_EQ(list.cities.First().pos.x, soldier.Await<AreaJoinRep>().pos.x);
}

TEST_F(BattleTest, TheRewardWaitsInTheLobbyWhenTimeIsUp) {
  server.Visit([](World& world) {
    // Has to be set before the player queues, so that his battle is made with the short limit.
    world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.At(BATTLEFIELD).timeLimit = 1;
  });
  Player player(server);
  player.SignIn("D@1");
  const kxio::Text session = player.role.sessionId;
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier soldier(copy);
  soldier.Enter(player, copy);
  const NotifyBattlefieldClose::Data end = soldier.Await<NotifyBattlefieldClose>();
  EXPECT_EQ(1, end.personalRank);
  const auto list = [&] {
    return player.Ask<RoleDoingBattlecopyListReq, RoleDoingBattlecopyListRep>({.sessionId = session}).battlecopyList;
  };
  // The battle stays in his list as ended until the reward is collected; after that the list is
  // empty.
  EXPECT_EQ(LobbyBattlecopyBean::Ended, list().First().state);
  const auto collect = [&] {
    return player
        .Ask<LobbyCollectBattlefiledRewardReq, LobbyCollectBattlefiledRewardRes>(
            {.sessionId = session, .instanceId = copy.id})
        .retCode;
  };
  EXPECT_EQ(Success, collect());
  // A second request gets its own code and, as the balance shows, no more money.
  EXPECT_EQ(RewardCollected, collect());
  const int32_t money = player.Ask<LobbySynRoleInfoReq, LobbySynRoleInfoRep>({.sessionId = session}).money;
  // The money from signing in plus the reward's goods under key 13, added once.
  EXPECT_EQ(player.role.money + end.reward.goods.At(13), money);
  EXPECT_TRUE(list().IsEmpty());

  constexpr int32_t GANNET_STRAIT = 101, BEST = 6;
  // Makes a battle elsewhere and ends it at once, so that there is one result to compare with the
  // battle that ran out of time.
  server.Visit([&](World& world) { world.Match(world.roles.at(player.roleId), GANNET_STRAIT).End(); });
  for (const LobbyBattles& offer :
       player.Ask<ChooseBattleTypeReq, ChooseBattleTypeRep>({.type = 1, .sessionId = session}).battleList) {
    EXPECT_EQ(offer.passStar, offer.battleId == GANNET_STRAIT ? BEST : 0) << "the first battle was lost";
  }
}

TEST_F(BattleTest, ARolePlaysFromOnePlaceUntilItIsKicked) {
  Player player(server);
  player.SignIn("D@1");
  const LobbyBattlecopyBean copy = player.QueueForFirstBattle();
  Soldier first(copy), second(copy), kicker(copy);
  first.Enter(player, copy);
  // Entering again with the same role sends the earlier connection away, not the new one.
  second.Enter(player, copy);
  EXPECT_TRUE(first.IsSentAway());
  // The kicker never entered the battle himself; the ids of the role and the battle are all that
  // he sends.
  kicker.Send<KickBattleFromLobbyReq>({player.roleId, copy.id});
  EXPECT_EQ(Success, kicker.Await<KickBattleFromLobbyRes>().code);
  EXPECT_TRUE(second.IsSentAway());

  // This server has made one battle, so the next id belongs to none.
  kicker.Send<EnterBattleFromLobbyReq>({.roleId = player.roleId, .id = copy.id + 1});
  EXPECT_EQ(NoBattle, kicker.Await<EnterBattleFromLobbyRep>().retCode);
}

}  // namespace
}  // namespace server
