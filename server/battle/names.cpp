// What players call what is theirs, and what they have after paying for it.

#include "server/lobby/names.hpp"
#include "base/text.hpp"
#include "config/client.hpp"
#include "protocol/ls/globallist.hpp"
#include "protocol/ls/market.hpp"
#include "protocol/ls/role.hpp"
#include "server/battle/battle.hpp"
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
  const auto* setting = world.tables.GetConfig<kx::path::TClientConfig>().Get(kxio::Text("eCityRenamingConsumption"));
  // A missing setting, or one that isn't exactly two numbers, makes renaming free. "3,50" gives a
  // price of 50; the kind of goods is ignored, as the price is taken in crystals.
  const auto price = base::ParseNumbers(setting ? setting->value.Stored() : "", ",");  // "goods,count"
  return price.size() == 2 ? price[1] : 0;
}

// Everything that can refuse comes before the first change, so a refused name costs nothing and
// leaves the city as it was.
Code RenameCity(Commander& commander, const BuildingRenamedReq::Data& ask) {
  constexpr int MAX_WIDTH = 10;
  Unit& city = commander.battle.Own(commander, ask.buildingId);
  CheckLetters(ask.name.Stored(), MAX_WIDTH);
  const int32_t price = PriceOfCityName(commander.battle.world);
  if (commander.role.crystal < price) throw Refusal(NotEnoughCrystals);
  commander.role.crystal -= price;
  city.seen.name = ask.name;
  // Comes after the payment, so that what he is told includes it.
  commander.TellOwnState();
  return Renamed;
}

/// The lobby has renamed the role.
NotifyChangeNameRep::Data TakeName(Commander& commander, const NotifyChangeNameReq::Data&) {
  for (auto& [id, unit] : commander.battle.units) {
    // Units carry their own copy of the player's name, so each of his has to be given the new one;
    // those of others are passed over by the owner in their id.
    if (id.owner == commander.role.id) unit->seen.pName = commander.role.name;
  }
  commander.TellOwnState();
  return {};
}

const Handlers handlers = {
    On<BuildingRenamedReq>(RenameCity),
    On<NotifyChangeNameReq, NotifyChangeNameRep>(TakeName),
    On<UpdateGemReq>([](Commander& commander, const UpdateGemReq::Data&) { commander.TellOwnState(); }),
};

}  // namespace
}  // namespace server
