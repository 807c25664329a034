// What the buttons of the home screen do. Nearly all of them open a window.

#include "app/GameUtils.hpp"
#include "app/Logo.hpp"
#include "analytics/Monitor.hpp"
#include "account/OfficialManager.hpp"
#include "analytics/HelpManager.hpp"
#include "events/PanelEvents.hpp"
#include "lobby/CharacterInfoManger.hpp"
#include "lobby/LobbyLinks.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "lobby/PanelOptionNew.hpp"
#include "mail/PanelFriends.hpp"
#include "tech/GameLobbyPolicyManager.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/StoreTab.hpp"

namespace kx {
namespace {

constexpr int32_t QUESTION = 150;

void ShowOwnRole(const std::string& tab) {
  CharacterInfoManger::RequestCharacterInfo(GameLobbyManager::EnterBattleData.roleId, "", tab);
}

}  // namespace

COMPONENT(PanelGameLobby) {
  type.Field("returnBtn", &Self::returnBtn);
  type.Field("_mask", &Self::_mask);
  type.Field("_center", &Self::_center);
  type.Field("_left", &Self::_left);
  type.Field("_reLogin", &Self::_reLogin);
  type.Field("_lbRoleName", &Self::_lbRoleName);
  type.Field("_lbLevel", &Self::_lbLevel);
  type.Field("_lbVipLevel", &Self::_lbVipLevel);
  type.Field("_lbExpCur", &Self::_lbExpCur);
  type.Field("_levelIcon", &Self::_levelIcon);
  type.Field("_expSlider", &Self::_expSlider);
  type.Field("_icon", &Self::_icon);
  type.Field("_lbMoney", &Self::_lbMoney);
  type.Field("_lbGem", &Self::_lbGem);
  type.Field("_lbRoleContribition", &Self::_lbRoleContribition);
  type.Field("_lbCryStale", &Self::_lbCryStale);
  type.Field("_cryStaleProcess", &Self::_cryStaleProcess);
  type.Field("_hornor", &Self::_hornor);
  type.Field("_lbGangName", &Self::_lbGangName);
  type.Field("_homeBtns", &Self::_homeBtns);
  type.Field("_leftBtnGrid", &Self::_leftBtnGrid);
  type.Field("_bindBtn", &Self::_bindBtn);
  type.Field("_sevenDayActive", &Self::_sevenDayActive);
  type.Field("_messageNotice", &Self::_messageNotice);
  type.Field("_redSevenDayTishi", &Self::_redSevenDayTishi);
  type.Field("_randomShopRedObj", &Self::_randomShopRedObj);
  type.Field("_transFriends", &Self::_transFriends);
  type.Field("_versionNotcie", &Self::_versionNotcie);
  type.Field("_blueTechQipao", &Self::_blueTechQipao);
  type.Field("_bluePolicyQipao", &Self::_bluePolicyQipao);
  type.Field("_blueSaleActivityQipao", &Self::_blueSaleActivityQipao);
  type.Field("_blueTechTishi", &Self::_blueTechTishi);
  type.Field("_bluePolicyTishi", &Self::_bluePolicyTishi);
  type.Field("_blueSaleActivityTishi", &Self::_blueSaleActivityTishi);
  type.Field("_redTechTishi", &Self::_redTechTishi);
  type.Field("_redPolicyTishi", &Self::_redPolicyTishi);
  type.Field("_redSaleActivityTishi", &Self::_redSaleActivityTishi);
  type.Field("_scaleObjs", &Self::_scaleObjs);
  type.Field("minScale", &Self::minScale);
  type.Field("maxScale", &Self::maxScale);

  type.Handler("OnHistoryClick", &Self::OnHistoryClick);
  type.Handler("OnGiftCodeClick", &Self::OnGiftCodeClick);
  type.Handler("OnAddDiamodClick", &Self::OnAddDiamodClick);
  type.Handler("OnAddMoneyClick", &Self::OnAddMoneyClick);
  type.Handler("OnMissionClick", &Self::OnMissionClick);
  type.Handler("OnPolicyClick", &Self::OnPolicyClick);
  type.Handler("OnOfficerClick", &Self::OnOfficerClick);
  type.Handler("OnGiftClick", &Self::OnGiftClick);
  type.Handler("OnSaleActivityClick", &Self::OnSaleActivityClick);
  type.Handler("OnBagClick", &Self::OnBagClick);
  type.Handler("OnRoleInfoClick", &Self::OnRoleInfoClick);
  type.Handler("OnAccountClick", &Self::OnAccountClick);
  type.Handler("OnVipClick", &Self::OnVipClick);
  type.Handler("OnLobbyRankClick", &Self::OnLobbyRankClick);
  type.Handler("OnAchievementClick", &Self::OnAchievementClick);
  type.Handler("OnGangClick", &Self::OnGangClick);
  type.Handler("OnTechClick", &Self::OnTechClick);
  type.Handler("OnSettingClick", &Self::OnSettingClick);
  type.Handler("OnFAQClick", &Self::OnFAQClick);
  type.Handler("OnContactClick", &Self::OnContactClick);
  type.Handler("OnFaceBookClick", &Self::OnFaceBookClick);
  type.Handler("OnOptionClick", &Self::OnOptionClick);
  type.Handler("OnTwitterClick", &Self::OnTwitterClick);
  type.Handler("OnRewardClick", &Self::OnRewardClick);
  type.Handler("OnForumClick", &Self::OnForumClick);
  type.Handler("OnMailClick", &Self::OnMailClick);
  type.Handler("OnPushMessageClick", &Self::OnPushMessageClick);
  type.Handler("OnMessageNoticClick", &Self::OnMessageNoticClick);
  type.Handler("OnFriendsClick", &Self::OnFriendsClick);
  type.Handler("OnGameStoreClick", &Self::OnGameStoreClick);
  type.Handler("OnBtnAd", &Self::OnBtnAd);
  type.Handler("OnReLogin", &Self::OnReLogin);
  type.Handler("OnVersionNotcieClick", &Self::OnVersionNotcieClick);
  type.Handler("OnBindCliced", &Self::OnBindCliced);
  type.Handler("OnSevenDayClicked", &Self::OnSevenDayClicked);
  type.Handler("OnReturn", &Self::OnReturnLabbyBtnClick);
}

/// "1_btMission" calls OnMissionClick. A name without a handler does nothing.
void PanelGameLobby::InitButtonMessage() {
  constexpr size_t PREFIX = 4;
  for (const auto& object : _homeBtns) {
    if (GameLobbyManager::IsCheckServer && object->name.find("GiftCode") != std::string::npos) {
      object->SetActive(false);
    } else if (object->name.size() > PREFIX) {
      object->Get<Button>()->onClick.Add("On" + object->name.substr(PREFIX) + "Click");
    }
  }
}

// The role.
void PanelGameLobby::OnRoleInfoClick(Ref<Object> button) {
  ShowOwnRole(button->name.find("roleMedals") != std::string::npos ? "bt2Medal" : "");
}
void PanelGameLobby::OnAccountClick() { ShowOwnRole("Account"); }
void PanelGameLobby::OnVipClick() { ShowOwnRole("Vip"); }
void PanelGameLobby::OnHistoryClick() { OpenPopup("panelBattlefieldHistory"); }
void PanelGameLobby::OnMissionClick() { OpenPopup("panelDayMissions"); }
void PanelGameLobby::OnOfficerClick() { OpenPopup("PanelOfficer"); }
void PanelGameLobby::OnBagClick() { OpenPopup("panelBaggage"); }
void PanelGameLobby::OnAchievementClick() { OpenPopup("panelAchievements"); }
void PanelGameLobby::OnLobbyRankClick() { OpenPopup("PanelLobbyRank"); }

void PanelGameLobby::OnTechClick() {
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btTech);
  ShowBlueHints();
}

