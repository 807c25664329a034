/*
 * Runs the home screen of the lobby: the role's figures, the marks of what is new, and what makes
 * way when battles or the alliance scene take the middle. `Wake` subscribes to the managers and
 * `Start` sends the first requests, so the replies find their listeners. Most handlers end in a
 * few methods that redraw from shared state: `ShowRole` from `RoleData`, `ShowGiftRed` from
 * `_lobbyGiftRedState`, `ShowBlueHints` and `ShowSevenDays` from the flags of their managers.
 * Static methods let other screens reach the home screen, and do nothing while there is none.
 */
#include "lobby/PanelGameLobby.hpp"

#include <algorithm>

#include "account/official/OfficialManager.hpp"
#include "alliance/GangSceneManager.hpp"
#include "alliance/PanelJoinGangMessageBox.hpp"
#include "alliance/PanelLobbyManageGang.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Preference.hpp"
#include "app/session/LobbyBattles.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/role.hpp"
#include "events/PanelEvents.hpp"
#include "events/SeenMarks.hpp"
#include "lobby/LobbyLinks.hpp"
#include "lobby/role/RoleSync.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "protocol/lobby/common.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "resources/client_settings.hpp"
#include "tech/GameLobbyPolicyManager.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using lobby::protocol::common::RemindKey;
using lobby::protocol::login::LobbyRedSignReq;

/// The buttons that a key of the lobby's red points lights.
constexpr std::pair<int32_t, const char*> RED_POINTS[] = {
    {RemindKey::Achievement, "btMore"},   {RemindKey::Bag, "btBag"},       {RemindKey::MissionReward, "btMission"},
    {RemindKey::DailyReward, "btReward"}, {RemindKey::Tech, "btTech"},     {RemindKey::BindAccount, "Account"},
    {RemindKey::LikePage, "FaceBook"},    {RemindKey::Policy, "btPolicy"}, {RemindKey::MessageNotice, "messageNotice"}};

// Accepts a null object, which counts as not shown.
bool IsShown(const Ref<Object>& object) { return object && object->IsActiveSelf(); }

/// The place of an icon in the left column, which begins its name. The column is sorted by names.
std::string OrderOf(std::string_view icon) {
  // Counts from 1. With the setting "bund,sevendays" the first icon gets "1" and the second "2";
  // an icon that the setting leaves out gets "2" as well.
  const auto order = Split(ClientSetting("eLimitActivityIconOrdr").value_or(""), ",");
  const auto found = std::find(order.begin(), order.end(), icon);
  return std::to_string(found == order.end() ? 2 : found - order.begin() + 1);
}

}  // namespace

