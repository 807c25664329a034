#include "server/battle/battle.hpp"

#include <cmath>
#include <unordered_map>

#include "base/log.hpp"
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "server/codes.hpp"
#include "server/world.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;

constexpr double SHOT_PERIOD = 3;  ///< seconds between two shots of a unit
constexpr double AIM_TIME = 1;     ///< before the first one
constexpr double LOOK_PERIOD = 1;  ///< how often units look for enemies
constexpr double DEAD_TIME = 3;    ///< how long the dead lie there

// Kinds of units and buildings that every battle knows.
constexpr int32_t VILLAGE = 2001, RESOURCE_DISTRICT = 2002, FORTRESS = 2004, CITY = 2005, PORT = 2020;
constexpr int32_t ARSENAL = 2007, BARRACKS = 2008;
constexpr int32_t RIFLEMEN = 5402, LIGHT_TANK = 5406;

/// Where a new player's troops stand.
constexpr float PARADE_DISTANCE = 90, PARADE_STEP = 24;

/// Parties of the computer: some that mind their own business, some that don't.
constexpr int64_t VILLAGERS = int64_t(MapObjId::NPC) << 60 | 1;
constexpr int64_t RAIDERS = int64_t(MapObjId::FACTION_NPC) << 60 | 1;

}  // namespace

Battle::Battle(World& world, int32_t id, int32_t prototype)
    : world(world), id(id), prototype(prototype), startTime(world.clock.Now()) {
  base::Guard("map", [&] { world.LoadGround(prototype, ground); });
  for (Site& site : ground.Sites()) {
    if (!site.isStart) PlaceGarrison(site);
  }
}

/// "goods,count|goods,count"
static std::vector<std::vector<int32_t>> ParseGoods(const kxio::Text& text) {
  std::vector<std::vector<int32_t>> goods = base::ParseRows(text.Stored(), "|", ",");
  std::erase_if(goods, [](const auto& each) { return each.size() != 2; });
  return goods;
}

Commander& Battle::Join(Role& role) {
  if (Commander* commander = FindCommander(role.id)) return *commander;
  Commander& commander = commanders.try_emplace(role.id, *this, role).first->second;
  const auto* rules = world.tables.GetConfig<kx::path::TBattlefield>().Get(prototype);
  if (rules) commander.money = rules->initRoleMoney;
  Settle(commander);
  return commander;
}

bool Battle::Settle(Commander& commander) {
  const auto site =
      std::ranges::find_if(ground.Sites(), [](const Site& each) { return each.isStart && !each.isTaken; });
  if (site == ground.Sites().end()) return false;
  site->isTaken = true;
  const Role& role = commander.role;
  const auto* rules = world.tables.GetConfig<kx::path::TBattlefield>().Get(prototype);

  const auto place = [&](int32_t kind, const Vector2D& where, int32_t number, const Site* centreOf = nullptr) {
    return Place({role.id, ++commander.lastInstance}, kind, where, number, centreOf);
  };
  commander.view.target = site->centre;
  if (const Unit* city = place(CITY, site->centre, 1, &*site)) commander.capital = city->Id().instance;
  place(ARSENAL, site->plots[0], 1);
  place(BARRACKS, site->plots[1 % site->plots.size()], 1);
  Vector2D post = {site->centre.x - PARADE_DISTANCE, site->centre.y - PARADE_DISTANCE};
  for (const auto& goods : ParseGoods(rules ? rules->initGoodsOfFirstCity : "")) {
    const WeaponInfoBean* kind = FindKind(goods[0]);
    if (!kind) continue;  // a resource
    const int32_t size = std::max(1, kind->maxBuildNum);
    for (int32_t left = goods[1]; left > 0; left -= size) {
      place(kind->id, post, std::min(left, size));
      post.x += PARADE_STEP;
    }
  }
  PlaceRaiders(*site);
  return true;
}

