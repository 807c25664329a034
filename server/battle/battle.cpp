/*
 * Runs one battle: it keeps the clock, owns the units, finds them by id, by owner and by place,
 * and tells clients what changed. Units enter through Adopt and leave through Remove, which keep
 * these indexes in step. Changes gather in the stirred and deleted lists during a step, and
 * TellChanges sends and clears them at its end. Removed units stay allocated until then, so
 * pointers to them hold for the rest of the step.
 */
#include "server/battle/battle.hpp"

#include <cmath>

#include "base/log.hpp"
#include "config/battlefield.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/map/view.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/world.hpp"

namespace server {

/// What battles on the same map share.
struct LoadedGrounds {
  std::map<std::string, Ground> byMap;  ///< by the address that the map is downloaded from
};

static const Ground& GroundOf(World& world, const kx::path::BattlefieldLegacy& rules, int32_t prototype) {
  const std::string map = world.downloads.NewestMap(rules.map_file.Stored()).url;
  const auto [loaded, isNew] = world.State<LoadedGrounds>().byMap.try_emplace(map);
  // The address is the key, so prototypes with the same map load it once, and a newer map gets an
  // entry of its own.
  if (isNew) world.LoadGround(prototype, loaded->second);
  return loaded->second;
}

static const kx::path::BattlefieldLegacy& RulesOf(const World& world, int32_t prototype) {
  // Static, because the battle keeps a reference to its rules for as long as it lives.
  static const kx::path::BattlefieldLegacy UNKNOWN{.factionNpcRelation = Relation::Enemy};
  const auto* row = world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(prototype);
  return row ? *row : UNKNOWN;
}

static const kx::path::Battlefield& SetupOf(const World& world, int32_t prototype) {
  static const kx::path::Battlefield UNKNOWN;
  const auto* row = world.tables.GetConfig<kx::path::TBattlefield>().Get(prototype);
  return row ? *row : UNKNOWN;
}

Addition Every(int32_t seconds, Occasion<Battle&>::Part part) {
  return When(SecondPasses, [seconds, part = std::move(part)](Battle& battle) {
    // With seconds = 10 the part runs as the clock reaches 10, 20 and 30 seconds. It must not be
    // 0, which would divide by zero.
    if (battle.Elapsed() / SECOND % seconds == 0) part(battle);
  });
}

Battle::Battle(World& world, int32_t id, int32_t prototype) : Battle(world, {.id = id, .prototype = prototype}) {
  // Raised for new battles alone; one restored from its record uses the other constructor directly
  // and does not begin again.
  BattleBegins(*this);
}

Battle::Battle(World& world, const BattleRecord& record)
    : BattleRecord(record), world(world), rules(RulesOf(world, prototype)), setup(SetupOf(world, prototype)) {
  if (!IsOver()) base::Guard("map", [&] { ground = GroundOf(world, rules, prototype); });
  _grid = UnitGrid(ground.Side());
}

Commander& Battle::Admit(Role& role) {
  const auto [entry, isNew] = commanders.try_emplace(role.id, *this, role);
  // A role that is already in gets its existing commander back, and nobody hears of a second
  // joining.
  if (isNew) CommanderJoins(entry->second);
  return entry->second;
}

Commander& Battle::Join(Role& role) {
  Commander& commander = Admit(role);
  if (!IsBorn(commander)) Settle(commander);
  return commander;
}

Commander* Battle::FindCommander(int64_t roleId) {
  const auto found = commanders.find(roleId);
  return found == commanders.end() ? nullptr : &found->second;
}

bool Battle::HasRoomFor(int64_t roleId) const {
  constexpr size_t USUAL_PLACES = 8;
  // A limit of 0 counts as 8 places, so an eighth commander still fits and a ninth does not.
  const size_t places = rules.playerLimit > 0 ? rules.playerLimit : USUAL_PLACES;
  return !IsOver() && !commanders.contains(roleId) && commanders.size() < places && StartsToSpare(*this) > 0;
}

int64_t Battle::LeftTime() const { return std::max<int64_t>(0, rules.timeLimit * MINUTE - Elapsed()); }

// Once the battle is over, its end replaces the running clock, so the result stays put. An end at
// 100000 after 40000 elapsed gives 60000.
int64_t Battle::StartTime() const { return (IsOver() ? endTime : world.clock.Now()) - Elapsed(); }

Unit* Battle::Find(const MapObjId& unitId) const {
  const auto found = _byId.find(unitId);
  return found == _byId.end() ? nullptr : found->second;
}

const WeaponInfoBean* Battle::FindKind(int32_t kind) const {
  return world.tables.GetConfig<kx::resouce::tech::WeaponInfo>().weapons.Find(kind);
}

const std::vector<Unit*>& Battle::UnitsOf(int64_t owner) const {
  static const std::vector<Unit*> NONE;
  const auto found = _byOwner.find(owner);
  return found == _byOwner.end() ? NONE : found->second;
}

Unit* Battle::Place(const Placing& placing) {
  const WeaponInfoBean* kind = FindKind(placing.kind);
  if (!kind) return nullptr;
  auto made = std::make_unique<Unit>(*this, *kind);
  Name(*made, placing.owner);
  EnterAttr& seen = made->seen;
  seen.name = kind->name;
  seen.curpos = made->post =
      kind->moveSpeed > 0 ? ground.NearestOpen(placing.place, made->type.pathType) : placing.place;
  if (made->IsBuilding()) seen.orientation = ground.FacingAt(placing.place);
  seen.objAttr.weaType = kind->id;
  seen.objAttr.morale = kind->morale;
  made->home = placing.home;
  if (const Site* site = placing.centreOf) {
    made->territory = seen.belong = site->territory;
    if (!site->name.IsEmpty()) {
      seen.name = site->name;
    } else if (made->IsCity() && made->Owner()) {
      seen.name = made->Owner()->role.name;  // until he calls it otherwise
    }
  }
  made->SetActivity(MapObjState::IDLE);

  // Only the pointer moves, not the unit, so the reference to what is seen of it stays valid
  // below.
  Unit& unit = Adopt(std::move(made));
  unit.SetLevel(placing.level);
  // The maximum is read after the level is set. A count of 20 with 50 hit points each gives a
  // strength of 1000; for buildings the count is ignored.
  if (!unit.IsBuilding()) unit.SetStrength(seen.objAttr.maxHp * placing.count);
  UnitPlaced(unit);
  unit.Refresh();
  return &unit;
}

Unit& Battle::Adopt(std::unique_ptr<Unit> adopted) {
  Unit& unit = *_units.emplace_back(std::move(adopted));
  List(unit);
  // A unit inside a carrier is found by id and owner, but not by place.
  if (!unit.IsInside()) _grid.Put(unit);
  return unit;
}

void Battle::MoveTo(Unit& unit, const Vector2D& place) {
  unit.seen.curpos = place;
  _grid.Put(unit);
  Stir(unit);
}

// The link is kept on both sides and must be changed on both. The troop stays listed under its
// owner, while clients are told that it is gone from the map.
void Battle::PutInside(Unit& troop, Unit& carrier) {
  troop.carrier = carrier.Id();
  carrier.cargo.Add(troop.Id());
  TakeOffMap(troop);
}

void Battle::PutOutside(Unit& troop, const Vector2D& place) {
  if (Unit* carrier = Find(std::exchange(troop.carrier, {}))) carrier->cargo.Remove(troop.Id());
  troop.post = NearestFooting(troop, place);
  MoveTo(troop, troop.post);
  troop.Refresh();
}

void Battle::ChangeOwner(Unit& unit, int64_t owner) {
  const MapObjId former = unit.Id();
  // Both calls go by the present id and owner, so they have to come before the new name;
  // afterwards the old entries would no longer be found.
  TakeOffMap(unit);
  Unlist(unit);
  Name(unit, owner);
  List(unit);
  if (Unit* carrier = Find(unit.carrier)) {
    // Carriers know their cargo by id, so the new one takes the place of the old in the list.
    std::ranges::replace(carrier->cargo, former, unit.Id());
  } else {
    _grid.Put(unit);
  }
  // Those aboard keep their own ids and owners, and only their link back is rewritten. Each id in
  // the cargo must belong to a listed unit.
  for (const MapObjId& troop : unit.cargo) Find(troop)->carrier = unit.Id();
  OwnerChanged(unit, former);
  unit.Refresh();
}

void Battle::Remove(Unit& unit) {
  // A second call for the same unit does nothing.
  if (std::exchange(unit._isGone, true)) return;
  _hasRemoved = true;
  if (Unit* carrier = Find(unit.carrier)) carrier->cargo.Remove(unit.Id());
  TakeOffMap(unit);
  Unlist(unit);
  // By now the unit can no longer be found by id, but the reference still holds for those who are
  // told.
  UnitRemoved(unit);
}

void Battle::Step(double time) {
  if (IsOver()) return;
  const int64_t second = Elapsed() / SECOND;
  seconds += time;
  // Without a limit the time left is 0 as well, so the limit itself has to be checked first.
  if (rules.timeLimit > 0 && LeftTime() == 0) return End();
  BattleSteps(*this, time);
  // A step from 1900 to 2100 milliseconds goes from second 1 to 2 and raises this once, after the
  // step's own work.
  if (Elapsed() / SECOND > second) SecondPasses(*this);
  TellChanges();
}

void Battle::TellChanges() {
  for (auto& [role, commander] : commanders) {
    commander.TellChanges();
    if (!commander.isOnMap) continue;
    // Whoever has selected them must know, even where they are out of view.
    if (!_deleted.IsEmpty()) commander.Send<kx::client::protocol::DelMapObject>({_deleted});
    ViewUpdate update(commander);
    for (Unit* unit : _stirred) {
      const bool staysInView = update.Check(*unit);
      // A unit that stays in view is described only if it has changed.
      if (staysInView && unit->_hasChanged) commander.Send<kx::client::protocol::NotifyChange>({unit->Describe(), {}});
    }
    update.Push();
  }
  // The flags are cleared after the loop, since every commander's pass reads them.
  for (Unit* unit : _stirred) unit->_isStirred = unit->_hasChanged = false;
  _stirred.clear();
  _deleted.Clear();
  // Freed last, because the stirred list may hold plain pointers to removed units until it is
  // cleared.
  if (std::exchange(_hasRemoved, false)) std::erase_if(_units, [](const auto& unit) { return unit->IsGone(); });
}

/// Instances count through the whole battle, since clients compare them without their owners here and there.
void Battle::Name(Unit& unit, int64_t owner) {
  const Commander* commander = FindCommander(owner);
  // Counted up before use, so the first unit of a new battle gets 1. The counter is saved, so a
  // restored battle goes on from there.
  unit.seen.id = {owner, ++lastInstance};
  unit.seen.pName = NameOfParty(*this, owner);
  ShowGangOn(unit);
  unit.seen.campId = commander ? commander->camp : 0;
}

void Battle::List(Unit& unit) {
  _byId.emplace(unit.Id(), &unit);
  _byOwner[unit.OwnerId()].push_back(&unit);
  if (Commander* owner = unit.Owner()) owner->NoteChange();
}

void Battle::Unlist(Unit& unit) {
  _byId.erase(unit.Id());
  std::erase(_byOwner[unit.OwnerId()], &unit);
  if (Commander* owner = unit.Owner()) owner->NoteChange();
}

void Battle::TakeOffMap(Unit& unit) {
  _grid.Remove(unit);
  unit.viewers.clear();
  _deleted.Add(unit.Id());
}

void Battle::Stir(Unit& unit) {
  // The flag keeps a unit in the list only once, however often it is stirred between two tellings.
  if (!std::exchange(unit._isStirred, true)) _stirred.push_back(&unit);
}

}  // namespace server
