/*
 * Gives commanders their first city and keeps track of those who have lost theirs. Welcome settles
 * a newcomer at once, or leaves it to the area requests when the rules let players choose. Both
 * lead through Settle to SettleAt, which places the city with its annexes, goods and raiders and
 * resets the commander's Settlement. From that state and the lack of a capital follows who is in
 * exile, which WatchExiles checks every second to end the battle for those who run out of time.
 */
#include "server/battle/map/settling.hpp"

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/kinds.hpp"
#include "protocol/ls/area.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/map/territories.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

struct Settlement {
  // Only Welcome sets this to false, so resetting the state to its defaults marks a commander as
  // settled.
  bool isBorn = true;
  int64_t exileEnd = 0;  ///< on the battle's clock; 0 while he has a city
};

namespace {

using namespace kx::ls::protocol::area;

constexpr int64_t EXILE_TIME = 10 * MINUTE;

void PlaceAnnexes(const Unit& city, const Site& site) {
  std::vector<int32_t> kinds = {Kind::ARSENAL, Kind::BARRACKS};
  // The map is sorted, so this is the works with the lowest kind. It comes last and is the first
  // to be dropped where there are fewer than three plots.
  if (!site.yields.empty()) kinds.push_back(site.yields.begin()->first);
  for (size_t i = 0; i < std::min(kinds.size(), site.plots.size()); ++i) {
    city.battle.Place({.owner = city.OwnerId(), .kind = kinds[i], .place = site.plots[i], .home = city.Id().instance});
  }
}

/// Of a first city's goods the weapons parade before it as troops; the rest goes into its stock.
void HandOutGoods(Unit& city) {
  constexpr float PARADE_STEP = 30;
  const kx::path::Battlefield& outfit = city.battle.setup;
  Vector2D post = {city.Place().x - 120, city.Place().y - 35};  // beyond the plots, and in the first view
  Receive(city, {{Good::PEOPLE, outfit.initPeopleOfFirstCity}});
  for (const auto& [goods, amount] : ParseAmounts(outfit.initGoodsOfFirstCity, "|")) {
    const WeaponInfoBean* kind = city.battle.FindKind(goods);
    if (!kind) {
      Receive(city, {{goods, amount}});
      continue;
    }
    // At least 1, or a kind with a maximum of 0 would keep the loop below from ending.
    const int32_t size = std::max(1, kind->maxBuildNum);
    // An amount of 250 with troops of 100 gives 100, 100 and 50, each 30 further along. The post
    // isn't set back between goods, so the next kind lines up behind.
    for (int32_t left = amount; left > 0; left -= size, post.y += PARADE_STEP) {
      city.battle.Place({city.OwnerId(), goods, post, std::min(left, size)});
    }
  }
}

/// Somebody to meet at every city, just out of its sight.
void PlaceRaiders(Battle& battle, const Site& site) {
  // At 350 and more from the centre they are also beyond SURROUNDINGS, which is 230.
  const Vector2D post = {site.centre.x, site.centre.y + 350};
  battle.Place({RAIDERS, Kind::RIFLEMEN, post, 80});
  battle.Place({RAIDERS, Kind::RIFLEMEN, {post.x + 60, post.y + 20}, 60});
  battle.Place({RAIDERS, Kind::STUART, {post.x - 60, post.y + 60}, 2});
}

const Site* FindFreeStart(const Battle& battle, int32_t area) {
  for (const Site& site : battle.ground.Sites()) {
    if (IsFreeStart(battle, site) && (area == ANY_AREA || site.area == area)) return &site;
  }
  return nullptr;
}

void Welcome(Commander& commander) {
  commander.money = commander.battle.setup.initRoleMoney;
  // Until he is settled he isn't born, which keeps a newcomer without a city from counting as an
  // exile. This has to come before Settle, which sets it back.
  commander.State<Settlement>().isBorn = false;
  // He looks at where he will most likely begin, so that his client has little to load once he is placed.
  if (const Site* site = FindFreeStart(commander.battle, ANY_AREA)) commander.view.target = site->centre;
  if (!commander.battle.rules.areaSwitch) Settle(commander);
}

/// Who hasn't begun anew when his time is up has given up.
void WatchExiles(Battle& battle) {
  for (auto& [id, commander] : battle.commanders) {
    int64_t& end = commander.State<Settlement>().exileEnd;
    // The first pass in exile sets the end to now plus ten minutes. Later ones add the time left
    // to the present and get the same end again, or the present once it is past. Having a capital
    // again clears it.
    end = IsInExile(commander) ? battle.Elapsed() + ExileTimeLeft(commander) : 0;
    if (end == 0 || end > battle.Elapsed()) continue;
    Surrender(commander);
    commander.Send<NotifyURKicked>({});
    commander.Leave();
    Notify(&commander, PushMsgType::BattleKickOff, Words("PUSH_EXILE_OVER"));
  }
}

/// The places of an area are the territories in which commanders begin.
AreaCheckRep::Data ListAreas(Commander& commander, const AreaCheckReq::Data&) {
  AreaCheckRep::Data reply{.limitArea = ANY_AREA};
  for (const Site& site : commander.battle.ground.Sites()) {
    // The entry is made before the test for a start, so an area without any is listed with 0
    // places.
    AreaInfo& area = reply.areaMap.GetOrAdd(site.area);
    if (!site.isStart) continue;
    ++area.maxNum;
    area.currNum += !IsFreeStart(commander.battle, site);
  }
  return reply;
}

AreaJoinRep::Data JoinArea(Commander& commander, const AreaJoinReq::Data& ask) {
  if (commander.Capital() || !commander.battle.rules.areaSwitch) throw Refusal(NotJoinable);
  // Settle also fails when the commander has given up or the battle is over, and the answer is the
  // same.
  if (!Settle(commander, ask.index)) throw Refusal(AreaIsFull);
  return {commander.view.target};
}

AreaCheckAndJoinRep::Data JoinAnyArea(Commander& commander, const AreaCheckAndJoinReq::Data&) {
  // Only for those who have never been settled: an exile gets no new city here, but has to ask for
  // an area.
  if (!IsBorn(commander)) Settle(commander);
  const Unit* capital = commander.Capital();
  if (!capital) return {.pos = commander.view.target, .terId = -1};
  return {.pos = capital->Place(), .terId = capital->territory, .campId = commander.camp};
}

const Feature settling = {
    Saved<Settlement>("settlement"),        When(CommanderJoins, Welcome),
    When(SecondPasses, WatchExiles),        On<AreaCheckReq, AreaCheckRep>(ListAreas),
    On<AreaJoinReq, AreaJoinRep>(JoinArea), On<AreaCheckAndJoinReq, AreaCheckAndJoinRep>(JoinAnyArea),
};

}  // namespace

