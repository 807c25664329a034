#pragma once

#include <optional>
#include <string>

#include "config/table.hpp"

namespace kx::path {

/// The kinds of units and buildings.
struct eArmyType {
  enum : int32_t {
    Infantry = 1,
    Truck,
    LightVechicle,
    LightTank,
    MediumTank,
    HeavyTank,
    TankDestroyer,
    AntiTankGun,
    ArmouredCar,
    SelfPropelledGun,
    FieldArtillery,
    HeavyArtillery,
    AntiAircraftGun,
    HeavyAntiAircraftGun,
    WarRocket,
    ReconnaissanceCar,
    TowerNpc,
    SuperHeavyTank,

    Recon = 101,
    Transport,
    Fighter,
    LightBomber,
    MediumBomber,
    HeavyBomber,
    SupplyPlane,
    GangTransportPlane,
    HeavyTransport,

    AircraftCarrier = 201,
    Battleship,
    Cruiser,
    Destroyer,
    EscortVessel,
    AssaultShip,
    Submarine,
    TransportShip,

    CityArea = 301,
    VillageArea,
    PortArea,
    ResourceArea,
    FortArea,
    GangMiracleBuilding,
    GangCityArea,
    Miracle,
    GangGold,
    CampGold,

    Tower = 401,
    Factory,
    ArmyBase,
    NavalBase,
    AirBase,
    SupplyFactory,
    BusinessDistrict,
    ResourceBuilding,
    GangFactory,
    GangArmyBase,
    GangAirBase,
    GangBusinessDistrict,
    GangTower,
  };
};

/// The branches of the forces. Text keys are made with these names.
struct CombatServicesType {
  enum : int32_t { eArmy = 1, eNavy, eAir, eSubmarine };
};

/// A kind of unit, see `eArmyType`.
struct CombatArmyType {
  int32_t id = 0;
  Text enumName;
  int32_t serviceType = 0;  ///< see `CombatServicesType`
  int32_t defenceType = 0;  ///< which factor of an attacker counts, see `CombatDefenceType`
  int32_t pathType = 0;     ///< how it moves, see `MapTerrainEffect`
  Text canUploadList;
  Text description;
  int32_t group = 0;
  int32_t armyGroup = 0;        ///< see `CombatArmyGroup`
  List<int32_t> cmdNormal;      ///< the commands offered
  List<int32_t> cmdExecuting1;  ///< in place of them while bit 20 of its state is set
  List<int32_t> cmdState1;      ///< while bit 21 is
  Text iconState1;              ///< sprite over its head, then
  List<int32_t> cmdExecuting2;  ///< while bit 23 is
  List<int32_t> cmdState2;      ///< while bit 22 is
  Text iconState2;              ///< sprite over its head, then
};

struct TCombatArmyType {
  Map<int32_t, CombatArmyType> armyTypeMap;
};

/// A group of kinds, such as tanks.
struct CombatArmyGroup {
  int32_t armyGroup = 0;
  Text name;
  int32_t serviceType = 0;  ///< see `CombatServicesType`
  Text groupPriority;

