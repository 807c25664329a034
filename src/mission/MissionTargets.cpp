/*
 * Turns a mission target, which is a kind and two number parameters, into a localized sentence. A
 * constant table gives each worded kind its localization key and says what the first parameter
 * refers to. A helper turns that parameter into a name, and the localized pattern is then filled
 * with this name and the second parameter. The overloads of GetTargetText build on one another:
 * the one that takes a mission unpacks the target for the one with progress, which appends a count
 * or the time left to the plain sentence. Nothing is stored between calls, but ranks depend on the
 * current battlefield and areas on the battle's missions.
 */
#include "mission/MissionTargets.hpp"

#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/goods.hpp"
#include "config/mission_targets.hpp"
#include "config/officer.hpp"
#include "config/tech.hpp"
#include "mission/BattleMissionManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

using TargetKind = MissionTargetType;

/// What the first parameter of a target is the id of. Its name fills "{0}" in the text, the second parameter "{1}".
enum class About {
  // Not an id at all: the parameter itself is written into the text as digits.
  Number,
  Battle,
  Quality,
  Service,
  Officer,
  // Looked up together with the current battlefield, so the same number can read differently in
  // another one.
  Rank,
  ArmyGroup,
  ArmyType,
  Weapon,
  WeaponAfterLevel,  ///< a weapon whose name fills "{1}"; the second parameter fills "{0}"
  Goods,
  Policy,
  Defence,
  Area  ///< the parameter is unused: the server sends the name
};

// Ties a kind of target to its sentence. Kinds may share a key when they differ only in where the
// name comes from: KillArmyGroup, KillArmyType and KillWeaponId use one sentence but three
// different tables.
struct Wording {
  TargetKind kind;
  const char* key;
  // Rows that leave this out have their first parameter printed as a plain number.
  About about = About::Number;
};

