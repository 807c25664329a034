// What the windows of transport lines ask.

#include "config/goods.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/transport/lines.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::army;

/// The city of one of his buildings, or that city itself, or one of his alliance's.
Unit& SendingCity(const Commander& commander, const MapObjId& building) {
  // A troop, or a building that belongs to no city, is refused in the same way as a city without
  // an office.
  Unit& unit = OwnOrShared(commander, building);
  Unit* city = unit.IsBuilding() ? CityOf(unit) : nullptr;
  if (!city) throw Refusal(NoTradeOffice);
  return *city;
}

const kx::path::Goods* FindGoods(const Battle& battle, int32_t id) {
  return battle.world.tables.GetConfig<kx::path::TGoods>().Get(id);
}

// Lines that exist.

uint8_t KindOf(const TransportLine& line) {
  // The values go to the client, so their order matters. Trade holds number 3, which keeps
  // Donation at 4 and Allotment at 5, though no branch below returns it. A line from an alliance's
  // city to a commander's is an Allotment, the reverse a Donation.
  enum : uint8_t { Own = 1, Allies, Trade, Donation, Allotment, OfAlliance };
  if (line.from.isGang()) return line.to.isGang() ? OfAlliance : Allotment;
  return line.to.isGang() ? Donation : line.to.owner == line.from.owner ? Own : Allies;
}

TransportListItemInfo DescribeLine(const Battle& battle, const TransportLine& line, const MapObjId& otherEnd) {
  const Unit* other = battle.Find(otherEnd);
  // The time left runs to the arrival of a convoy on its way, otherwise to the next departure. Due
  // at 90,000 on a clock of 60,000 milliseconds gives 30 seconds.
  return {.id = line.Id(),
          .destName = other ? other->seen.name : kxio::Text(),
          .single = line.hours < 1,
          .interval = std::max(0, line.hours),
          .leftTime = Whole(static_cast<double>(line.Due() - battle.Elapsed()) / 1000),
          .transType = {KindOf(line)},
          .status = {static_cast<uint8_t>(line.status)}};
}

TransportListRes::Data ListLines(Commander& commander, const TransportListReq::Data& ask) {
  const Unit& city = SendingCity(commander, ask.tradeId);
  const Unit* office = TransportOfficeOf(city);
  // The window still gets the city's name along with the code, but no lines.
  if (!office) return {.code = NoTradeOffice, .cityName = city.seen.name};
  TransportListRes::Data reply{0, city.seen.name, LinesFrom(city), MostLines(commander, *office)};
  for (const TransportLine& line : commander.battle.State<TransportLines>().lines) {
    // Each entry names the far end. No line can stand in both lists, because OpenLine refuses a
    // city as its own destination.
    if (line.from == city.Id()) reply.sendList.Add(DescribeLine(commander.battle, line, line.to));
    if (line.to == city.Id()) reply.receiveList.Add(DescribeLine(commander.battle, line, line.from));
  }
  return reply;
}

/// One that leaves or reaches the city; null when it is over.
TransportLine* FindLine(const Unit& city, const MapObjId& id) {
  auto& lines = city.battle.State<TransportLines>().lines;
  const auto line = std::ranges::find(lines, id, &TransportLine::Id);
  // Knowing an id isn't enough: one end must be the city that the commander was allowed to use.
  // The pointer leads into the battle's list, so it holds only until that list changes.
  return line != lines.end() && (line->from == city.Id() || line->to == city.Id()) ? &*line : nullptr;
}

TransportListItemDetailRes::Data DetailLine(Commander& commander, const TransListItemDetailReq::Data& ask) {
  const TransportLine* line = FindLine(SendingCity(commander, ask.tradeCenterId), ask.lineId);
  if (!line) throw Refusal(NoSuchLine);
  // Hours below 1 mean a single run, which the client gets as -1.
  TransportListItemDetailRes::Data reply{.rate = line->hours < 1 ? -1 : line->hours};
  for (const auto& [id, count] : line->goods) {
    const auto* goods = FindGoods(commander.battle, id);
    // The whole load is either under way or not: a waiting line shows its usual load with 0 on its
    // way. Goods that the tables don't know are left out.
    const int32_t onItsWay = line->status == TransportLine::OnItsWay ? count : 0;
    if (goods) reply.goodsList.Add({goods->name, {goods->goodsType}, goods->loadFactor, count, onItsWay});
  }
  return reply;
}

void DeleteLine(Commander& commander, const TransListItemDelReq::Data& ask) {
  const Unit& city = SendingCity(commander, ask.tradeCenterId);
  if (IsGangCentre(city)) CheckCommand(commander, Right::ShareOut);
  TransportLine* line = FindLine(city, ask.lineId);
  // A line can be closed from its sending end only. For a receiving city, or a line that is
  // already over, nothing changes and the commander just gets the current list.
  if (line && line->from == city.Id()) CloseLine(commander.battle, *line);
  commander.Send<TransportListRes>(ListLines(commander, {ask.tradeCenterId}));
}

