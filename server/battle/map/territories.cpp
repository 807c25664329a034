/*
 * Keeps the owner of each territory in step with the owner of its centre and tells clients of it.
 * A commander who enters gets the whole table once; after that, each unit with a territory that is
 * placed or changes hands writes its owner there and the change goes to all commanders.
 */
#include "server/battle/map/territories.hpp"

#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/occasions.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

using kx::client::protocol::SynTerritoryInfo;
using kx::client::protocol::TerritoryChanged;

void TellTerritories(Commander& commander) {
  SynTerritoryInfo::Data list{.ters = commander.battle.State<Territories>().owners};
  for (const auto& [territory, owner] : list.ters) {
    // An owner without a commander in the battle is sent with camp 0.
    const Commander* holder = commander.battle.FindCommander(owner);
    list.gangs.Set(owner, GangIdOf(commander.battle, owner));
    list.camps.Set(owner, holder ? holder->camp : 0);
  }
  commander.Send<SynTerritoryInfo>(list);
}

void Claim(const Unit& centre) {
  if (centre.territory == 0) return;
  int64_t& owner = centre.battle.State<Territories>().owners.GetOrAdd(centre.territory);
  // Braced values are evaluated from left to right, so the former owner is read out before the new
  // one replaces him.
  const TerritoryChanged::Data change{centre.territory, std::exchange(owner, centre.OwnerId()), centre.OwnerId(),
                                      centre.seen.gangId, centre.seen.campId};
  for (const auto& [role, commander] : centre.battle.commanders) commander.Send<TerritoryChanged>(change);
}

const Feature territories = {
    Saved<Territories>("territories"),
    When(CommanderEnters, TellTerritories),
    When(UnitPlaced, Claim),
    When(OwnerChanged, [](Unit& unit, const MapObjId&) { Claim(unit); }),
};

}  // namespace
}  // namespace server