constexpr Wording WORDINGS[] = {
    {TargetKind::RoleLevel, "MISSION_TARGET_ROLE_LEVEL"},
    {TargetKind::RoleExp, "MISSION_TARGET_ROLE_EXP"},
    {TargetKind::LearnPolicy, "MISSION_TARGET_LEARN_POLICY"},
    {TargetKind::OwnPolicy, "MISSION_TARGET_OWN_POLICY"},
    {TargetKind::ResetPolicy, "MISSION_TARGET_RESET_POLICY"},
    {TargetKind::JoinGang, "MISSION_TARGET_JOIN_GANG"},
    {TargetKind::DonateTimes, "MISSION_TARGET_DONATE_TIMES"},
    {TargetKind::DonateValue, "MISSION_TARGET_DONATE_VALUE"},
    {TargetKind::GangMemberCount, "MISSION_TARGET_GANG_MEMBER"},
    {TargetKind::JoinBattleTimes, "MISSION_TARGET_JOIN_BATTLE"},
    {TargetKind::FinishBattleTimes, "MISSION_TARGET_FINISH_BATTLE"},
    {TargetKind::WinBattleTimes, "MISSION_TARGET_WIN_BATTLE"},
    {TargetKind::RecruitOfficer, "MISSION_TARGET_RECRUIT_OFFICER"},
    {TargetKind::UpgradeOfficer, "MISSION_TARGET_UPGRADE_OFFICER"},
    {TargetKind::EnhanceOfficer, "MISSION_TARGET_ENHANCE_OFFICER"},
    {TargetKind::ActiveSkill, "MISSION_TARGET_ACTIVE_SKILL"},
    {TargetKind::ResolveOfficerTimes, "MISSION_TARGET_RESOLVE_OFFICER_TIMES"},
    {TargetKind::ResolveOfficerCount, "MISSION_TARGET_RESOLVE_OFFICER_COUNT"},
    {TargetKind::OwnOfficer, "MISSION_TARGET_OWN_OFFICER"},
    {TargetKind::WaitMinutes, "MISSION_TARGET_WAIT_MINUTES"},
    {TargetKind::KillArmy, "MISSION_TARGET_KILL_ARMY"},
    {TargetKind::LostArmy, "MISSION_TARGET_LOST_ARMY"},
    {TargetKind::Build, "MISSION_TARGET_BUILD"},
    {TargetKind::LevelUpArmy, "MISSION_TARGET_LEVEL_UP_ARMY"},
    {TargetKind::HaveArmy, "MISSION_TARGET_OWN_TROOP"},
    {TargetKind::GangProduct, "MISSION_TARGET_GANG_PRODUCT"},
    {TargetKind::GangAward, "MISSION_TARGET_GANG_AWARD"},
    {TargetKind::ChangeName, "MISSION_TARGET_CHANGE_NAME"},
    {TargetKind::HaveCanton, "MISSION_TARGET_HAVE_CANTON"},
    {TargetKind::GangHaveCanton, "MISSION_TARGET_GANG_HAVE_CANTON"},
    {TargetKind::ReceiveGangGift, "MISSION_TARGET_RECEIVE_GANG_GIFT"},
    {TargetKind::BuyFromGangShop, "MISSION_TARGET_BUY_FROM_GANG_SHOP"},
    {TargetKind::ProduceLine1, "MISSION_TARGET_PRODUCE_LINE1"},
    {TargetKind::ProduceLine3, "MISSION_TARGET_PRODUCE_LINE3"},
    {TargetKind::WeaponModify, "MISSION_TARGET_WEAPON_MODIFY"},
    {TargetKind::CostDiamondCount, "MISSION_TARGET_COST_DIAMOND_COUNT"},
    {TargetKind::SendMail, "MISSION_TARGET_SEND_MAIL"},
    {TargetKind::RecruitMoneySingle, "MISSION_TARGET_RECRUIT_MONEY_SINGLE"},
    {TargetKind::RecruitMoneyBatch, "MISSION_TARGET_RECRUIT_MONEY_BATCH"},
    {TargetKind::RecruitDiamondSingle, "MISSION_TARGET_RECRUIT_DIAMOND_SINGLE"},
    {TargetKind::RecruitDiamondBatch, "MISSION_TARGET_RECRUIT_DIAMOND_BATCH"},
    {TargetKind::WearEquip, "MISSION_TARGET_WEAR_EQUIP"},
    {TargetKind::RefreshMission, "MISSION_TARGET_REFRESH_MISSION"},
    {TargetKind::GainMissionAwardCount, "MISSION_TARGET_GAIN_MISSION_AWARD_COUNT"},
    {TargetKind::LobbyChat, "MISSION_TARGET_LOBBY_CHAT"},
    {TargetKind::ViewBattlefieldUpdate, "MISSION_TARGET_VIEW_BATTLE_FIELD_UPDATE"},
    {TargetKind::CompleteMissionCount, "MISSION_TARGET_COMPLETE_MISSIONCOUNT"},
    {TargetKind::CostContribution, "MISSION_TARGET_COST_CONTRIBUTION"},
    {TargetKind::GainMoney, "MISSION_TARGET_GAIN_MONEY"},
    {TargetKind::GainDiamond, "MISSION_TARGET_GAIN_DIAMOND"},
    {TargetKind::GangHaveWinPoint, "MISSION_TARGET_GANG_HAVE_WIN_POINT"},
    {TargetKind::UsePolicy, "MISSION_TARGET_USE_POLICY"},
    {TargetKind::KillArmySpecify, "MISSION_TARGET_KILL_ARMY_SPECIFY"},
    {TargetKind::ProtectMiracle, "MISSION_TARGET_PROTECT_MIRACLE"},
    {TargetKind::TrainTimes, "MISSION_TARGET_TRAIN"},
    {TargetKind::BattleScore, "MISSION_TARGET_BATTLE_SCORE"},
    {TargetKind::GangScore, "MISSION_TARGET_GANG_SCORE"},
    {TargetKind::TechUnlock, "MISSION_TARGET_TECH_UNLOCK"},
    {TargetKind::TransportNum, "MISSION_TARGET_TRANSPORTNUM"},
    {TargetKind::JoinSpecifiedBattleTimes, "MISSION_TARGET_JOIN_SPECIFIED_BATTLE", About::Battle},
    {TargetKind::FinishSpecifiedBattleTimes, "MISSION_TARGET_FINISH_SPECIFIED_BATTLE", About::Battle},
    {TargetKind::WinSpecifiedBattleTimes, "MISSION_TARGET_WIN_SPECIFIED_BATTLE", About::Battle},
    {TargetKind::RecruitOfficerByQuality, "MISSION_TARGET_RECRUIT_OFFICER_BY_QUALITY", About::Quality},
    {TargetKind::OwnOfficerByQuality, "MISSION_TARGET_OWN_OFFICER_BY_QUALITY", About::Quality},
    {TargetKind::RecruitOfficerByServiceType, "MISSION_TARGET_RECRUIT_OFFICER_BY_SERVICE_TYPE", About::Service},
    {TargetKind::OwnOfficerByServiceType, "MISSION_TARGET_OWN_OFFICER_BY_SERVICE_TYPE", About::Service},
    {TargetKind::AllMemberProduceServiceArmament, "MISSION_TARGET_ALL_MEMBER_PRODUCE_SERVICE_ARMY", About::Service},
    {TargetKind::AllMemberProduceServiceArmy, "MISSION_TARGET_ALL_MEMBER_PRODUCE_SERVICE_ARMY", About::Service},
    {TargetKind::RecruitOfficerById, "MISSION_TARGET_RECRUIT_OFFICER_BY_ID", About::Officer},
    {TargetKind::UpgradeOfficerTo, "MISSION_TARGET_UPGRADE_OFFICER_TO", About::Rank},
    {TargetKind::KillArmyGroup, "MISSION_TARGET_KILL_SPECIFIED_ARMY", About::ArmyGroup},
    {TargetKind::KillArmyType, "MISSION_TARGET_KILL_SPECIFIED_ARMY", About::ArmyType},
    {TargetKind::KillWeaponId, "MISSION_TARGET_KILL_SPECIFIED_ARMY", About::Weapon},
    {TargetKind::LostArmyGroup, "MISSION_TARGET_LOST_SPECIFIED_ARMY", About::ArmyGroup},
    {TargetKind::LostArmyType, "MISSION_TARGET_LOST_SPECIFIED_ARMY", About::ArmyType},
    {TargetKind::LostWeaponId, "MISSION_TARGET_LOST_SPECIFIED_ARMY", About::Weapon},
    {TargetKind::HaveArmyType, "MISSION_TARGET_OWN_SPECIFIED_TROOP", About::ArmyType},
    {TargetKind::HaveArmyNavyAir, "MISSION_TARGET_OWN_SPECIFIED_TROOP", About::Weapon},
    {TargetKind::HaveSpecifyBuild, "MISSION_TARGET_OWN_SPECIFIED_TROOP", About::Weapon},
    {TargetKind::MakeArmamentByArmyType, "MISSION_TARGET_MakeArmyType", About::ArmyType},
    {TargetKind::TrainArmyByArmyType, "MISSION_TARGET_TrainArmyType", About::ArmyType},
    {TargetKind::Rebuild, "MISSION_TARGET_REBUILD", About::Weapon},
    {TargetKind::DestroyBuilding, "MISSION_TARGET_DESTROY_BUILDING", About::Weapon},
    {TargetKind::DestroySpecifiedBuilding, "MISSION_TARGET_DESTROY_BUILDING", About::Area},
    {TargetKind::Occupy, "MISSION_TARGET_OCCUPY_BUILDING", About::Weapon},
    {TargetKind::OccupySpecified, "MISSION_TARGET_OCCUPY_BUILDING", About::Area},
    {TargetKind::TrainArmy, "MISSION_TARGET_FORM_TROOP", About::Weapon},
    {TargetKind::GangHaveSpecifyBuild, "MISSION_TARGET_GANG_HAVE_SPECIFY_BUILD", About::Weapon},
    {TargetKind::GangRebuild, "MISSION_TARGET_GANG_REBUILD", About::Weapon},
    {TargetKind::ShareKillArmy, "MISSION_TARGET_SHARE_KILL_ARMY", About::Weapon},
    {TargetKind::ShareDestroyBuilding, "MISSION_TARGET_SHARE_DESTROY_BUILDING", About::Weapon},
    {TargetKind::ComponentRefit, "MISSION_TARGET_COMPONENT_REFIT", About::Weapon},
    {TargetKind::GangKillArmy, "MISSION_TARGET_GANG_KILL_ARMY", About::Weapon},
    {TargetKind::GangDestroySpecifedBuilding, "MISSION_TARGET_GANG_DESTROY_SPECIFED_BUILDING", About::Weapon},
    {TargetKind::Collect, "MISSION_TARGET_COLLECT", About::Goods},
    {TargetKind::MakeArmament, "MISSION_TARGET_MAKE_ARMAMENT", About::Goods},
    {TargetKind::GangCollect, "MISSION_TARGET_GANG_COLLECT", About::Goods},
    {TargetKind::UseSpecifiedGoods, "MISSION_TARGET_USE_SPECIFIED_GOODS", About::Goods},
    {TargetKind::BuyFromGameStore, "MISSION_TARGET_BUY_FROM_GAME_STORE", About::Goods},
    {TargetKind::WearEquipSpecified, "MISSION_TARGET_WEAR_EQUIP_SPECIFIED", About::Goods},
    {TargetKind::GangArmament, "MISSION_TARGET_GANG_ARMAMENT", About::Goods},
    {TargetKind::MakeSupply, "MISSION_TARGET_MakeSupply", About::Goods},
    {TargetKind::UseSpecifiedPolicy, "MISSION_TARGET_USE_SPECIFIED_POLICY", About::Policy},
    {TargetKind::SingleBattleTrainArmy, "MISSION_TARGET_TRAIN_ARMY", About::Defence},
    {TargetKind::ShareOccupySpecifedBuilding, "MISSION_TARGET_SHARE_OCCUPY_SPECIFED_BUILDING", About::Area},
    {TargetKind::ProtectDistrict, "MISSION_TARGET_PROTECT_DISTRICT", About::Area},
    {TargetKind::ProtectDistrictShare, "MISSION_TARGET_PROTECT_DISTRICT_SHARE", About::Area},
    {TargetKind::ProtectNpc, "MISSION_TARGET_PROTECT_NPC", About::Area},
    {TargetKind::ProtectNpcShare, "MISSION_TARGET_PROTECT_NPC_SHARE", About::Area},
    {TargetKind::EnhanceOfficerTo, "MISSION_TARGET_ENHANCE_OFFICER_TO"},
    {TargetKind::OwnOfficerByStrength, "MISSION_TARGET_OWN_OFFICER_BY_STRENGTH"},
    {TargetKind::ArmyLevelUp, "MISSION_TARGET_ARMY_LEVEL_UP"},
    {TargetKind::PersonalPVPRank, "MISSION_TARGET_PERSONAL_PVP_RANK"},
    {TargetKind::GangPVPRank, "MISSION_TARGET_GANG_PVP_RANK"},
    {TargetKind::MissionCityNum, "MISSION_TARGET_HAVE_CITYSNUM"},
    {TargetKind::MissionResourceAreaNum, "MISSION_TARGET_HAVE_ResourceAreaNum"},
    {TargetKind::MissionVillageNum, "MISSION_TARGET_HAVE_VillageNum"},
    {TargetKind::MissionBusinessCenterNum, "MISSION_TARGET_HAVE_BusinessCenterNum"},
    {TargetKind::MissionTurretNum, "MISSION_TARGET_HAVE_TurretNum"},
    {TargetKind::BuildingLevelUp, "MISSION_TARGET_BUILDING_LEVEL_UP", About::Weapon},
    {TargetKind::LevelUpSpecifiedArmy, "MISSION_TARGET_SPECIFIED_ARMY_LEVEL_UP", About::Weapon},
    {TargetKind::HaveLevelBuild, "MISSION_TARGET_HAVE_LEVEL_BUILD", About::WeaponAfterLevel},
    {TargetKind::GanghaveBuildLevel, "MISSION_TARGET_GANG_HAVE_BUILD_LEVEL", About::WeaponAfterLevel},
};