bool IsFreeStart(const Battle& battle, const Site& site) {
  return site.isStart && !battle.State<Territories>().owners.Contains(site.territory);
}

bool Settle(Commander& commander, int32_t area) {
  const Site* site = FindFreeStart(commander.battle, area);
  return site && SettleAt(commander, *site);
}

bool SettleAt(Commander& commander, const Site& site) {
  Battle& battle = commander.battle;
  // Callers may pass any site, so it is tested here again, though Settle has just found it free.
  if (commander.Capital() || commander.hasGivenUp || battle.IsOver() || !IsFreeStart(battle, site)) return false;
  Unit* city = battle.Place({.owner = commander.id, .kind = Kind::CITY, .place = site.centre, .centreOf = &site});
  // Nothing about the commander has changed up to here, so after a failure he can try again.
  if (!city) return false;
  // Marks him as born and ends an exile in one step.
  commander.State<Settlement>() = {};
  commander.view.target = site.centre;
  PlaceAnnexes(*city, site);
  HandOutGoods(*city);
  PlaceRaiders(battle, site);
  return true;
}

bool IsBorn(const Commander& commander) { return commander.State<Settlement>().isBorn; }

bool IsInExile(const Commander& commander) {
  return commander.battle.rules.areaSwitch && IsBorn(commander) && !commander.hasGivenUp && !commander.Capital();
}

int64_t ExileTimeLeft(const Commander& commander) {
  if (!IsInExile(commander)) return 0;
  const int64_t end = commander.State<Settlement>().exileEnd;
  // An end of 0 means that the city was lost since WatchExiles last ran, so the full time is left.
  return end == 0 ? EXILE_TIME : std::max<int64_t>(0, end - commander.battle.Elapsed());
}

int64_t StartsToSpare(const Battle& battle) {
  const auto isFree = [&](const Site& site) { return IsFreeStart(battle, site); };
  const auto isWaiting = [](const auto& entry) { return !IsBorn(entry.second) && !entry.second.hasGivenUp; };
  // Can be negative: 3 free starts with 5 commanders waiting give -2. Exiles are born and so don't
  // count as waiting.
  return std::ranges::count_if(battle.ground.Sites(), isFree) - std::ranges::count_if(battle.commanders, isWaiting);
}

}  // namespace server
