/*
 * Throws random orders and malformed requests at a battle and checks that its units stay
 * consistent. The first test lets two clients order units from one shared pool while the battle
 * steps. The second builds on the same fixture and fills requests of the registered protocols with
 * odd values by walking their type descriptions. Both check the same rules for each unit at
 * intervals, and finish by saving the battle, reading it back and stepping the copy.
 */
#include <bit>

#include "config/kinds.hpp"
#include "net/plan.hpp"
#include "protocol/registry.hpp"
#include "server/battle/saving/saved_battles.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

/// Two commanders give any orders to any units.
class ChaosTest : public FieldTest {
 protected:
  // Ids go into one pool for both commanders and are never taken out, so later orders also hit
  // units of the other side and units that are gone. Riflemen stand twice in the table and come up
  // in 2 of 16 draws.
  void Reinforce(Client& client) {
    constexpr int32_t KINDS[] = {Kind::RIFLEMEN,  Kind::RIFLEMEN,    Kind::LORRY,     Kind::STUART,
                                 Kind::FIELD_GUN, Kind::LONG_TOM,    Kind::SCOUT_CAR, Kind::BOFORS,
                                 Kind::DAKOTA,    Kind::MITCHELL,    Kind::SPITFIRE,  Kind::CORVETTE,
                                 Kind::LIBERTY,   Kind::ILLUSTRIOUS, Kind::BARRACKS,  Kind::VILLAGE};
    const int32_t kind = KINDS[random.Whole(0, std::size(KINDS) - 1)];
    ids.push_back(Stage(client.commander, {.kind = kind, .middle = AnyPlace()})[0]->Id());
  }
  Vector2D AnyPlace() { return {coast.x + random.Between(-150, 150), coast.y + random.Between(-150, 150)}; }
  // Picks among the newest 41 ids at most, so that orders keep reaching recent units: of 100 ids,
  // those at index 59 to 99. The pool must not be empty, hence a reinforcement comes before the
  // first order.
  MapObjId AnyUnit() { return ids[ids.size() - 1 - random.Whole(0, std::min<int32_t>(40, ids.size() - 1))]; }

  // Draws the common values first and then runs one order out of the table. Unit and target come
  // from the same pool and may be the same unit.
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
          // The id may belong to no unit any more. Then a list with one arbitrary unit stands in
          // for the cargo.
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
          // The same unit is named twice on purpose, as the server has to cope with duplicates
          // here and when dissolving.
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
    // Exactly one of the lowest five state bits must be set: 4 passes, while 0 and 6 fail.
    EXPECT_EQ(1, std::popcount(unit.seen.objAttr.curState.value & 31u)) << what;
    // Carrier and passenger must agree: the carrier exists and lists the unit, and nobody views a
    // unit that is inside.
    if (unit.IsInside()) {
      const Unit* carrier = unit.battle.Find(unit.carrier);
      EXPECT_TRUE(carrier && carrier->cargo.Contains(unit.Id()) && unit.viewers.empty()) << what;
    }
    for (const MapObjId& id : unit.cargo) EXPECT_TRUE(unit.battle.Find(id)) << what;
    if (unit.IsBeaten()) {
      EXPECT_TRUE(unit.orders.IsEmpty() && !unit.HasTarget()) << what;
    }
  }

  // The fixed seed repeats the same draws in every run, so a failure can be reproduced.
  base::Random random{7};
  const Vector2D coast = FindGround(TerrainType::COAST);
  std::vector<MapObjId> ids;
};

TEST_F(ChaosTest, NoMixOfOrdersBreaksABattle) {
  world.random.Seed(7);
  Client rival(battle, NewRole("Bo"));
  // The steps make 750 seconds of battle, with a new unit for each client every 3 seconds. The
  // loop ends at the first failure, which keeps the output close to its cause.
  for (int step = 0; step < 3000 && !HasFailure(); ++step) {
    for (Client* client : {&me, &rival}) {
      if (step % 12 == 0) Reinforce(*client);
      OrderAnything(*client);
    }
    battle.Step(0.25);
    if (step % 20 == 0) battle.ForEachUnit(CheckUnit);
  }
  // Without a kill the orders would hardly have led to fighting, and the checks above would prove
  // little.
  EXPECT_GT(me.commander.kills, 0);
  ReadBattle(world, WriteBattle(battle))->Step(0.25);
}

/// Sends requests of all kinds with contents that no client would send.
class NonsenseTest : public ChaosTest {
 protected:
  NonsenseTest() {
    std::vector<kxio::ProtocolItem> rows;
    kx::ProtocolConfig::LoadPrococols(rows);
    for (kxio::ProtocolItem& row : rows) {
      // Keeps the protocols that have a handler; the others could not be tested by sending them.
      if (FindHandler(row.id)) requests.push_back(std::move(row));
    }
  }

