#include <bit>

#include "server/battle/saving/saved_battles.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

/// Two commanders give any orders to any units.
class ChaosTest : public FieldTest {
 protected:
  void Reinforce(Client& client) {
    constexpr int32_t KINDS[] = {RIFLES, RIFLES, TRUCK,   TANK,     FIELD_GUN, LONG_TOM, SCOUT,          FLAK,
                                 DAKOTA, BOMBER, FIGHTER, CORVETTE, FREIGHTER, 7201,     Kind::BARRACKS, Kind::VILLAGE};
    const int32_t kind = KINDS[random.Whole(0, std::size(KINDS) - 1)];
    ids.push_back(Stage(client.commander, {.kind = kind, .middle = AnyPlace()})[0]->Id());
  }
  Vector2D AnyPlace() { return {coast.x + random.Between(-150, 150), coast.y + random.Between(-150, 150)}; }
  MapObjId AnyUnit() { return ids[ids.size() - 1 - random.Whole(0, std::min<int32_t>(40, ids.size() - 1))]; }

  void OrderAnything(Client& client) {
    const MapObjId unit = AnyUnit(), other = AnyUnit();
    const Vector2D place = AnyPlace();
    const int32_t number = random.Whole(0, 2), state = random.Whole(21, 22);
    const Unit* carrier = battle.Find(other);
    const std::function<void()> orders[] = {
        [&] { client.Send<MoveFindPathReq>({.id = unit, .despos = place, .type = number}); },
        [&] {
          client.Send<MoveTo>({unit, {place, AnyPlace()}});
        },
        [&] { client.Send<AttackToReq>({.id = unit, .dest = place, .type = number, .targetId = other}); },
        [&] {
          client.Send<MapObjHoldReq>({unit, place});
        },
        [&] { client.Send<StopAttack>({unit}); },
        [&] {
          client.Send<AddExecuteListReq>({random.Whole(1, 10), unit, {}, {}, place, number, other});
        },
        [&] {
          client.Send<ArmySpecialBehavior>({unit, 0, state, place});
        },
        [&] {
          client.Send<ArmyCancelSpecialBehavior>({unit, 0, state});
        },
        [&] {
          client.Send<MultiEnterReq>({{unit, AnyUnit(), AnyUnit(), AnyUnit()}, other});
        },
        [&] {
          client.Send<UnloadReq>({other, carrier ? carrier->cargo : kxio::List{unit}, 1});
        },
        [&] {
          client.Send<OccupyReq>({unit, other});
        },
        [&] { client.Send<StartPacifyReq>({unit}); },
        [&] {
          client.Send<CancelProcessReq>({random.Whole(5, 34), unit});
        },
        [&] {
          client.Send<ClientSplitArmyReq>({unit, number});
        },
        [&] {
          client.Send<MergeObjectReq>({{unit, unit}, other});
        },
        [&] {
          client.Send<DissolveObjectReq>({{unit, unit}});
        }};
    orders[random.Whole(0, std::size(orders) - 1)]();
  }

  static void CheckUnit(const Unit& unit) {
    const std::string what = kxio::ToString(unit.seen);
    EXPECT_EQ(unit.IsBeaten(), unit.Strength() == 0) << what;
    EXPECT_EQ(1, std::popcount(unit.seen.objAttr.curState.value & 31u)) << what;
    if (unit.IsInside()) {
      const Unit* carrier = unit.battle.Find(unit.carrier);
      EXPECT_TRUE(carrier && carrier->cargo.Contains(unit.Id()) && unit.viewers.empty()) << what;
    }
    for (const MapObjId& id : unit.cargo) EXPECT_TRUE(unit.battle.Find(id)) << what;
    if (unit.IsBeaten()) {
      EXPECT_TRUE(unit.orders.IsEmpty() && !unit.HasTarget()) << what;
    }
  }

  base::Random random{7};
  const Vector2D coast = FindGround(TerrainType::COAST);
  std::vector<MapObjId> ids;
};

TEST_F(ChaosTest, NoMixOfOrdersBreaksABattle) {
  world.random.Seed(7);
  Client rival(battle, NewRole("Bo"));
  for (int step = 0; step < 3000 && !HasFailure(); ++step) {
    for (Client* client : {&me, &rival}) {
      if (step % 12 == 0) Reinforce(*client);
      OrderAnything(*client);
    }
    battle.Step(0.25);
    if (step % 20 == 0) battle.ForEachUnit(CheckUnit);
  }
  EXPECT_GT(me.commander.kills, 0);
  ReadBattle(world, WriteBattle(battle))->Step(0.25);
}

}  // namespace
}  // namespace server
