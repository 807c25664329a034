#pragma once

#include "protocol/ls/army.hpp"
#include "server/battle/commander.hpp"

/// Bases form troops of people and weapons. The troops wait inside until they are sent out:
///
///   OrderWeapons(commander, arsenal.Id(), Kind::RIFLEMEN, 200);  // weapons.hpp
///   OrderTroop(commander, barracks.Id(), Kind::RIFLEMEN, 200);   // once they are made
///   SendOut(commander, barracks.Id(), barracks.cargo.Copy());    // troops/carrying.hpp, once it is formed
namespace server {

/// Of a troop that a base has formed.
struct Formed {
  int64_t time = 0;  ///< on the battle's clock
};

/// Every kind of troop that a base of this service forms, with the price and time of one.
kxio::List<kx::ls::protocol::army::CreateArmyInfo> ListFormable(const Unit& base);
/// A new troop, or with `into` more men for one that is in the base.
void OrderTroop(Commander& commander, const MapObjId& base, int32_t kind, int32_t count, const MapObjId& into = {});

kx::ls::protocol::army::QueueInfo DescribeForming(const Unit& base);
/// Refuses when he has as many troops as he may, counting those that are being formed.
void CheckRoomForTroop(const Commander& commander);

}  // namespace server
