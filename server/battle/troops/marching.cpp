#include "server/battle/troops/marching.hpp"

#include "server/battle/battle.hpp"

namespace server {

std::vector<Vector2D> FindWay(const Unit& troop, const Vector2D& from, const Vector2D& to) {
  constexpr float NO_DETOUR = 150;  // below it no road is worth a search
  if (troop.kind.moveSpeed <= 0) return {};
  Ground& ground = troop.battle.ground;
  const bool goesStraight = troop.IsAircraft() || IsWithin(from, to, NO_DETOUR);
  if (goesStraight && ground.IsClear(from, to, troop.type.pathType)) return {to};
  return ground.FindWay(from, to, troop.type.pathType);
}

void March(Unit& troop, std::span<const Vector2D> way) {
  TroopSetsOff(troop);
  if (troop.Is(MapObjState::ATTACK)) troop.NoteChange();  // the broadcast alone would leave that bit set
  troop.seen.destList = {way.begin(), way.end()};
  troop.SetActivity(MapObjState::MOVE);
  troop.Tell<kx::client::protocol::MoveBroadcast>({troop.Id(), troop.Place(), troop.seen.destList});
}

void Stop(Unit& troop) {
  if (!troop.Is(MapObjState::MOVE)) return;
  troop.seen.destList.Clear();
  troop.SetActivity(MapObjState::IDLE);
  troop.Tell<kx::client::protocol::MoveStopBroadcast>({troop.Id(), troop.Place()});
}

void Walk(Unit& troop, double seconds) {
  kxio::List<Vector2D>& way = troop.seen.destList;
  Vector2D place = troop.Place();
  float left = troop.seen.objAttr.speed * static_cast<float>(seconds);
  while (!way.IsEmpty()) {
    const Vector2D next = way.First();
    const float distance = Distance(place, next);
    if (distance > 0) {
      troop.seen.orientation = {(next.x - place.x) / distance * FACING_LENGTH,
                                (next.y - place.y) / distance * FACING_LENGTH};
    }
    if (distance > left) {
      place = Between(place, next, left / distance);
      break;
    }
    left -= distance;
    place = next;
    way.RemoveAt(0);
  }
  const Ground& ground = troop.battle.ground;
  const float goingBefore = ground.SpeedAt(troop.Place(), troop.type.pathType);
  troop.battle.MoveTo(troop, place);
  if (ground.SpeedAt(place, troop.type.pathType) != goingBefore) troop.Refresh();
  if (way.IsEmpty()) Stop(troop);
}

}  // namespace server
