/*
 * Estimates marching times from weapon speed, ground, roads and effects. `SecondsToArrive` first
 * works out the effects' factor from the troop's present speed, then sums `GetMoveTime` over the
 * way points that are left. `GetMoveTime` in turn samples `GetTerrainFactor` along each straight
 * leg.
 */
#include "battlefield/overhead/move_time.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/behaviours/BhMove.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

constexpr float ROAD_FACTOR = 2;

// Keeps a zero from the tables or from a standing troop out of the divisions.
float OrOne(float divisor) { return divisor == 0 ? 1 : divisor; }

}  // namespace

float GetTerrainFactor(int32_t armyType, Vec2 logicPos) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const auto& effects = tables.GetConfig<path::TMapTerrainEffect>();
  const auto* kind = tables._configArmy.armyTypeMap.Find(armyType);
  const int32_t terrain = TerrainDatabase::getPassabilityType({logicPos.x, 0, logicPos.y});
  // An unknown army type, or ground without an entry, ends up with the neutral factor 1.
  const auto* effect = kind ? effects.Get(kind->pathType, terrain) : nullptr;
  return effect ? static_cast<float>(effect->speed) / OrOne(static_cast<float>(effects[0].speed)) : 1;
}

float GetMoveTime(const Actor& troop, Vec2 curPos, Vec2 destPos, float vBuffFactor, bool onRoad) {
  constexpr float STEP = 8, LONGEST_WAY = 100'000;  // beyond any map: way points come from outside
  const float length = (destPos - curPos).Length();
  // Written as a negation so that a NaN length is refused too; the loop below would take very long
  // on a huge one.
  if (!(length < LONGEST_WAY)) return 0;
  const float speed = troop.WeaponInfo().moveSpeed * vBuffFactor * (onRoad ? ROAD_FACTOR : 1);
  float seconds = 0;
  // A length of 20 is sampled at 0, 8 and 16, for pieces of 8, 8 and 4. A length of 0 skips the
  // loop, and with it the division by `length`.
  for (float gone = 0; gone < length; gone += STEP) {
    const float factor = GetTerrainFactor(troop.ArmyType(), Lerp(curPos, destPos, gone / length));
    seconds += std::min(STEP, length - gone) / OrOne(speed * factor);
  }
  return seconds;
}

float SecondsToArrive(const Actor& troop) {
  const auto march = troop.GetObject().Get<BhMove>();
  if (!march || !BhMove::IsMoving(troop.StateValue()) || troop.HasState(MapObjState::DEAD)) return 0;
  const EnterAttr& attr = troop.Attr();
  const float usual = GetTerrainFactor(troop.ArmyType(), {attr.curpos.x, attr.curpos.y}) * troop.WeaponInfo().moveSpeed;
  // Takes ground and road out of the present speed, because `GetMoveTime` puts them back for each
  // piece. A speed of 12 on a road, where 3 is usual, leaves 12 / 3 / 2 = 2.
  const float buffFactor = troop.Speed() / OrOne(usual) / (attr.curposOnRoad ? ROAD_FACTOR : 1);
  const auto isOnRoad = [&](size_t i) { return i < attr.destListOnRoad.Size() && attr.destListOnRoad[i]; };

  float seconds = 0;
  Vec2 from{troop.TransformPosLogic().x, troop.TransformPosLogic().z};
  for (size_t i = march->NextWayPointInx(); i < attr.destList.Size(); ++i) {
    const Vec2 to{attr.destList[i].x, attr.destList[i].y};
    // A leg counts as road when both its ends do; the first leg of the list starts at the troop's
    // own position.
    seconds += GetMoveTime(troop, from, to, buffFactor, isOnRoad(i) && (i == 0 ? attr.curposOnRoad : isOnRoad(i - 1)));
    from = to;
  }
  return seconds;
}

}  // namespace kx
