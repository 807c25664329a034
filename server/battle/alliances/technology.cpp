/*
 * Turns what an alliance has researched into advantages for its members in a battle. With each
 * second of the battle's clock, buffs are matched to the effects in force, so a change in
 * membership, upkeep or research shows at the next pass. Refits multiply attack whenever a unit's
 * figures are counted, and a new refit makes the members' units refresh in every battle still
 * running. Weapons are worked out anew each time they are asked for.
 */
#include "server/battle/alliances/technology.hpp"

#include <algorithm>

#include "base/numbers.hpp"
#include "config/alliance.hpp"
#include "config/tech.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/alliances/refits.hpp"

namespace server {
namespace {

const auto& AllianceTechs(const Battle& battle) {
  return battle.world.tables.GetConfig<kx::path::TLobbyGangTechinfo>();
}

bool EnjoysEffect(const Commander& commander, int32_t techId) {
  const Alliance* alliance = GangOf(commander);
  return alliance && alliance->research.isUpkeepPaid && alliance->research.effects.Contains(techId);
}

void FollowAllianceEffects(Battle& battle) {
  for (const auto& tech : AllianceTechs(battle)) {
    const auto* policy = battle.world.tables.GetConfig<kx::path::TPolicy>().Get(tech.effectId, 1);
    // The policy keeps its buff as text. A tech without a policy, or whose text does not parse as
    // a number, is skipped for everyone.
    const auto buffId = tech.IsEffect() && policy ? base::TryParse<int32_t>(policy->buff.Stored()) : std::nullopt;
    if (!buffId) continue;
    for (auto& [id, commander] : battle.commanders) {
      // Commanders outside any alliance come through here too, which is how one who has left loses
      // the buff.
      if (!EnjoysEffect(commander, tech.id)) {
        RemoveBuff(commander, *buffId);
      } else if (std::ranges::count(BuffsOf(commander), *buffId) == 0) {
        AddBuff(commander, *buffId, FOREVER);
      }
    }
  }
}

void StrengthenRefitted(const Unit& unit, Figures& figures) {
  constexpr float ATTACK_PER_LEVEL = 0.01f;
  const Alliance* alliance = unit.Owner() && !unit.IsBuilding() ? GangOf(*unit.Owner()) : nullptr;
  if (!alliance) return;
  const int32_t level = RefitLevelOf(unit.battle.world, *alliance, unit.type.armyGroup);
  // Level 5 gives 1 + 0.01 * 5, so an attack of 200 becomes 210.
  figures.attack *= 1 + ATTACK_PER_LEVEL * static_cast<float>(level);
}

void StrengthenTroopsInBattle(World& world, const Alliance& alliance) {
  for (const auto& [id, battle] : world.battles) {
    if (battle->IsOver()) continue;
    for (const Commander* member : MembersIn(*battle, alliance.id)) {
      for (Unit* unit : battle->UnitsOf(member->id)) unit->Refresh();
    }
  }
}

const Feature allianceTechnology = {
    When(SecondPasses, FollowAllianceEffects),
    When(FiguresCounted, StrengthenRefitted),
    When(GroupRefitted, StrengthenTroopsInBattle),
};

}  // namespace

std::vector<AllianceWeapon> AllianceWeaponsOf(const Commander& commander) {
  const Alliance* alliance = GangOf(commander);
  if (!alliance) return {};
  std::vector<AllianceWeapon> weapons;
  for (const auto& tech : AllianceTechs(commander.battle)) {
    // Unlike the effects, weapons do not depend on paid upkeep.
    if (tech.IsWeapon() && alliance->research.studied.Contains(tech.id))
      weapons.push_back({tech.effectId, tech.needBuildingLevel});
  }
  return weapons;
}

}  // namespace server