void PanelGameLobby::OnPolicyClick() {
  ShowRedPoint("btPolicy", false);
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btPolicy);
  GameLobbyPolicyManager::OnClickPolicyBtn();
  ShowBlueHints();
}

// Stores, gifts and events.
void PanelGameLobby::OnAddDiamodClick() { UIManager::ShowPayStore(StoreTab::panelPayStore, false); }
void PanelGameLobby::OnAddMoneyClick() { OpenPopup("panelExchangeGold", false); }
void PanelGameLobby::OnGameStoreClick() { UIManager::ShowPayStore(StoreTab::panelBaggage, false); }
void PanelGameLobby::OnBtnAd() { UIManager::ShowPayStore(StoreTab::panelGiftStore, false); }
void PanelGameLobby::OnGiftCodeClick() { OpenPopup("panelGiftCode", false); }
void PanelGameLobby::OnRewardClick() { PanelEvents::Show(_lobbyGiftRedState); }

void PanelGameLobby::OnGiftClick() {
  if (_blueSaleActivityQipao->IsActiveSelf()) return OnSaleActivityClick();
  PanelEvents::Show(_lobbyGiftRedState);
}

void PanelGameLobby::OnSaleActivityClick() {
  TechAndPolicyManager::ClicedSaleActivity();
  PanelEvents::Show(_lobbyGiftRedState, PanelEvents::SaleTechAndPolicy);
}

