// Where a commander begins and with what, and his new start when he has lost all cities.

#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "protocol/ls/area.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/kinds.hpp"
#include "server/battle/map/territories.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::area;

const kx::path::Battlefield& OutfitOf(const Battle& battle) {
  static const kx::path::Battlefield NOTHING;
  const auto* row = battle.world.tables.GetConfig<kx::path::TBattlefield>().Get(battle.prototype);
  return row ? *row : NOTHING;
}

void PlaceAnnexes(const Unit& city, const Site& site) {
  std::vector<int32_t> kinds = {Kind::ARSENAL, Kind::BARRACKS};
  if (!site.yields.empty()) kinds.push_back(site.yields.begin()->first);
  for (size_t i = 0; i < std::min(kinds.size(), site.plots.size()); ++i) {
    city.battle.Place({.owner = city.OwnerId(), .kind = kinds[i], .place = site.plots[i], .home = city.Id().instance});
  }
}

/// Of a first city's goods the weapons parade before it as troops; the rest goes into its stock.
void HandOutGoods(Unit& city) {
  constexpr float PARADE_STEP = 30;
  const kx::path::Battlefield& outfit = OutfitOf(city.battle);
  Vector2D post = {city.Place().x - 120, city.Place().y - 35};  // beyond the plots, and in the first view
  Receive(city, {{Resource::PEOPLE, outfit.initPeopleOfFirstCity}});
  for (const auto& [goods, amount] : ParseAmounts(outfit.initGoodsOfFirstCity, "|")) {
    const WeaponInfoBean* kind = city.battle.FindKind(goods);
    if (!kind) {
      Receive(city, {{goods, amount}});
      continue;
    }
    const int32_t size = std::max(1, kind->maxBuildNum);
    for (int32_t left = amount; left > 0; left -= size, post.y += PARADE_STEP) {
      city.battle.Place({city.OwnerId(), goods, post, std::min(left, size)});
    }
  }
}

/// Somebody to meet at every city, just out of its sight.
void PlaceRaiders(Battle& battle, const Site& site) {
  const Vector2D post = {site.centre.x, site.centre.y + 350};
  battle.Place({RAIDERS, Kind::RIFLEMEN, post, 80});
  battle.Place({RAIDERS, Kind::RIFLEMEN, {post.x + 60, post.y + 20}, 60});
  battle.Place({RAIDERS, Kind::LIGHT_TANK, {post.x - 60, post.y + 60}, 2});
}

/// False: he has a city, or there is no place left.
bool Settle(Commander& commander) {
  Battle& battle = commander.battle;
  const Site* site = commander.Capital() ? nullptr : FindFreeStart(battle);
  Unit* city = site ? battle.Place({.owner = commander.id, .kind = Kind::CITY, .place = site->centre, .centreOf = site})
                    : nullptr;
  if (!city) return false;
  city->seen.name = commander.role.name;
  commander.view.target = site->centre;
  PlaceAnnexes(*city, *site);
  HandOutGoods(*city);
  PlaceRaiders(battle, *site);
  return true;
}

void Welcome(Commander& commander) {
  commander.money = OutfitOf(commander.battle).initRoleMoney;
  Settle(commander);
}

/// There is only one area, all of the map.
AreaCheckRep::Data ListAreas(Commander& commander, const AreaCheckReq::Data&) {
  const auto sites = static_cast<int32_t>(commander.battle.ground.Sites().size());
  const auto taken = static_cast<int32_t>(commander.battle.State<Territories>().owners.Size());
  return {.areaMap = {{1, {sites, taken}}}, .limitArea = -1};
}

AreaJoinRep::Data JoinArea(Commander& commander, const AreaJoinReq::Data&) {
  if (!Settle(commander)) throw Refusal(NotJoinable);
  return {commander.view.target};
}

AreaCheckAndJoinRep::Data JoinAnyArea(Commander& commander, const AreaCheckAndJoinReq::Data&) {
  if (!Settle(commander)) return {.terId = -1};
  return {.pos = commander.view.target, .terId = commander.Capital()->territory};
}

const Feature settling = {
    When(CommanderJoins, Welcome),
    On<AreaCheckReq, AreaCheckRep>(ListAreas),
    On<AreaJoinReq, AreaJoinRep>(JoinArea),
    On<AreaCheckAndJoinReq, AreaCheckAndJoinRep>(JoinAnyArea),
};

}  // namespace
}  // namespace server