void PanelGameLobby::Wake() {
  // Set before any reply comes. `OnRecvLobbyRedStateChange` only adds pages that are not there
  // yet, so this value for the gift store stands.
  _lobbyGiftRedState.Set(PanelEvents::GiftStore, !SeenMarks::GetAllLobbyGiftReaded());
  returnBtn->SetActive(false);
  InitButtonMessage();
  UIManager::SetDepth(&GetObject(), PanelDepths::DP_LOBBY_GAME_MAIN);

  RoleSync::Instance()->OnSynced.Add(this, &Self::OnLobbySynRoleInfoRep);
  SocketWorker::AddProtListener<LobbyRedSignRes>(this, &Self::OnRecvLobbyRedStateChange);
  SocketWorker::AddProtListener<lobby::protocol::battle::LobbyVersionNoticeRes>(this, &Self::OnLobbyVersionNoticeRes);
  SocketWorker::AddProtListener<PhoneBindRep>(this, &Self::OnLobbyBind);
  GameLobbyManager::OnRemindMapChange.Add(this, &Self::OnRemindMapChange);
  GameLobbyManager::OnVersionNotice.Add(this, &Self::ShowVersionNotcie);
  GameLobbyManager::OnNewAnnouncement.Add(this, &Self::OnNewAnnouncement);
  GameLobbyManager::OnChangeRoleName.Add(this, &Self::ShowRole);
  LobbyBattles::OnEnterSelectBattle.Add(this, &Self::OnEnterSelectBattle);
  LobbyBattles::OnLeaveSelectBattle.Add(this, &Self::OnLeaveSelectBattle);
  LobbyBattles::OnReturn.Add(this, &Self::OnReturn);
  GangSceneManager::OnEnter.Add(this, &Self::OnEnterGangScene);
  GangSceneManager::OnLeave.Add(this, &Self::OnLeaveGangScene);
  GameLobbyPolicyManager::OnPolicyUnLock.Add(this, &Self::OnPolicyUnLock);
  TechAndPolicyManager::SaleOrFreeChangeFunc.Add(this, &Self::ShowBlueHints);
  DeadlineMissionManager::UpdateFunc.Add(this, &Self::OnDeadlineMissionUpdate);
  CommonInfoManager::RandomShopRedFresh.Add(this, &Self::FreshRandomShopRed);
  OfficialManager::OnRegister.Add(this, &Self::RecvRegister);
  OfficialManager::OnBindState.Add(this, &Self::OnBindState);

  InitScreen(UIManager::IsMinScreen());
  // The parent is switched, so that what surrounds the number goes with it.
  GameUtils::SetActive(_lbVipLevel->GetObject().Parent(), !GameLobbyManager::IsHideVip());
  // The old name stays behind the prefix, so a search for a part of it, as in `ShowRedPoint`,
  // still matches. "bund" in first place turns a name X into "1_X".
  _bindBtn->name = OrderOf("bund") + "_" + _bindBtn->name;
  _sevenDayActive->name = OrderOf("sevendays") + "_" + _sevenDayActive->name;
  _bindBtn->SetActive(OfficialManager::CanBindMail());
  // Comes after the renaming and the switching of `_bindBtn`, because it repositions the column,
  // which is sorted by names.
  ShowSevenDays();
  FreshRandomShopRed();
}

void PanelGameLobby::Start() {
  Open("panelFlatChat", _left);
  ShowRole();
  ShowGiftRed();
  // Asked for here, when `Wake` has set the listener and the gift store's own state.
  Request<LobbyRedSignReq, LobbyRedSignRes>(this, {}, {.isMasked = false, .isRepeated = true});
  TechAndPolicyManager::InitSale();
}

/// Fingers need larger things there.
void PanelGameLobby::InitScreen(bool isMin) {
  for (const auto& object : _scaleObjs) object->SetScale(Vec3{1, 1, 1} * (isMin ? minScale : maxScale));
}

// The role.

void PanelGameLobby::UpdateRoleInfo() {
  if (const auto home = Instance()) home->ShowRole();
}

// Redraws everything from `RoleData`, so whoever changes that data calls this afterwards and need
// not know which label shows it.
void PanelGameLobby::ShowRole() {
  _reLogin->SetActive(false);
  const GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  _lbRoleName->SetText(role.roleName.Verbatim());
  _lbVipLevel->SetText(std::to_string(role.vipLevel));
  _lbLevel->SetText(std::to_string(role.level));
  if (const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>().Get(role.level)) {
    _levelIcon->SetSprite(level->icon.Stored());
  } else {
    // Without a row for the level the old icon stays, and the other figures are still drawn.
    Log::Error("Error Level data");
  }
  _lbExpCur->SetText(Format("{0}/{1}", role.curXp, role.maxXp));
  _expSlider->SetValue(ShareOf(role.curXp, role.maxXp));

  _lbMoney->SetText(UIManager::ChangeNumToFormatText(role.money));
  _lbGem->SetText(UIManager::ChangeNumToFormatText(role.gem));
  _lbRoleContribition->SetText(UIManager::ChangeNumToFormatText(role.contribution));
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, role.headId.Stored()));
  ShowRedPoint("btAchievement", role.canReceiveAchievement);
  _hornor->UpdateView(role.honorInfo, GameLobbyManager::ActiveMedalId, true);

  const float crystals = ShareOf(role.crystal, role.maxCrystal);
  _lbCryStale->SetText(std::to_string(role.crystal));
  // Another colour marks a full store: 50 of 50 gives a share of 1, while 49 of 50 stays white.
  _lbCryStale->SetColor(crystals == 1 ? Color{0, 0.8f, 0.8f, 1} : Color{1, 1, 1, 1});
  _cryStaleProcess->SetValue(crystals);

  // An id of 0 or below means no alliance; the call to join one is shown only then.
  _gangCall->SetActive(role.gangId <= 0);
  PanelJoinGangMessageBox::CalmPrompt(_lbGangName);
}

