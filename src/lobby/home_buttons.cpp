// What the buttons of the home screen do. Nearly all of them open a window.

#include "account/official/OfficialManager.hpp"
#include "analytics/HelpManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/scenes/Logo.hpp"
#include "events/PanelEvents.hpp"
#include "events/ranks/PanelLobbyRank.hpp"
#include "friends/PanelFriends.hpp"
#include "lobby/LobbyLinks.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "lobby/PanelOptionNew.hpp"
#include "lobby/achievements/PanelAchievements.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "mail/PanelMessages.hpp"
#include "mail/history/PanelBattlefieldHistory.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "officer/staff/PanelOfficerFrame.hpp"
#include "pushes/PanelPushMessages.hpp"
#include "store/PanelExchangeGold.hpp"
#include "store/PanelGameStore.hpp"
#include "store/PanelGiftCode.hpp"
#include "store/baggage/PanelBaggageWindow.hpp"
#include "tech/GameLobbyPolicyManager.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {
namespace {

constexpr int32_t QUESTION = 150;

}  // namespace

COMPONENT(PanelGameLobby) {
  Bind<&Self::returnBtn, &Self::_mask, &Self::_center, &Self::_left, &Self::_reLogin, &Self::_lbRoleName,
       &Self::_lbLevel, &Self::_lbVipLevel, &Self::_lbExpCur, &Self::_levelIcon, &Self::_expSlider, &Self::_icon,
       &Self::_lbMoney, &Self::_lbGem, &Self::_lbRoleContribition, &Self::_lbCryStale, &Self::_cryStaleProcess,
       &Self::_hornor, &Self::_gangCall, &Self::_lbGangName, &Self::_homeBtns, &Self::_leftBtnGrid, &Self::_bindBtn,
       &Self::_sevenDayActive, &Self::_messageNotice, &Self::_redSevenDayTishi, &Self::_randomShopRedObj,
       &Self::_transFriends, &Self::_versionNotcie, &Self::_blueTechQipao, &Self::_bluePolicyQipao,
       &Self::_blueSaleActivityQipao, &Self::_blueTechTishi, &Self::_bluePolicyTishi, &Self::_blueSaleActivityTishi,
       &Self::_redTechTishi, &Self::_redPolicyTishi, &Self::_redSaleActivityTishi, &Self::_scaleObjs, &Self::minScale,
       &Self::maxScale>(type);

  // InitButtonMessage builds handler names from the names of objects, so renaming one of these
  // methods also means renaming its button. OnBtnAd, OnReLogin, OnBindCliced and OnSevenDayClicked
  // do not end in "Click" and cannot be reached by such a built name.
  Bind<&Self::OnHistoryClick, &Self::OnGiftCodeClick, &Self::OnTutorialClick, &Self::OnAddDiamodClick,
       &Self::OnAddMoneyClick, &Self::OnMissionClick, &Self::OnPolicyClick, &Self::OnOfficerClick, &Self::OnGiftClick,
       &Self::OnSaleActivityClick, &Self::OnBagClick, &Self::OnRoleInfoClick, &Self::OnAccountClick, &Self::OnVipClick,
       &Self::OnLobbyRankClick, &Self::OnAchievementClick, &Self::OnGangClick, &Self::OnTechClick,
       &Self::OnSettingClick, &Self::OnFAQClick, &Self::OnContactClick, &Self::OnFaceBookClick, &Self::OnOptionClick,
       &Self::OnTwitterClick, &Self::OnRewardClick, &Self::OnForumClick, &Self::OnMailClick, &Self::OnPushMessageClick,
       &Self::OnMessageNoticClick, &Self::OnFriendsClick, &Self::OnGameStoreClick, &Self::OnBtnAd, &Self::OnReLogin,
       &Self::OnVersionNotcieClick, &Self::OnBindCliced, &Self::OnSevenDayClicked>(type);
  // Registered under a name of its own, which differs from the method's.
  type.Handler("OnReturn", &Self::OnReturnLabbyBtnClick);
}

/// "1_btMission" calls OnMissionClick. A name without a handler does nothing.
void PanelGameLobby::InitButtonMessage() {
  // The length of "1_bt". The number must keep to one digit: "10_btMission" would be cut to
  // "tMission" and ask for "OntMissionClick".
  constexpr size_t PREFIX = 4;
  for (const auto& object : _homeBtns) {
    // On a check server the gift code button is hidden and gets no handler.
    if (GameLobbyManager::IsCheckServer && object->name.find("GiftCode") != std::string::npos) {
      object->SetActive(false);
    } else if (object->name.size() > PREFIX) {
      // The length test above lets substr start inside the name. A name of four characters or
      // fewer has nothing left to build a handler from and is passed over.
      object->Get<Button>()->onClick.Add("On" + object->name.substr(PREFIX) + "Click");
    }
  }
}

