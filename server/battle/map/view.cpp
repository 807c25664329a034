// What a client sees of the map. Which enemies its scouts have found, it works out by itself.

#include "server/battle/map/view.hpp"

#include "protocol/ls/login.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::client::protocol;
using kx::ls::protocol::login::EnterWorld;

/// The view reaches this far beyond the screen: for what is large, and for scouts that see into it.
constexpr float VIEW_MARGIN = 200;

// Units inside others are left out even for their owner, though IsKnownTo lets him know of them.
// With a corner at x = 1000 and a width of 800, x from 800 to 2000 counts as in view.
bool IsInView(const Commander& commander, const Unit& unit) {
  const Vector2D &from = commander.view.bottomLeft, &size = commander.view.viewSize, &place = unit.Place();
  return place.x >= from.x - VIEW_MARGIN && place.x <= from.x + size.x + VIEW_MARGIN &&
         place.y >= from.y - VIEW_MARGIN && place.y <= from.y + size.y + VIEW_MARGIN && !unit.IsGone() &&
         !unit.IsInside() && IsKnownTo(commander, unit);
}

// Gives only the differences from what the viewers lists of the units say, and brings those lists
// up to date. It is empty while his client shows no map.
ViewUpdate LookAround(Commander& commander) {
  ViewUpdate update(commander);
  if (commander.isOnMap) commander.battle.ForEachUnit([&](Unit& unit) { update.Check(unit); });
  return update;
}

void EnterMap(Commander& commander, const EnterWorld::Data& ask) {
  // Takes him off all viewers lists, so that the look around below reports everything in view as
  // entered. A client that enters a second time would otherwise miss what it had before.
  CloseView(commander);
  commander.battle.TellChanges();  // what happened before is no news to him
  commander.view = ask.view;
  // Has to be set before LookAround, which finds nothing without it.
  commander.isOnMap = true;
  const ViewUpdate update = LookAround(commander);
  commander.Send<MoveToEnter>({update.entered, update.fights});
  MapShown(commander);
}

ChangeViewRes::Data ChangeView(Commander& commander, const ChangeViewSet::Data& ask) {
  // Goes first, while the viewers lists still fit the old view.
  commander.battle.TellChanges();
  commander.view = ask.view;
  const ViewUpdate update = LookAround(commander);
  ChangeViewRes::Data reply{.mapId = ask.mapId,
                            .view = ask.view,
                            .enterList = update.entered,
                            .fightObjList = update.fights,
                            .leaveList = update.left};
  for (const MapObjId& id : update.left) reply.leavePositin.Add(commander.battle.Find(id)->Place());
  return reply;
}

MapObjectsStateRes::Data GiveStates(Commander& commander, const MapObjectsStateReq::Data& ask) {
  MapObjectsStateRes::Data reply;
  for (const MapObjId& id : ask.mapobjects) {
    const Unit* unit = commander.battle.Find(id);
    // Ids that are gone or that he may not know of are left out of the reply without an error, so
    // asking reveals nothing about hidden units.
    if (unit && IsKnownTo(commander, *unit)) reply.mapobjectStates.Set(id, unit->seen.objAttr.curState.value);
  }
  return reply;
}

/// Guides ask for enemies, or with any other relation for what is one's own. The circle grows until it holds some.
GetCircleMapObjectsRep::Data Search(Commander& commander, const GetCircleMapObjectsReq::Data& ask) {
  constexpr float LEAST_RADIUS = 750, MOST_RADIUS = 12000;
  const Relation::Kind wanted = ask.relationType == Relation::Enemy ? Relation::Enemy : Relation::Own;
  GetCircleMapObjectsRep::Data reply;
  const auto collect = [&](const Unit& unit) {
    // The dead don't count, and neither do hidden enemies, so a guide can't give away what the map
    // conceals.
    if (unit.kind.id != ask.weaponType || unit.Is(MapObjState::DEAD) || !IsKnownTo(commander, unit)) return;
    if (RelationOf(commander.battle, commander.id, unit.OwnerId()) != wanted) return;
    reply.toList.Add({unit.Id(), unit.Place(), unit.seen.level});
  };
  // Tries 750, 1500, 3000, 6000 and 12000. A wider circle is searched only while the list is
  // empty, so no unit gets into it twice.
  for (float radius = LEAST_RADIUS; reply.toList.IsEmpty() && radius <= MOST_RADIUS; radius *= 2)
    commander.battle.ForEachNear(ask.center, radius, collect);
  return reply;
}

const Feature view = {
    On<EnterWorld>(EnterMap),
    On<ChangeViewSet, ChangeViewRes>(ChangeView),
    On<MapObjectsStateReq, MapObjectsStateRes>(GiveStates),
    On<GetCircleMapObjectsReq, GetCircleMapObjectsRep>(Search),
};

}  // namespace

bool ViewUpdate::Check(Unit& unit) {
  const bool wasInView = std::ranges::find(unit.viewers, &_commander) != unit.viewers.end();
  // No change: true for a unit that stays in view, false for one that stays out of it.
  if (wasInView == IsInView(_commander, unit)) return wasInView;
  if (wasInView) {
    std::erase(unit.viewers, &_commander);
    left.Add(unit.Id());
  } else {
    unit.viewers.push_back(&_commander);
    entered.Add(unit.Describe());
    // One who comes into view in the middle of a fight needs its target and aim as well, since the
    // client didn't see the fight begin.
    if (unit.Is(MapObjState::ATTACK)) fights.Add({unit.Id(), unit.Place(), unit.target, unit.aim});
  }
  // Also false for one that has just entered: its full description is in the update already.
  return false;
}

void ViewUpdate::Push() const {
  if (!left.IsEmpty()) _commander.Send<MoveToLeave>({left});
  if (!entered.IsEmpty()) _commander.Send<MoveToEnter>({entered, fights});
}

void CloseView(Commander& commander) {
  // Without a map he is on no viewers list, which saves the walk over all units.
  if (!std::exchange(commander.isOnMap, false)) return;
  commander.battle.ForEachUnit([&](Unit& unit) { std::erase(unit.viewers, &commander); });
}

bool IsKnownTo(const Commander& commander, const Unit& unit) {
  // What is hidden or inside another unit is known to friends of its owner only.
  return !(unit.figures.isHidden || unit.IsInside()) || AreFriends(commander.battle, commander.id, unit.OwnerId());
}

}  // namespace server
