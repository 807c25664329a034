/*
 * Sets up units in a running battle on behalf of one commander and clears them away again. Stage
 * turns the wanted side into an owner, spreads the troops around a point and, for tough ones,
 * attaches a factor that a handler on FiguresCounted multiplies into their defence. PlayerOf picks
 * the commander whom the other functions take as their starting point.
 */
#include "server/battle/testers/stage.hpp"

#include <ranges>

#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Of a staged unit.
struct Toughness {
  // A factor on the counted defence, so 1 changes nothing.
  float defence = 1;
};

namespace {

/// Stand-ins are roles that no account has, with this relation to whoever staged them last.
int64_t OwnerFor(Commander& commander, Side side) {
  constexpr int64_t FIRST_STAND_IN = 100;
  if (side == Side::Own) return commander.id;
  if (side == Side::Enemy) return RAIDERS;
  const Relation::Kind relation = side == Side::Friend  ? Relation::Friend
                                  : side == Side::Rival ? Relation::Enemy
                                                        : Relation::Neutral;
  // The role is 100 plus the value of the relation, so friends, neutrals and rivals staged for the
  // same commander have different owners.
  SetRelation(commander.battle, commander.id, FIRST_STAND_IN + relation, relation);
  return FIRST_STAND_IN + relation;
}

void CountToughness(const Unit& unit, Figures& figures) {
  if (const Toughness* toughness = unit.FindState<Toughness>()) figures.defence *= toughness->defence;
}

const Feature stage = {
    Saved<Toughness>("toughness"),
    When(FiguresCounted, CountToughness),
};

}  // namespace

std::vector<Unit*> Stage(Commander& commander, const Staging& staging) {
  constexpr float TOUGH = 1e6;
  const WeaponInfoBean* kind = commander.battle.FindKind(staging.kind);
  if (!kind) throw Refusal(NoSuchThing);
  const int64_t owner = OwnerFor(commander, staging.side);
  const Vector2D focus = staging.middle.value_or(commander.view.target);
  const Vector2D middle = {focus.x + staging.offset.x, focus.y + staging.offset.y};
  // Two units of radius 15 need 30 between their centres, even if the staging asks for 24.
  const float spacing = std::max(staging.spacing, 2 * kind->collisionRadius);
  const int32_t size = staging.size > 0 ? staging.size : std::max(1, kind->maxBuildNum);

  std::vector<Unit*> units;
  for (int32_t i = 0; i < staging.troops; ++i) {
    Unit& unit = *commander.battle.Place({owner, kind->id, PlaceInCrowd(middle, i, spacing), size, staging.level});
    if (staging.isTough) {
      unit.State<Toughness>().defence = TOUGH;
      // CountToughness reads the factor while figures are counted, so it must be set before this.
      unit.Refresh();
    }
    if (staging.spawns && !unit.IsBuilding()) Spawn(unit);
    units.push_back(&unit);
  }
  return units;
}

Unit& StageAnnex(Commander& commander, int32_t kind) {
  const Unit& capital = *commander.Capital();
  // Needs a commander with a capital, on a site that has at least one plot.
  const Vector2D plot = commander.battle.ground.FindSite(capital.territory)->plots.back();
  return *commander.battle.Place({.owner = commander.id, .kind = kind, .place = plot, .home = capital.Id().instance});
}

void ClearStage(Battle& battle) {
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.IsBuilding()) return;
    Halt(unit);
    battle.Remove(unit);
  });
}

Commander& PlayerOf(World& world) {
  for (auto& [id, battle] : world.battles | std::views::reverse) {
    // Skipping battles without commanders keeps begin() below valid.
    if (battle->IsOver() || battle->commanders.empty()) continue;
    for (auto& [role, commander] : battle->commanders) {
      if (commander.link) return commander;
    }
    return battle->commanders.begin()->second;
  }
  throw std::logic_error("nobody is in a battle");
}

}  // namespace server
