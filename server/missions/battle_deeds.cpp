/*
 * Counts what commanders do in a battle, by kind of deed and subject, and for how many seconds
 * they hold a capital. The occasions registered in battleDeeds write these numbers into each
 * commander's state, and the two functions at the end only read them, so that a deed never noted
 * counts as 0.
 */
#include "server/missions/battle_deeds.hpp"

#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/occasions.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

void NoteBattleDeed(World& world, Role& role, Deed deed, const DeedDetails& details) {
  Battle* battle = world.FindBattle(details.battle);
  Commander* commander = battle ? battle->FindCommander(role.id) : nullptr;
  if (!commander) return;
  auto& bySubject = commander->State<BattleDeeds>().counts.GetOrAdd(static_cast<int32_t>(deed));
  bySubject.GetOrAdd(0) += details.amount;
  // Amount 3 on subject 7 adds 3 under 7 and 3 under 0; without the test, subject 0 would be
  // counted twice.
  if (details.subject != 0) bySubject.GetOrAdd(details.subject) += details.amount;
}

void CountSecond(Battle& battle) {
  for (auto& [id, commander] : battle.commanders)
    commander.State<BattleDeeds>().secondsWithCity += commander.capital != 0;
}

const Feature battleDeeds = {
    Saved<BattleDeeds>("battleDeeds"),
    When(DeedDone, NoteBattleDeed),
    When(SecondPasses, CountSecond),
};

}  // namespace

int64_t CountInBattle(const Commander& commander, Deed deed, int32_t subject) {
  const auto* bySubject = commander.State<BattleDeeds>().counts.Find(static_cast<int32_t>(deed));
  const int64_t* count = bySubject ? bySubject->Find(subject) : nullptr;
  return count ? *count : 0;
}

int64_t CountAmongAllies(const Commander& commander, Deed deed, int32_t subject) {
  int64_t sum = 0;
  for (const auto& [id, other] : commander.battle.commanders) {
    if (AreFriends(commander.battle, commander.id, id)) sum += CountInBattle(other, deed, subject);
  }
  return sum;
}

}  // namespace server
