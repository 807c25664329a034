#pragma once

#include <map>
#include <memory>
#include <unordered_map>
#include <vector>

#include "server/battle/commander.hpp"
#include "server/battle/map/ground.hpp"
#include "server/battle/map/unit_grid.hpp"
#include "server/battle/unit.hpp"

namespace kx::path {
struct Battlefield;
struct BattlefieldLegacy;
}  // namespace kx::path

namespace server {

class World;

/// What is saved of every battle.
struct BattleRecord {
  int32_t id = 0;
  int32_t prototype = 0;
  double seconds = 0;   ///< its own clock, which stands still while the server does
  int64_t endTime = 0;  ///< server time; 0 while it runs
  int32_t lastInstance = 0;
};

/// What `Battle::Place` puts on the map.
struct Placing {
  int64_t owner = 0;
  int32_t kind = 0;  ///< a weapon id
  Vector2D place;    ///< troops take the nearest where they can be
  int32_t count = 1;
  int32_t level = 1;
  int32_t home = 0;                ///< see `UnitRecord`
  const Site* centreOf = nullptr;  ///< the territory that it is the centre of
};

/// One run of a battlefield: its clock, commanders and units. The rules are features; README.md tells where they are.
class Battle : public Stateful, public BattleRecord {
 public:
  /// A new one.
  Battle(World& world, int32_t id, int32_t prototype);
  /// One that was saved, still without commanders and units.
  Battle(World& world, const BattleRecord& record);

  World& world;
  const kx::path::BattlefieldLegacy& rules;
  const kx::path::Battlefield& setup;  ///< the servers' own definition of the battlefield
  Ground ground;
  std::map<int64_t, Commander> commanders;  ///< by role

  /// Takes a role in. Where the battlefield has areas, it has no city until its client asks for a place.
  Commander& Admit(Role& role);
  /// Takes a role in and gives it a city at once, for those who have no client to ask.
  Commander& Join(Role& role);
  Commander* FindCommander(int64_t roleId);
  /// Whether a role that was never here can join.
  bool HasRoomFor(int64_t roleId) const;
  bool IsOver() const { return endTime != 0; }
  void End();

  /// The battle's clock, in milliseconds.
  int64_t Elapsed() const { return static_cast<int64_t>(seconds * 1000 + 0.5); }
  /// Milliseconds; 0 where there is no limit.
  int64_t LeftTime() const;
  /// The server time at which it would have begun, had it never stood still.
  int64_t StartTime() const;

  /// Null when it is gone.
  Unit* Find(const MapObjId& id) const;
  /// Null when the tables know no such kind.
  const WeaponInfoBean* FindKind(int32_t kind) const;
  /// In the order in which he got them. Walk a copy when the loop places, removes or hands over units.
  const std::vector<Unit*>& UnitsOf(int64_t owner) const;
  /// `visit` may place and remove units.
  template <class Visit>
  void ForEachUnit(Visit visit) const {
    for (size_t i = 0; i < _units.size(); ++i) {
      if (!_units[i]->IsGone()) visit(*_units[i]);
    }
  }
  /// The units on the map within a circle. `visit` may neither place, move nor remove any.
  template <class Visit>
  void ForEachNear(const Vector2D& place, float radius, Visit visit) const {
    _grid.ForEachNear(place, radius, visit);
  }

  /// Nothing happens, and null comes back, when the tables know no such kind.
  Unit* Place(const Placing& placing);
  /// Takes in a unit whose record is filled.
  Unit& Adopt(std::unique_ptr<Unit> unit);
  void MoveTo(Unit& unit, const Vector2D& place);
  /// Takes a troop off the map into a base, ship or aircraft.
  void PutInside(Unit& troop, Unit& carrier);
  /// Brings it back, to the nearest place where it can be.
  void PutOutside(Unit& troop, const Vector2D& place);
  /// Gives it another id. For a centre with all that belongs to it there is `HandOver` in economy/cities.hpp.
  void ChangeOwner(Unit& unit, int64_t owner);
  void Remove(Unit& unit);

  /// Lets time pass, a quarter of a second at most.
  void Step(double time);
  /// Sends clients what was noted since the last call, and frees the units that are gone.
  void TellChanges();

 private:
  friend class Unit;

  struct HashOfId {
    size_t operator()(const MapObjId& id) const { return static_cast<size_t>(id.owner) * 31 + id.instance; }
  };

  void Name(Unit& unit, int64_t owner);
  void List(Unit& unit);
  void Unlist(Unit& unit);
  void TakeOffMap(Unit& unit);
  void Stir(Unit& unit);

  std::vector<std::unique_ptr<Unit>> _units;
  std::unordered_map<MapObjId, Unit*, HashOfId> _byId;
  std::unordered_map<int64_t, std::vector<Unit*>> _byOwner;
  UnitGrid _grid;

  // Since clients were last told.
  std::vector<Unit*> _stirred;
  kxio::List<MapObjId> _deleted;
  bool _hasRemoved = false;
};

}  // namespace server