// The role.
void PanelGameLobby::OnRoleInfoClick(Ref<Object> button) {
  // One handler serves several objects of the role's display: the one with "roleMedals" in its
  // name leads to the medals page, any other opens the window without naming a page.
  CharacterInfoManger::ShowOwnRole(button->name.find("roleMedals") != std::string::npos ? "bt2Medal" : "");
}
// ShowOwnRole does nothing while a teaching battle is on, so this button and the VIP one have no
// effect then.
void PanelGameLobby::OnAccountClick() { CharacterInfoManger::ShowOwnRole("Account"); }
void PanelGameLobby::OnVipClick() { CharacterInfoManger::ShowOwnRole("Vip"); }
void PanelGameLobby::OnTutorialClick() { TeachBattleManager::Enter(); }
void PanelGameLobby::OnHistoryClick() { OpenPopup<PanelBattlefieldHistory>(); }
// Opened by the name of its panel, not by a type as its neighbours are.
void PanelGameLobby::OnMissionClick() { OpenPopup("panelDayMissions"); }
void PanelGameLobby::OnOfficerClick() { PanelOfficerFrame::Open(); }
void PanelGameLobby::OnBagClick() { PanelBaggageWindow::Open(); }
void PanelGameLobby::OnAchievementClick() { OpenPopup<PanelAchievements>(); }
void PanelGameLobby::OnLobbyRankClick() { OpenPopup<PanelLobbyRank>(); }

// The hints are updated after the window has been asked for, so they take in whatever opening it
// has changed.
void PanelGameLobby::OnTechClick() {
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btTech);
  ShowBlueHints();
}

void PanelGameLobby::OnPolicyClick() {
  // The red point goes out on the click itself, whatever the player then does in the window.
  ShowRedPoint("btPolicy", false);
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btPolicy);
  GameLobbyPolicyManager::OnClickPolicyBtn();
  // Comes last, after the policy manager has been told of the click, so that the hints follow its
  // new state.
  ShowBlueHints();
}

// Stores, gifts and events.
void PanelGameLobby::OnAddDiamodClick() { UIManager::ShowPayStore(StoreTab::panelPayStore, false); }
void PanelGameLobby::OnAddMoneyClick() {
  // The callback captures nothing, so UpdateRoleInfo has to stay callable without a panel object.
  // It ignores the two numbers it is given and updates the role's display as a whole.
  OpenPopup<PanelExchangeGold>({.panel = "panelExchangeGold", .isDimming = false})->Init([](int32_t, int32_t) {
    UpdateRoleInfo();
  });
}
void PanelGameLobby::OnGameStoreClick() { UIManager::ShowPayStore(StoreTab::panelBaggage, false); }
void PanelGameLobby::OnBtnAd() { UIManager::ShowPayStore(StoreTab::panelGiftStore, false); }
void PanelGameLobby::OnGiftCodeClick() { OpenPopup<PanelGiftCode>({.isDimming = false}); }
// Each handler here that opens PanelEvents also hands it _lobbyGiftRedState; a new way into that
// window has to do the same, or it opens without the lobby's red marks.
void PanelGameLobby::OnRewardClick() { PanelEvents::Open()->SetRedData(_lobbyGiftRedState); }

void PanelGameLobby::OnGiftClick() {
  // While the bubble of the sale is active, the gift button acts as the sale button and the window
  // opens on the sale's page. Otherwise it opens without a jump.
  if (_blueSaleActivityQipao->IsActiveSelf()) return OnSaleActivityClick();
  PanelEvents::Open()->SetRedData(_lobbyGiftRedState);
}

void PanelGameLobby::OnSaleActivityClick() {
  // The click is noted before the window opens, also when it came through the gift button.
  TechAndPolicyManager::ClicedSaleActivity();
  const auto events = PanelEvents::Open();
  events->SetRedData(_lobbyGiftRedState);
  // The jump comes after SetRedData, so the red state is in place before the page is turned.
  events->Jump(PanelEvents::SaleTechAndPolicy);
}

void PanelGameLobby::OnBindCliced() { OfficialManager::OpenMailRegister(OfficialUIType::LobbyBind); }
void PanelGameLobby::OnSevenDayClicked() { DeadlineMissionManager::OpenSevenDayActive(); }

// Messages.
void PanelGameLobby::OnMailClick() { PanelMessages::Open(); }
void PanelGameLobby::OnPushMessageClick() { OpenPopup<PanelPushMessages>(); }

// The notice is a shortcut to the push messages: it opens the mail window, turns to their tab and
// then puts out its own red point.
void PanelGameLobby::OnMessageNoticClick() {
  PanelMessages::Open()->SelectTab(PanelMessages::Tab::PushMsg);
  ShowRedPoint("messageNotice", false);
}

void PanelGameLobby::OnVersionNotcieClick() {
  // Following the notice also closes it, and that happens before the events window opens over the
  // lobby.
  GameLobbyManager::CloseNotice();
  PanelEvents::Open()->SetRedData(_lobbyGiftRedState);
}

void PanelGameLobby::OnFriendsClick() {
  // The same button opens and closes the friends. Toggle tells which of the two happened, and the
  // highlight follows that answer; OnPanelFriendsHide is passed along to put the highlight out
  // when the panel hides.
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
  // The help is shown first and the click is reported to the Monitor after it; OnContactClick
  // keeps the same order.
  HelpManager::ShowSingleFAQ(QUESTION);
  Monitor::ClickFAQ();
}

void PanelGameLobby::OnContactClick() {
  HelpManager::ShowContactUs();
  Monitor::ClickContact();
}

void PanelGameLobby::OnOptionClick(Ref<Object> button) { PanelOptionAndOther::Toggle(button); }

}  // namespace kx