  /// Whatever the last requests have cost.
  void Restore() {
    // Also fills the pool of ids, which must happen before the first request is filled in.
    Reinforce(me);
    Role& role = me.commander.role;
    role.level = 10;
    role.money = role.gem = role.crystal = 1'000'000;
    if (Unit* capital = me.commander.Capital()) Receive(*capital, {{1, 90'000}, {2, 5000}, {3, 50'000}});
    // An earlier request may have ended the session or left the battle, so both are renewed;
    // otherwise the following requests could fail early and test little.
    if (!world.IsSignedIn(session)) session = world.BeginSession(role);
    me.Send<kx::ls::protocol::role::EnterBattleFromLobbyReq>({.roleId = role.id, .id = battle.id});
  }

  int64_t AnyNumber() {
    const int64_t telling[] = {-1,   Kind::CITY, Kind::BARRACKS, Kind::RIFLEMEN,  Kind::STUART, GANNET_STRAIT,
                               1000, INT32_MAX,  INT32_MIN,      me.commander.id, battle.id};
    // Half the draws are small numbers from 0 to 60, the other half known kinds, ids and limits,
    // each of these 11 about once in 22 draws.
    return random.Whole(0, 1) == 0 ? random.Whole(0, 60) : telling[random.Whole(0, std::size(telling) - 1)];
  }
  std::string AnyText() {
    const std::string texts[] = {"", "Bo", "5", "1,2|3,4", "-1|-1", "##KEY", "[ff0000]", std::string(3000, 'x')};
    return texts[random.Whole(0, std::size(texts) - 1)];
  }
  float AnyLength() {
    const float lengths[] = {0, -1, NAN, INFINITY, 1e30f, coast.x, coast.y, 500};
    return lengths[random.Whole(0, std::size(lengths) - 1)];
  }

  void Fill(const kxio::Type& type, void* value, std::string_view name = {}) {
    using kxio::Type, kxio::As;
    // Ids are told by their exact type, before the kinds are looked at, so that they mostly name
    // units that have existed.
    if (*type.id == typeid(MapObjId)) {
      As<MapObjId>(value) = AnyUnit();
    } else if (type.kind == Type::Bool) {
      As<bool>(value) = random.Whole(0, 1) == 1;
    } else if (type.kind == Type::Int32) {
      As<int32_t>(value) = static_cast<int32_t>(AnyNumber());
    } else if (type.kind == Type::Int64) {
      As<int64_t>(value) = AnyNumber();
    } else if (type.kind == Type::Float) {
      As<float>(value) = AnyLength();
    } else if (type.kind == Type::Text) {
      // A field of this name gets the real session. Items of lists, sets and maps are filled
      // without a name and so get arbitrary text.
      As<kxio::Text>(value) = name == "sessionId" ? session : AnyText();
    } else if (type.kind == Type::Record) {
      for (const auto& field : kxio::PlanOf(type).fields) Fill(*field.type, kxio::At(value, field.offset), field.name);
    } else if (type.kind == Type::List) {
      const size_t size = random.Whole(0, 3);
      void* items = kxio::Refill(type, value, size);
      for (size_t i = 0; i < size; ++i) Fill(*type.parts[0], kxio::At(items, i * type.parts[0]->size));
    } else if (type.kind == Type::Set || type.kind == Type::Map) {
      for (int32_t i = random.Whole(0, 3); i > 0; --i) {
        // A set has no mapped value and passes null for it. Equal keys may be drawn twice.
        kxio::AddEntry(type, value, [&](void* key, void* mapped) {
          Fill(*type.parts[0], key);
          if (mapped) Fill(*type.parts[1], mapped);
        });
      }
    }
  }

  std::vector<kxio::ProtocolItem> requests;
  std::string session;
};

TEST_F(NonsenseTest, NoRequestBreaksTheServer) {
  world.random.Seed(7);
  const char* seed = std::getenv("NONSENSE");
  // A seed from the environment changes the requests and raises their number from 5000 to 200000;
  // the world keeps its own seed. Text that is no number counts as 0.
  if (seed) random.Seed(std::atoi(seed));
  const int count = seed ? 200'000 : 5000;
  for (int sent = 0; sent < count && !HasFailure(); ++sent) {
    if (sent % 50 == 0) Restore();
    const auto& request = requests[random.Whole(0, static_cast<int32_t>(requests.size()) - 1)];
    SCOPED_TRACE(request.name);
    const kxio::SharedRecord ask(request.p->DataType());
    Fill(request.p->DataType(), ask.Get());
    EXPECT_NO_THROW(me.SendAny(request.id, request.p->Marshal(ask).Used()));
    const Role& role = me.commander.role;
    // Whatever was asked, no balance may fall below zero. This is checked after each request, so
    // the trace names the culprit.
    EXPECT_GE(std::min({role.money, role.gem, role.crystal, role.exp}), 0);
    // Battle time moves on every twentieth request, so several requests meet the same state before
    // the units are checked.
    if (sent % 20 != 0) continue;
    EXPECT_NO_THROW(battle.Step(0.25));
    battle.ForEachUnit(CheckUnit);
  }
  ReadBattle(world, WriteBattle(battle))->Step(0.25);
}

}  // namespace
}  // namespace server
