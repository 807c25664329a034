// A commander without a city makes one of the computer's his own, as it stands.

#include "config/kinds.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/alliances/centres.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using kx::ls::protocol::army::CreateCenterBuildingReq;
using kx::ls::protocol::army::CreateCityRes;

/// The texts of these stand in assets/texts/affairs.txt.
enum FoundingCode : int32_t { HasCityAlready = 1353, NoFreeCitySite = 1354 };

bool IsComputers(const Unit& site) { return site.OwnerId() == VILLAGERS || site.OwnerId() == RAIDERS; }

CreateCityRes::Data FoundCity(Commander& commander, const CreateCenterBuildingReq::Data& ask) {
  if (ask.type == Kind::STRONGHOLD) return {.id = FortifyVillage(commander, ask.targetId).Id()};
  if (ask.type != Kind::CITY || commander.hasGivenUp || commander.battle.IsOver()) throw Refusal(NotPossible);
  if (commander.Capital()) throw Refusal(HasCityAlready);
  Unit* site = commander.battle.Find(ask.targetId);
  if (!site || !site->IsCity() || !IsComputers(*site)) throw Refusal(NoFreeCitySite);
  HandOver(*site, commander.id);
  return {.id = site->Id()};
}

const Feature founding = {On<CreateCenterBuildingReq, CreateCityRes>(FoundCity)};

}  // namespace
}  // namespace server
