// Troops that are sent against a place together, but start from different places or march at different speeds, go in
// together. Rivals see to that by themselves.

#include "server/battle/troops/gathering.hpp"

#include "protocol/client.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/map/distances.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/rivals/rivals.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/clock.hpp"

namespace server {

/// Of a commander: what he was told of troops that wait before a place. Both times are on the battle's clock.
struct Gatherings {
  struct Word {
    int64_t since = 0, last = -MINUTE;
    std::set<int32_t> awaited;  ///< the others, by their instances; none once the attack has begun
  };
  std::map<int32_t, Word> byCentre;
};

namespace {

constexpr float GATE = 340;  ///< where they wait who come marching
constexpr float CAMP = 500;  ///< who stands within it waits there, be it aside of the others

/// The centre that this is a part of. Null for troops; the unit may be null, too.
const Unit* CentreAround(Unit* unit) { return unit && unit->IsBuilding() ? &CentreOf(*unit) : nullptr; }

/// Null for who storms none.
const Unit* PlaceStormedBy(const Unit& troop) {
  const bool storms =
      troop.IsLandTroop() && !troop.IsInside() && !troop.IsBeaten() && troop.Does(ExecuteListBean::Attack);
  return storms ? CentreAround(troop.battle.Find(troop.orders.First().targetId)) : nullptr;
}

/// Be it without an order.
bool FiresAt(const Unit& troop, const Unit& centre) {
  return troop.IsLandTroop() && troop.Is(MapObjState::ATTACK) &&
         CentreAround(troop.battle.Find(troop.target)) == &centre;
}

/// Not for who only steps aside, or goes after an enemy.
bool IsMarchingOn(const Unit& troop) {
  const kxio::List<Vector2D>& way = troop.seen.destList;
  return !way.IsEmpty() && IsWithin(way.Last(), troop.orders.First().pathList.Last(), 0);
}

bool IsAtGate(const Unit& troop, const Unit& centre) {
  return IsWithin(troop.Place(), centre.Place(), IsMarchingOn(troop) ? GATE : CAMP);
}

/// Again and again: he may look there only later.
void TellOfWaiting(const Commander& commander, Gatherings::Word& word) {
  const int64_t now = commander.battle.Elapsed();
  if (now - word.last < MINUTE) return;
  commander.Explain(kx::client::protocol::AttackToReq::PROTOCOL_TYPE, FirstWaitForOthers);
  word.last = now;
}

/// For all who are on their way, or get their order right after it. Nobody waits for a straggler.
void WaitFor(Gatherings::Word& word, std::span<Unit* const> coming, const Unit& centre) {
  constexpr int64_t ORDERING = 30 * SECOND;
  constexpr float PATIENCE = 300;  // seconds
  if (centre.battle.Elapsed() - word.since > ORDERING) return;
  for (const Unit* other : coming) {
    if (IsWithin(other->Place(), centre.Place(), PATIENCE * other->seen.objAttr.speed))
      word.awaited.insert(other->Id().instance);
  }
}

/// Whether those who are there would be lost alone, and the others make a difference.
bool IsWorthWaiting(const Commander& commander, const Unit& centre, std::span<Unit* const> present,
                    std::span<Unit* const> coming) {
  constexpr float WORTH_WAITING = 0.25f;  // the share of those who are there already
  const auto power = static_cast<float>(PowerOfAll(present));
  if (coming.empty() || static_cast<float>(PowerOfAll(coming)) < power * WORTH_WAITING) return false;
  const float resistance = centre.Owner() ? PowerToTake(commander, centre)  // his army comes to its aid
                                          : static_cast<float>(ResistanceAt(commander, centre));
  return power < resistance * HOPELESS;
}

/// Whoever attacks a place anew doesn't wait for those who were to join him when he called it off.
void ForgetEndedAttacks(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    auto& words = commander.State<Gatherings>().byCentre;
    if (words.empty()) continue;
    std::set<int32_t> stormed;
    for (const Unit* troop : battle.UnitsOf(id)) {
      if (const Unit* place = PlaceStormedBy(*troop)) stormed.insert(place->Id().instance);
    }
    std::erase_if(words, [&](const auto& word) { return !stormed.contains(word.first); });
  }
}

const Feature gathering = {When(SecondPasses, ForgetEndedAttacks)};

}  // namespace

bool AwaitsComrades(const Unit& troop, Unit& target) {
  Commander* commander = troop.Owner();
  if (!commander || IsRival(*commander) || !troop.IsLandTroop() || !target.IsBuilding()) return false;
  if (!MayAttack(troop, target)) return false;  // it has fallen, and who is still on his way there joins the others
  const Unit& centre = CentreOf(target);
  if (IsWithin(troop.Place(), centre.Place(), SURROUNDINGS) || !IsAtGate(troop, centre)) return false;

  Gatherings::Word& word = commander->State<Gatherings>().byCentre[centre.Id().instance];
  std::vector<Unit*> present, coming;
  for (Unit* other : troop.battle.UnitsOf(commander->id)) {
    const bool storms = PlaceStormedBy(*other) == &centre;
    const bool isInside = storms && (IsWithin(other->Place(), centre.Place(), SURROUNDINGS) ||
                                     IsInReach(*other, *troop.battle.Find(other->orders.First().targetId)));
    if (isInside || FiresAt(*other, centre)) {
      word.awaited.clear();
      return false;
    }
    if (storms) (IsAtGate(*other, centre) ? present : coming).push_back(other);
  }
  std::erase_if(coming, [](const Unit* other) { return other->seen.objAttr.speed <= 0; });
  // Once he has read that they wait they do, also where those who have come meanwhile would suffice.
  const auto isAwaited = [&](const Unit* other) { return word.awaited.contains(other->Id().instance); };
  if (std::ranges::none_of(coming, isAwaited)) {
    if (!IsWorthWaiting(*commander, centre, present, coming)) return false;
    word.since = troop.battle.Elapsed();
  }
  WaitFor(word, coming, centre);
  TellOfWaiting(*commander, word);
  return true;
}

}  // namespace server