// Gives the words for the first parameter of a target. The mission and the index of the target are
// needed just for areas, whose name doesn't follow from the id; the mission also goes into the log
// when a row is missing.
std::string NameSubject(About about, int32_t id, int32_t missionId, int32_t targetIndex) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  // One lambda serves rows of different types: Row is deduced from the pointer and from the member
  // pointer, which must agree, so a field of the wrong table doesn't compile. The lookup is done
  // by the caller, and a missing row arrives here as null. The return type has to be spelled out,
  // because the two returns yield a Text and a string literal, from which no common type would be
  // deduced.
  const auto read = [&]<class Row>(const char* what, const Row* row, Text Row::*field) -> std::string {
    if (row) return row->*field;
    Log::Error("Cannot find {} id = {}! missionId = {}", what, id, missionId);
    return "??";
  };
  switch (about) {
    case About::Number:
      break;
    case About::Battle:
      return read("Battle", tables._configBattles.battlefieldMap.Find(id), &path::BattlefieldLegacy::name);
    case About::Quality:
      return MissionTargets::GetQualityText(id);
    case About::Service:
      return MissionTargets::GetServiceTypeText(id);
    case About::Officer:
      return read("Officer", tables._configOfficer.officerMap.Find(id), &path::Officer::name);
    case About::Rank:
      // The row is found by battlefield and rank together; the rank alone doesn't identify it.
      return read("RoleLevel", tables.GetConfig<path::TRoleLevel>().Get(GameLobbyManager::CurrentBattlefield(), id),
                  &path::RoleLevel::name);
    case About::ArmyGroup:
      return read("ArmyGroup", tables._configArmyGroup.Get(id), &path::CombatArmyGroup::name);
    case About::ArmyType:
      return read("CombatArmyType", tables._configArmy.armyTypeMap.Find(id), &path::CombatArmyType::description);
    case About::Weapon:
    // Named exactly like Weapon. The two differ only in the placeholder that the name fills, which
    // GetTargetText decides.
    case About::WeaponAfterLevel:
      return read("weapon", tables._configGameUnit.weapons.Find(id), &resouce::tech::WeaponInfoBean::name);
    case About::Goods:
      return read("Goods", tables.GetConfig<path::TGoods>().Get(id), &path::Goods::name);
    case About::Policy:
      // Policies are looked up by two keys. The second is fixed at 1, so the name is taken from
      // that row whatever the target's second parameter says.
      return read("Policy", tables._configPolicy.Get(id, 1), &path::Policy::name);
    case About::Defence:
      return read("CombatDefenceType", tables._configTCombatDefenceType.Get(id), &path::CombatDefenceType::description);
    case About::Area:
      // The id is ignored here. The index has to be the target's position within its mission,
      // since together with the mission it is all that identifies the area.
      return BattleMissionManager::GetAreaName(missionId, targetIndex);
  }
  // Reached by Number, which leaves the switch with a break: a parameter of 12 gives "12".
  return std::to_string(id);
}

}  // namespace

