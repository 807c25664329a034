/*
 * Lets commanders ask for consignments of goods for their own or their alliance's cities, and
 * those in charge send them from the alliance's depot. ReplaceRequests enters the requests in the
 * saved Reinforcements state. SendConsignment gives one an arrival time, on an answer from the
 * lobby's side or for a computer chief after a wait. MoveReinforcements hands over the goods when
 * that time has come and removes the entry. An arrival of 0 marks a request as open throughout,
 * and battlefield and lobby messages work on the same list.
 */
#include "server/battle/alliances/reinforcements.hpp"

#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/production/weapons.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/membership.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

struct ReinforceRequest {
  // Starts at 1, as an id of 0 in a client's list stands for a new entry.
  int32_t id = 0;
  int64_t gangId = 0;
  MapObjId city;
  int32_t product = 0;  ///< the place in `CONSIGNMENTS`, from 1
  int64_t askTime = 0;  ///< on the battle's clock
  int64_t arrival = 0;  ///< 0 until it is answered

  // Product 1 is the first entry of the table. ReplaceRequests checks the range before it adds a
  // request, so nothing is checked here.
  const Consignment& Goods() const { return CONSIGNMENTS[product - 1]; }
};

struct Reinforcements {
  kxio::List<ReinforceRequest> requests;
  // Counts what is gone, not what is left, so a depot that nobody has touched is full without an
  // entry.
  kxio::Map<int64_t, kxio::Map<int32_t, int32_t>> missing;  ///< alliance → product → consignments out of its depot
  // Saved with the list, so that no id is given twice. KnownRequests keeps ids after their
  // requests are gone and would otherwise mistake a new one for an old.
  int32_t lastId = 0;
};

/// Of a commander: those that he has had on his screen.
struct KnownRequests {
  kxio::Set<int32_t> ids;
};

