#pragma once

#include <map>
#include <memory>
#include <string>

#include "base/ordered.hpp"
#include "protocol/lobby/battle.hpp"
#include "server/battle/ground.hpp"
#include "server/battle/unit.hpp"
#include "server/link.hpp"

namespace kx::path {
struct BattlefieldLegacy;
}

namespace server {

class Battle;
class World;
struct Role;

/// A role that takes part in a battle, whether it is there or not.
class Commander {
 public:
  Commander(Battle& battle, Role& role) : battle(battle), role(role) {}

  Battle& battle;
  Role& role;
  Link* link = nullptr;  ///< null while he is away
  bool hasEntered = false;
  bool hasGivenUp = false;
  bool isOnMap = false;  ///< his client shows the map
  kx::protocol::common::ViewParam view;
  int32_t capital = 0;  ///< the city's instance; 0 for none
  int32_t camp = 0;
  int32_t money = 0;
  int32_t lastInstance = 0;
  int32_t kills = 0;  ///< units, soldier by soldier
  int32_t losses = 0;
  int32_t rank = 0;        ///< when it is over
  bool hasReward = false;  ///< that waits to be collected

  template <class Message>
  void Send(const typename Message::Data& data) const {
    if (link) link->Send<Message>(data);
  }

  /// Who he is here and what he owns.
  void TellOwnState() const;

  /// He goes, or plays from another place.
  void Leave();

  bool CanSee(const Vector2D& place) const;
  bool Sees(const MapObjId& id) const { return isOnMap && _inView.Contains(id); }

  /// What his client does not show yet, and what it has to take away, now that `view` is another one.
  void LookAround(kxio::List<EnterAttr>& entered, kxio::List<MapObjId>& left);
  /// Shows him the unit or takes it from view, wherever it stands now.
  void Watch(const Unit& unit);
  void Forget(const MapObjId& id) { _inView.Remove(id); }

 private:
  base::OrderedSet<MapObjId> _inView;
};

/// One run of a battlefield.
class Battle {
 public:
  Battle(World& world, int32_t id, int32_t prototype);

  World& world;
  const int32_t id;
  const int32_t prototype;
  const int64_t startTime;  ///< server time
  Ground ground;

  std::map<int64_t, Commander> commanders;  ///< by role
  base::OrderedMap<MapObjId, std::unique_ptr<Unit>> units;

  /// Takes a role in.
  Commander& Join(Role& role);
  /// Gives him a city, some buildings and troops. False: there is no place left.
  bool Settle(Commander& commander);
  Commander* FindCommander(int64_t roleId);
  /// Whether a role that was never here can join.
  bool HasRoomFor(int64_t roleId) const;
  /// It lasts as long as its table says.
  bool IsOver() const { return _duration >= 0; }
  void End();
  /// He gives up: all that is his goes.
  void Surrender(Commander& commander);

  int64_t Elapsed() const;   ///< milliseconds
  int64_t LeftTime() const;  ///< milliseconds; 0 where there is no limit

  /// Null when it is gone.
  Unit* Find(const MapObjId& id);
  /// A unit that he may command. Refuses those of others.
  Unit& Own(const Commander& commander, const MapObjId& id);

  /// Puts a unit on the map; `centreOf` is the territory that it is the centre of. Nothing happens, and null comes
  /// back, when the tables know no such kind.
  Unit* Place(const MapObjId& id, int32_t kind, const Vector2D& place, int32_t number, const Site* centreOf = nullptr);

  /// Gives a unit an order in place of all others. False: there is no way, or nothing to attack.
  bool Order(Unit& unit, ExecuteListBean order);
  /// Lets it walk these way points.
  bool OrderAlong(Unit& unit, const std::vector<Vector2D>& way);
  /// Gives it an order for when it is done with the others.
  bool OrderLater(Unit& unit, ExecuteListBean order);
  /// Ends whatever it does.
  void Halt(Unit& unit);

  bool AreEnemies(const MapObjId& a, const MapObjId& b) const;

  /// Lets time pass.
  void Step(double seconds);

  /// Sends something to all who see the unit.
  template <class Message>
  void Tell(const Unit& unit, const typename Message::Data& data) {
    for (auto& [role, commander] : commanders) {
      if (commander.Sees(unit.Id())) commander.template Send<Message>(data);
    }
  }

 private:
  const kx::path::BattlefieldLegacy* Row() const;
  const WeaponInfoBean* FindKind(int32_t kind) const;
  void PlaceRaiders(const Site& site);
  void PlaceGarrison(Site& site);
  bool BeginOrder(Unit& unit);
  void EndOrder(Unit& unit);
  void TellOrders(const Unit& unit);
  bool March(Unit& unit, const Vector2D& to);
  bool March(Unit& unit, const std::vector<Vector2D>& way);
  bool IsInReach(const Unit& unit, const Unit& target) const;
  void Walk(Unit& unit, double seconds);
  void Fight(Unit& unit, double seconds);
  void LookForEnemies();
  void Hit(Unit& attacker, Unit& defender);
  void Beat(Unit& unit);
  void CeaseFire(Unit& unit);
  void RemoveDead(double seconds);
  void Remove(const MapObjId& id);
  void SetState(Unit& unit, int32_t state);
  void Touch(Unit& unit);
  void TellChange(Unit& unit);

  int32_t _lastInstance = 0;  ///< of the computer's troops, below 0
  double _untilLook = 0;
  int64_t _duration = -1;  ///< milliseconds, once it is over
};

}  // namespace server
