#pragma once

#include <span>
#include <vector>

#include "server/battle/battle.hpp"
#include "server/handlers.hpp"

/// What a computer commander does in his turns. He has a player's means and no others, and is refused as a player is.
namespace server {

/// Collects, restores, builds, and keeps supplies in stock.
void RunHomeland(Commander& rival);
/// Makes weapons, forms and fills up troops, and sends them out.
void Recruit(Commander& rival);
/// Defends, rests, marches and storms.
void LeadArmy(Commander& rival);
/// Sends aircraft and ships where the army fights, to raid ports, and home.
void SupportArmy(Commander& rival);
/// Answers offers, makes war and sues for peace, and votes.
void ConductAffairs(Commander& rival);

/// The first half of a battle in which new players learn the game.
bool IsLesson(const Battle& battle);
/// A player in the first quarter of an hour of his city, or in a lesson: rivals keep away from him and from the land
/// around him.
bool IsNewcomer(const Commander& commander);
/// The centre that his army storms or has to defend; null for none.
const Unit* FindFight(const Commander& rival);
/// The centres that he may attack now, whoever holds them.
std::vector<const Unit*> PlacesToTake(const Commander& rival);
/// All enemies in and around a centre.
std::vector<Unit*> EnemiesAround(const Commander& rival, const Unit& centre);
constexpr float ODDS = 1.4f;  ///< that a rival wants before he attacks
/// What he has to reckon with there. Whoever attacks a commander's city meets all of his troops.
int32_t ResistanceAt(const Commander& rival, const Unit& centre);
/// The enemy land troops that stand at one of his centres.
std::vector<Unit*> IntrudersAt(const Commander& rival, const Unit& centre);
/// Whether his army has found nothing to attack when it last looked.
bool LacksTargets(const Commander& rival);

/// What a unit counts for in a fight.
int32_t PowerOf(const Unit& unit);
int32_t PowerOfAll(std::span<Unit* const> units);
/// That of all his troops.
int32_t PowerOf(const Commander& commander);
/// What troops count for against a commander's city: men on foot do little against towers and tanks.
float StormingPowerOf(std::span<Unit* const> troops);
/// What they have to count for to take a commander's land, to whose aid his army comes. For a place in ruins, which
/// only waits for its captors, those that are there already count.
float PowerToTake(const Commander& attacker, const Unit& centre);
constexpr float HOPELESS = 0.85f;  ///< the share of a place's strength below which no army has taken it
/// Whether his capital has the means for a troop of any of his kinds.
bool CanAffordTroop(const Commander& rival);
/// Without orders, a fight or work.
inline bool IsIdle(const Unit& troop) {
  return troop.orders.IsEmpty() && !troop.HasTarget() && troop.processes.IsEmpty();
}
/// An annex of this kind that is at work at his capital, or else in one of its districts; null for none.
Unit* FindWorks(const Commander& rival, int32_t kind);

/// False when it was refused.
bool Attempt(const auto& deed) {
  try {
    deed();
    return true;
  } catch (const Refusal&) {
    return false;
  }
}

/// Makes a request in his name, as a client would, and ignores the answer.
template <class Request>
void RequestAs(Commander& rival, const typename Request::Data& ask) {
  Link link{rival.battle.world, [](kxio::Frame) {}, &rival};
  Asker asker{link.world, &link};
  FindHandler(Request::PROTOCOL_TYPE)->read(kxio::Encode(ask).Used())(asker);
}

}  // namespace server
