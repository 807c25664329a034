/*
 * Declares the one object that owns all configuration tables and offers two ways to reach them: by
 * class through GetConfig, or through a named reference member. Both lead to the same table, since
 * each reference is bound while its table is being registered. The tables start out empty and are
 * filled in place later, so a reference taken early stays good. Declaration order matters here
 * twice: the maps must exist before the first reference is initialized, and the order of the
 * references is part of the cache format.
 */
#pragma once

#include <span>
#include <string>

#include "net/shared_record.hpp"

namespace kx::resouce::tech {
// Declarations are enough for the references below and keep the table headers out of every user of
// this one. Code that reads a table's fields has to include its definition.
struct WeaponInfo;
struct Tech;
struct Drops;
}  // namespace kx::resouce::tech

namespace kx::path {
// A new table needs its declaration here and one registration, either as a reference member below
// or as a line in the constructor.
struct TCombatArmyType;
struct TBuildingCost;
struct TLogTemplate;
struct TBattlefieldLegacy;
struct TPolicy;
struct TLobbyGangBuild;
struct TLobbyGangBuildLevel;
struct TLobbyGangLevel;
struct TLobbyTechLevel;
struct TGangDuty;
struct TGangFirstFunction;
struct TGangPrivilege;
struct TLobbyRandom;
struct TOfficer;
struct TOfficerSkill;
struct TOfficerEnhance;
struct TOfficerEnhanceLevel;
struct TOfficerRank;
struct TOfficerEquiment;
struct TOfficerRankPro;
struct TLobbyGangRefitTech;
struct TLobbyGangRefitTechLevel;
struct TComponentEnhance;
struct TCombatArmyGroup;
struct TArmyProductCost;
struct TWeaponProductCost;
struct TCommandType;
struct TArmyOrganization;
struct TForbiddenPhrase;
struct TTerrainDecoration;
struct TMission;
struct TMissionChapter;
struct TCurrencyCost;
struct TLobbyGangAwardLevel;
struct TLobbyGangTechinfo;
struct TGangMemberShareGoods;
struct TLobbyAchievement;
struct TLobbyAchievementSteps;
struct TLobbyAchievementMetal;
struct TArmyDesignation;
struct TLobbyAchievementHead;
struct TLobbyRoleHead;
struct TInputGuide;
struct TInputLoadingtip;
struct TPushSwitch;
struct TMilitaryTraining;
struct TFunctionOpenLimit;
struct TBattlefieldEndDescription;
struct TLobbyTechCost;
struct TLobbyTechInfo;
struct TCombatDefenceType;
// From here on the classes have no reference member; the constructor registers them, and GetConfig
// finds them.
struct TAudioEffectCmdWrap;
struct TLobbyGangBadgeEnum;
struct TLobbyRoleLevel;
struct TKillRewards;
struct TMapTerrainEffect;
struct TLobbyRoleBattlescoreLevel;
struct TLobbyGangBattlescoreLevel;
struct TCityProductRate;
struct TBattlefieldCampStagePrize;
struct TArmyBuildingProduct;
struct TClientConfig;
struct TDeviceUnsupported;
struct TBattlefieldCup;
struct TBattlefieldPrizePoorDistributionl;
struct TWeaponLockCost;
struct TLeaderShipPointLevel;
struct TBattlefield;
struct TOfficerInfoNew;
struct TOfficerLevelNew;
struct TOfficerPropertyNew;
struct TBattlefieldGiftpackage;
struct TBattlefieldGiftpackageInfo;
struct TLobbyGiftbag;
struct TCombatWeaponSkin;
struct TWeaponBuildingProduct;
struct TSupplyProduct;
struct TBattlefieldGiftpackagenew;
struct TBattlefieldDayReward;
struct TRoleLevel;
struct TDailySign;
struct TLobbyShop;
struct TLobbyGold;
struct TCombatWeaponInfo;
struct TPolicyInfo;
struct TBuff;
struct TVipLevel;
struct TPayPrototype;
struct TCombatResultCode;
struct TGoods;
struct TActivityInfo;
struct TActivityTask;
struct TRandomshopStorage;
struct TRandomshopInfo;
struct TGuideConfig;
struct TInitGConfig;
struct TRecommendTroops;
struct TLobbyArmyType;
struct TLobbyArmyGrade;
}  // namespace kx::path

