// What players call what is theirs, and what they have after paying for it.

#include "server/lobby/names.hpp"

#include "base/text.hpp"
#include "config/client.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/alliances/accounts.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/crystals.hpp"
#include "server/handlers.hpp"
#include "server/world.hpp"

namespace server {
namespace {

using kx::ls::protocol::globallist::BuildingRenamedReq;
using kx::ls::protocol::market::UpdateGemReq;
using kx::ls::protocol::role::NotifyChangeNameRep;
using kx::ls::protocol::role::NotifyChangeNameReq;

/// In crystals.
int32_t PriceOfCityName(const World& world) {
  // The setting reads like "7,200", of which only the count, 200, is used here. If it is missing
  // or doesn't hold exactly two numbers, the new name costs nothing.
  const auto* setting = world.tables.GetConfig<kx::path::TClientConfig>().Get(kxio::Text("eCityRenamingConsumption"));
  const auto price = base::ParseNumbers(setting ? setting->value.Stored() : "", ",");  // "goods,count"
  return price.size() == 2 ? price[1] : 0;
}

Code RenameCity(Commander& commander, const BuildingRenamedReq::Data& ask) {
  constexpr int MAX_WIDTH = 10;
  // A centre that belongs to the gang is looked for first, and renaming it takes a right within
  // the gang. Any other id has to be one of the commander's own units.
  Unit* shared = FindGangCentre(commander, ask.buildingId);
  if (shared) CheckCommand(commander, Right::FoundCity);
  Unit& city = shared ? *shared : commander.Own(ask.buildingId);
  CheckLetters(ask.name.Stored(), MAX_WIDTH);
  // The name that it has already counts as success, and no crystals are taken for it.
  if (city.seen.name == ask.name) return Renamed;
  // The last step that can refuse, after the right and the letters have been checked, so that
  // crystals aren't spent on a name that is then turned down.
  if (!SpendCrystals(commander, PriceOfCityName(commander.battle.world))) throw Refusal(NotEnoughCrystals);
  // Taken before the name changes, because RenameInAccounts needs the former one to find the
  // entries.
  const kxio::Text formerName = NameInAccounts(city);
  city.seen.name = ask.name;
  if (shared) RenameInAccounts(city, formerName);
  city.NoteChange();
  TellKeepers(city);
  return Renamed;
}

/// The lobby has renamed the role.
NotifyChangeNameRep::Data TakeName(Commander& commander, const NotifyChangeNameReq::Data&) {
  // The battle keeps a name of its own for the commander, which has to be brought into line with
  // the role's.
  commander.TakeName(commander.role.name);
  return {};
}

const Feature names = {
    On<BuildingRenamedReq>(RenameCity),
    On<NotifyChangeNameReq, NotifyChangeNameRep>(TakeName),
    On<UpdateGemReq>([](Commander& commander, const UpdateGemReq::Data&) { commander.NoteChange(); }),
};

}  // namespace
}  // namespace server
