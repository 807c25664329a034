/*
 * Finds ways for troops, picks the places where they stop, and moves them step by step. A way from
 * FindWay goes to March, which copies it into seen.destList; Walk then uses that list up point by
 * point and calls Stop when it is empty. Stopping places come from FindFree, which tries spots
 * around a wish until HasRoom finds none of the owner's other units standing there, heading there
 * or about to step there. HasRoom reads destList and post, so each goal that is set counts at once
 * for the next troop that seeks room.
 */
#include "server/battle/troops/marching.hpp"

#include <numbers>

#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/troops/carrying.hpp"

namespace server {
namespace {

/// Between the middles of two troops, of two ships, or of two large ones.
constexpr float ELBOW_ROOM = 44, SEA_ROOM = 80, LARGE_ROOM = 140;

// The comparison relies on the numeric order of eArmyType: ships up to and including Cruiser count
// as large, those behind it don't.
float RoomFor(const Unit& troop) {
  if (!troop.IsShip()) return ELBOW_ROOM;
  return troop.kind.armyType <= eArmyType::Cruiser ? LARGE_ROOM : SEA_ROOM;
}

// A ship and a troop that isn't one need only elbow room. Otherwise it is the mean of both: a
// large ship beside a smaller one gets (140 + 80) / 2 = 110.
float RoomBetween(const Unit& one, const Unit& other) {
  if (one.IsShip() != other.IsShip()) return ELBOW_ROOM;
  return (RoomFor(one) + RoomFor(other)) / 2;
}

/// Whether troops can board a ship there.
bool IsAtShore(const Ground& ground, const Vector2D& place) {
  // The path type of walkers stands in for the ship's own, since the question is how near they can
  // come to it.
  constexpr int32_t ON_FOOT = 1;
  return IsWithin(ground.NearestOpen(place, ON_FOOT), place, SURF);
}

bool IsBesideBuilding(const Unit& troop, const Vector2D& place, float distance) {
  constexpr float LARGEST_RADIUS = 80;  // of any building
  bool isBeside = false;
  // A building can be too close though its middle lies farther off than the distance, so the
  // search is widened by the largest radius and each building is then measured by its own. A kind
  // with a radius above 80 would need a larger constant here.
  troop.battle.ForEachNear(place, distance + LARGEST_RADIUS, [&](const Unit& unit) {
    isBeside |= unit.IsBuilding() && IsWithin(place, unit.Place(), unit.kind.collisionRadius + distance);
  });
  return isBeside;
}

/// Enemies' guns that the way had better lead round. Where it begins or ends near them, it keeps at least that
/// distance. Rivals fight their way through.
std::vector<kx::path::Peril> FindGuns(const Unit& troop, const Vector2D& from, const Vector2D& to) {
  std::vector<kx::path::Peril> guns;
  if (!troop.Owner() || IsRival(*troop.Owner())) return guns;
  troop.battle.ForEachUnit([&](const Unit& unit) {
    const bool isArmed = unit.IsBuilding() && unit.IsAtWork() && unit.kind.attackRange > 0;
    if (!isArmed || !AreEnemies(troop.battle, troop.OwnerId(), unit.OwnerId())) return;
    // Guns that do nothing to this kind of armour are no reason for a detour.
    if (unit.BaseAttack(troop.type.defenceType) <= 0) return;
    const Vector2D& place = unit.Place();
    guns.push_back({{place.x, place.y}, std::min({SIGHT_OF_GUNS, Distance(place, from), Distance(place, to)})});
  });
  return guns;
}

/// Whether its owner's others keep their usual distance from this place, or at least `enough`.
bool HasRoom(const Unit& troop, const Vector2D& place, float enough = LARGE_ROOM) {
  constexpr float CLOSEST = 0.8f;  // of the usual room
  // Two land troops keep 0.8 * 44 = 35.2 apart and two large ships 0.8 * 140 = 112, unless
  // `enough` caps it. Aircraft only mind aircraft, and all others only those that don't fly.
  return std::ranges::none_of(troop.battle.UnitsOf(troop.OwnerId()), [&](const Unit* other) {
    if (other == &troop || other->IsBuilding() || other->IsAircraft() != troop.IsAircraft()) return false;
    if (other->IsInside() || other->IsBeaten()) return false;
    const kxio::List<Vector2D>& way = other->seen.destList;
    const float room = CLOSEST * std::min(RoomBetween(troop, *other), enough);
    // Who is marching counts where his way ends, not where he is just now. Who has no orders also
    // counts at his post, as he may be about to step aside to it.
    return IsWithin(way.IsEmpty() ? other->Place() : way.Last(), place, room) ||
           (other->orders.IsEmpty() && IsWithin(other->post, place, room));
  });
}

/// The nearest free place around this one, on the straight way there, that passes the test.
template <class Test>
std::optional<Vector2D> FindFree(const Unit& troop, const Vector2D& place, const Test& test) {
  constexpr int32_t CONSIDERED = 100;
  for (int32_t index = 0; index < CONSIDERED; ++index) {
    // Tries growing indices of the crowd pattern and gives up after 100, so that a packed place
    // costs a bounded search.
    Vector2D room = PlaceInCrowd(place, index, RoomFor(troop));
    // A spot in the pattern may lie too close to land for a whole ship, so it is shifted to where
    // one floats. The first is tested as it stands.
    if (troop.IsShip() && index > 0) room = NearestFooting(troop, room);
    if (test(room) && troop.battle.ground.IsClear(place, room, troop.type.pathType) && HasRoom(troop, room))
      return room;
  }
  return {};
}

}  // namespace

Vector2D NearestFooting(const Unit& troop, const Vector2D& place) {
  constexpr float HALF_TROOP = 24, HALF_SHIP = 48;  // as far off as troops can still board it
  return troop.battle.ground.NearestRoom(place, troop.type.pathType, troop.IsShip() ? HALF_SHIP : HALF_TROOP);
}

// The cap lowers the room of two large ships from 112 to 35.2; for land troops it changes nothing.
bool HasRoomToFight(const Unit& troop, const Vector2D& place) { return HasRoom(troop, place, ELBOW_ROOM); }

std::vector<Vector2D> FindWay(const Unit& troop, const Vector2D& from, const Vector2D& to) {
  constexpr float NO_DETOUR = 150;  // below it no road is worth a search
  if (troop.kind.moveSpeed <= 0) return {};
  Ground& ground = troop.battle.ground;
  const bool goesStraight = troop.IsAircraft() || IsWithin(from, to, NO_DETOUR);
  // Aircraft, and others within 150, skip the search if the straight line is open. If it isn't,
  // they go on to the full search like the rest.
  if (goesStraight && ground.IsClear(from, to, troop.type.pathType)) return {to};
  // Who stands where nobody can be, as in a battle from before the ground was closed, gets out first.
  const Vector2D start = ground.NearestOpen(from, troop.type.pathType);
  std::vector<Vector2D> way = ground.FindWay(start, to, troop.type.pathType);
  const std::vector<kx::path::Peril> guns = FindGuns(troop, start, to);
  // The search round the guns is only made when the plain way runs into their range, so most of
  // its cost is spared where no gun matters.
  if (CountPerils(guns, start, way) > 0) way = ground.FindWay(start, to, troop.type.pathType, guns);
  // The search began at the open place, so a troop on closed ground needs that place as its first
  // way point.
  if (!way.empty() && !IsWithin(from, start, 0)) way.insert(way.begin(), start);
  return way;
}

Vector2D FindRoom(const Unit& troop, const Vector2D& place, float fromBuildings) {
  const auto isAtShore = [&](const Vector2D& room) { return IsAtShore(troop.battle.ground, room); };
  const auto isOffBuildings = [&](const Vector2D& room) {
    return fromBuildings <= 0 || !IsBesideBuilding(troop, room, fromBuildings);
  };
  std::optional<Vector2D> room;
  // A ship that is sent to the shore first looks for a berth from which troops can still board,
  // whatever the distance to buildings.
  if (troop.IsShip() && isAtShore(place)) room = FindFree(troop, place, isAtShore);
  if (!room) room = FindFree(troop, place, isOffBuildings);  // narrow ports have few berths
  // Where all is taken it returns the wish itself, so callers get a place in any case, but not
  // necessarily a free one.
  return room.value_or(place);
}

std::optional<Vector2D> FindRoomWithin(const Unit& troop, const Vector2D& place, const Vector2D& middle, float radius) {
  return FindFree(troop, place, [&](const Vector2D& room) { return IsWithin(room, middle, radius); });
}

// This only sets the post and moves nothing. Others who look for room respect it as long as this
// troop has no orders.
void KeepApart(Unit& troop, float fromBuildings) { troop.post = FindRoom(troop, troop.Place(), fromBuildings); }

Vector2D FindFiringPlace(const Unit& troop, const Vector2D& from, const Vector2D& target, float reach) {
  // Stays at 80 percent of the reach, so that small shifts don't put the target out of range. One
  // step is an arc of 44: a reach of 275 gives a radius of 220 and steps of 0.2 radians.
  const float radius = reach * 0.8f, step = ELBOW_ROOM / radius;
  const float bearing = std::atan2(from.y - target.y, from.x - target.x);
  const auto placeAt = [&](float angle) {
    return Vector2D{target.x + radius * std::cos(bearing + angle), target.y + radius * std::sin(bearing + angle)};
  };
  // Starts on the side that the troop comes from and goes round both ways at once, so the first
  // free place is the one with the least detour along the circle.
  for (float angle = 0; angle < std::numbers::pi_v<float>; angle += step) {
    for (const Vector2D& place : {placeAt(angle), placeAt(-angle)}) {
      if (troop.battle.ground.SpeedAt(place, troop.type.pathType) > 0 && HasRoomToFight(troop, place)) return place;
    }
  }
  return placeAt(0);
}

bool IsPassingOther(const Unit& troop) { return troop.Is(MapObjState::MOVE) && !HasRoomToFight(troop, troop.Place()); }

void March(Unit& troop, std::span<const Vector2D> way) {
  // Listeners are told before anything changes and still see the old activity and way.
  TroopSetsOff(troop);
  // The broadcast alone would leave the bit of a fight set, and tells no radius.
  if (!troop.Is(MapObjState::MOVE)) troop.NoteChange();
  // The troop gets a list of its own. Walk removes points from it, while the order must keep its
  // path whole: its last point is still compared with the troop's place later.
  troop.seen.destList = {way.begin(), way.end()};
  troop.SetActivity(MapObjState::MOVE);
  troop.Tell<kx::client::protocol::MoveBroadcast>({troop.Id(), troop.Place(), troop.seen.destList});
}

void Stop(Unit& troop) {
  // Without a march nothing is touched, so a troop that is firing keeps its activity.
  if (!troop.Is(MapObjState::MOVE)) return;
  troop.seen.destList.Clear();
  troop.SetActivity(MapObjState::IDLE);
  troop.NoteChange();
  troop.Tell<kx::client::protocol::MoveStopBroadcast>({troop.Id(), troop.Place()});
}

void Walk(Unit& troop, double seconds) {
  kxio::List<Vector2D>& way = troop.seen.destList;
  Vector2D place = troop.Place();
  // One speed holds for the whole step, even if it crosses onto other ground. With 30 to go and
  // points 20 and then 40 away, it passes the first, has 10 left and covers a quarter of the next
  // leg.
  float left = troop.seen.objAttr.speed * static_cast<float>(seconds);
  while (!way.IsEmpty()) {
    const Vector2D next = way.First();
    const float distance = Distance(place, next);
    // On the point itself there is no direction to face, and the division would be by zero.
    if (distance > 0) {
      troop.seen.orientation = {(next.x - place.x) / distance * FACING_LENGTH,
                                (next.y - place.y) / distance * FACING_LENGTH};
    }
    // A point that is reached exactly counts as passed and is removed; otherwise the march would
    // not end there.
    if (distance > left) {
      place = Between(place, next, left / distance);
      break;
    }
    left -= distance;
    place = next;
    way.RemoveAt(0);
  }
  const Ground& ground = troop.battle.ground;
  // Has to be read before MoveTo changes the place, or there would be nothing to compare with
  // below.
  const float goingBefore = ground.SpeedAt(troop.Place(), troop.type.pathType);
  troop.battle.MoveTo(troop, place);
  if (ground.SpeedAt(place, troop.type.pathType) != goingBefore) troop.Refresh();
  // Comes after MoveTo, because the message that Stop sends tells the final place.
  if (way.IsEmpty()) Stop(troop);
}

}  // namespace server