namespace kx {

/// All tables of the game. They are filled once, from the downloaded archive or from the cache file, and then read.
///
/// The order of the tables is the order of the cache file, which holds no names and no lengths.
class ConfigSets {
 public:
  // Leaves every table registered and empty, with an empty version.
  ConfigSets();
  // The references and the pointers in _mapTypeTable lead to tables held by this object's own
  // records, so a copy would still point at the tables of the first. Declaring this also leaves
  // the class without a move.
  ConfigSets(const ConfigSets&) = delete;

  /// The table of class `T`.
  template <class T>
  T& GetConfig() const {
    // The lookup goes by the address of the type description, so T has to be the very class that
    // was registered; a base or a similar class is not found. The cast relies on Regist having
    // stored the pointer under that same type. The table comes back open to change even from a
    // const ConfigSets, because the map holds plain pointers.
    return *static_cast<T*>(Get(TypeOf<T>()));
  }

  /// Reads an archive entry into its table. Tells whether all went well; if not, the log says why, and the table is
  /// empty.
  static bool ParseConfig(const SharedRecord& table, std::span<const uint8_t> bytes);

  /// The cache file's content: the version and every table.
  Octets Marshal() const;
  /// Reads it into fresh tables. A damaged one throws and leaves them empty.
  void Unmarshal(std::span<const uint8_t> bytes);

  /// A number that changes with the fields of any table: a cache written under another one is of no use.
  static uint32_t Layout();

  /// The version of the data that the tables hold; empty before they are filled.
  std::string _version;
  /// Every table by the name of its archive entry.
  base::OrderedMap<std::string, SharedRecord> _mapTable;

 private:
  /// Registers a table of whatever class is asked for.
  struct Registration {
    // T is deduced from the reference being initialized, so the class is written only once, in the
    // member's declaration. Only the constructor uses this operator, which is why its body can
    // stand in the source file.
    template <class T>
    operator T&() const;
    ConfigSets& sets;
    const char* tableName;
  };
  // Registers nothing by itself. The table is created when the result is converted to a reference,
  // so a bare call whose result is dropped would have no effect.
  Registration Regist(const char* tableName) { return {*this, tableName}; }
  // Does the work for both other forms: creates the empty table, files it under its name and its
  // type, and returns its address.
  void* Regist(const char* tableName, const kxio::Type& type);
  // For tables without a member: the class is given outright, and the returned address is dropped
  // because GetConfig can look it up again.
  template <class T>
  void Regist(const char* tableName) {
    Regist(tableName, TypeOf<T>());
  }
  void* Get(const kxio::Type& type) const;

  // Has to stay above the references below, as does _mapTable. Members are initialized in the
  // order of their declaration, and each reference writes to both maps. Two tables of one class
  // could not be told apart here, so each class is registered once.
  base::OrderedMap<const kxio::Type*, void*> _mapTypeTable;

