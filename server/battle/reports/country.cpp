// A commander's country as a whole and city by city: what lies in stock, and which building brings what.

#include "config/kinds.hpp"
#include "protocol/ls/globallist.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::globallist;
using kx::ls::protocol::login::RoleDetailInfoReq;
using kx::ls::protocol::login::RoleDetailInfoRes;

// Money is not among them. It is told apart from the goods of a city wherever it is listed.
constexpr int32_t CITY_GOODS[] = {Good::PEOPLE, Good::STEEL, Good::RUBBER, Good::OIL};

/// Calls `visit` with each building that brings these goods to a city, and with its rate.
template <class Visit>
void ForEachSource(const std::vector<Income>& income, const Unit& city, int32_t goods, Visit visit) {
  // Goes through the whole income for each city and kind of goods, so callers make that list once
  // and pass it in.
  for (const Income& source : income) {
    // The city is compared by address, so a building that belongs to another city or to none is
    // passed over.
    if (source.goods == goods && CityOf(*source.building) == &city) visit(*source.building, source.rate);
  }
}

// An alliance's centre is its own trade office and needs no district for it.
bool IsTradeOffice(const Unit& building) {
  return building.kind.armyType == eArmyType::BusinessDistrict || IsGangCentre(building);
}

/// One that is at work goes first. Instance 0 where neither the city nor its districts have any.
MapObjId FindTradeOffice(const Unit& city) {
  MapObjId found;
  for (const Unit* unit : city.battle.UnitsOf(city.OwnerId())) {
    if (!IsTradeOffice(*unit) || CityOf(*unit) != &city) continue;
    // Overwritten until one at work ends the loop. Of an idle one, one at work and a third, the
    // second is returned; if none is at work, it is the last that was visited.
    found = unit->Id();
    if (unit->IsAtWork()) break;
  }
  return found;
}

NationalInfoRes::Data DescribeCountry(Commander& commander, const NationalInfoReq::Data&) {
  // Districts are the centres that are not cities: 7 centres with 3 cities give 4. This relies on
  // each city being among the centres.
  NationalInfoRes::Data reply{.areaNum = int32_t(CentresOf(commander).size() - CitiesOf(commander).size())};
  const auto isCity = [](const Unit* centre) { return centre->kind.armyType == eArmyType::GangCityArea; };
  reply.gangCityNum = static_cast<int32_t>(std::ranges::count_if(GangCentresOf(commander), isCity));
  for (const auto& [building, goods, rate] : ListIncome(commander)) {
    // Only what brings money is listed for the country as a whole. Goods are told city by city in
    // DescribeStocks.
    if (goods != Good::MONEY) continue;
    const EnterAttr& seen = building->seen;
    reply.outputBuildingList.Add(
        {building->kind.id, seen.name, rate, seen.curpos, seen.id, seen.objAttr.curState.value});
  }
  return reply;
}

CityAndResRep::Data DescribeStocks(Commander& commander, const CityAndResReq::Data&) {
  // Made once for all cities, as each of them searches it for every kind of goods.
  const std::vector<Income> income = ListIncome(commander);
  CityAndResRep::Data reply{.gangLogList = GangAccountsOf(commander)};
  for (const Unit* city : StoringCentresOf(commander)) {
    CityBean bean{.id = city->Id(),
                  .type = city->kind.id,
                  .name = NameInAccounts(*city),
                  .level = city->seen.level,
                  .pos = city->Place(),
                  .isCapital = commander.Capital() == city,
                  .isInProtection = city->figures.isInvincible,
                  .transportId = FindTradeOffice(*city),
                  .cityState = !city->IsBeaten(),
                  .state = city->seen.objAttr.curState.value,
                  .gangMember = IsGangCentre(*city) ? PositionOf(commander) : 0};
    // Only an alliance's centre shows money of its own. For a commander's cities the entry is
    // absent, not 0.
    if (IsGangCentre(*city)) bean.resMap.Set(Good::MONEY, {.num = AmountHeld(*city, Good::MONEY)});
    CityOutputInfo2 sources{city->seen.name};
    for (const int32_t goods : CITY_GOODS) {
      // `stock` refers to the entry inside `bean`, so the rates added below end up in the reply.
      // The maximum is the same for each kind of goods.
      auto& stock = bean.resMap.GetOrAdd(goods) = {.num = AmountHeld(*city, goods), .max = StorageOf(*city)};
      // Adds the entry even if nothing brings these goods, so each city lists all four kinds.
      auto& outputs = sources.resMap.GetOrAdd(goods).outputs;
      ForEachSource(income, *city, goods, [&](const Unit& building, int32_t rate) {
        const EnterAttr& seen = building.seen;
        outputs.Add({seen.name, rate, seen.curpos, seen.id, building.kind.id, seen.objAttr.curState.value});
        // The rate of a city is the sum of its sources: two buildings with 30 and 20 give 50.
        stock.rate += rate;
      });
    }
    // Comes after the loop, when stocks and rates are complete.
    reply.cityList.Add(bean);
    reply.cityOutputs.Set(bean.id, sources);
  }
  return reply;
}

// Tells sources without stocks, and for his own cities only, while DescribeStocks also covers the
// alliance's centres.
RoleDetailInfoRes::Data DescribeSources(Commander& commander, const RoleDetailInfoReq::Data&) {
  const std::vector<Income> income = ListIncome(commander);
  RoleDetailInfoRes::Data reply{.roleId = commander.id};
  for (const auto& [building, goods, rate] : income) {
    // Money is gathered over all his income in one list, whichever city the building belongs to.
    if (goods == Good::MONEY) reply.moneyOutput.Add({building->seen.name, rate, building->Place()});
  }
  for (const Unit* city : CitiesOf(commander)) {
    // The key is the instance alone, unlike in DescribeStocks, where it is the whole id.
    auto& sources = reply.cityOutputs.GetOrAdd(city->Id().instance);
    sources.name = city->seen.name;
    for (const int32_t goods : CITY_GOODS) {
      auto& outputs = sources.resMap.GetOrAdd(goods).outputs;
      ForEachSource(income, *city, goods, [&](const Unit& building, int32_t rate) {
        outputs.Add({building.seen.name, rate, building.Place()});
      });
    }
  }
  return reply;
}

CityAndResCheckRep::Data CheckTradeOffice(Commander& commander, const CityAndResCheckReq::Data& ask) {
  constexpr int32_t NO_OFFICE = 303;  // as `NotAtWork` is, a row of "tcombat_result_code"
  const Unit* office = commander.battle.Find(ask.buildingId);
  // A centre of his alliance counts as his here, though its owner is not this commander.
  const bool isHis = office && (office->Owner() == &commander || FindGangCentre(commander, office->Id()));
  // `isHis` is false when nothing was found, so the office is not read then. Unknown, foreign and
  // other buildings get the same code, and only a real office can be told to be idle.
  if (!isHis || !IsTradeOffice(*office)) return {NO_OFFICE};
  return {office->IsAtWork() ? Success : NotAtWork};
}

const Feature country = {
    On<NationalInfoReq, NationalInfoRes>(DescribeCountry),
    On<CityAndResReq, CityAndResRep>(DescribeStocks),
    On<CityAndResCheckReq, CityAndResCheckRep>(CheckTradeOffice),
    On<RoleDetailInfoReq, RoleDetailInfoRes>(DescribeSources),
};

}  // namespace
}  // namespace server
