// Special ways to move: assault, strategic move, patrol, and keeping guard at a place.

#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/troops/orders.hpp"

namespace server {
namespace {

/// Quicker and harder, with less care.
void Charge(Figures& figures) {
  figures.speed *= 1.5f;
  figures.attack *= 1.25f;
  figures.defence *= 0.8f;
}

/// In column: twice as quick, and helpless.
void Hurry(Figures& figures) {
  figures.speed *= 2;
  figures.defence *= 0.5f;
}

void Watch(Figures& figures) {
  figures.view *= 1.3f;
  figures.defence *= 1.25f;
}

/// Guns that cover the sky keep their place, and reach farther.
void WatchSky(Figures& figures) {
  figures.view *= 1.4f;
  figures.range *= 1.4f;
  figures.isRooted = true;
}

void CheckBeat(Unit& troop, Vector2D& place) {
  constexpr float SHORTEST_BEAT = 8;
  if (IsWithin(troop.Place(), place, SHORTEST_BEAT)) throw Refusal(NoWay);
}

/// Back along the beat.
void TurnAround(Unit& troop) {
  Conduct& conduct = troop.State<Conduct>();
  std::swap(conduct.start, conduct.place);
  // The way is searched when the order begins.
  const Vector2D& here = troop.Place();
  AddPlannedOrder(troop,
                  {.eventType = ExecuteListBean::Attack, .curpos = here, .despos = conduct.place, .pathList = {here}});
}

const Feature manoeuvres = {
    Behaves({.command = CommandId::Assault,
             .preparation = 2,
             .order = ExecuteListBean::Attack,
             .effect = Charge,
             .endsThere = true}),
    Behaves({.command = CommandId::StrategyMove,
             .preparation = 4,
             .order = ExecuteListBean::Move,
             .effect = Hurry,
             .endsThere = true}),
    Behaves({.command = CommandId::Patrol, .order = ExecuteListBean::Attack, .check = CheckBeat, .arrive = TurnAround}),
    Behaves({.command = CommandId::Guard, .order = ExecuteListBean::Attack, .effect = Watch}),
    Behaves({.command = CommandId::GuardAir, .order = ExecuteListBean::Move, .effect = WatchSky}),
};

}  // namespace
}  // namespace server
