#pragma once

#include <vector>

#include "config/tech.hpp"
#include "server/battle/commander.hpp"
#include "server/feature.hpp"

/// What policies do. A policy's row names a buff, whose `scriptId` is the kind of effect and `vars` its size.
namespace server {

enum class PolicyScript {
  Levy = 1,  ///< men
  Repair,    ///< this and all without a remark: per cent
  Speed,
  Taxes,
  Steel,
  Oil,
  Defence,
  People,  ///< how many
  Strike,
  Cover,
  Scout,  ///< minutes
  Attack,
  Weapons,  ///< the pace of arsenals
};

/// A policy on its target.
struct Cast {
  Commander& caster;
  const kx::path::Policy& policy;
  Vector2D place;            ///< of the circle or the centre
  std::vector<Unit*> units;  ///< the centre, or those in the circle that it is meant for
};

/// Shells or bombs have come down on these units.
inline constinit Occasion<const Cast&> PolicyStrikes;

/// Refuses a cast that the caster has no room for.
void CheckRoomFor(const Cast& cast);
/// Refuses to raise the output of works that the centre doesn't have, and to repair troops that are sound.
void CheckGainOf(const Cast& cast);
void TakeEffect(const Cast& cast);
/// Whether a policy has brought the troop for a time only.
bool IsLent(const Unit& troop);

/// How many times faster his buffs let his arsenals work.
float PaceOfArsenals(const Commander& commander);

}  // namespace server
