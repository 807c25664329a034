/*
 * Raises a troop's figures by the row that its owner's technology level gives for its weapon.
 * CardLevelOf finds that row and CountCardLevel turns it into factors whenever figures are
 * counted, so no bonus is stored here. When a card is raised, the units in the role's running
 * battles are refreshed, since their figures were counted with the former level.
 */
#include "server/battle/commanders/card_levels.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/cards/cards.hpp"

namespace server {
namespace {

template <class Values>
float SumOfAttacks(const Values& values) {
  return values.infantryFactor + values.vehicleFactor + values.armorFactor + values.buildFactor + values.airFactor +
         values.shipFactor + values.subFactor;
}

/// Hit points are whole numbers for each man, so what a card adds to them counts as defence.
void CountCardLevel(const Unit& troop, Figures& figures) {
  const WeaponInfoBean& kind = troop.kind;
  const auto* added = CardLevelOf(troop);
  if (!added) return;
  // What the card adds counts in proportion to the weapon's own sum: 2 added to 10 gives a factor
  // of 1.2. A weapon whose sum is 0 is left out, since it can't be divided by.
  if (SumOfAttacks(kind) > 0) figures.attack *= 1 + SumOfAttacks(*added) / SumOfAttacks(kind);
  if (kind.hpFactor > 0) figures.defence *= 1 + added->hpFactor / kind.hpFactor;
  // With a defenceVal of 50, a dfFactor of 15 gives 1 + 15 / 150 = 1.1.
  figures.defence *= 1 + added->dfFactor / static_cast<float>(100 + kind.defenceVal);
}

void BringCardIntoBattles(World& world, Role& role, const Card&) {
  for (const auto& [id, battle] : world.battles) {
    Commander* commander = battle->FindCommander(role.id);
    if (!commander || battle->IsOver()) continue;
    for (Unit* unit : battle->UnitsOf(role.id)) unit->Refresh();
    commander->NoteChange();
  }
}

const Feature cardLevels = {When(FiguresCounted, CountCardLevel), When(CardRaised, BringCardIntoBattles)};

}  // namespace

const kx::path::LobbyTechCost* CardLevelOf(const Unit& troop) {
  const Commander* owner = troop.IsBuilding() ? nullptr : troop.Owner();
  if (!owner) return nullptr;
  const World& world = troop.battle.world;
  const int32_t level = OwnedLevel(world, owner->role, CardKind::Tech, troop.kind.id);
  return world.tables.GetConfig<kx::path::TLobbyTechCost>().Get(troop.kind.id, level);
}

}  // namespace server
