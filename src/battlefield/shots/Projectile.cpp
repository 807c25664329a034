/*
 * Holds what the shots share when they come down: an even chance of a miss, a test for water, and
 * the choice among four effects. A shot passes the results of the first two to `ImpactEffect`, and
 * spawns what it returns.
 */
#include "battlefield/shots/Projectile.hpp"

#include "base/random.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/TerrainType.hpp"
#include "battlefield/map/ground/ground_kinds.hpp"

namespace kx {

COMPONENT(Projectile) { BindOptional<&Self::_groundHit, &Self::_groundMiss, &Self::_seaHit, &Self::_seaMiss>(type); }

bool Projectile::MissesByChance() { return Random::Main().Value() > 0.5f; }

bool Projectile::IsOnWater(const Vec3& logicPos) {
  if (TerrainDatabase::IsSea(logicPos)) return true;
  // Water that isn't sea is known from the map's cells, which are asked only when a map is set.
  return TerrainDatabase::MapSet() &&
         path::TerrainType::IsWater(LookOfGround(TerrainDatabase::getPassabilityType(logicPos)));
}

// A miss at sea without `_seaMiss` falls back to `_seaHit`, not to an effect for land. The result
// may still be empty, as the four are optional.
const Ref<Object>& Projectile::ImpactEffect(bool isAtSea, bool isMiss) const {
  const Ref<Object>& miss = isAtSea ? _seaMiss : _groundMiss;
  if (isMiss && miss) return miss;
  return isAtSea ? _seaHit : _groundHit;
}

}  // namespace kx
