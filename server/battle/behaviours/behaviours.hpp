#pragma once

#include "server/battle/unit.hpp"
#include "server/feature.hpp"

/// The special behaviours of troops: setting up, patrolling, bombing … A troop has one at a time, of those that its
/// army type lists as commands. It prepares for a while, and is then in the state until it is given another order.
namespace server {

struct Behaviour {
  int32_t command = 0;
  int32_t state = MapObjState::SpecialBehavior1;  ///< the bit that it sets
  int32_t preparation = 0;                        ///< seconds
  /// The order that takes the troop to the chosen place; 0: it stays where it is.
  int32_t order = 0;
  /// Refuses a place or a troop that won't do, or changes the place.
  void (*check)(Unit& troop, Vector2D& place) = nullptr;
  /// The troop is ready and at that place.
  void (*arrive)(Unit& troop) = nullptr;
  /// What it does to the troop once that is ready.
  void (*effect)(Figures& figures) = nullptr;
  /// It is over when the troop has arrived. Others go on there, unless more orders wait.
  bool endsThere = false;
  /// It lasts through other orders, until the troop has to move for one.
  bool isStance = false;
};
Addition Behaves(const Behaviour& behaviour);

/// Of a troop.
struct Conduct {
  int32_t command = 0;  ///< of its behaviour; 0 for none
  Vector2D start;       ///< where it was when it was told
  Vector2D place;       ///< what it was told
};

/// Refuses what the troop doesn't know, and a place that it can't get to.
void BeginBehaviour(Unit& troop, int32_t command, Vector2D place);
void EndBehaviour(Unit& troop);
/// The command of the behaviour that it is ready in; 0 for none.
int32_t BehaviourOf(const Unit& troop);
/// How many times as quick it will be once it is ready in the one that it prepares for.
float SpeedupAhead(const Unit& troop);

}  // namespace server
