// Who holds what, for the situation map. The land of the computer's parties counts as nobody's there.

#include "protocol/ls/situation.hpp"

#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/ending/vote.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/map/territories.hpp"
#include "server/handlers.hpp"
#include "server/words.hpp"

namespace server {
namespace {

using namespace kx::ls::protocol::situation;

// The colour depends on who looks: the same holder may be a friend to one player and an enemy to
// another. Relations that aren't named here get the colour of nature.
int32_t ColourOf(Relation::Kind relation) {
  switch (relation) {
    case Relation::Own:
      return TerritoryOwner::TYPE_MYSELF;
    case Relation::Enemy:
      return TerritoryOwner::TYPE_ARMY;
    case Relation::Friend:
      return TerritoryOwner::TYPE_FRIEND;
    case Relation::Surrendered:
      return TerritoryOwner::TYPE_SYRRENDERS;
    default:
      return TerritoryOwner::TYPE_NATURE;
  }
}

int32_t MarkOf(const Commander& holder, const Unit& centre) {
  // Asked first, so a capital on a site with points is still marked as a capital. Only the capital
  // shows that its holder gave up; his other centres keep their usual marks.
  if (&centre == holder.Capital()) {
    return holder.hasGivenUp ? TerritoryOwner::CITY_TYPE_SURRENDERS : TerritoryOwner::CITY_TYPE_CAPITAL;
  }
  const Site* site = holder.battle.ground.FindSite(centre.territory);
  return site && site->points > 0 ? TerritoryOwner::CITY_TYPE_MONUMENT : TerritoryOwner::CITI_TYPE_NORMAL;
}

// Land comes from two passes, first the centres of commanders and then the units that alliances
// own themselves. A territory that neither pass meets is left out of the reply.
SituationDiagramRes::Data DrawSituation(Commander& commander, const SituationDiagramReq::Data&) {
  SituationDiagramRes::Data reply;
  for (const auto& [id, holder] : commander.battle.commanders) {
    const int32_t colour = ColourOf(RelationOf(commander.battle, commander.id, id));
    for (const Unit* centre : CentresOf(holder)) {
      // Territory 0 stands for none here; without the check, all such centres would share one key.
      if (centre->territory != 0)
        reply.cities.Set(centre->territory, TerritoryOwner{colour, MarkOf(holder, *centre)}.Code());
    }
  }
  for (const Alliance* alliance : GangsIn(commander.battle)) {
    const int32_t colour = ColourOf(RelationOf(commander.battle, commander.id, alliance->id));
    for (const Unit* centre : commander.battle.UnitsOf(alliance->id)) {
      // Whatever an alliance owns that isn't its city area is marked as a miracle.
      const bool isCity = centre->kind.armyType == eArmyType::GangCityArea;
      const int32_t mark = isCity ? TerritoryOwner::CITY_TYPE_GANG : TerritoryOwner::CITY_TYPE_MIRACLE;
      if (centre->territory != 0) reply.cities.Set(centre->territory, TerritoryOwner{colour, mark}.Code());
    }
  }
  return reply;
}

// Fills the reply from the general to the particular: the site's name first, then the holder, then
// the names on the unit that stands there. Each step may find nothing, and what was filled before
// then remains.
CityBelongInfoRes::Data TellHolder(Commander& commander, const CityBelongInfoReq::Data& ask) {
  Battle& battle = commander.battle;
  CityBelongInfoRes::Data reply{.terId = ask.terId};
  if (const Site* site = battle.ground.FindSite(ask.terId))
    reply.cityName = IsFreeStart(battle, *site) ? Words("SITUATION_OPEN_GROUND", site->name) : site->name;
  const int64_t* owner = battle.State<Territories>().owners.Find(ask.terId);
  // Without an owner the reply holds just the territory and the name of its site, if it has one.
  if (!owner) return reply;
  reply.roleName = NameOfParty(battle, *owner);
  // An owner need not be a commander; for others the votes keep their default.
  if (const Commander* holder = battle.FindCommander(*owner)) reply.curPlayerVoteVnt = VoicesOf(*holder);
  for (const Unit* unit : battle.UnitsOf(*owner)) {
    if (unit->territory != ask.terId) continue;
    // Replaces the site's name, so held land goes by the name of its unit. If the owner has
    // several units in the territory, the last one met gives the names.
    reply.cityName = unit->seen.name;
    reply.gangName = unit->seen.gangName;
  }
  return reply;
}

const Feature situation = {
    On<SituationDiagramReq, SituationDiagramRes>(DrawSituation),
    On<CityBelongInfoReq, CityBelongInfoRes>(TellHolder),
};

}  // namespace
}  // namespace server
