/*
 * Names the numeric ids of units, commands and goods, so that rules can compare them with ids held
 * elsewhere, as `TitleOf` does with `centre.kind.id`. They are plain `int32_t` constants rather
 * than enums, so no cast is needed.
 */
#pragma once

#include <cstdint>

namespace server {

/// The weapon ids that the rules name.
struct Kind {
  static constexpr int32_t VILLAGE = 2001, RESOURCE_DISTRICT = 2002, FORTRESS = 2004, CITY = 2005, PORT = 2020;
  static constexpr int32_t STRONGHOLD = 2006, GANG_CITY = 2023, GANG_MIRACLE = 2027;
  static constexpr int32_t ARSENAL = 2007, BARRACKS = 2008, NAVAL_BASE = 2009, AIR_BASE = 2010;
  static constexpr int32_t TRADE_OFFICE = 2011, GUN_TOWER = 2019, SUPPLY_DEPOT = 2022;
  static constexpr int32_t STEELWORKS = 2012, RARE_MINE = 2013, RUBBER_WORKS = 2014, OIL_WELL = 2017;
  static constexpr int32_t MILITIA = 5401, RIFLEMEN = 5402, PARATROOPERS = 5424, LIGHT_TANK = 5406, FLAK = 5423;
  static constexpr int32_t FIGHTER = 6004, CORVETTE = 7207;
};

/// The rows of `CommandType` that the rules name, beside those of `ExecuteListBean`.
struct CommandId {
  // The numbers have gaps, so a new name needs its own value instead of the next one up.
  static constexpr int32_t Split = 5, Combine = 6, Dissolve = 7, Assault = 11, StrategyMove = 13, Patrol = 15;
  static constexpr int32_t Landing = 17, AirDrop = 18, Bomb = 19, Cannonade = 21, Covert = 23, Guard = 25;
  static constexpr int32_t GuardAir = 27, Scan = 29, Setup = 30, ShipSupply = 33;
};

/// The goods of a battle.
struct Resource {
  static constexpr int32_t MONEY = 1, PEOPLE = 2, STEEL = 3, RARE_METAL = 4, RUBBER = 5, OIL = 8;
  static constexpr int32_t FOOD = 101, FUEL = 102, AMMUNITION = 103;
  // To go through the materials, use this list and not a range of ids: counting from STEEL to OIL
  // would also meet 6 and 7, which have no name here.
  static constexpr int32_t MATERIALS[] = {STEEL, RARE_METAL, RUBBER, OIL};
  static constexpr int32_t SUPPLIES[] = {FOOD, FUEL, AMMUNITION};
};

}  // namespace server
