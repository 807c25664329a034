/*
 * Pays out what buildings bring and lets players collect what works have stored. Every few seconds
 * PayIncome adds money to the commander, people to the stock of the city concerned, and output to
 * the store of each works, where it waits until CollectOutput moves it to a city. Cities of
 * alliances are paid in a pass of their own, into their own stock. ListIncome and DescribeIncome
 * work from the same rates and yields as the payment, so that what players are shown follows what
 * they get.
 */
#include "server/battle/economy/income.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/saved.hpp"

namespace server {

/// Of works.
struct Output {
  // Kept as a fraction, since one payment is small: 100 an hour adds only about 0.14 every 5
  // seconds, which whole numbers would lose.
  double stored = 0;
};

namespace {

using kx::ls::protocol::army::CollectionResourceReq;
using kx::ls::protocol::army::CollectionResourceRes;

// Sets both how often PayIncome runs and the share of an hour it pays, so changing it leaves the
// hourly income the same.
constexpr int32_t PAY_PERIOD = 5;  ///< seconds
constexpr float STORE_HOURS = 8;   ///< of their output that works can keep
constexpr float OUTPUT_PER_LEVEL = 0.5f;

/// The factor on what a building brings.
float YieldOf(const Unit& building) { return building.IsAtWork() ? building.figures.yield : 0; }

/// Lets a heap grow up to a limit; what lies there beyond it stays.
void Grow(double& heap, double growth, double limit) { heap = std::max(heap, std::min(heap + growth, limit)); }

/// An alliance's city keeps all that it brings.
void PayGangIncome(Unit& centre, double hours) {
  // Money piles up without limit here, while people stop at the storage of the centre.
  auto& goods = centre.State<Stock>().goods;
  goods.GetOrAdd(Good::MONEY) += RatesOf(centre).moneyRate * hours;
  Grow(goods.GetOrAdd(Good::PEOPLE), RatesOf(centre).peopleRate * hours, StorageOf(centre));
}

void PayIncome(Battle& battle) {
  // The divisor must be a double, as 5 / 3600 in whole numbers would be 0 and nobody would be
  // paid.
  constexpr double HOURS = PAY_PERIOD / 3600.0;
  for (auto& [role, commander] : battle.commanders) {
    for (Unit* unit : battle.UnitsOf(role)) {
      // A building that is not at work has a yield of 0, so this pays it nothing and leaves its
      // store as it is.
      const double hours = HOURS * YieldOf(*unit);
      if (ProductOf(*unit)) Grow(unit->State<Output>().stored, OutputOf(*unit) * hours, StoreOf(*unit));
      if (!unit->IsCentre()) continue;
      const kx::path::CityProductRate& rates = RatesOf(*unit);
      commander.money += rates.moneyRate * hours;
      if (Unit* city = CityOf(*unit)) {
        // People of a district go to its city and are limited by that city's storage. With room
        // for 100, a stock of 90 that gets 20 ends at 100, while one of 120 stays at 120.
        Grow(city->State<Stock>().goods.GetOrAdd(Good::PEOPLE), rates.peopleRate * hours, StorageOf(*city));
      }
    }
    commander.NoteChange();
  }
  // The loop above goes through commanders only and doesn't reach units that an alliance owns.
  battle.ForEachUnit([](Unit& unit) {
    if (IsGangCentre(unit)) PayGangIncome(unit, HOURS * YieldOf(unit));
  });
}

void DescribeIncome(const Commander& commander, RoleInfo& info) {
  std::map<std::pair<const Unit*, int32_t>, int32_t> rates;  // by city and goods
  for (const Income& source : ListIncome(commander)) {
    // Sources with no city are summed under null. They appear at none of the cities, but their
    // money still counts in the total.
    rates[{CityOf(*source.building), source.goods}] += source.rate;
    if (source.goods == Good::MONEY) info.moneyRate += source.rate;
  }
  for (auto& told : info.cities) {
    const Unit& city = *commander.battle.Find(told.id);
    // ListIncome covers only the commander's own units, so an alliance's city has to be worked out
    // here.
    if (IsGangCentre(city)) rates[{&city, Good::PEOPLE}] = Whole(RatesOf(city).peopleRate * YieldOf(city));
    for (const int32_t goods : {Good::MONEY, Good::PEOPLE, Good::STEEL, Good::RARE_METAL, Good::RUBBER, Good::OIL}) {
      const int32_t limit = goods == Good::MONEY ? INT32_MAX : StorageOf(city);
      // Goods without a source get a rate of 0, because looking them up in the map creates the
      // entry.
      told.resMap.Set(goods, {AmountHeld(city, goods), rates[{&city, goods}], limit});
    }
  }
}

/// At works, or at all works of a centre. What the city has no room for stays where it is.
CollectionResourceRes::Data CollectOutput(Commander& commander, const CollectionResourceReq::Data& ask) {
  Unit& building = commander.Own(ask.targetId);
  const Unit* city = CityOf(building);
  if (!city) throw Refusal(NoCity);
  CollectionResourceRes::Data reply;
  for (Unit* works : building.IsCentre() ? AnnexesOf(building) : std::vector{&building}) {
    const int32_t goods = ProductOf(*works);
    if (!goods) continue;
    // The room left can be negative when the city holds more than its storage, hence the lower
    // bound of 0. With room for 30 and 50 stored, 30 are taken. The amount held is read anew for
    // each works, so that earlier ones count.
    const int32_t amount = std::clamp(StorageOf(*city) - AmountHeld(*city, goods), 0, StoredIn(*works));
    // Takes off exactly the amount handed over; the rest stays for the next time.
    works->State<Output>().stored -= amount;
    Receive(*works, {{goods, amount}});
    Count(commander.battle.world, commander.role, Deed::Collect, {amount, goods, commander.battle.id});
    reply.listResult.Add({works->Id(), goods, amount});
  }
  return reply;
}

const Feature income = {
    Saved<Output>("output"),
    Every(PAY_PERIOD, PayIncome),
    When(RoleDescribed, DescribeIncome),
    On<CollectionResourceReq, CollectionResourceRes>(CollectOutput),
};

}  // namespace

// Each rate is made whole by itself, after the yield is applied. Buildings not at work are still
// listed, with a rate of 0.
std::vector<Income> ListIncome(const Commander& commander) {
  std::vector<Income> sources;
  for (const Unit* unit : commander.battle.UnitsOf(commander.id)) {
    const auto add = [&](int32_t goods, float rate) { sources.push_back({unit, goods, Whole(rate * YieldOf(*unit))}); };
    if (const int32_t goods = ProductOf(*unit)) add(goods, OutputOf(*unit));
    if (!unit->IsCentre()) continue;
    add(Good::MONEY, RatesOf(*unit).moneyRate);
    add(Good::PEOPLE, RatesOf(*unit).peopleRate);
  }
  return sources;
}

const kx::path::CityProductRate& RatesOf(const Unit& centre) {
  // Static, so that the reference returned for a missing row stays valid after the call.
  static const kx::path::CityProductRate NOTHING;
  const auto& table = centre.battle.world.tables.GetConfig<kx::path::TCityProductRate>();
  const auto* row = table.Get(centre.battle.prototype, centre.kind.id, centre.seen.level);
  return row ? *row : NOTHING;
}

// Callers take 0 to mean that a building produces no goods to store.
int32_t ProductOf(int32_t kind) {
  switch (kind) {
    case Kind::STEELWORKS:
      return Good::STEEL;
    case Kind::RARE_MINE:
      return Good::RARE_METAL;
    case Kind::RUBBER_WORKS:
      return Good::RUBBER;
    case Kind::OIL_WELL:
      return Good::OIL;
    default:
      return 0;
  }
}

// Gives 0 when the centre's territory has no site, or the site has nothing for this kind.
int32_t DepositAt(const Unit& centre, int32_t kind) {
  const Site* site = centre.battle.ground.FindSite(centre.territory);
  return site && site->yields.contains(kind) ? site->yields.at(kind) : 0;
}

float OutputOf(const Unit& works) {
  const Unit* centre = HomeOf(works);
  // The first level gives the bare deposit and each further one adds half of it: a deposit of 100
  // brings 200 an hour at level 3. Works without a centre bring nothing.
  return centre ? DepositAt(*centre, works.kind.id) * (1 + OUTPUT_PER_LEVEL * (works.seen.level - 1)) : 0;
}

int32_t StoredIn(const Unit& works) { return Whole(works.State<Output>().stored); }

// Follows the level, as the output does: at 200 an hour the store holds 1600.
int32_t StoreOf(const Unit& works) { return Whole(OutputOf(works) * STORE_HOURS); }

}  // namespace server