  int32_t key() const { return armyGroup; }
};
struct TCombatArmyGroup : Table<CombatArmyGroup> {};

/// What an attack must break through.
struct CombatDefenceType {
  int32_t id = 0;  ///< 1 infantry, 2 vehicle, 3 armour, 4 building, 5 air, 6 ship, 7 submarine
  Text enumName;
  Text description;
  Text icon;  ///< sprite
};
struct TCombatDefenceType : Table<CombatDefenceType> {};

/// What the battle server answers, in words.
struct CombatResultCode {
  int32_t id = 0;
  Text enumName;
  Text description;
};
struct TCombatResultCode : Table<CombatResultCode> {};

/// A unit or building with the values that technology starts from. What units on the map need is in `WeaponInfoBean`.
struct CombatWeaponInfo {
  int32_t id = 0;
  Text name;
  int32_t armyType = 0;  ///< see `eArmyType`
  int32_t totalUnits = 0;
  int32_t bodyType = 0;
  float loadFactor = 0;
  float viewRadius = 0;
  float collisionRadius = 0;
  float awareRadius = 0;
  float garrisonRadius = 0;
  float hpFactor = 0;
  /// Attack on each kind of defence.
  float infantryFactor = 0, vehicleFactor = 0, armorFactor = 0, buildFactor = 0, airFactor = 0, shipFactor = 0,
        subFactor = 0;
  float attackRange = 0;
  int32_t defenceVal = 0;
  float moveSpeed = 0;
  float foodFactor = 0, bulletFactor = 0, fuelFactor = 0;  ///< consumption
  int32_t maxFood = 0, maxBullet = 0, maxFuel = 0;         ///< capacity
  int32_t promoteFactor = 0;
  float damageFactor = 0;
  float doundedFactor = 0;
  float doundedDeadFactor = 0;
  int32_t morale = 0;
  int32_t maxLevel = 0;
  int32_t maxBuildNum = 0;
  bool globalShow = false;
  Text artPrefix;  ///< its icons' names begin with this
  Text description;
  int32_t flag = 0;
  int32_t assessAtkArmy = 0, assessAtkNavy = 0, assessAtkAir = 0, assessDefence = 0, assessSpeed = 0, assessHp = 0;
  Text explain;
  Text formExplain;
  int32_t load = 0;
  int32_t maxLoad = 0;
  Text groupOne, groupTwo, groupThree, groupFour, groupFive;
  Text iconOne, iconTwo, iconThree, iconFour, iconFive;
  Text nameOne, nameTwo, nameThree, nameFour, nameFive;
  Text typePriority;
  int32_t transformType = 0;  ///< 1: a troop that counts as a building
  int32_t npcWarningTime = 0;
  int32_t armyStrength = 0;  ///< of one unit, where strengths are compared
};
struct TCombatWeaponInfo : Table<CombatWeaponInfo> {};

struct CombatWeaponSkinKey {
  int32_t weaponId = 0, skinId = 0;
};

/// Another look of a unit. Only kept, not read.
struct CombatWeaponSkin {
  int32_t weaponId = 0;
  int32_t skinId = 0;
  Text artPrefix;

  CombatWeaponSkinKey key() const { return {weaponId, skinId}; }
};
struct TCombatWeaponSkin : Table<CombatWeaponSkin> {};

/// A command that a unit can be given.
struct CommandType {
  int32_t id = 0;
  int32_t order = 0;  ///< place in the command bar
  Text script = "0";  ///< the class that carries it out; "CmdDragPath" needs no button
  bool multiSel = false;
  Text icon;  ///< sprite
  Text name;
  Text tip, detail;  ///< shown while it waits for a target
};
struct TCommandType : Table<CommandType> {};

/// What a component adds to a unit.
struct ComponentEnhance {
  int32_t comptId = 0;  ///< the component's goods id
  Text name;
  int32_t rank = 0;
  int32_t load = 0;
  int32_t level = 0;
  int32_t hpFactor = 0;
  float moveSpeed = 0;
  float viewRadius = 0;
  float attackRange = 0;
  int32_t costTime = 0;     ///< building time, in seconds; less is better
  int32_t serviceTime = 0;  ///< repair time, in seconds; less is better
  int32_t maxFood = 0;
  int32_t maxBullet = 0;
  int32_t maxFuel = 0;
  float foodFactor = 0, bulletFactor = 0, fuelFactor = 0;  ///< consumption; less is better
  float infantryFactor = 0;
  float vehicleFactor = 0;
  float armorFactor = 0;
  float buildFactor = 0;
  float airFactor = 0;
  float shipFactor = 0;
  float defenceVal = 0;
  float loadFactor = 0;
  int32_t group = 0;
  int32_t price = 0;

  int32_t key() const { return comptId; }
};
struct TComponentEnhance : Table<ComponentEnhance> {};

/// The troops that newcomers should bring against a building.
struct RecommendTroops {
  int32_t id = 0;
  int32_t battlefieldId = 0;
  int32_t buildingId = 0;  ///< its weapon id
  int32_t level = 0;
  int32_t radius = 0;  ///< a target nearer than this, in map units, asks for them
  Text description;
  Text recommendtroops;  ///< "weapon|count#weapon|count"
};
struct TRecommendTroops : Table<RecommendTroops> {};

/// An effect on a unit, a city or an alliance.
struct Buff {
  int32_t buffId = 0;
  Text name = "This is a Buff";
  int32_t profitChange = 0;
  int32_t priority = 0;
  int32_t continuous = 0;
  int32_t lifetime = 0;  ///< below 1: not listed
  int32_t times = 0;
  int32_t period = 0;
  int32_t scriptId = 0;
  Text vars = "0";
  Text superposition;
  int32_t type = 0;
  int32_t maxlayer = 0;
  int32_t display = 0;
  Text icon = "0";  ///< sprite; with "_s" the small one
  Text explain = "0";
  int32_t flag = 0;  ///< 1: of the alliance, without an end
  Text talk;
  Text effact;