/// Somebody to meet at every city.
void Battle::PlaceRaiders(const Site& site) {
  const Vector2D post = {site.centre.x, site.centre.y + 350};
  Place({RAIDERS, --_lastInstance}, RIFLEMEN, post, 80);
  Place({RAIDERS, --_lastInstance}, RIFLEMEN, {post.x + 60, post.y + 20}, 60);
  Place({RAIDERS, --_lastInstance}, LIGHT_TANK, {post.x - 60, post.y + 60}, 2);
}

/// What the computer keeps in a territory.
void Battle::PlaceGarrison(Site& site) {
  using kx::path::KeyPoint;
  static const std::map<int32_t, int32_t> CENTRES = {{KeyPoint::TYPE_CITY, CITY},
                                                     {KeyPoint::TYPE_HARBOR, PORT},
                                                     {KeyPoint::TYPE_MINE, RESOURCE_DISTRICT},
                                                     {KeyPoint::TYPE_VILLAGE, VILLAGE},
                                                     {KeyPoint::TYPE_ARMYBASE, FORTRESS}};
  const auto centre = CENTRES.find(site.kind);
  const bool isPeaceful = site.kind == KeyPoint::TYPE_VILLAGE || site.kind == KeyPoint::TYPE_MINE;
  const int64_t owner = isPeaceful ? VILLAGERS : RAIDERS;
  site.isTaken = true;
  Place({owner, site.territory}, centre == CENTRES.end() ? VILLAGE : centre->second, site.centre, 1, &site);
  Place({owner, --_lastInstance}, RIFLEMEN, site.plots[0], 60 * (site.level + 1));
}

Commander* Battle::FindCommander(int64_t roleId) {
  const auto found = commanders.find(roleId);
  return found == commanders.end() ? nullptr : &found->second;
}

bool Battle::HasRoomFor(int64_t roleId) const {
  const auto* row = Row();
  const size_t places = row && row->playerLimit > 0 ? row->playerLimit : 8;
  return !IsOver() && !commanders.contains(roleId) && commanders.size() < places &&
         std::ranges::any_of(ground.Sites(), [](const Site& site) { return site.isStart && !site.isTaken; });
}

void Battle::Surrender(Commander& commander) {
  commander.hasGivenUp = true;
  kxio::List<MapObjId> gone;
  for (const auto& [id, unit] : units) {
    if (id.owner == commander.role.id) gone.Add(id);
  }
  for (const MapObjId& id : gone) Remove(id);
}

int64_t Battle::Elapsed() const { return IsOver() ? _duration : world.clock.Now() - startTime; }