void PanelGameLobby::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply, int64_t oldGang) {
  // Cleared before the check for failure. Otherwise a failed reply would leave the wish standing,
  // and some later sync would open the panel unasked.
  const bool wantsGang = std::exchange(_fromLobbyReq, false);
  if (reply.retCode != 0) return;
  GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  role.battleScoreLevel = reply.honorInfoBean.BattleScoreLevel();
  Monitor::SetRoleRongYuLevel(role.battleScoreLevel);
  Monitor::SetGangZhanJiLevel(reply.honorInfoBean.gangFlagBean.scoreLevel);
  // After the role's data has been updated.
  ShowRole();

  constexpr int32_t GANG_CHANGED = 1;
  // With no change of alliance, a tap on its button is now answered by the panel. A change goes to
  // the other branch, where the message leads on.
  if (reply.state != GANG_CHANGED) {
    if (wantsGang) ShowGangPanel();
  } else if ((oldGang > 0) != (reply.gangId > 0)) {
    TellOfGang(reply.gangId > 0);
  }
  Monitor::UpdateAccount(false);
}

void PanelGameLobby::TellOfGang(bool hasJoined) {
  UIManager::ShowMessageBox({.title = Localization::Get("MsgBox_OnNotifyBattlefieldClose_Title"),
                             .text = Localization::Get(hasJoined ? "100116" : "100171"),
                             .buttons = {Localization::Get("MESSAGEBOX_YES")},
                             .showClose = true},
                            {this, [this, hasJoined](int) {
                               if (hasJoined) return ShowGangPanel();
                               // Whoever has left an alliance must not stay in its scene. There is
                               // no instance when he was not in it.
                               if (const auto base = GangSceneManager::Instance()) base->LeaveGangScene();
                             }});
}

// Does not open the panel itself. It notes the wish and asks for the role, and
// `OnLobbySynRoleInfoRep` opens the panel when the alliance is known to be current.
void PanelGameLobby::OnGang() {
  const auto home = Instance();
  if (!home) return;
  home->_fromLobbyReq = true;
  GameLobbyManager::RequestSynRoleInfo();
}

void PanelGameLobby::ShowGangPanel() {
  const bool joins = GameLobbyManager::EnterBattleData.gangId <= 0 || PanelLobbyManageGang::IsOpened();
  joins ? PanelJoinGangMessageBox::Open() : PanelLobbyManageGang::Open();
}

// What is new.

void PanelGameLobby::ShowNewRedTip(std::string_view type, bool isShow) {
  if (const auto home = Instance()) home->ShowRedPoint(type, isShow);
}

// Finds the first button whose name contains `type`, so a type must not be part of another
// button's name. A type without a button lights nothing.
void PanelGameLobby::ShowRedPoint(std::string_view type, bool isShow) {
  const auto button =
      std::ranges::find_if(_homeBtns, [&](auto& each) { return each->name.find(type) != std::string::npos; });
  // This mark is an object of its own and needs no button.
  if (type == "messageNotice") {
    _messageNotice->SetActive(isShow);
  } else if (button != _homeBtns.end() && type == "FaceBook") {
    LobbyLinks::ShowFaceBookLike(*button, isShow);
  } else if (button != _homeBtns.end()) {
    // Lights the button's "pad" child. A button without one is itself the mark and is shown or
    // hidden whole.
    const auto point = (*button)->Find("pad");
    (point ? point : *button)->SetActive(isShow);
  }
  // Whole buttons may have come or gone above, so the column closes its gaps.
  _leftBtnGrid->Reposition();
}