// New lines.

PlayerCityListItem DescribeEnd(const Unit& city) {
  const Commander* owner = city.Owner();
  return {.roleNname = NameOfParty(city.battle, city.OwnerId()),
          .cityId = city.Id(),
          .name = city.seen.name,
          .isTrade = TransportOfficeOf(city) != nullptr,
          .type = {city.kind.id},
          .cityLevel = city.seen.level,
          .surrender = owner && owner->hasGivenUp,
          .capital = owner && owner->Capital() == &city};
}

PlayerCityListRes::Data ListEnds(Commander& commander, const PlayerCityListReq::Data& ask) {
  PlayerCityListRes::Data reply{.cityId = SendingCity(commander, ask.tradeId).Id()};
  commander.battle.ForEachUnit([&](const Unit& city) {
    // The same test as in OpenLine, so the window offers no city that would be refused for its
    // side.
    if (!MayReceive(commander, city)) return;
    const bool isMine = city.Owner() == &commander, isOfGang = city.Id().isGang();
    if (ask.isMyCity && isMine) reply.myCities.Add(DescribeEnd(city));
    if (ask.isGangCity && isOfGang) reply.gangCities.Add(DescribeEnd(city));
    if (ask.isAllies && !isMine && !isOfGang) reply.alliesCities.Add(DescribeEnd(city));
    // The lists overlap: with all flags set, an ally's city goes into both alliesCities and
    // allCities, while an alliance's city goes into gangCities alone.
    if (ask.isAllCity && !isOfGang) reply.allCities.Add(DescribeEnd(city));
  });
  return reply;
}

// Takes the number of lines, the limits and the travel time from the functions that OpenLine uses,
// so that the window shows what will be enforced. Nothing is reserved or paid here.
TransportGetLineInfoRes::Data PlanLine(Commander& commander, const TransportGetLineInfoReq::Data& ask) {
  Unit& from = SendingCity(commander, ask.srcCityId);
  const Unit* office = TransportOfficeOf(from);
  if (!office) throw Refusal(NoTradeOffice);
  // The window may open before a destination is chosen, or the city may be gone by now; the
  // distance is then -1.
  const Unit* to = ask.destValid ? commander.battle.Find(ask.destCityId) : nullptr;
  TransportGetLineInfoRes::Data reply{.srcCityId = from.Id(),
                                      .destCityId = ask.destCityId,
                                      .money = Whole(commander.money),
                                      .currTransLineCount = LinesFrom(from),
                                      .totalTransLineCount = MostLines(commander, *office),
                                      .distence = to ? TravelSeconds(from, *to) : -1,
                                      .weightMax = MostWeight(*office)};
  if (!ask.showGoods) return reply;
  for (const auto& [id, amount] : from.State<Stock>().goods) {
    const auto* goods = FindGoods(commander.battle, id);
    // WeightOf refuses goods without a weight and counts below 1, so these aren't offered: a stock
    // of 0.6 is left out.
    if (goods && goods->loadFactor > 0 && amount >= 1)
      reply.goodsList.Add({id, goods->goodsType, goods->name, Whole(amount), goods->loadFactor});
  }
  // By id, so that the order in the window doesn't depend on that of the stock.
  std::ranges::sort(reply.goodsList, {}, &TransportGoodsInfo::goodsId);
  return reply;
}

Code AddLine(Commander& commander, const TransportLineAddReq::Data& ask) {
  const Unit* to = commander.battle.Find(ask.destCityId);
  if (!to) throw Refusal(BadDestination);
  Amounts goods;
  for (const TransportAddItem& item : ask.goodsList) {
    // The same goods twice in one request are refused, neither added up nor replaced.
    if (goods.Contains(item.goodsId)) throw Refusal(BadGoods);
    goods.Set(item.goodsId, item.num);
  }
  Unit& from = SendingCity(commander, ask.srcCityId);
  if (IsGangCentre(from)) CheckCommand(commander, Right::ShareOut);
  // Checks the load, the hours and the destination and throws on refusal, so Success is reached
  // only once the line is open and paid for.
  OpenLine(commander, from, *to, goods, ask.rate);
  return Success;
}

// DeleteLine has no reply type here because it sends the fresh list itself.
const Feature lineRequests = {
    On<TransportListReq, TransportListRes>(ListLines),
    On<TransListItemDetailReq, TransportListItemDetailRes>(DetailLine),
    On<TransListItemDelReq>(DeleteLine),
    On<PlayerCityListReq, PlayerCityListRes>(ListEnds),
    On<TransportGetLineInfoReq, TransportGetLineInfoRes>(PlanLine),
    On<TransportLineAddReq>(AddLine),
};

}  // namespace
}  // namespace server
