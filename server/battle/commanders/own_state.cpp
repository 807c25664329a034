/*
 * Tells a commander about himself in two messages: the record of his role with currencies and
 * storing cities, and the list of his cities on the map. The record is filled from the commander,
 * then handed to whoever listens to `RoleDescribed`, and only then sent. City descriptions are
 * built from the centre downwards, with its annexes first and then each district with its own.
 */
#include "server/battle/commanders/own_state.hpp"

#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/map/settling.hpp"
#include "server/world.hpp"

namespace server {

static kxio::List<int32_t> ListAnnexes(const Unit& centre) {
  kxio::List<int32_t> instances;
  for (const Unit* annex : AnnexesOf(centre)) instances.Add(annex->Id().instance);
  return instances;
}

static kx::ls::protocol::login::CityInfo DescribeCity(const Unit& city) {
  kx::ls::protocol::login::CityInfo info{.id = city.Id(),
                                         .type = city.kind.id,
                                         .name = NameInAccounts(city),
                                         .affiliatedBuilds = ListAnnexes(city),
                                         .level = city.seen.level};
  for (const Unit* district : DistrictsOf(city))
    info.terBuildIdSet.Add({district->Id().instance, ListAnnexes(*district)});
  return info;
}

void TellRoleInfo(const Commander& commander) {
  const Role& role = commander.role;
  RoleInfo info{.roleId = role.id, .roleName = role.name, .capitalId = commander.capital};
  // Without a capital the name keeps its default, while `capitalId` is sent as it stands.
  if (const Unit* capital = commander.Capital()) info.capitalName = capital->seen.name;
  info.money = Whole(commander.money);
  info.diamond = role.gem;
  info.crystal = role.crystal;
  // This asks for centres of any sort, while the list of cities below takes only the storing ones,
  // so the two come from different queries.
  info.haveTers = !CentresOf(commander).empty();
  info.vip = role.vip;
  info.campId = commander.camp;
  for (const Unit* city : StoringCentresOf(commander)) info.cities.Add(DescribeCity(*city));
  // Listeners write into `info` by reference, so this comes after the fields above are filled and
  // before the record is sent. What they add later would miss the message.
  RoleDescribed(commander, info);
  commander.Send<kx::ls::protocol::login::SynRoleInfo>(info);
}

void TellCityList(const Commander& commander) {
  kx::client::protocol::SynCityList::Data list{.roleId = commander.id};
  list.born = IsBorn(commander);
  for (Unit* city : CitiesOf(commander)) {
    const EnterAttr& seen = city->Describe();
    list.cities.Add(
        {.id = seen.id, .type = city->kind.id, .pos = seen.curpos, .name = seen.name, .nbuffs = seen.objAttr.nbuffs});
  }
  commander.Send<kx::client::protocol::SynCityList>(list);
}

}  // namespace server