void PanelGameLobby::OnRemindMapChange(const RemindMap& map) {
  for (const auto& [key, button] : RED_POINTS) {
    // A key that is missing from the map leaves its button as it was.
    if (const bool* isOn = map.Find(key)) ShowRedPoint(button, *isOn);
  }
  const auto isOn = [&](int32_t key) { return RemindKey::IsOn(map, key); };
  // Two keys share one mark, so it is worked out from both when either is in the map: with `Gang`
  // off and `GangApproval` on it is lit.
  if (map.Contains(RemindKey::Gang) || map.Contains(RemindKey::GangApproval)) {
    ShowRedPoint("btGang", isOn(RemindKey::Gang) || isOn(RemindKey::GangApproval));
  }
  if (map.Contains(RemindKey::Officer)) {
    // New officers known to the manager keep the mark lit even when the lobby's key is off.
    ShowRedPoint("btOfficer", isOn(RemindKey::Officer) || GameLobbyOfficerManager::HaveNewOfficer());
  }
  ShowRedPoint("Mail", isOn(RemindKey::Mail) || isOn(RemindKey::BattleHistory) || isOn(RemindKey::Push));
  ShowSevenDays();
  // Comes last, since a blue point depends on whether the red one beside it was just switched on.
  ShowBlueHints();
}

void PanelGameLobby::OnRecvLobbyRedStateChange(const LobbyRedSignRes::Data& reply) {
  for (const auto& [key, isOn] : reply.sign) {
    const int32_t page = PanelEvents::GetTabTypeByKey(key);
    // The first state of a page stands. If a new announcement has set its page to true, a sign of
    // false leaves it true; `RefreshGiftRedUI` is the way to overwrite it.
    if (!_lobbyGiftRedState.Contains(page)) _lobbyGiftRedState.Add(page, isOn);
  }
  ShowGiftRed();
}

void PanelGameLobby::OnLobbyVersionNoticeRes(const PanelEvents::Notices& notices) {
  if (PanelEvents::HasUnseen(notices)) OnNewAnnouncement();
}

void PanelGameLobby::OnNewAnnouncement() { RefreshGiftRedUI(PanelEvents::Announcement, true); }

// Other screens set the state of a page here. Unlike the lobby's signs, it replaces what was
// known.
void PanelGameLobby::RefreshGiftRedUI(int32_t type, bool state) {
  const auto home = Instance();
  if (!home) return;
  home->_lobbyGiftRedState.Set(type, state);
  home->ShowGiftRed();
}

void PanelGameLobby::RefreshGiftRedUI() {
  if (const auto home = Instance()) home->ShowGiftRed();
}

void PanelGameLobby::ShowGiftRed() {
  // One page that is on is enough, and so is a reward waiting in the timed missions, which has no
  // page in the map.
  const bool isAny = std::ranges::any_of(_lobbyGiftRedState, [](auto& page) { return page.second; });
  ShowRedPoint("btGift", isAny || DeadlineMissionManager::lobbyActiveCanGetReward);
  // The events window shows the same states on its own pages, so it is kept in step while it
  // exists.
  if (const auto events = PanelEvents::Instance()) events->SetRedData(_lobbyGiftRedState);
  ShowBlueHints();
  ShowSevenDays();
}

