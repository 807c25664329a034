#pragma once

#include <array>
#include <cstdint>

/// The ids that the code names, for client and server alike. All others stand in the tables alone.
namespace kx {

/// Units and buildings, each by the word for its model: its `artPrefix` in "weaponinfo".
struct Kind {
  // Centres, and what alliances and camps make of them.
  static constexpr int32_t VILLAGE = 2001, RESOURCE_DISTRICT = 2002, FORTRESS = 2004, CITY = 2005, PORT = 2020;
  static constexpr int32_t STRONGHOLD = 2006, ALLIANCE_CITY = 2023, ALLIANCE_WONDER = 2027;
  static constexpr int32_t ALLIANCE_GOLD = 2033, CAMP_GOLD = 2040;

  // What stands around them.
  static constexpr int32_t ARSENAL = 2007, BARRACKS = 2008, NAVAL_BASE = 2009, AIR_BASE = 2010, TRADE_OFFICE = 2011;
  static constexpr int32_t GUN_TOWER = 2019, SUPPLY_DEPOT = 2022;
  static constexpr int32_t ALLIANCE_ARSENAL = 2024, ALLIANCE_BARRACKS = 2025, ALLIANCE_TRADE_OFFICE = 2028;
  static constexpr int32_t ALLIANCE_TOWER = 2029;
  static constexpr int32_t STEELWORKS = 2012, RARE_MINE = 2013, RUBBER_WORKS = 2014, OIL_WELL = 2017;
  /// Works that our own tables lack, but other servers may tell of.
  static constexpr int32_t FARM = 2034, HIGH_STEELWORKS = 2035, HIGH_RUBBER_WORKS = 2036, HIGH_OIL_WELL = 2037;
  static constexpr int32_t HIGH_FARM = 2038;

  // The army: infantry, vehicles, tanks, guns.
  static constexpr int32_t MILITIA = 5401, RIFLEMEN = 5402, ENGINEERS = 5403, PARATROOPERS = 5424;
  static constexpr int32_t LORRY = 5404, ARMOURED_CAR = 5405, SCOUT_CAR = 5421, HALF_TRACK = 5422;
  static constexpr int32_t STUART = 5406, PANZER_2 = 5407, SHERMAN = 5408, TIGER = 5412, MAUS = 5413;
  static constexpr int32_t SIX_POUNDER = 5415, FIELD_GUN = 5418, LONG_TOM = 5419, KATYUSHA = 5420, BOFORS = 5423;

  // Aircraft: a scout, a transport, fighters, bombers.
  static constexpr int32_t STORCH = 6001, DAKOTA = 6002, SPITFIRE = 6003, BF_109 = 6004, STUKA = 6008, MITCHELL = 6009;

  // Ships: carriers, escorts, a submarine, transports.
  static constexpr int32_t ILLUSTRIOUS = 7201, ESSEX = 7202, FLETCHER = 7206, CORVETTE = 7207, TYPE_7 = 7209;
  static constexpr int32_t LANDING_SHIP = 7208, LIBERTY = 7211;
};

/// Goods, each by the key of its name in "tgoods". Units that lie in a stock have the ids of their `Kind`.
struct Good {
  // What a battle counts.
  static constexpr int32_t MONEY = 1, PEOPLE = 2, STEEL = 3, RARE_METAL = 4, RUBBER = 5, OIL = 8;
  static constexpr int32_t FOOD = 101, FUEL = 102, AMMUNITION = 103;
  static constexpr std::array MATERIALS = {STEEL, RARE_METAL, RUBBER, OIL};
  static constexpr std::array SUPPLIES = {FOOD, FUEL, AMMUNITION};

  // What a role owns.
  static constexpr int32_t EXPERIENCE = 10;  ///< raises the level, and can't be spent
  static constexpr int32_t CONTRIBUTION = 11, DIAMONDS = 12, GOLD = 13, BATTLE_EXPERIENCE = 22, CRYSTALS = 24;
  static constexpr int32_t CHEST_SMALL = 1001, CHEST_LARGE = 1002, HORN = 8017, RENAME = 8018, MARKET_NEWS = 8091;
  static constexpr int32_t TRUCE_8 = 8031, TRUCE_24 = 8032, TRUCE_72 = 8033;
  static constexpr int32_t ORDERS_1 = 8086, ORDERS_2 = 8087, ORDERS_3 = 8088;
  static constexpr std::array POINT_CARDS = {ORDERS_1, ORDERS_2, ORDERS_3};  ///< which bring points for policies
  static constexpr int32_t RECRUIT_KIT = 8102, VETERAN_KIT = 8103, TRAINING_BOOK = 8104;
  static constexpr int32_t PISTOL = 9001;
};

}  // namespace kx