  int32_t key() const { return buffId; }
};
struct TBuff : Table<Buff> {};

/// The sounds of a kind of unit: when it is selected, and when one of its commands is done.
struct AudioEffectCmd {
  int32_t id = 0;  ///< the army type
  Text cmdSelect = "0";
  /// By command id.
  Text cmd1 = "0", cmd2 = "0", cmd3 = "0", cmd4 = "0", cmd5 = "0", cmd6 = "0", cmd7 = "0", cmd8 = "0", cmd9 = "0",
       cmd10 = "0", cmd11 = "0", cmd12 = "0", cmd13 = "0", cmd14 = "0", cmd15 = "0", cmd16 = "0", cmd17 = "0",
       cmd18 = "0", cmd19 = "0", cmd20 = "0", cmd21 = "0", cmd22 = "0", cmd23 = "0", cmd24 = "0", cmd25 = "0",
       cmd26 = "0", cmd27 = "0", cmd28 = "0", cmd29 = "0", cmd30 = "0", cmd31 = "0", cmd32 = "0", cmd33 = "0";
  Text cmd52 = "0", cmd53 = "0", cmd54 = "0", cmd55 = "0", cmd56 = "0", cmd57 = "0", cmd58 = "0", cmd59 = "0",
       cmd60 = "0", cmd61 = "0", cmd62 = "0", cmd63 = "0", cmd64 = "0", cmd65 = "0", cmd66 = "0", cmd67 = "0",
       cmd68 = "0", cmd69 = "0", cmd70 = "0", cmd71 = "0", cmd72 = "0", cmd73 = "0", cmd74 = "0", cmd75 = "0";
};
struct TAudioEffectCmdWrap : Table<AudioEffectCmd> {};

/// The sound for a command, or for 0 the one for being selected; none where the units have no such command.
std::optional<std::string> SoundOf(const AudioEffectCmd& sounds, int32_t command);

}  // namespace kx::path

namespace kx::resouce::tech {

/// A kind of unit, building or city, as the map shows it and as it fights.
struct WeaponInfoBean {
  int32_t id = 0;
  Text name;
  int32_t armyType = 0;  ///< see `eArmyType`
  int32_t totalUnits = 0;
  int32_t bodyType = 0;
  float loadFactor = 0;
  float viewRadius = 0;
  float collisionRadius = 0;
  float hpFactor = 0;
  /// Attack on each kind of defence.
  float infantryFactor = 0, vehicleFactor = 0, armorFactor = 0, buildFactor = 0, airFactor = 0, shipFactor = 0,
        subFactor = 0;
  float attackRange = 0;
  int32_t defenceVal = 0;
  float moveSpeed = 0;
  float foodFactor = 0, bulletFactor = 0, fuelFactor = 0;  ///< consumption
  int32_t maxFood = 0, maxBullet = 0, maxFuel = 0;         ///< capacity
  int32_t morale = 0;
  int32_t maxLevel = 0;
  int32_t maxBuildNum = 0;  ///< multiplies the sizes in `ArmyOrganization`
  bool globalShow = true;
  Text description;
  int32_t flag = 0;
  int32_t assessAtkArmy = 0, assessAtkNavy = 0, assessAtkAir = 0, assessDefence = 0, assessSpeed = 0, assessHp = 0;
  Text explain;
  Text formExplain;
  Text artPrefix;           ///< its models' and icons' names begin with this
  int32_t serviceType = 0;  ///< see `CombatServicesType`
  int32_t load = 0;
  int32_t maxLoad = 0;
  Text groupOne, groupTwo, groupThree, groupFour, groupFive;
  Text iconOne, iconTwo, iconThree, iconFour, iconFive;
  Text nameOne, nameTwo, nameThree, nameFour, nameFive;
};

/// Only kept, not read: `KillRewards` took its place.
struct KillRewardBean {
  int32_t id = 0;
  int32_t exp = 0;
  int32_t dropId = 0;
};

struct WeaponInfo {
  Map<int32_t, WeaponInfoBean> weapons;
  Map<int32_t, KillRewardBean> rewards;
};

}  // namespace kx::resouce::tech