int64_t Battle::LeftTime() const {
  const auto* row = Row();
  return row && row->timeLimit > 0 ? std::max<int64_t>(0, row->timeLimit * 60'000 - Elapsed()) : 0;
}

const kx::path::BattlefieldLegacy* Battle::Row() const {
  return world.tables.GetConfig<kx::path::TBattlefieldLegacy>().battlefieldMap.Find(prototype);
}

Unit* Battle::Find(const MapObjId& id) {
  const auto* unit = units.Find(id);
  return unit ? unit->get() : nullptr;
}

Unit& Battle::Own(const Commander& commander, const MapObjId& id) {
  Unit* unit = Find(id);
  if (!unit || id.owner != commander.role.id || unit->IsBeaten()) throw Refusal(NotYours);
  return *unit;
}

const WeaponInfoBean* Battle::FindKind(int32_t kind) const {
  return world.tables.GetConfig<kx::resouce::tech::WeaponInfo>().weapons.Find(kind);
}

Unit* Battle::Place(const MapObjId& id, int32_t kindId, const Vector2D& place, int32_t number, const Site* centreOf) {
  const WeaponInfoBean* kind = FindKind(kindId);
  if (!kind) return nullptr;
  const auto* armyType = world.tables.GetConfig<kx::path::TCombatArmyType>().armyTypeMap.Find(kind->armyType);
  const auto* more = world.tables.GetConfig<kx::path::TCombatWeaponInfo>().Get(kindId);
  auto unit = std::make_unique<Unit>(Unit{.kind = *kind});
  if (armyType) {
    unit->defence = armyType->defenceType;
    unit->pathType = armyType->pathType;
  }
  EnterAttr& seen = unit->seen;
  const Commander* owner = FindCommander(id.owner);
  seen.id = id;
  seen.name = kind->name;
  if (owner) seen.pName = owner->role.name;
  if (centreOf) {
    if (const kxio::Text& name = owner ? owner->role.name : centreOf->name; !name.IsEmpty()) seen.name = name;
    seen.belong = centreOf->territory;
  }
  seen.gangId = -1;
  seen.level = centreOf ? std::max(1, centreOf->level) : 1;
  seen.curpos = kind->moveSpeed > 0 ? ground.NearestOpen(place, unit->pathType) : place;
  seen.curposOnRoad = false;
  seen.lastUpdateTime = world.clock.Now();
  auto& attr = seen.objAttr;
  attr.speed = kind->moveSpeed;
  attr.range = kind->attackRange;
  attr.viewRadius = kind->viewRadius;
  attr.coliRadius = kind->collisionRadius;
  attr.awareRadius = more && more->awareRadius > 0 ? more->awareRadius : kind->viewRadius;
  attr.weaType = kind->id;
  attr.morale = kind->morale;
  attr.curState.value = 1 << MapObjState::IDLE;
  attr.maxHp = std::max(1, static_cast<int32_t>(kind->hpFactor));
  unit->SetStrength(unit->IsBuilding() ? attr.maxHp : attr.maxHp * number);
  Unit* placed = units.Set(seen.id, std::move(unit)).get();
  for (auto& [role, commander] : commanders) commander.Watch(*placed);
  return placed;
}

bool Battle::Order(Unit& unit, ExecuteListBean order) {
  unit.orders = {std::move(order)};
  const bool canBegin = BeginOrder(unit);
  if (!canBegin) unit.orders.Clear();
  TellOrders(unit);
  return canBegin;
}

bool Battle::OrderAlong(Unit& unit, const std::vector<Vector2D>& way) {
  const auto isClosed = [&](const Vector2D& place) { return ground.SpeedAt(place, unit.pathType) <= 0; };
  if (way.empty() || std::ranges::any_of(way, isClosed)) return false;
  unit.target = {};
  unit.orders = {{.eventType = ExecuteListBean::Move, .despos = way.back(), .pathList = {way.begin(), way.end()}}};
  TellOrders(unit);
  return March(unit, way);
}

bool Battle::OrderLater(Unit& unit, ExecuteListBean order) {
  if (unit.orders.IsEmpty()) return Order(unit, std::move(order));
  if (unit.orders.Last().EndsQueue()) return false;
  order.curpos = unit.orders.Last().despos;
  const std::vector<Vector2D> way = ground.FindWay(order.curpos, order.despos, unit.pathType);
  if (way.empty()) return false;
  order.pathList = {way.begin(), way.end()};
  unit.orders.Add(std::move(order));
  TellOrders(unit);
  return true;
}

bool Battle::BeginOrder(Unit& unit) {
  ExecuteListBean& order = unit.orders.First();
  order.curpos = unit.seen.curpos;
  unit.target = order.targetId;
  if (unit.HasTarget()) {
    const Unit* target = Find(order.targetId);
    if (!target || target->IsBeaten() || !AreEnemies(unit.Id(), target->Id())) {
      unit.target = {};
      return false;
    }
    order.despos = target->seen.curpos;
    if (IsInReach(unit, *target)) return true;
  }
  if (!March(unit, order.despos)) return false;
  order.pathList = unit.seen.destList.Copy();
  return true;
}

void Battle::EndOrder(Unit& unit) {
  do {
    unit.orders.RemoveAt(0);
  } while (!unit.orders.IsEmpty() && !BeginOrder(unit));
  TellOrders(unit);
}

void Battle::TellOrders(const Unit& unit) {
  if (const Commander* owner = FindCommander(unit.Id().owner)) {
    owner->Send<AddExecuteListRep>({.id = unit.Id(), .type = 1, .eventList = unit.orders});
  }
}

bool Battle::March(Unit& unit, const Vector2D& to) {
  return March(unit, ground.FindWay(unit.seen.curpos, to, unit.pathType));
}

bool Battle::March(Unit& unit, const std::vector<Vector2D>& way) {
  if (way.empty() || unit.kind.moveSpeed <= 0) return false;
  unit.seen.destList = {way.begin(), way.end()};
  SetState(unit, MapObjState::MOVE);
  Tell<MoveBroadcast>(unit, {unit.Id(), unit.seen.curpos, unit.seen.destList});
  return true;
}

void Battle::Halt(Unit& unit) {
  unit.target = {};
  const bool wasWalking = unit.Is(MapObjState::MOVE);
  unit.seen.destList.Clear();
  SetState(unit, MapObjState::IDLE);
  if (wasWalking) {
    Tell<MoveStopBroadcast>(unit, {unit.Id(), unit.seen.curpos});
  } else {
    TellChange(unit);
  }
  unit.orders.Clear();
  TellOrders(unit);
}

bool Battle::AreEnemies(const MapObjId& a, const MapObjId& b) const {
  const int32_t first = MapObjId::Kind(a.owner), second = MapObjId::Kind(b.owner);
  if (a.owner == b.owner) return false;
  if (first != MapObjId::ROLE && second != MapObjId::ROLE) return false;
  const auto* row = Row();
  if (!row) return std::max(first, second) == MapObjId::FACTION_NPC;
  constexpr int32_t ENEMY = 1;
  switch (std::max(first, second)) {
    case MapObjId::ROLE: {
      const std::vector<int32_t> relation = base::ParseNumbers(row->relation.Stored(), ",");
      return !relation.empty() && relation[0] == ENEMY;
    }
    case MapObjId::NPC:
      return row->npcRelation == ENEMY;
    case MapObjId::FACTION_NPC:
      return row->factionNpcRelation == ENEMY;
    default:
      return false;
  }
}

void Battle::Step(double seconds) {
  if (IsOver()) return;
  if (const auto* row = Row(); row && row->timeLimit > 0 && LeftTime() == 0) return End();
  for (auto& [id, unit] : units) {
    if (unit->IsBeaten()) continue;
    if (unit->Is(MapObjState::MOVE)) Walk(*unit, seconds);
    if (unit->HasTarget()) Fight(*unit, seconds);
  }
  RemoveDead(seconds);
  _untilLook -= seconds;
  if (_untilLook > 0) return;
  _untilLook = LOOK_PERIOD;
  LookForEnemies();
}

void Battle::Walk(Unit& unit, double seconds) {
  EnterAttr& seen = unit.seen;
  float left = seen.objAttr.speed * static_cast<float>(seconds);
  while (!seen.destList.IsEmpty()) {
    const Vector2D next = seen.destList.First();
    const float distance = std::sqrt(SquaredDistance(seen.curpos, next));
    if (distance > left) {
      seen.orientation = {(next.x - seen.curpos.x) / distance * 100, (next.y - seen.curpos.y) / distance * 100};
      seen.curpos.x += (next.x - seen.curpos.x) * left / distance;
      seen.curpos.y += (next.y - seen.curpos.y) * left / distance;
      break;
    }
    left -= distance;
    seen.curpos = next;
    seen.destList.RemoveAt(0);
  }
  const float speed = unit.kind.moveSpeed * ground.SpeedAt(seen.curpos, unit.pathType);
  const bool hasChanged = speed > 0 && speed != seen.objAttr.speed;
  if (hasChanged) {
    seen.objAttr.speed = speed;
    Touch(unit);
  }
  for (auto& [role, commander] : commanders) commander.Watch(unit);
  if (hasChanged) TellChange(unit);
  if (!seen.destList.IsEmpty()) return;
  SetState(unit, MapObjState::IDLE);
  Tell<MoveStopBroadcast>(unit, {unit.Id(), seen.curpos});
  const bool hasArrived = !unit.HasTarget() && !unit.orders.IsEmpty() && !unit.Does(ExecuteListBean::Hold);
  if (hasArrived) EndOrder(unit);
}

static bool IsHeadedFor(const Unit& unit, const Vector2D& place) {
  constexpr float NEAR_ENOUGH = 32;
  return !unit.seen.destList.IsEmpty() && IsWithin(unit.seen.destList.Last(), place, NEAR_ENOUGH);
}

bool Battle::IsInReach(const Unit& unit, const Unit& target) const {
  return IsWithin(unit.seen.curpos, target.seen.curpos, unit.seen.objAttr.range + target.seen.objAttr.coliRadius);
}

void Battle::Fight(Unit& unit, double seconds) {
  Unit* target = Find(unit.target);
  if (!target || target->IsBeaten()) {
    const MapObjId beaten = unit.target;
    CeaseFire(unit);
    if (unit.orders.IsEmpty()) return;
    if (unit.orders.First().targetId == beaten) return EndOrder(unit);
    March(unit, unit.orders.First().despos);  // it was only kept from it
    return;
  }
  if (!IsInReach(unit, *target)) return;
  if (!unit.Is(MapObjState::ATTACK)) {
    unit.seen.destList.Clear();
    SetState(unit, MapObjState::ATTACK);
    unit.untilShot = AIM_TIME;
    const MapStartAttack::Data start{{unit.Id(), unit.seen.curpos, target->Id(), target->seen.curpos},
                                     world.clock.Now(),
                                     unit.seen.objAttr.curState};
    Tell<MapStartAttack>(unit, start);
  }
  unit.untilShot -= seconds;
  if (unit.untilShot > 0) return;
  unit.untilShot += SHOT_PERIOD;
  Hit(unit, *target);
}

void Battle::LookForEnemies() {
  constexpr float CELL = 1024;
  const auto cellOf = [](float x, float y) { return int64_t(x / CELL) << 32 | int64_t(y / CELL); };
  std::unordered_map<int64_t, std::vector<Unit*>> cells;
  for (auto& [id, unit] : units) {
    if (!unit->IsBeaten()) cells[cellOf(unit->seen.curpos.x, unit->seen.curpos.y)].push_back(unit.get());
  }

  const auto findEnemy = [&](const Unit& unit, float radius) {
    const Vector2D& place = unit.seen.curpos;
    Unit* nearest = nullptr;
    float nearestDistance = radius * radius;
    for (float x = std::max(0.0f, place.x - radius); x < place.x + radius + CELL; x += CELL) {
      for (float y = std::max(0.0f, place.y - radius); y < place.y + radius + CELL; y += CELL) {
        const auto cell = cells.find(cellOf(x, y));
        if (cell == cells.end()) continue;
        for (Unit* other : cell->second) {
          const float distance = SquaredDistance(place, other->seen.curpos);
          if (distance > nearestDistance || unit.Attack(other->defence) <= 0 || !AreEnemies(unit.Id(), other->Id()))
            continue;
          nearest = other;
          nearestDistance = distance;
        }
      }
    }
    return nearest;
  };

  for (auto& [id, unit] : units) {
    if (unit->IsBeaten() || unit->Does(ExecuteListBean::Move)) continue;
    const bool stays = unit->IsBuilding() || unit->Does(ExecuteListBean::Hold);
    if (!unit->HasTarget()) {
      const Unit* enemy = findEnemy(*unit, stays ? unit->seen.objAttr.range : unit->seen.objAttr.awareRadius);
      if (enemy) unit->target = enemy->Id();
    }
    const Unit* target = unit->HasTarget() ? Find(unit->target) : nullptr;
    if (!target || IsInReach(*unit, *target)) continue;
    if (stays) {
      CeaseFire(*unit);
    } else if (!IsHeadedFor(*unit, target->seen.curpos)) {
      March(*unit, target->seen.curpos);
    }
  }
}

void Battle::Hit(Unit& attacker, Unit& defender) {
  const auto report = [](const Unit& unit, int32_t loss) {
    const auto& attr = unit.seen.objAttr;
    return kx::protocol::common::BattleMapObjInfo{{{2, loss}}, attr.curState,    attr.speed, attr.curHp,
                                                  attr.maxHp,  unit.seen.curNum, attr.sumHp};
  };
  // Walls stand ten times as long.
  const float part = defender.IsBuilding() ? 30.0f : 3.0f;
  const int32_t strength = attacker.IsBuilding() ? 10 : attacker.seen.curNum;
  const int32_t damage = static_cast<int32_t>(attacker.Attack(defender.defence) * strength / part);
  const int32_t soldiers = defender.seen.curNum;
  const int32_t loss = defender.Weaken(damage);
  if (Commander* winner = FindCommander(attacker.Id().owner)) winner->kills += soldiers - defender.seen.curNum;
  if (Commander* loser = FindCommander(defender.Id().owner)) loser->losses += soldiers - defender.seen.curNum;
  if (defender.seen.objAttr.sumHp == 0) Beat(defender);
  Touch(attacker);
  Touch(defender);

  const MapAttackResult::Data result{
      .fightAttrObj = {attacker.Id(), attacker.seen.curpos, defender.Id(), defender.seen.curpos},
      .attackerInfo = report(attacker, 0),
      .defenderInfo = report(defender, loss),
      .time = std::max(attacker.seen.lastUpdateTime, defender.seen.lastUpdateTime)};
  for (auto& [role, commander] : commanders) {
    if (commander.Sees(attacker.Id()) || commander.Sees(defender.Id())) commander.Send<MapAttackResult>(result);
  }
  if (!defender.IsBeaten() && !defender.HasTarget() && !defender.Does(ExecuteListBean::Move) &&
      defender.Attack(attacker.defence) > 0) {
    defender.target = attacker.Id();
  }
}

void Battle::Beat(Unit& unit) {
  unit.target = {};
  unit.orders.Clear();
  unit.seen.destList.Clear();
  unit.untilGone = DEAD_TIME;
  SetState(unit, unit.IsBuilding() ? MapObjState::RUIN : MapObjState::DEAD);
  if (Commander* owner = FindCommander(unit.Id().owner)) {
    if (owner->capital == unit.Id().instance) owner->capital = 0;
    owner->TellOwnState();
  }
}

void Battle::CeaseFire(Unit& unit) {
  unit.target = {};
  if (!unit.Is(MapObjState::ATTACK)) return;
  SetState(unit, MapObjState::IDLE);
  TellChange(unit);
}

void Battle::RemoveDead(double seconds) {
  kxio::List<MapObjId> gone;
  for (auto& [id, unit] : units) {
    if (!unit->Is(MapObjState::DEAD)) continue;
    unit->untilGone -= seconds;
    if (unit->untilGone <= 0) gone.Add(id);
  }
  for (const MapObjId& id : gone) Remove(id);
}

void Battle::Remove(const MapObjId& id) {
  for (auto& [role, commander] : commanders) {
    // Whoever has selected it must know, even where it is out of view.
    if (commander.isOnMap) commander.Send<DelMapObject>({{id}});
    commander.Forget(id);
  }
  units.Remove(id);
}

void Battle::SetState(Unit& unit, int32_t state) {
  unit.seen.objAttr.curState.value = 1 << state;
  Touch(unit);
}

/// Clients ignore a change that is not newer than what they know.
void Battle::Touch(Unit& unit) { unit.seen.lastUpdateTime = std::max(unit.seen.lastUpdateTime + 1, world.clock.Now()); }

void Battle::TellChange(Unit& unit) { Tell<NotifyChange>(unit, {unit.seen, {}}); }

}  // namespace server
