// What the buttons of a battle's screen do. Nearly all of them open a window.

#include "battlefield/actors/Actor.hpp"
#include "battlefield/areas/PanelQuiteBattle.hpp"
#include "battlefield/areas/leaving.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/Selector.hpp"
#include "battlefield/hud/NoticeStrip.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/hud/lists/PanelCityAndTroopList.hpp"
#include "battlefield/hud/marks/PanelMarkPoints.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/result/PanelBattlePrizePool.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "city/affairs/PanelInternalAffaris.hpp"
#include "city/affairs/country/PanelTroopLimit.hpp"
#include "city/affairs/leadership/PanelLeaderImprovement.hpp"
#include "lobby/PanelOptionAndOther.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "officer/staff/PanelOfficerFrame.hpp"
#include "resources/Localization.hpp"
#include "store/PanelExchangeGold.hpp"
#include "store/PanelGameStore.hpp"
#include "store/battle/PanelDailyRewardEntry.hpp"
#include "tech/PanelTechAndPolicy.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "tech/casting/panelpolicy.hpp"
#include "tech/research/PanelTechnology.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelCharacterHead) {
  Bind<&Self::_lbRank, &Self::_lbTroops, &Self::_lbLeadPoint, &Self::_lbVipLevel, &Self::_lbGold, &Self::_lbMoney,
       &Self::_lbDiamond, &Self::_lbCrystal, &Self::_crystalProcess, &Self::_avater, &Self::_spExpValue, &Self::_vip,
       &Self::_diamod, &Self::_btOfficer, &Self::_left, &Self::_topLeft, &Self::_right, &Self::_topRight,
       &Self::_backdrop, &Self::_bar, &Self::_missionPlace, &Self::_progressPlace, &Self::_scaleObjs,
       &Self::_selectBtnTween, &Self::_leftBtnTween, &Self::_topTween, &Self::_moreBtnBg, &Self::TeachBattleDeleteObjs,
       &Self::_boxInfo, &Self::_skipBtn, &Self::_leftBottom, &Self::_rewardEntry, &Self::_voteBtn, &Self::_notices,
       &Self::_versionNotcie, &Self::_battlePackageNotice, &Self::_objGiftRed, &Self::_objPolicyRed,
       &Self::_randomShopRedObj, &Self::_buildPad, &Self::_blueTechQipao, &Self::_bluePolicyQipao,
       &Self::_blueSaleActivityQipao, &Self::_blueTechTishi, &Self::_bluePolicyTishi, &Self::_blueSaleActivityTishi>(
      type);

  Bind<&Self::OnOptionClick, &Self::OnCharacterHeadClick, &Self::OnChatClick, &Self::OnVipClick, &Self::OnAccountClick,
       &Self::OnBtnPrizePoolShow, &Self::OnIntoBattleConfirm, &Self::OnAddDiamodClick, &Self::OnAddGoldClick,
       &Self::OnSelectAllTroopsClick, &Self::OnCityNavigateClick, &Self::OnTroopClick, &Self::OnCityClick,
       &Self::OnMapClick, &Self::OnGiftClick, &Self::OnSaleActivityClick, &Self::OnVersionNotcieClick,
       &Self::OnGiftNoticeClick, &Self::OnSavePosClick, &Self::OnSkipClick, &Self::OnPolicyClick, &Self::OnTechClick,
       &Self::ShowResourcePanel, &Self::ShowVotePanel, &Self::OnBtnTroopLimit, &Self::OnBtnBuildingLimit,
       &Self::OnBtnShopClick, &Self::ShowMapAndPos, &Self::OnProjectsClick>(type);
  type.Handler("OnStaffClick", &Self::OnOfficerClick);  // the menu around the button has an OnOfficerClick, too
}

// The role.
void PanelCharacterHead::OnCharacterHeadClick() { CharacterInfoManger::ShowOwnRole(""); }
void PanelCharacterHead::OnVipClick() { CharacterInfoManger::ShowOwnRole("Vip"); }
void PanelCharacterHead::OnAccountClick() { CharacterInfoManger::ShowOwnRole("Account"); }
void PanelCharacterHead::OnOfficerClick() { PanelOfficerFrame::Open(); }

// The windows of both limits wait for a server, which the tutorial doesn't have.
void PanelCharacterHead::OnBtnTroopLimit() {
  if (!GameLobbyManager::IsTeachBattle) OpenPopup<PanelTroopLimit>();
}

void PanelCharacterHead::OnBtnBuildingLimit() {
  if (!GameLobbyManager::IsTeachBattle) OpenPopup<PanelLeaderImprovement>();
}