// Must be called after each change to the flags, the red points or the version notice, as it reads
// them all and keeps nothing.
void PanelGameLobby::ShowBlueHints() {
  const struct {
    bool isOn;
    bool hasBubble;
    Ref<Object> bubble, point, red;
  } hints[] = {{TechAndPolicyManager::blueFreeTech, true, _blueTechQipao, _blueTechTishi, _redTechTishi},
               {TechAndPolicyManager::blueFreePolicy, true, _bluePolicyQipao, _bluePolicyTishi, _redPolicyTishi},
               // The notice takes its place.
               {TechAndPolicyManager::blueSaleActivity, !_versionNotcie->IsActiveSelf(), _blueSaleActivityQipao,
                _blueSaleActivityTishi, _redSaleActivityTishi}};
  for (const auto& hint : hints) {
    hint.bubble->SetActive(hint.isOn && hint.hasBubble);
    // Red goes before blue. With free tech and a red point there, the bubble shows but the blue
    // point stays off. A row without a red object keeps its blue point.
    hint.point->SetActive(hint.isOn && !IsShown(hint.red));
  }
}

void PanelGameLobby::ShowSevenDays() {
  _sevenDayActive->SetActive(DeadlineMissionManager::GetHasSevendayActive());
  _redSevenDayTishi->SetActive(DeadlineMissionManager::sevenDayCanGet);
  // The icon may have appeared or gone, which shifts those below it.
  _leftBtnGrid->Reposition();
}

void PanelGameLobby::OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t) {
  // `ShowGiftRed` also redraws the seven days, so this type needs no second call.
  if (type == DeadlineMissionMsgType::UpdateRed) ShowGiftRed();
  if (type == DeadlineMissionMsgType::UpdateSevenIcon || type == DeadlineMissionMsgType::UpdateSevenDayRed)
    ShowSevenDays();
}

void PanelGameLobby::FreshRandomShopRed() { _randomShopRedObj->SetActive(CommonInfoManager::GetRandomShopRedState()); }

// An empty text takes the notice away.
void PanelGameLobby::ShowVersionNotcie(const std::string& text) {
  _versionNotcie->SetActive(!text.empty());
  // Shows the part before the first "|": "Noon|5" gives "Noon". Without a "|" the search gives
  // `npos` and the whole text is shown.
  _versionNotcie->Below<Label>(true)->SetText(text.substr(0, text.find('|')));
  // The sale's bubble gives way to the notice, so it is set again once the notice has changed.
  ShowBlueHints();
}

void PanelGameLobby::OnLobbyBind(const PhoneBindRep::Data& reply) {
  if (reply.errorCode == 0) RecvRegister();
}

void PanelGameLobby::OnBindState() {
  // Acts only when nothing is left to bind; otherwise the button stays.
  if (!OfficialManager::CanBindMail()) RecvRegister();
}

// All ways of binding an account end here: the reply about the phone, the registration and the
// state of the mail.
void PanelGameLobby::RecvRegister() {
  _bindBtn->SetActive(false);
  _leftBtnGrid->Reposition();
}

// Gives the bounds of the left column in the coordinates of `space`, or nothing when there is no
// home screen.
std::optional<Rect> PanelGameLobby::LeftButtonsFrom(const Object& space) {
  const auto home = Instance();
  return home ? BoundsOf(home->_leftBtnGrid->GetObject(), space, false) : std::nullopt;
}

// What else can take the middle of the screen.

/// The list of battles has its own way back.
void PanelGameLobby::OnEnterSelectBattle() {
  returnBtn->SetActive(false);
  _mask->SetActive(true);
  _center->SetActive(false);
}

// Leaves the return button alone; `OnReturn` sets it, as only there is it known whether the player
// is back in the alliance scene.
void PanelGameLobby::OnLeaveSelectBattle() {
  _mask->SetActive(false);
  _center->SetActive(true);
}

void PanelGameLobby::OnEnterGangScene() { returnBtn->SetActive(true); }
void PanelGameLobby::OnLeaveGangScene() { returnBtn->SetActive(false); }

// `LobbyBattles` decides what going back means; this screen only follows its events.
void PanelGameLobby::OnReturnLabbyBtnClick() { LobbyBattles::OnReturnBtnClick(); }
// Back from the battles into the alliance scene the button is needed again, since
// `OnEnterSelectBattle` hid it; on the home screen it stays hidden.
void PanelGameLobby::OnReturn(bool isInGangScene) { returnBtn->SetActive(isInGangScene); }

}  // namespace kx
