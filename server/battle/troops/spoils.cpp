// What fights bring: kills, experience and the goods of "drops". Clients show the certain part at every hit; what
// falls by chance is found when the troop or building is beaten.

#include <fmt/format.h>

#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/production.hpp"
#include "config/rewards.hpp"
#include "protocol/ls/prizepool.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Of a troop: what its dead have left so far.
struct Loot {
  Amounts goods;
};

namespace {

// Chances are counted in ten-thousandths: a drop of 2500 comes up in a quarter of the rolls, and
// one of 10000 or more needs none.
constexpr int32_t CERTAIN = 10'000;

struct Drop {
  int32_t goods, chance, count;
};

const kx::path::KillRewards* RewardFor(const Unit& troop) {
  return troop.battle.world.tables.GetConfig<kx::path::TKillRewards>().Get(troop.kind.id);
}

/// Of one man of a troop, or of a building.
std::vector<Drop> DropsOf(const Unit& unit) {
  const kx::ConfigSets& tables = unit.battle.world.tables;
  const auto* reward = RewardFor(unit);
  const auto* building =
      tables.GetConfig<kx::path::TBuildingCost>().Get(unit.battle.prototype, unit.kind.id, unit.seen.level);
  // A building's own row goes before the kill reward of its kind. With neither, the id is 0.
  const int32_t dropId = building ? building->dropId : reward ? reward->dropId : 0;
  const auto* row = tables.GetConfig<kx::resouce::tech::Drops>().drops.Find(dropId);
  std::vector<Drop> drops;
  for (const std::vector<int32_t>& drop : base::ParseRows(row ? row->dropContent.Stored() : "", "#", "_")) {
    // Numbers after the third are ignored, and a row with fewer is passed over.
    if (drop.size() >= 3) drops.push_back({drop[0], drop[1], drop[2]});
  }
  return drops;
}

int32_t RollDrop(World& world, const Drop& drop, int32_t times) {
  int32_t count = 0;
  // Each roll stands alone and a hit gives the whole count: two hits in five rolls of a drop of 3
  // make 6. The lowest roll is 1, so a chance of 0 never hits.
  for (int32_t i = 0; i < times; ++i) count += world.random.Whole(1, CERTAIN) <= drop.chance ? drop.count : 0;
  return count;
}

void ShowDrops(Unit& troop) {
  // Only troops without a commander show what they leave, as ids joined like "3|7", whatever the
  // chance of each.
  if (troop.IsBuilding() || troop.Owner()) return;
  std::string shown;
  for (const Drop& drop : DropsOf(troop)) shown += fmt::format("{}{}", shown.empty() ? "" : "|", drop.goods);
  troop.seen.dropShow = shown;
}

// For a troop, `loss` is the number of men that fell. Hits on buildings return early and add
// neither kills nor experience.
void RewardHit(Unit& attacker, Unit& defender, int32_t loss) {
  Commander* winner = attacker.Owner();
  if (defender.IsBuilding()) {
    // Clients show a building's drop for a hit of exactly 1.
    if (!winner || loss != 1) return;
    for (const Drop& drop : DropsOf(defender)) Receive(attacker, {{drop.goods, drop.count}});
    return;
  }
  attacker.kills += loss;
  if (Commander* loser = defender.Owner()) loser->losses += loss;
  if (!winner || loss == 0) return;
  winner->kills += loss;
  if (const auto* reward = RewardFor(defender)) GainExperience(*winner, reward->exp * loss);
  for (const Drop& drop : DropsOf(defender)) {
    if (drop.chance >= CERTAIN) {
      Receive(attacker, {{drop.goods, drop.count * loss}});
    } else if (const int32_t count = RollDrop(attacker.battle.world, drop, loss)) {
      // Kept with the defender until it is beaten, so that finds from several attackers' hits
      // gather in one place.
      defender.State<Loot>().goods.GetOrAdd(drop.goods) += count;
    }
  }
}

// The one who beats it gets all that was gathered, whoever struck before. With no commander to
// receive it, the loot stays where it is.
void DropLoot(Unit& beaten, Unit* winner) {
  constexpr int32_t DROPS_OF_A_RUIN = 20;
  if (!winner || !winner->Owner()) return;
  // Emptied as it is taken, or a second call would pay it out again.
  Amounts loot = std::exchange(beaten.State<Loot>().goods, {});
  // A troop's drops were rolled hit by hit. A building's are rolled only now, twenty times each,
  // so a certain drop of 2 brings 40.
  for (const Drop& drop : beaten.IsBuilding() ? DropsOf(beaten) : std::vector<Drop>()) {
    if (const int32_t count = RollDrop(beaten.battle.world, drop, DROPS_OF_A_RUIN)) loot.GetOrAdd(drop.goods) += count;
  }
  if (loot.IsEmpty()) return;
  Receive(*winner, loot);
  winner->Owner()->Send<kx::ls::protocol::prizepool::LogicSendArmyDropRep>({loot, beaten.Place(), beaten.Id()});
}

const Feature spoils = {
    Saved<Loot>("loot"),
    When(UnitPlaced, ShowDrops),
    When(UnitHit, RewardHit),
    When(UnitBeaten, DropLoot),
};

}  // namespace
}  // namespace server