// Passes the raw numbers on to the config's own function, so the rule by which kind and parameters
// make a count is not repeated here.
int32_t MissionTargets::GetTargetNum(int32_t nType, int32_t param1, int32_t param2) {
  return path::TargetCount(nType, param1, param2);
}

// Picks the sentence by kind, names the first parameter and fills both in. With KillWeaponId, 7
// and 20, the name of weapon 7 goes to "{0}" and 20 to "{1}". With HaveLevelBuild, 7 and 3, the
// order is turned round: 3 goes to "{0}" and the name of weapon 7 to "{1}".
std::string MissionTargets::GetTargetText(int32_t missionId, int32_t nType, int32_t param1, int32_t param2,
                                          int32_t targetIndex) {
  // The braces convert a plain number to the enum without a cast, which compiles only while the
  // enum's underlying type can hold every int32_t. Numbers that match no enumerator are fine too;
  // they just aren't found.
  const Wording* wording = std::ranges::find(WORDINGS, TargetKind{nType}, &Wording::kind);
  // Leaves before a name is looked up, so a kind without words doesn't log a missing row.
  if (wording == std::end(WORDINGS)) return {};
  const std::string pattern = Localization::Get(wording->key);
  const std::string name = NameSubject(wording->about, param1, missionId, targetIndex);
  // The arguments must be in the order that the localized pattern expects, and only
  // WeaponAfterLevel swaps them. Changing a row's About can therefore change both the table and
  // the order.
  return wording->about == About::WeaponAfterLevel ? Format(pattern, param2, name) : Format(pattern, name, param2);
}