 public:
  // The first table in the cache file, right after the version. Its initializer makes a
  // Registration for "weaponinfo", whose conversion to WeaponInfo& registers that class and binds
  // the reference.
  resouce::tech::WeaponInfo& _configGameUnit = Regist("weaponinfo");
  path::TCombatArmyType& _configArmy = Regist("tcombatarmytype");
  resouce::tech::Tech& _configTech = Regist("tech");
  path::TBuildingCost& _configBuildingCost = Regist("tbuilding_cost");
  path::TLogTemplate& _configLogTemplates = Regist("tlogtemplate");
  resouce::tech::Drops& _configDrops = Regist("drops");
  // A table apart from TBattlefield, which the constructor registers under "tbattlefield".
  path::TBattlefieldLegacy& _configBattles = Regist("tbattlefield_legacy");
  path::TPolicy& _configPolicy = Regist("tpolicy");
  path::TLobbyGangBuild& _configLobbyGangBuild = Regist("tlobbygangbuild");
  path::TLobbyGangBuildLevel& _configLobbyGangBuildLevel = Regist("tlobbygangbuildlevel");
  path::TLobbyGangLevel& _configLobbyGaneLevel = Regist("tlobbyganglevel");
  path::TLobbyTechLevel& _configLobbyTechLevel = Regist("tlobbytechlevel");
  path::TGangDuty& _configGangDuty = Regist("tgangduty");
  path::TGangFirstFunction& _configGangFirstFunction = Regist("tgangfirstfunction");
  path::TGangPrivilege& _configGangPrivilege = Regist("tgangprivilege");
  path::TLobbyRandom& _configLobbyRandom = Regist("tlobbyrandom");
  path::TOfficer& _configOfficer = Regist("tofficer");
  path::TOfficerSkill& _configOfficerSkill = Regist("tofficer_skill");
  path::TOfficerEnhance& _configOfficerEnhance = Regist("tofficer_enhance");
  path::TOfficerEnhanceLevel& _configOfficerEnhanceLevel = Regist("tofficer_enhance_level");
  // Entry names follow no single pattern, some with underscores and some without, so they can't be
  // derived from the class name.
  path::TOfficerRank& _configOfficerRank = Regist("tofficerrank");
  path::TOfficerEquiment& _configOfficerEquiment = Regist("tofficerequiment");
  path::TOfficerRankPro& _configOfficerRankPro = Regist("tofficer_rank_pro");
  path::TLobbyGangRefitTech& _configRefitTech = Regist("tlobby_gang_refit_tech");
  path::TLobbyGangRefitTechLevel& _configRefitTechLevel = Regist("tlobby_gang_refit_tech_level");
  path::TComponentEnhance& _configComponents = Regist("tcomponent_enhance");
  path::TCombatArmyGroup& _configArmyGroup = Regist("tcombat_army_group");
  path::TArmyProductCost& _configArmyProductCost = Regist("tarmy_product_cost");
  path::TWeaponProductCost& _configWeaponProductCost = Regist("tweapon_product_cost");
  path::TCommandType& _configCommands = Regist("tcommand_type");
  path::TArmyOrganization& _configArmyOriganization = Regist("tarmy_organization");
  path::TForbiddenPhrase& _configForbiddenPhrase = Regist("tforbidden_phrase");
  path::TTerrainDecoration& _configDecoration = Regist("tterrain_decoration");
  path::TMission& _configMission = Regist("tmission");
  path::TMissionChapter& _configMissionChapter = Regist("tmission_chapter");
  path::TCurrencyCost& _configCurrencyCost = Regist("tcurrency_cost");
  path::TLobbyGangAwardLevel& _configLobbyGangAwardLevel = Regist("tlobby_gang_award_level");
  path::TLobbyGangTechinfo& _configLobbyGangTechInfo = Regist("tlobby_gang_techinfo");
  path::TGangMemberShareGoods& _configGangMemberShareGoods = Regist("tgang_member_share_goods");
  path::TLobbyAchievement& _configAchievement = Regist("tlobby_achievement");
  path::TLobbyAchievementSteps& _configAchievementSteps = Regist("tlobby_achievement_steps");
  path::TLobbyAchievementMetal& _configAchievementMedal = Regist("tlobby_achievement_metal");
  path::TArmyDesignation& _configArmyDesignation = Regist("tarmy_designation");
  path::TLobbyAchievementHead& _configAchievementHead = Regist("tlobby_achievement_head");
  path::TLobbyRoleHead& _configLobbyRoleHead = Regist("tlobby_role_head");
  path::TInputGuide& _configInputGuide = Regist("tinput_guide");
  path::TInputLoadingtip& _configInputLoadingtip = Regist("tinput_loadingtip");
  path::TPushSwitch& _configPushSwitch = Regist("tpush_switch");
  path::TMilitaryTraining& _configMilitaryTraining = Regist("tMilitaryTraining");
  // PanelTransportList reads this same table through GetConfig to find the level that transport
  // lines need.
  path::TFunctionOpenLimit& _configFunctionOpenLimit = Regist("tfunctionOpenLimit");
  path::TBattlefieldEndDescription& _configBattleEndDescription = Regist("tbattlefield_end_description");
  path::TLobbyTechCost& _configLobbyTechCost = Regist("tlobby_tech_cost");
  path::TLobbyTechInfo& _configLobbyTechInfo = Regist("tlobby_tech_info");
  // The last reference; in the cache file it is followed by the constructor's first table,
  // "taudio_effect_cmd". A member added after it shifts all of the constructor's tables.
  path::TCombatDefenceType& _configTCombatDefenceType = Regist("tcombat_defence_type");
};

}  // namespace kx