void PanelCharacterHead::OnPolicyClick() {
  _policyPanel->ShowPanel();
  // The manager has to hear of the click before the hints are worked out again, because
  // FreshTechAndPolicyBlueTishi reads the manager's flags.
  TechAndPolicyManager::ClickedBattlePolicy();
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::OnTechClick() {
  // The callback gives the window a way to have the policy panel load its data again, as that
  // panel belongs to this screen.
  PanelTechAndPolicy::OpenUI(PanelTechAndPolicy::btTech, {this, [this] { _policyPanel->InitData(true); }});
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::OnProjectsClick() { PanelTechnology::Open(); }

// The map.
void PanelCharacterHead::OnCityNavigateClick() { TerrainCamera::Instance()->CityNavigate(); }
void PanelCharacterHead::OnMapClick() { SitutationManager::ShowPanel(); }
// The same call as in OnMapClick, so both buttons lead to one window.
void PanelCharacterHead::ShowVotePanel() { SitutationManager::ShowPanel(); }

void PanelCharacterHead::OnSelectAllTroopsClick() {
  const float unitsPerPixel = World::Current().Service<Screen>().UnitsPerPixel();
  // Dividing by units per pixel turns the bar's height into pixels: 120 units at 0.5 units per
  // pixel make 240.
  Selector::Instance()->SelectAllVisibleTroops(_bar->Box().height / unitsPerPixel);
  PanelActorHead::isSelectAll = true;
  // Own buildings don't count as troops, so a selection of nothing else still brings the message.
  const auto isOwn = [](const PickInfo& pick) { return pick.IsMy() && !Actor::IsBuildingTp(pick._armyType); };
  // Has to follow the selection above, whose result it reads. An empty selection brings the
  // message too, since none_of is true for an empty range.
  if (std::ranges::none_of(Selector::Instance()->Selections(), isOwn))
    UIManager::ShowErrorMessage(Localization::Get("HUD_SELECT_NOBODY"));
}

void PanelCharacterHead::OnTroopClick() {
  // Expects the list to exist already; unlike OnSavePosClick, it doesn't create its panel.
  PanelCityAndTroopList::Instance()->Show(PanelCityAndTroopList::MapObjListType::Troop);
}

void PanelCharacterHead::OnSavePosClick() {
  // The panel is created on the first tap and reused as long as it exists. Adding it must set
  // Instance, which the call below relies on.
  if (!PanelMarkPoints::Instance()) {
    UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelMarkPoints");
  }
  PanelMarkPoints::Instance()->Show();
}

void PanelCharacterHead::OnCityClick() {
  using Affairs = PanelInternalAffaris;
  // The state is saved per battlefield, so the window doesn't open with what was left in another
  // battle. Without an entry the pointer is null and a default state is passed.
  const auto* saved = Affairs::_gAutoSaveInfo.Find(GameLobbyManager::CurrentBattlefield());
  Affairs::OpenUI(curAffarisType, true, saved ? *saved : Affairs::AutoSaveInfo());
}

void PanelCharacterHead::ShowResourcePanel() {
  // Does nothing in the tutorial, whereas OnCityClick opens the same window there, too.
  if (!GameLobbyManager::IsTeachBattle) PanelInternalAffaris::OpenUI(PanelInternalAffaris::UIType::Country, false, {});
}

// Stores, gifts and events.
void PanelCharacterHead::OnAddDiamodClick() { UIManager::ShowPayStore(StoreTab::panelPayStore, false); }
void PanelCharacterHead::OnBtnShopClick() { UIManager::ShowPayStore(StoreTab::panelBaggage, false); }

void PanelCharacterHead::OnAddGoldClick() {
  // Both numbers passed in are ignored. The totals are read when the call comes, so the role's
  // money and the player's diamonds must be up to date by then.
  const auto onExchanged = [this](int32_t, int32_t) {
    ShowGoldAndDiamonds(GameLobbyManager::RoleData.money, PlayerManager::Instance()->MainPlayer()._diamond());
  };
  OpenPopup<PanelExchangeGold>({.panel = "panelExchangeGold", .isDimming = false})->Init({this, onExchanged});
}

void PanelCharacterHead::OnBtnPrizePoolShow() {
  if (!GameLobbyManager::IsInPersonalBattle()) OpenPopup<PanelBattlePrizePool>();
}

Ref<PanelEvents> PanelCharacterHead::OpenEvents() {
  const auto events = PanelEvents::Open();
  // ShareRedState finds the window through Instance and does nothing without one, so it has to
  // come after Open.
  ShareRedState();
  return events;
}

void PanelCharacterHead::OnGiftClick() {
  // While the sale bubble is up, the gift button leads straight to the sale page.
  // FreshTechAndPolicyBlueTishi keeps that bubble hidden while the version notice is active, and
  // then the window opens without a jump.
  if (_blueSaleActivityQipao->IsActiveSelf()) return OnSaleActivityClick();
  OpenEvents();
}

void PanelCharacterHead::OnVersionNotcieClick() {
  GameLobbyManager::CloseNotice();
  _notices->Remove(_versionNotcie);
  OpenEvents()->Jump(PanelEvents::Announcement);
  // The sale bubble gives way to the version notice, so it is worked out again once that notice is
  // off the strip.
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::OnGiftNoticeClick() {
  GameLobbyManager::CloseNotice();
  // More than a removal from the strip: it also cancels the call that would hide the notice later.
  HideGiftNotice();
  OpenEvents()->Jump(PanelEvents::BattlePackage);
}

void PanelCharacterHead::OnSaleActivityClick() {
  GameLobbyManager::CloseNotice();
  // The package notice is withdrawn here as well, although the window jumps to another page.
  HideGiftNotice();
  OpenEvents()->Jump(PanelEvents::SaleTechAndPolicy);
  TechAndPolicyManager::ClicedSaleActivity();
}

// The ways out.

void PanelCharacterHead::OnOptionClick(Ref<Object> button) { PanelOptionAndOther::Toggle(button); }

void PanelCharacterHead::OnSkipClick() {
  // The tutorial ends through its own manager, without the window that a real battle opens first.
  if (GameLobbyManager::IsTeachBattle) return TeachBattleManager::OnQuitBattle();
  OpenPopup<PanelQuiteBattle>({.isDimming = false});
}

void PanelCharacterHead::OnIntoBattleConfirm(int btIndex) {
  // Only the button with index 0 leaves the battle; any other answer sends nothing.
  if (btIndex == 0) SendLeaveBattle();
}

}  // namespace kx