// Adds to the sentence how far the target has got. Progress is printed as it comes, without a
// limit: 3 of 2 reads "3/2".
std::string MissionTargets::GetTargetText(int32_t missionId, int32_t nType, int32_t param1, int32_t param2,
                                          int32_t targetIndex, int32_t progress) {
  const std::string description = GetTargetText(missionId, nType, param1, param2, targetIndex);
  // Puts the loose numbers back together as a target, so that the target itself can tell whether
  // it is timed and what its total is.
  const ExtMissionTarget target{TargetKind{nType}, param1, param2, progress};
  if (target.IsTimed()) return fmt::format("{} {}", description, GetTimeLeft(target));
  return fmt::format("{} {}/{}", description, progress, target.Total());
}

// The index does two jobs: it selects the target whose kind and parameters are used, and it is
// passed on because areas are named by it.
std::string MissionTargets::GetTargetText(const ExtMission& mission, size_t targetIndex, int32_t progress) {
  const ExtMissionTarget& target = mission.Targets().at(targetIndex);
  return GetTargetText(mission.Id(), static_cast<int32_t>(target.Type), target.Param1, target.Param2,
                       static_cast<int32_t>(targetIndex), progress);
}

// For a timed target the second parameter is the full duration and the progress is the part that
// has passed, both in minutes; the factor 60 makes seconds of them. With 30 and 12, 18 minutes are
// left, so 1080 seconds are formatted. The cast comes before the subtraction, so all of it is done
// in floating point and large values can't overflow 32 bits. Nothing is clamped: progress beyond
// the duration gives a negative number of seconds.
std::string MissionTargets::GetTimeLeft(const ExtMissionTarget& target) {
  return Utility::SecondsToTimeLeftString((static_cast<double>(target.Param2) - target.Progress) * 60, true);
}

// Builds the key from the number, so 3 reads the text of "QUALITY_3". There is no range check, and
// a new quality needs just a new text.
std::string MissionTargets::GetQualityText(int32_t quality) {
  return Localization::Get(fmt::format("QUALITY_{}", quality));
}

std::string MissionTargets::GetServiceTypeText(int32_t serviceType) {
  // The order is part of the data's meaning: service types count from 1, so 1 is ARMY, 2 is NAVY
  // and 3 is AIR.
  constexpr const char* SERVICES[] = {"ARMY", "NAVY", "AIR"};
  // The range is tested before the array is read; 0, negative numbers and 4 give an empty string.
  // std::ssize keeps the comparison signed and lets the limit grow with the array.
  return serviceType >= 1 && serviceType <= std::ssize(SERVICES) ? Localization::Get(SERVICES[serviceType - 1]) : "";
}

}  // namespace kx
