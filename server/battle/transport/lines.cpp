/*
 * Moves goods between cities by the battle's clock. OpenLine checks a request, takes the first
 * load from the stock and adds the line to the battle's TransportLines; from then on RunLines
 * advances it on each SecondPasses. When a line is due it either delivers its load or pays for the
 * next one and departs again. Lines hold the ids of their ends, not pointers, so both are looked
 * up at every step, and a line breaks off when one is missing or no longer friendly.
 */
#include "server/battle/transport/lines.hpp"

#include "config/client.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {
namespace {

// The fee is in money and is taken at the opening, not for later runs.
constexpr int32_t FEE = 100, MOST_HOURS = 72;

/// Refuses goods that can't be carried.
double WeightOf(const World& world, const Amounts& load) {
  // The sum of load factor times count: 50 pieces of factor 2 weigh 100.
  double weight = 0;
  for (const auto& [id, count] : load) {
    const auto* goods = world.tables.GetConfig<kx::path::TGoods>().Get(id);
    if (!goods || goods->loadFactor <= 0 || count < 1) throw Refusal(BadGoods);
    weight += double{goods->loadFactor} * count;
  }
  return weight;
}

/// Each end lists its lines.
void TellEnds(Battle& battle, const TransportLine& line) {
  for (const MapObjId& end : {line.from, line.to}) TellKeepers(battle, end.owner);
}

void Depart(TransportLine& line, const Unit& from, const Unit& to) {
  line.status = TransportLine::OnItsWay;
  line.departure = from.battle.Elapsed();
  // Travel is in seconds, the clock in milliseconds; the 64-bit factor keeps the product from
  // overflowing.
  line.arrival = line.departure + TravelSeconds(from, to) * int64_t{1000};
}

/// His own convoys come from his cities, the others from who has sent them.
void LogArrival(Commander* commander, const TransportLine& line, const kxio::Text& from, const Unit& to) {
  if (!commander) return;
  WriteLog(*commander, LogKind::ConvoyArrived, to.Place(),
           {{"from", from}, {"to", to.seen.name}, {"goods", line.goods}});
}

void Deliver(TransportLine& line, const Unit& from, Unit& to) {
  Receive(to, line.goods);
  // The departure stays as it was, because Due counts the interval from there.
  line.status = TransportLine::Waiting;
  Commander* sender = to.battle.FindCommander(line.sender);
  NoteGangConvoy(sender, from, to, line.goods);
  Notify(sender, PushMsgType::TransportComplete, Words("PUSH_TRANSPORT_COMPLETE", to.seen.name), to.Place());
  LogArrival(sender, line, from.seen.name, to);
  // A sender who owns the destination has been told already, so he gets no second entry as the
  // receiver.
  if (to.Owner() == sender) return;
  const kxio::Text giver = NameOfParty(to.battle, sender ? sender->id : from.OwnerId());
  LogArrival(to.Owner(), line, giver, to);
  Notify(to.Owner(), PushMsgType::TransportReceive, Words("PUSH_TRANSPORT_RECEIVE", giver, to.seen.name), to.Place());
}

/// One of its cities has changed hands, or is no friend's any more. What is on its way goes to the one that is left.
void BreakOff(Battle& battle, const TransportLine& line, Unit* left) {
  // A line that waits has not paid for its next load, so there is nothing to hand back. If both
  // ends are gone, the load is lost.
  if (left && line.status == TransportLine::OnItsWay) Receive(*left, line.goods);
  Notify(battle.FindCommander(line.sender), PushMsgType::TransportFailed, Words("PUSH_TRANSPORT_FAILED"),
         left ? left->Place() : Vector2D());
}

/// Sides may have changed since the line was opened.
bool ServesFriend(const Battle& battle, const TransportLine& line, const Unit& to, const Commander* sender) {
  // The sender may have left the battle; friendship between the owners of both ends is then enough
  // to keep the line going.
  return AreFriends(battle, line.from.owner, to.OwnerId()) || (sender && MayReceive(*sender, to));
}

/// Returns false when the line is over.
bool Advance(Battle& battle, TransportLine& line) {
  Unit *from = battle.Find(line.from), *to = battle.Find(line.to);
  if (!from || !to || !ServesFriend(battle, line, *to, battle.FindCommander(line.sender))) {
    // The sending city comes first: if both still exist but are no longer friends, the load
    // returns to it.
    BreakOff(battle, line, from ? from : to);
    return false;
  }
  if (battle.Elapsed() < line.Due()) return true;
  if (line.status == TransportLine::OnItsWay) {
    Deliver(line, *from, *to);
    // A repeating line departs again on a later pass at the earliest. CloseLine sets the hours to
    // 0, which ends the line here after its last delivery.
    return line.hours >= 1;
  }
  // Set before the checks, so that it stays if one of them fails; Depart overwrites it. As the
  // departure doesn't change, the line remains due and tries again on each pass.
  line.status = TransportLine::LacksGoods;
  if (!TransportOfficeOf(*from) || !CanPay(*from, line.goods)) return true;
  Pay(*from, line.goods);
  Depart(line, *from, *to);
  return true;
}

void RunLines(Battle& battle) {
  kxio::List<TransportLine>& lines = battle.State<TransportLines>().lines;
  // After a removal, a line not yet visited stands at i, so the index moves on only when the line
  // stays.
  for (size_t i = 0; i < lines.Size();) {
    if (Advance(battle, lines[i])) {
      ++i;
    } else {
      lines.RemoveAt(i);
    }
  }
}

const Feature transportLines = {Saved<TransportLines>("transport lines"), When(SecondPasses, RunLines)};

}  // namespace

