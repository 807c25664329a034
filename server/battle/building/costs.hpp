#pragma once

#include <vector>

#include "config/production.hpp"
#include "protocol/ls/army.hpp"
#include "server/battle/unit.hpp"

/// What "tbuilding_cost" says of buildings: where they can stand, what each level costs and what it needs first.
namespace server {

using kx::ls::protocol::army::CreateUnitInfo;
using kx::ls::protocol::army::UnLockCondition;
using kx::path::BuildingCost;

/// Null where there is no such level.
const BuildingCost* FindCost(const Battle& battle, int32_t kind, int32_t level);
const BuildingCost* FindNextLevel(const Unit& building);

/// All that a level costs, and that without money and people, which messages name apart.
Amounts PriceOf(const BuildingCost& cost);
Amounts MaterialsOf(const BuildingCost& cost);
/// The materials that a building has at hand.
Amounts MaterialsHeld(const Unit& building);

/// Each with whether it is met at this centre or in its city.
kxio::List<UnLockCondition> ConditionsOf(const BuildingCost& cost, const Unit& centre);
bool AreMet(const kxio::List<UnLockCondition>& conditions);

/// The kinds that have a place at this centre. Works have one only where its ground yields something for them.
kxio::List<CreateUnitInfo> ListBuildable(const Unit& centre);

}  // namespace server
