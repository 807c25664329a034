/*
 * Leads from the target of a mission to the window where the player can work on it. HasShortcut
 * tells whether a kind of target has such a way, and FollowShortcut takes it. The two hold
 * separate lists of kinds, so a kind added to one needs adding to the other. Ways that need an
 * alliance or a certain building check for it first and show an error instead of the window.
 */
#include "mission/lobby/mission_shortcuts.hpp"

#include "alliance/GangSceneManager.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "config/battlefield.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "officer/staff/PanelOfficerFrame.hpp"
#include "officer/training/panelMilitaryTraining.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/PanelGameStore.hpp"
#include "store/baggage/PanelBaggageWindow.hpp"
#include "tech/policies/panelLearnPolicy.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr int32_t NO_ALLIANCE = 111;  ///< the server's result

// Both ends are included. The ranges rest on the order of the enumerators, so a kind inserted
// between two ends joins the range silently.
bool IsAmong(MissionTargetType kind, MissionTargetType first, MissionTargetType last) {
  return kind >= first && kind <= last;
}

void OpenForMembers(std::string_view panel) {
  // The error is shown without asking the server, under the same code that the server would give.
  if (!GameUtils::HaveGang()) return ErrCodeManager::ShowServerError(NO_ALLIANCE);
  OpenPopup(panel);
}

/// Weapons are refitted in a building of the alliance's base.
void ShowRefitCentre() {
  if (!GameUtils::HaveGang()) return ErrCodeManager::ShowServerError(NO_ALLIANCE);
  if (GameUtils::IsInBattle()) return UIManager::ShowErrorMessage(Localization::Get("PUSH_MSG_ERROR_1"));
  // Level 0 counts as having no such building. The alliance is checked before this, so a player
  // without one gets that error first.
  if (GangSceneManager::GetBuildingLevel(LobbyGangBuild::WRC) == 0)
    return UIManager::ShowErrorMessage(Localization::Get("MISSION_ERR_GANG_WRC_LEVEL"));
  OpenPopup("panelWeaponList");
}

void ShowBattlesLike(int32_t battlefield) {
  // The menu moves to the battles with the same memberType as the given battlefield; an unknown id
  // leaves it where it is.
  if (const auto* row = ResourceLoader::ConfigSets()._configBattles.battlefieldMap.Find(battlefield))
    GameLobbyManager::SetCardMenuPos(row->memberType);
}

}  // namespace

bool HasShortcut(MissionTargetType kind) {
  using enum MissionTargetType;
  return IsAmong(kind, RoleLevel, DonateValue) || IsAmong(kind, RecruitOfficer, OwnOfficerByStrength) ||
         IsAmong(kind, ReceiveGangGift, BuyFromGameStore) || IsAmong(kind, RecruitMoneySingle, ComponentRefit) ||
         kind == JoinSpecifiedBattleTimes || kind == GangProduct || kind == GangAward || kind == ChangeName ||
         kind == TrainTimes;
}

void FollowShortcut(const ExtMissionTarget& target) {
  using enum MissionTargetType;
  // A kind that matches no branch does nothing, without a message.
  const MissionTargetType kind = target.Type;
  if (kind == RoleLevel || kind == RoleExp || kind == ChangeName) {
    CharacterInfoManger::ShowOwnRole();
  } else if (IsAmong(kind, LearnPolicy, ResetPolicy)) {
    OpenPopup<panelLearnPolicy>();
  } else if (kind == JoinGang) {
    // A player who is already in an alliance gets no window here, although HasShortcut answers by
    // the kind alone.
    if (!GameUtils::HaveGang()) PanelJoinGangMessageBox::Open();
  } else if (kind == DonateTimes || kind == DonateValue || kind == GangAward) {
    OpenForMembers("panelGangDonate");
  } else if (kind == JoinSpecifiedBattleTimes) {
    // For this kind Param1 is the id of a battlefield, not an amount.
    ShowBattlesLike(target.Param1);
  } else if (IsAmong(kind, RecruitOfficer, OwnOfficerByStrength) || IsAmong(kind, RecruitMoneySingle, WearEquip)) {
    PanelOfficerFrame::Open();
  } else if (kind == ReceiveGangGift) {
    OpenForMembers("panelMessages");
  } else if (kind == WeaponModify || kind == ComponentRefit) {
    ShowRefitCentre();
  } else if (kind == UseSpecifiedGoods) {
    PanelBaggageWindow::Open();
  } else if (kind == BuyFromGameStore) {
    UIManager::ShowPayStore(StoreTab::panelPayStore, false);
  } else if (kind == RefreshMission || kind == GainMissionAwardCount) {
    OpenPopup("panelDayMissions");
  } else if (kind == TrainTimes) {
    panelMilitaryTraining::Open();
  }
}

}  // namespace kx
