#pragma once

#include <vector>

#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "protocol/client.hpp"
#include "server/state.hpp"

namespace server {

using kx::Good;
using kx::Kind;
using kx::client::protocol::EnterAttr;
using kx::client::protocol::ExecuteListBean;
using kx::path::eArmyType;
using kx::protocol::common::MapObjId;
using kx::protocol::common::MapObjState;
using kx::protocol::common::Vector2D;
using kx::resouce::tech::WeaponInfoBean;

class Battle;
class Commander;

/// How much of which goods.
using Amounts = kxio::Map<int32_t, int32_t>;

/// Work that takes time: a process of a unit (work/processes.hpp), or an entry of a queue (work/queues.hpp).
struct Process {
  int32_t kind = 0;      ///< the number of a `MapObjState`, or the `QuickFunction` of a queue
  int64_t duration = 0;  ///< milliseconds
  Amounts refund;        ///< what cancelling gives back
  // What it is about, as far as its kind needs that.
  int32_t subject = 0;
  int32_t count = 0;
  MapObjId target;

  int64_t begin = 0;  ///< on the battle's clock

  int64_t End() const { return begin + duration; }

  // Kinds that clients don't know as processes.
  static constexpr int32_t SPAWNING = 100;
  static constexpr int32_t DYING = 101;
};

/// What buffs, behaviours and the like make of a unit's values. Features have their say in `FiguresCounted`.
struct Figures {
  float speed = 1, attack = 1, defence = 1, range = 1, view = 1, yield = 1;  ///< factors
  bool canAttack = true;
  bool isRooted = false;   ///< goes after no enemy by itself
  bool holdsFire = false;  ///< attacks only when it is told to
  bool isHidden = false;   ///< from all but friends
  bool isInvincible = false;
};

/// What is saved of every unit.
struct UnitRecord {
  EnterAttr seen;              ///< what clients see of it; they get it through `Describe`
  int32_t territory = 0;       ///< of a centre
  int32_t home = 0;            ///< the instance of an annex's centre, or of a district's city
  MapObjId carrier;            ///< the base, ship or aircraft that it is in
  kxio::List<MapObjId> cargo;  ///< the troops that are in it

  kxio::List<Process> processes;
  kxio::List<ExecuteListBean> orders;  ///< the first is at work
  Vector2D post;                       ///< where it goes back to after a fight
  MapObjId target;                     ///< what it fights
  bool isShelling = false;             ///< it fires at `aim`, whatever is there
  Vector2D aim;
  double untilShot = 0;  ///< seconds
  int32_t kills = 0;
};

/// A troop or a building. `Battle::Place` makes them. Keep ids, not addresses, from one step to the next.
class Unit : public Stateful, public UnitRecord {
 public:
  Unit(Battle& battle, const WeaponInfoBean& kind);

  Battle& battle;
  const WeaponInfoBean& kind;
  const kx::path::CombatArmyType& type;
  Figures figures;
  std::vector<Commander*> viewers;  ///< whose clients show it

  const MapObjId& Id() const { return seen.id; }
  int64_t OwnerId() const { return seen.id.owner; }
  /// Null for the computer's parties.
  Commander* Owner() const;
  const Vector2D& Place() const { return seen.curpos; }
  /// Its men, vehicles, aircraft or ships.
  int32_t Count() const { return seen.curNum; }

  bool IsBuilding() const { return kind.armyType >= eArmyType::CityArea; }
  bool IsCity() const { return kind.armyType == eArmyType::CityArea; }
  bool IsAnnex() const { return kind.armyType >= eArmyType::Tower; }
  bool IsCentre() const { return IsBuilding() && !IsAnnex(); }
  bool IsLandTroop() const { return kind.armyType < eArmyType::Recon; }
  bool IsAircraft() const { return !IsLandTroop() && kind.armyType < eArmyType::AircraftCarrier; }
  bool IsShip() const { return kind.armyType >= eArmyType::AircraftCarrier && !IsBuilding(); }
  /// Whether its kind has this row of `CommandType`.
  bool Knows(int32_t command) const { return type.cmdNormal.Contains(command); }
  /// Ships and aircraft know the command only for the land troops that are ordered with them.
  bool CanCapture() const { return IsLandTroop() && Knows(ExecuteListBean::Capture); }

  bool Is(int32_t state) const { return seen.objAttr.curState.Has(state); }
  bool IsBeaten() const { return Is(MapObjState::DEAD) || Is(MapObjState::RUIN); }
  /// Neither beaten nor still a building site.
  bool IsAtWork() const { return !IsBeaten() && !Is(MapObjState::Buiding); }
  bool IsInside() const { return carrier != MapObjId(); }
  bool IsGone() const { return _isGone; }
  bool HasTarget() const { return target != MapObjId(); }
  /// Whether an order of this kind is at work.
  bool Does(int32_t order) const { return !orders.IsEmpty() && orders.First().eventType == order; }

  /// Sets one of IDLE, MOVE, ATTACK, DEAD and RUIN in place of the others. The message that goes with it tells clients.
  void SetActivity(int32_t state);
  /// Sets or clears any other state bit.
  void SetState(int32_t state, bool holds);

  /// The attack of one of it on a kind of defence at its level, without `figures`; 0: it can do nothing there.
  float BaseAttack(int32_t defenceType) const;
  /// Hit points in all. A troop has as many men as they are good for.
  int32_t Strength() const { return seen.objAttr.sumHp; }
  void SetStrength(int32_t strength);
  /// A building keeps its damage.
  void SetLevel(int32_t level);

  /// Counts `figures` anew, and the values that follow from them.
  void Refresh();
  /// Has those who see it told of its state, once the request or step is over.
  void NoteChange();
  /// Its record as of now.
  const EnterAttr& Describe();
  /// A time for a message about it: clients ignore what is not newer than what they know.
  int64_t Stamp();

  /// Sends something to all who see it. Defined in commander.hpp.
  template <class Message>
  void Tell(const typename Message::Data& data) const;

 private:
  friend class Battle;
  friend class UnitGrid;

  int32_t _cell = -1;       ///< in the grid
  bool _isStirred = false;  ///< it may have come into somebody's view, or left it
  bool _hasChanged = false;
  bool _isGone = false;
};

}  // namespace server