void PanelGameLobby::OnBindCliced() { OfficialManager::OpenMailRegister(); }
void PanelGameLobby::OnSevenDayClicked() { DeadlineMissionManager::OpenSevenDayActive(); }

// Messages.
void PanelGameLobby::OnMailClick() { OpenPopup("panelMessages"); }
void PanelGameLobby::OnPushMessageClick() { OpenPopup("panelPushMessages"); }

void PanelGameLobby::OnMessageNoticClick() {
  constexpr int PUSH_MSG = 0;  // the tab
  if (const auto messages = OpenPopup("panelMessages")) messages->Send("SelectTab", {{}, PUSH_MSG});
  ShowRedPoint("messageNotice", false);
}

void PanelGameLobby::OnVersionNotcieClick() {
  GameLobbyManager::CloseNotice();
  PanelEvents::Show(_lobbyGiftRedState);
}

void PanelGameLobby::OnFriendsClick() {
  const bool isShown = PanelFriends::Toggle({this, &Self::OnPanelFriendsHide});
  GameUtils::SetActive(_transFriends->Find("highlight"), isShown);
}
void PanelGameLobby::OnPanelFriendsHide() { GameUtils::SetActive(_transFriends->Find("highlight"), false); }

// Help, the web, and what is about the program.
void PanelGameLobby::OnSettingClick() { OpenPopup<PanelOptionNew>({.panel = "panelOptionNew"}); }
void PanelGameLobby::OnForumClick() { LobbyLinks::OpenForum(); }
void PanelGameLobby::OnTwitterClick() { LobbyLinks::OpenTwitter(); }
void PanelGameLobby::OnFaceBookClick(Ref<Object>) { LobbyLinks::OpenSocialPage(*this); }
void PanelGameLobby::OnReLogin() { Logo::Reload(); }

void PanelGameLobby::OnFAQClick() {
  HelpManager::ShowSingleFAQ(QUESTION);
  Monitor::ClickFAQ();
}

void PanelGameLobby::OnContactClick() {
  HelpManager::ShowContactUs();
  Monitor::ClickContact();
}

void PanelGameLobby::OnOptionClick(Ref<Object> button) {
  if (!_optionPanel) {
    const auto panel = UIManager::AddFlatPanel(UIManager::Instance()->_anchorRight, "Panels", "panelOptionAndOther");
    _optionPanel = panel->GetOrAdd<PanelOptionAndOther>();
  }
  _optionPanel->ShowPanel(button);
}

}  // namespace kx
