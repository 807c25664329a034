// What a client sees of the map.

#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using namespace kx::ls::protocol::login;

/// Who of these attacks whom.
kxio::List<kx::protocol::common::FightObjAttr> ListFights(Battle& battle, const kxio::List<EnterAttr>& seen) {
  // `battle.Find` is dereferenced unchecked here, so `seen` may hold only units that are in the
  // battle now, such as those `LookAround` has just listed.
  kxio::List<kx::protocol::common::FightObjAttr> fights;
  for (const EnterAttr& each : seen) {
    const Unit& unit = *battle.Find(each.id);
    // A unit that isn't attacking, or whose target the battle no longer finds, gives null and gets
    // no entry.
    const Unit* target = unit.Is(MapObjState::ATTACK) ? battle.Find(unit.target) : nullptr;
    if (target) fights.Add({each.id, each.curpos, target->Id(), target->seen.curpos});
  }
  return fights;
}

void EnterMap(Commander& commander, const EnterWorld::Data& ask) {
  commander.view = ask.view;
  commander.isOnMap = true;
  MoveToEnter::Data entered;
  // `LookAround` fills both lists, but this message passes on only what came into view.
  kxio::List<MapObjId> left;
  commander.LookAround(entered.enterList, left);
  entered.fightObjList = ListFights(commander.battle, entered.enterList);
  commander.Send<MoveToEnter>(entered);
}

ChangeViewRes::Data ChangeView(Commander& commander, const ChangeViewSet::Data& ask) {
  ChangeViewRes::Data reply{.mapId = ask.mapId, .view = ask.view};
  commander.view = ask.view;
  // Until the client has entered the map the view is merely stored, and the reply goes out with
  // empty lists. `EnterMap` later puts its own view in place of this one.
  if (commander.isOnMap) commander.LookAround(reply.enterList, reply.leaveList);
  reply.fightObjList = ListFights(commander.battle, reply.enterList);
  return reply;
}

MapObjectsStateRes::Data GiveStates(Commander& commander, const MapObjectsStateReq::Data& ask) {
  MapObjectsStateRes::Data reply;
  for (const MapObjId& id : ask.mapobjects) {
    // Ids that the battle doesn't know are left out, so the reply can hold fewer entries than were
    // asked for.
    if (const Unit* unit = commander.battle.Find(id)) reply.mapobjectStates.Set(id, unit->seen.objAttr.curState.value);
  }
  return reply;
}

/// The relation of the search is the client's: 1 an enemy, anything else one's own.
GetCircleMapObjectsRep::Data Search(Commander& commander, const GetCircleMapObjectsReq::Data& ask) {
  constexpr float RADIUS = 5000;
  constexpr int32_t ENEMY = 1;
  const MapObjId self{commander.role.id, 0};
  GetCircleMapObjectsRep::Data reply;
  for (const auto& [id, unit] : commander.battle.units) {
    // One's own means the same owner exactly, so an ally's units match neither relation.
    const bool isWanted = ask.relationType == ENEMY ? commander.battle.AreEnemies(self, id) : id.owner == self.owner;
    // `weaponType` is compared with the id of the unit's kind, not with its army type.
    if (unit->kind.id != ask.weaponType || !isWanted || unit->IsBeaten()) continue;
    if (IsWithin(ask.center, unit->seen.curpos, RADIUS)) reply.toList.Add({id, unit->seen.curpos, unit->seen.level});
  }
  return reply;
}

const Handlers handlers = {
    On<EnterWorld>(EnterMap),
    On<ChangeViewSet, ChangeViewRes>(ChangeView),
    On<MapObjectsStateReq, MapObjectsStateRes>(GiveStates),
    On<GetCircleMapObjectsReq, GetCircleMapObjectsRep>(Search),
};

}  // namespace
}  // namespace server