namespace {

using namespace kx::ls::protocol::gang;

constexpr int64_t DELIVERY_TIME = MINUTE;
constexpr int32_t RESTOCK_PERIOD = 10 * 60;              ///< seconds in which a depot gets one of each consignment
constexpr int64_t QUARTERMASTER_PATIENCE = 20 * SECOND;  ///< until a computer chief answers
constexpr int32_t DEPOT_SIZE = 3;                        ///< consignments of each kind

// A city of level 3 takes 6 + 2 * 3 = 12 portions.
int32_t PortionsOf(const Unit& city) { return 6 + 2 * city.seen.level; }

int32_t& MissingFromDepot(Battle& battle, const ReinforceRequest& request) {
  // Adds an entry of 0 on first use, even when the caller only reads. The reference leads into the
  // state, so changing it changes the depot.
  return battle.State<Reinforcements>().missing.GetOrAdd(request.gangId).GetOrAdd(request.product);
}

int32_t SecondsToArrival(const Battle& battle, const ReinforceRequest& request) {
  // At least 1 for goods under way, even when they are due and not yet handed over, because 0
  // tells the client that nothing was sent.
  return request.arrival ? std::max(1, SecondsUp(request.arrival - battle.Elapsed())) : 0;
}

/// False when the depot has none left.
bool SendConsignment(Battle& battle, ReinforceRequest& request) {
  // What is already under way counts as sent and isn't taken from the depot again, so granting
  // twice does no more than granting once.
  if (request.arrival) return true;
  // With 3 missing of 3 nothing is left, and the request stays open.
  if (MissingFromDepot(battle, request) >= DEPOT_SIZE) return false;
  ++MissingFromDepot(battle, request);
  request.arrival = battle.Elapsed() + DELIVERY_TIME;
  return true;
}

void RecallConsignment(Battle& battle, ReinforceRequest& request) {
  int32_t& missing = MissingFromDepot(battle, request);
  // Only a request that had been sent gives something back. RestockDepots may have brought the
  // count to 0 since, and without the second test it would fall to -1 and the depot would hold
  // four.
  if (std::exchange(request.arrival, 0) && missing > 0) --missing;
}

// The battlefield's side.

/// One of his cities, or one of his alliance's.
Unit& CityToReinforce(const Commander& commander, const MapObjId& id) {
  if (!GangOf(commander)) throw Refusal(NoAlliance);
  Unit* shared = FindGangCentre(commander, id);
  Unit& city = shared ? *shared : commander.Own(id);
  // What is shared may also be a miracle, but of his own units only a city will do.
  if (!shared && !city.IsCity()) throw Refusal(GangCode::BadSite);
  return city;
}

template <class Rep = ReinforceListRep>
typename Rep::Data DescribeRequests(const Commander& commander, const Unit& city) {
  Battle& battle = commander.battle;
  // Starts with all portions free; the loop below takes off those of open requests and those under
  // way alike.
  typename Rep::Data reply{
      .sceneId = battle.id, .objId = city.Id(), .maxPortion = PortionsOf(city), .availablePortion = PortionsOf(city)};
  for (const ReinforceRequest& request : battle.State<Reinforcements>().requests) {
    if (request.city != city.Id()) continue;
    const auto& [goods, count, portions] = request.Goods();
    reply.selected.Add(
        {request.id, request.product, goods, count, portions, request.arrival != 0, SecondsToArrival(battle, request)});
    reply.availablePortion -= portions;
  }
  for (const auto& [goods, count, portions] : CONSIGNMENTS) {
    // A missing blueprint is named before a lack of room. A city of level 1 has 8 portions: with 6
    // in use, a consignment of 3 no longer fits and one of 2 does.
    const uint8_t state = !HasBlueprint(commander, goods)     ? PBReinforceItem::PBREINFORCE_NOT_IN_TECH
                          : portions > reply.availablePortion ? PBReinforceItem::PBREINFORCE_LESS
                                                              : PBReinforceItem::PBREINFORCE_OK;
    // Numbered from 1 in the order of the table, which is how ReplaceRequests reads the product of
    // a new entry.
    reply.options.Add({static_cast<int32_t>(reply.options.Size()) + 1, goods, count, portions, state});
  }
  return reply;
}

template <class Rep>
void TellRequests(Commander& reader, const Unit& city) {
  // Notes the same requests that DescribeRequests is about to list, so that leaving one out later
  // counts as dropping it.
  for (const ReinforceRequest& request : reader.battle.State<Reinforcements>().requests) {
    if (request.city == city.Id()) reader.State<KnownRequests>().ids.Add(request.id);
  }
  reader.Send<Rep>(DescribeRequests<Rep>(reader, city));
}

/// Those who can send something.
std::vector<Commander*> QuartermastersOf(Battle& battle, int64_t gangId) {
  std::vector<Commander*> members = MembersIn(battle, gangId);
  std::erase_if(members, [](const Commander* member) { return PositionOf(*member) == Position::Soldier; });
  return members;
}

void CallQuartermasters(const Commander& asker, const Unit& city) {
  for (Commander* member : QuartermastersOf(asker.battle, GangIdOf(asker.battle, asker.id))) {
    // The asker knows already, even if he is a quartermaster himself.
    if (member == &asker) continue;
    Notify(member, PushMsgType::ReinforceApply, Words("PUSH_REINFORCE_APPLY", asker.role.name), city.Place());
  }
}

/// The city's keepers may have its requests on their screens, and the quartermasters all of the alliance's.
void TellOfChange(Battle& battle, int64_t gangId, const MapObjId& city) {
  TellKeepers(battle, city.owner);
  for (Commander* member : QuartermastersOf(battle, gangId)) member->NoteCityChange();
}

/// No client reads the reply's result, so a refusal comes as the general one.
void ListRequests(Commander& commander, const ReinforceListReq::Data& ask) {
  TellRequests<ReinforceListRep>(commander, CityToReinforce(commander, ask.objId));
}

/// Entries that have arrived meanwhile are passed over, and what a fellow officer has just asked for stays.
void ReplaceRequests(Commander& commander, const Unit& city, const kxio::List<ModReinforceItem>& wanted) {
  // Checks come first and changes after: down to the test of the portions nothing is written, so a
  // refusal leaves the city's requests and the depot as they were.
  Battle& battle = commander.battle;
  // Asking for one's own city needs no right, but asking for a shared one does.
  if (IsGangCentre(city)) CheckCommand(commander, Right::ShareOut);
  Reinforcements& all = battle.State<Reinforcements>();
  const auto isDropped = [&](const ReinforceRequest& request) {
    // Dropped is what he has seen and no longer lists. If he has 4 and 5 on his screen and sends
    // back 4, then 5 goes, while a 6 that a fellow officer has added since stays.
    return request.city == city.Id() && commander.State<KnownRequests>().ids.Contains(request.id) &&
           std::ranges::count(wanted, request.id, &ModReinforceItem::id) == 0;
  };
  // Begins with what stays in the city, including requests he hasn't seen, so that new ones have
  // to fit beside those.
  int32_t portions = 0;
  for (const ReinforceRequest& request : all.requests)
    portions += request.city == city.Id() && !isDropped(request) ? request.Goods().portions : 0;
  for (const ModReinforceItem& item : wanted) {
    // Entries with an id are old: they were counted above, or have arrived and need no room.
    if (item.id != 0) continue;
    if (item.productId < 1 || item.productId > std::ssize(CONSIGNMENTS)) throw Refusal(BadGoods);
    const Consignment& kind = CONSIGNMENTS[item.productId - 1];
    if (!HasBlueprint(commander, kind.goods)) throw Refusal(WeaponLocked);
    // The sum grows as it is tested. With 8 portions and 5 in use, a first new consignment of 2
    // makes 7 and passes, and a second makes 9 and is refused.
    if ((portions += kind.portions) > PortionsOf(city)) throw Refusal(GangCode::NoPortions);
  }

  // Before the entries are removed, since afterwards nothing would tell which of them were under
  // way and have to go back to the depot.
  for (ReinforceRequest& request : all.requests) {
    if (isDropped(request)) RecallConsignment(battle, request);
  }
  all.requests.RemoveIf(isDropped);
  for (const ModReinforceItem& item : wanted) {
    // The arrival is left at 0, so the request starts open. Its asking time is where a computer
    // chief's wait begins.
    if (item.id == 0)
      all.requests.Add({++all.lastId, OwnGang(commander).id, city.Id(), item.productId, battle.Elapsed()});
  }
}

bool HasOpenRequests(const Unit& city) {
  return std::ranges::any_of(city.battle.State<Reinforcements>().requests, [&](const ReinforceRequest& request) {
    return request.city == city.Id() && !request.arrival;
  });
}

void ChangeRequests(Commander& commander, const ReinforceModifyReq::Data& ask) {
  const Unit& city = CityToReinforce(commander, ask.objId);
  // Asked before the change, so that the quartermasters are called when a city goes from no open
  // request to some, and not again for each one added.
  const bool hadRequests = HasOpenRequests(city);
  commander.Try(ReinforceModifyReq::PROTOCOL_TYPE, [&] { ReplaceRequests(commander, city, ask.selected); });
  if (!hadRequests && HasOpenRequests(city)) CallQuartermasters(commander, city);
  TellOfChange(commander.battle, GangIdOf(commander.battle, commander.id), city.Id());
  // Comes last to show the requests as they now stand. It also notes the ids of the new ones,
  // without which he couldn't drop them later.
  TellRequests<ReinforceModifyRep>(commander, city);
}

LCManageReinforceListRes::Data ListCitiesToReinforce(Commander& commander, const CLManageReinforceListReq::Data&) {
  // Called only for its refusal of a commander without an alliance.
  OwnGang(commander);
  LCManageReinforceListRes::Data reply;
  for (const Unit* city : StoringCentresOf(commander)) {
    const auto queue = DescribeRequests(commander, *city);
    // In a city of level 3 with 7 portions free, 12 - 7 = 5 are in use.
    const int32_t used = queue.maxPortion - queue.availablePortion;
    reply.allArmaments.Add(
        {city->Id(), city->Place(), city->kind.name, city->seen.level, city->Id().instance, city->seen.name, used});
    reply.curPortion += used;
    reply.maxPortion += queue.maxPortion;
  }
  return reply;
}

// The lobby's side. It is answered here, since it works on the same requests.

Battle& RunningBattle(World& world, int32_t id) {
  Battle* battle = world.FindBattle(id);
  if (!battle || battle->IsOver()) throw Refusal(NoBattle);
  return *battle;
}

lobby_gang::BCReinforceInfoRes::Data ListNeeds(Session& session, const lobby_gang::CBReinforceInfoReq::Data& ask) {
  using lobby_gang::PBReinforceObj;
  const int64_t gangId = OwnAlliance(session.world, session.role).id;
  Battle& battle = RunningBattle(session.world, ask.sceneId);
  // The seconds left until the next restocking: after 1250 of them, 1250 % 600 is 50, and 600 - 50
  // leaves 550.
  lobby_gang::BCReinforceInfoRes::Data reply{battle.id, RESTOCK_PERIOD - battle.Elapsed() / SECOND % RESTOCK_PERIOD};
  // Gathers the requests by city, as the lobby shows one entry for each with its requests below
  // it.
  std::map<int32_t, lobby_gang::CityReinforceBean> cities;
  for (const ReinforceRequest& request : battle.State<Reinforcements>().requests) {
    const Unit* city = battle.Find(request.city);
    // A request whose city is gone may still be listed until AdvanceRequest ends it, and is passed
    // over here.
    if (request.gangId != gangId || !city) continue;
    auto& told = cities[request.city.instance];
    told.name = city->seen.name;
    told.instanceId = request.city.instance;
    // The stock is given in pieces, not consignments: with one missing and 50 pieces in each, (3 -
    // 1) * 50 = 100.
    told.reinforces.Add({.id = request.id,
                         .goodsId = request.Goods().goods,
                         .storageNum = (DEPOT_SIZE - MissingFromDepot(battle, request)) * request.Goods().count,
                         .needNum = request.Goods().count,
                         .state = request.arrival ? PBReinforceObj::eApplied : PBReinforceObj::eNotApply,
                         .leftTime = SecondsToArrival(battle, request)});
  }
  for (const auto& [instance, city] : cities) reply.applyList.Add(city);
  return reply;
}

/// Those in charge in the battle may share out the alliance's goods there, and who has the right in the lobby.
void CheckMayAnswer(Battle& battle, const Session& session) {
  const Commander* commander = battle.FindCommander(session.role.id);
  // While he fights in this battle his position there counts, so an adviser may answer without the
  // lobby's right. One who isn't in it, or has given up, needs that right.
  if (commander && GangOf(*commander) && !commander->hasGivenUp) return CheckCommand(*commander, Right::ShareOut);
  AllianceWith(session.world, session.role, Right::ShareOut);
}

/// One request of a city, or all of them for an index of -1.
template <class Ask>
std::vector<ReinforceRequest*> RequestsToAnswer(Session& session, const Ask& ask) {
  const int64_t gangId = OwnAlliance(session.world, session.role).id;
  // The pointers lead into the battle's list and hold only as long as nothing is added or removed.
  // Both callers change fields and leave the list as it is.
  std::vector<ReinforceRequest*> found;
  Battle& battle = RunningBattle(session.world, ask.sceneId);
  CheckMayAnswer(battle, session);
  for (ReinforceRequest& request : battle.State<Reinforcements>().requests) {
    // The alliance is compared too, so that an instance number never reaches the requests of
    // another.
    const bool isOfCity = request.gangId == gangId && request.city.instance == ask.instanceId;
    if (isOfCity && (ask.index == -1 || ask.index == request.id)) found.push_back(&request);
  }
  // The callers take the alliance and city from the first entry, so the list must not be empty.
  if (found.empty()) throw Refusal(GangCode::NoRequest);
  return found;
}

/// Sends what the depot has, and says so when that wasn't all.
Code GrantRequests(Session& session, const lobby_gang::CBReinforceApplyReq::Data& ask) {
  Battle& battle = RunningBattle(session.world, ask.sceneId);
  const auto requests = RequestsToAnswer(session, ask);
  bool isAll = true;
  // Uses `&=` and not `&&`, which would stop at the first failure. Each request gets its try, as
  // the depot may be out of one product and still have another.
  for (ReinforceRequest* request : requests) isAll &= SendConsignment(battle, *request);
  TellOfChange(battle, requests.front()->gangId, requests.front()->city);
  return isAll ? Success : Code(GangCode::DepotIsShort);
}

Code RecallRequests(Session& session, const lobby_gang::CBReinforceCancelReq::Data& ask) {
  Battle& battle = RunningBattle(session.world, ask.sceneId);
  const auto requests = RequestsToAnswer(session, ask);
  // The requests stay on the list and are open again, so they can be granted later.
  for (ReinforceRequest* request : requests) RecallConsignment(battle, *request);
  TellOfChange(battle, requests.front()->gangId, requests.front()->city);
  return Success;
}

// What time does.

/// True when the request is over: its goods have arrived, or the city is no longer on the alliance's side.
bool AdvanceRequest(Battle& battle, ReinforceRequest& request) {
  Unit* city = battle.Find(request.city);
  const Alliance* alliance = FindAlliance(battle.world, request.gangId);
  // Goes by the city's present owner, so it also ends when a commander takes his city along to
  // another alliance. Goods already under way aren't put back in the depot.
  if (!city || !alliance || GangIdOf(battle, city->OwnerId()) != request.gangId) return true;
  // If the depot is empty this is tried again with each pass, until restocking has brought one.
  if (IsComputer(alliance->Chief().id) && battle.Elapsed() - request.askTime >= QUARTERMASTER_PATIENCE)
    SendConsignment(battle, request);
  if (!request.arrival || request.arrival > battle.Elapsed()) return false;
  const Amounts goods = {{request.Goods().goods, request.Goods().count}};
  Receive(*city, goods);
  WriteGangLog(battle, request.gangId, LogKind::GangReinforced, city->Place(),
               {{"city", city->seen.name}, {"goods", goods}});
  return true;
}

void MoveReinforcements(Battle& battle) {
  Reinforcements& all = battle.State<Reinforcements>();
  // Runs backwards, so that removing an entry moves only those that have already been dealt with.
  for (size_t i = all.requests.Size(); i-- > 0;) {
    ReinforceRequest& request = all.requests[i];
    // Remembered to notice that AdvanceRequest has just sent something for a computer chief, which
    // the screens have to show as well.
    const int64_t arrival = request.arrival;
    const bool isOver = AdvanceRequest(battle, request);
    // Before the removal, because `request` refers to the entry in the list.
    if (isOver || request.arrival != arrival) TellOfChange(battle, request.gangId, request.city);
    if (isOver) all.requests.RemoveAt(i);
  }
}

void RestockDepots(Battle& battle) {
  for (auto&& [gangId, depot] : battle.State<Reinforcements>().missing) {
    // One of each product per period, so an empty depot needs three periods to fill up. It stops
    // at 0 missing, so that no stock builds up beyond its size.
    for (auto&& [product, missing] : depot) missing = std::max(0, missing - 1);
  }
}

const Feature reinforcements = {
    Saved<Reinforcements>("reinforcements"),
    On<ReinforceListReq>(ListRequests),
    On<ReinforceModifyReq>(ChangeRequests),
    On<CLManageReinforceListReq, LCManageReinforceListRes>(ListCitiesToReinforce),
    On<lobby_gang::CBReinforceInfoReq, lobby_gang::BCReinforceInfoRes>(ListNeeds),
    On<lobby_gang::CBReinforceApplyReq>(GrantRequests),
    On<lobby_gang::CBReinforceCancelReq>(RecallRequests),
    When(SecondPasses, MoveReinforcements),
    Every(RESTOCK_PERIOD, RestockDepots),
};

}  // namespace

bool HasOpenRequests(const Battle& battle, int64_t gangId) {
  // Consignments under way have been answered and don't count.
  return std::ranges::any_of(battle.State<Reinforcements>().requests,
                             [&](const ReinforceRequest& each) { return each.gangId == gangId && !each.arrival; });
}

}  // namespace server