// Counted from departure to departure: with 2 hours and a trip of 10 minutes, the next convoy
// leaves 1 hour 50 minutes after the arrival. If the trip takes longer than the interval, the line
// is due again as soon as it has delivered.
int64_t TransportLine::Due() const { return status == OnItsWay ? arrival : departure + hours * HOUR; }

const Unit* TransportOfficeOf(const Unit& city) {
  constexpr int32_t TRANSPORT_COMMAND = 63;
  if (IsGangCentre(city)) return city.IsBeaten() ? nullptr : &city;
  const auto& limits = city.battle.world.tables.GetConfig<kx::path::TFunctionOpenLimit>();
  const int32_t leastLevel = limits.LevelFor(limits.TRANSPORT);
  const Unit* best = nullptr;
  for (const Unit* unit : city.battle.UnitsOf(city.OwnerId())) {
    if (!unit->IsAnnex() || !unit->Knows(TRANSPORT_COMMAND) || CityOf(*unit) != &city) continue;
    const bool isOpen = unit->IsAtWork() && unit->seen.level >= leastLevel;
    // The highest level wins, since the numbers of lines and the weight grow with it; among equals
    // the first one found stays.
    if (isOpen && (!best || unit->seen.level > best->seen.level)) best = unit;
  }
  return best;
}

int32_t MostLines(const Commander& commander, const Unit& office) {
  // An office of level 4 allows 5 lines. The commander's privileges add to this only at an office
  // of his own, and a working business district of level 2 would add 3 more.
  int32_t lines = office.seen.level + 1;
  if (office.Owner() == &commander) lines += PrivilegesOf(commander).transPlusNum;
  // An alliance's city is an office itself; one that is built there adds its own lines.
  for (const Unit* annex : AnnexesOf(office)) {
    if (annex->IsAtWork() && annex->kind.armyType == eArmyType::GangBusinessDistrict) lines += annex->seen.level + 1;
  }
  return lines;
}

int32_t LinesFrom(const Unit& city) {
  // Lines that arrive here don't count. A closed line whose convoy is still on its way does, until
  // it arrives.
  const auto& lines = city.battle.State<TransportLines>().lines;
  return static_cast<int32_t>(std::ranges::count(lines, city.Id(), &TransportLine::from));
}

int32_t MostWeight(const Unit& office) {
  constexpr int32_t WEIGHT_PER_LEVEL = 200;
  return WEIGHT_PER_LEVEL * office.seen.level;
}

int32_t TravelSeconds(const Unit& from, const Unit& to) {
  constexpr float LOADING_SECONDS = 20, SPEED = 15;
  // A distance of 1500 takes 20 + 100 = 120 seconds; fractions are cut off.
  return static_cast<int32_t>(LOADING_SECONDS + Distance(from.Place(), to.Place()) / SPEED);
}

bool MayReceive(const Commander& sender, const Unit& city) {
  if (IsGangCentre(city)) return FindGangCentre(sender, city.Id());
  return city.IsCity() && AreFriends(sender.battle, sender.id, city.OwnerId());
}

// Every check comes before Pay, so a refusal leaves the stock and the lines untouched.
void OpenLine(Commander& commander, Unit& from, const Unit& to, const Amounts& goods, int32_t hours) {
  constexpr double WEIGHT_SLACK = 0.01;  // load factors are floats
  Battle& battle = commander.battle;
  const Unit* office = TransportOfficeOf(from);
  if (!office) throw Refusal(NoTradeOffice);
  if (&to == &from || !MayReceive(commander, to)) throw Refusal(BadDestination);
  if (goods.IsEmpty() || hours > MOST_HOURS) throw Refusal(NotPossible);
  if (LinesFrom(from) >= MostLines(commander, *office)) throw Refusal(NoFreeLine);
  if (WeightOf(battle.world, goods) > MostWeight(*office) + WEIGHT_SLACK) throw Refusal(TooHeavy);
  // The fee goes into a copy, because the line keeps the goods as the load of each later run.
  // Sending from a city that isn't the commander's own, such as an alliance's, costs no fee.
  Amounts price = goods.Copy();
  if (from.Owner() == &commander) price.Set(Good::MONEY, FEE);
  Pay(from, price);

  TransportLines& all = battle.State<TransportLines>();
  // Numbers count up through the whole battle and aren't given out again, which lets CloseLine
  // find a line by its number alone.
  TransportLine line{++all.lastNumber, commander.id, from.Id(), to.Id(), hours, goods};
  // Must come before Add, so that the stored line has its times.
  Depart(line, from, to);
  all.lines.Add(line);
  TellEnds(battle, line);
  Count(battle.world, commander.role, Deed::TransportNum, {1, 0, battle.id});
}

void CloseLine(Battle& battle, TransportLine& line) {
  // The ends are told first, because the reference is no longer valid once the line is removed.
  TellEnds(battle, line);
  line.hours = 0;
  if (line.status == TransportLine::OnItsWay) return;
  // Copied because the line lies in the very list that RemoveIf rearranges while it compares.
  const int32_t number = line.number;
  battle.State<TransportLines>().lines.RemoveIf([&](const TransportLine& other) { return other.number == number; });
}

}  // namespace server
