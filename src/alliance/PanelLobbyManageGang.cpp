/*
 * Runs the window of the role's own alliance. Its data is one record, _myGangData, renewed
 * whenever the lobby sends it, whether this window asked or another did; duty, leadership, member
 * list and leave button are derived from it. Edits of the notice, badge, join rule and anonymity
 * are written into that copy too, so the window is right before the next record comes. Leaving, or
 * a record that says the role is in no alliance, clears the membership and closes the window.
 */
#include "alliance/PanelLobbyManageGang.hpp"

#include "alliance/GangSceneManager.hpp"
#include "alliance/growth/PanelGangRewardChests.hpp"
#include "alliance/growth/PanelGangUpgradeInfo.hpp"
#include "alliance/manage/PanelChangeBadge.hpp"
#include "alliance/manage/PanelLobbyGangMember.hpp"
#include "alliance/manage/PanelLobbyGangPrivilege.hpp"
#include "alliance/manage/gang_options.hpp"
#include "alliance/membership.hpp"
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "alliance/widgets/panelLobbyGangDetail_myGroup.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/format.hpp"
#include "battlefield/news/PanelBattleRankInfo.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "config/alliance.hpp"
#include "diplomacy/PanelWarNewsDiplomacy.hpp"
#include "mail/PanelLobbyMailNew.hpp"
#include "protocol/lobby/social.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace lobby::protocol::gang;
using protocol::common::GangDuty;

COMPONENT(PanelLobbyManageGang) {
  Bind<&Self::_tabBtns, &Self::_panelLobbyGangDetail_myGroup, &Self::_gangMember, &Self::_gangPrivilegPanel,
       &Self::_actions, &Self::_baseBtn, &Self::_leaveLabel, &Self::_leftTime, &Self::OnLeaveGangClick,
       &Self::OnSetGangApplyClick, &Self::OnSetGangAnonymousClick, &Self::OnSendMailClick, &Self::OnRankClick,
       &Self::OnBaseClick, &Self::OnLevelClick, &Self::OnChestsClick, &Self::OnClose>(type);
}

void PanelLobbyManageGang::Open() {
  // A window that is already open is left as it is; Restore is what brings it back with a new
  // record.
  if (!IsOpened()) OpenPopup<PanelLobbyManageGang>();
}

void PanelLobbyManageGang::Restore() {
  const auto window = Instance();
  if (!window) return;
  window->RequestRecord(true);
  UIManager::RestorePopupPanel(&window->GetObject());
}

void PanelLobbyManageGang::Wake() {
  SocketWorker::AddProtListener<LobbySelfGangInfoRep>(this, &Self::OnLobbySelfGangInfoRep);
  // The window doesn't outlast a visit to the base.
  GangSceneManager::OnLeave.Add(this, &Self::OnClose);
  _tabBtns->onSelect.Add(this, &Self::OnToggleCatalog);
  _panelLobbyGangDetail_myGroup->OnClickWriteNotice = {this, &Self::OnChangeAfficheClick};
  _panelLobbyGangDetail_myGroup->OnClickmodificationGangInfo = {this, &Self::OnChangeBadgeClick};
  // OnBaseClick uses the manager without a check, so the button is shown only where there is one.
  _baseBtn->SetActive(static_cast<bool>(GangSceneManager::Instance()));
}

// The strip counts its tabs from 0, SelectType from MyGang; OnToggleCatalog adds the same offset
// back.
void PanelLobbyManageGang::InitTab(SelectType index) { _tabBtns->Select(index - MyGang); }

void PanelLobbyManageGang::OnToggleCatalog(int tab) {
  const int page = tab + MyGang;
  // The first two pages renew the record each time they are chosen, the privileges only if none
  // has come yet. Only the first masks the window while it waits.
  if (page == MyGang || page == GangMember || (page == Privilege && !_myGangData)) RequestRecord(page == MyGang);
}

void PanelLobbyManageGang::OnClose() { ClosePopup(this); }

// The record.

/// The listener takes the reply, refusals too.
void PanelLobbyManageGang::RequestRecord(bool isMasked) {
  Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {}, {.isMasked = isMasked, .isRepeated = true})
      .Always([](const GangRecord&) {});
}

void PanelLobbyManageGang::OnLobbySelfGangInfoRep(const GangRecord& record) {
  // Must precede the general check, as this code isn't 0 either. It also clears the stored
  // membership, while other errors merely close the window.
  if (record.retCode == NOT_IN_GANG) return OnLeft();
  if (record.retCode != 0) return OnClose();
  if (!record.myGang || _order.IsLate()) return;  // for another window, or from before the last one
  _myGangData = record;
  const Text& name = GameLobbyManager::RoleData.roleName;
  // The role is found in the list by its name. If it isn't there it counts as an ordinary member,
  // though leadership is still decided by leaderName.
  const auto* own = std::ranges::find(record.memberList, name, &LobbyGangMember::name);
  _isGangLead = record.leaderName == name;
  _myDuty = own == record.memberList.end() ? GangDuty::Member : own->duty.value;
  _gangMember->InitData({}, record);
  _gangPrivilegPanel->Init(_isGangLead, _myDuty);
  UpdateMyGangDetail();
}

// A negative countdown means that no disbanding is under way, while 0 still counts as one: for a
// chief -1 gives false, 0 and 3600 give true. Other members get false whatever the countdown.
bool PanelLobbyManageGang::IsDisbanding() const { return _isGangLead && _myGangData->disbandCountDown >= 0; }

void PanelLobbyManageGang::UpdateMyGangDetail() {
  _panelLobbyGangDetail_myGroup->SetData(*_myGangData);
  // Turned on only after a record is stored, because the handlers for leaving, settings and level
  // read _myGangData without a check.
  _actions->SetActive(true);
  _leaveLabel->SetText(Localization::Get(IsDisbanding() ? "GANG_CANCEL_LEAVE" : "GANG_LEAVE"));
  _leftTime->GetObject().SetActive(IsDisbanding());
  // Each record starts the display afresh. Without this, the countdown of a disbanding that was
  // called off would run on and close the window.
  Countdown::Stop(_leftTime);
  if (IsDisbanding()) Countdown::Start(_leftTime, _myGangData->disbandCountDown, {this, &Self::OnClose});
}

// Leaving.

void PanelLobbyManageGang::OnLeaveGangClick() {
  const std::string title = Localization::Get("GANG_LEAVE");
  const auto words = [&](const char* key) {
    return Format(Localization::Get(key), _myGangData->name.Verbatim(), PanelWarNewsDiplomacy::HostileDelay(false));
  };
  // The order of the cases matters. A chief with 5 members is only told that he can't leave, even
  // if a countdown runs. Alone with 3600 left he calls the disbanding off; alone with -1 he is
  // asked to confirm it. Everybody else confirms an ordinary departure.
  if (_isGangLead && _myGangData->memberCnt != 1) {
    UIManager::ShowMessageBox(
        {.title = title, .text = words("GANG_LEAVE_MESSAGE3"), .buttons = {Localization::Get("MESSAGEBOX_YES")}});
    RequestRecord(false);  // they may have left meanwhile
  } else if (IsDisbanding()) {
    Request<CancelDisbandGangReq>(this, {.gangId = _myGangData->id})
        .Then([this] { RequestRecord(true); })
        .Else(FollowGangRefusal);
  } else {
    UIManager::Confirm(words(_isGangLead ? "GANG_LEAVE_MESSAGE2" : "GANG_LEAVE_MESSAGE"),
                       {this, &Self::OnConfireLeaveGang}, title);
  }
}

void PanelLobbyManageGang::OnConfireLeaveGang() {
  using ls::protocol::gang::BattlefieldQuitGangReq;
  using ls::protocol::gang::BattlefieldQuitGangRes;
  // In a battle the battle's own message is used, and the field membership is dropped before the
  // shared clean-up in OnLeft. The ranks are refreshed last, when both have changed.
  if (GameUtils::IsInBattle()) {
    Request<BattlefieldQuitGangReq, BattlefieldQuitGangRes>(this, {}).Then([this](const BattlefieldQuitGangRes::Data&) {
      SetFieldGang(-1);
      OnLeft();
      if (const auto ranks = PanelBattleRankInfo::Instance()) ranks->UpdatePanel();
    });
  } else {
    // A chief belongs to the alliance until its time is over, as the role's figures tell right after this.
    Request<LobbyQuitGangReq, LobbyQuitGangRep>(this, {.gangId = _myGangData->id})
        .Then([this](const LobbyQuitGangRep::Data&) { OnLeft(); })
        .Else([this](int32_t) { RequestRecord(false); });  // others may have joined a chief who was alone
  }
  // Reported as the request goes out, whatever the answer: a chief's as dissolving, anyone else's
  // as quitting.
  _isGangLead ? Monitor::DissolveGang() : Monitor::QuitGang();
}

// Also reached without the player's doing, when a record says that he is no longer a member. The
// membership is cleared first, so that what follows finds the role without an alliance.
void PanelLobbyManageGang::OnLeft() {
  ClearRoleGang();
  if (GameLobbyManager::Instance()) GameLobbyManager::OnReturnBtnClick();
  OnClose();
}

// Settings.

/// A duty that isn't in the table has all rights.
static bool HasRight(const Map<int32_t, JobPrivilegeBean>& rights, int32_t duty, int32_t id) {
  const JobPrivilegeBean* job = rights.Find(duty);
  if (!job) return true;
  // A right may stand in any of the job's groups, and one open entry is enough. For id 3, an entry
  // with isOpen 1 allows it; isOpen 0 everywhere, or no entry at all, refuses it.
  return std::ranges::any_of(job->groupPrivilege, [id](const auto& entry) {
    const SinglePrivilegeBean* right = entry.second.usablePrivilege.Find(id);
    return right && right->isOpen == 1;
  });
}

/// Whoever may not is told before he writes.
void PanelLobbyManageGang::WriteIfAllowed(int32_t right, const char* refusal, void (Self::*write)()) {
  // The rights are asked for each time, as they can change while the window is open. The duty they
  // are compared with is that of the last record.
  Request<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(this, {})
      .Then([this, right, refusal, write](const LobbyGangPrivilegeRep::Data& reply) {
        if (HasRight(reply.jobPrivilege, _myDuty, right)) return (this->*write)();
        UIManager::ShowErrorMessage(Localization::Get(refusal));
      })
      .Else(FollowGangRefusal);
}

/// Another officer may have changed the setting since, and saving would bring the old one back.
void PanelLobbyManageGang::EditPresent(void (Self::*edit)()) {
  Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {}).Always([this, edit](const GangRecord& record) {
    if (record.retCode != 0) return;  // the listener takes that
    // Called directly, so that the edit starts from this record whether or not the listener has
    // had it yet. Handling it twice only sets the same values again.
    OnLobbySelfGangInfoRep(record);
    (this->*edit)();
  });
}

void PanelLobbyManageGang::OnChangeAfficheClick() {
  // The id that HasRight looks up among the rights of the player's duty.
  constexpr int32_t NOTICE = 3;
  WriteIfAllowed(NOTICE, "GANG_NOTICE_NO_RIGHT", &Self::EditNotice);
}

void PanelLobbyManageGang::ShowNotice() {
  // The box is kept because OnConfireChangeAffiche reads the text from it, and closes it after a
  // success.
  _messageBox = PanelGangMessageBox::AskForNotice(_myGangData->notice.Stored(), {this, &Self::OnConfireChangeAffiche});
  _messageBox->GetObject().Add<MembersOnly>();
}

void PanelLobbyManageGang::OnConfireChangeAffiche() {
  // Filtered before sending, and the same filtered text is stored and shown afterwards, so the
  // window matches what was sent.
  const std::string notice = ForbidenPhaseManager::ReplaceForbidenPhase(_messageBox->InputAffiche()->Text());
  Request<LobbyChangeAnnouncementReq, LobbyChangeAnnouncementRep>(this, {.announcement = notice})
      .Then([this, notice](const LobbyChangeAnnouncementRep::Data&) {
        _myGangData->notice = notice;
        _panelLobbyGangDetail_myGroup->SetNoticeData(notice);
        // The player may have closed the box before the answer came. After a refusal it stays open
        // with his text.
        if (_messageBox) _messageBox->OnClose();
      })
      .Else(FollowGangRefusal);
}

void PanelLobbyManageGang::ShowBadges() {
  OpenPopup<PanelChangeBadge>()->Init(_myGangData->level, _myGangData->gangFlagBean.gangIcon.Stored(),
                                      {this, &Self::BadgeChanged}, _myGangData->extraGangBadge);
}

void PanelLobbyManageGang::BadgeChanged(const std::string& name) {
  // Nothing is sent from here; the new icon is put into the held record and the details are drawn
  // again.
  _myGangData->gangFlagBean.gangIcon = name;
  _panelLobbyGangDetail_myGroup->SetData(*_myGangData);
}

void PanelLobbyManageGang::ShowJoinRule() {
  // Keeps the held record in step with the saved choice, so that the option window opens with it
  // next time.
  const auto store = [this](int32_t rule, int32_t level) {
    _myGangData->applyStrategy = rule;
    _myGangData->applyStrategyLevel = level;
  };
  OpenPopup<PanelGangApplyOption>({.isDimming = false})
      ->Init(_myGangData->applyStrategy, _myGangData->applyStrategyLevel, {this, store});
}

void PanelLobbyManageGang::OnSetGangAnonymousClick() {
  const auto store = [this](bool isAnonymous) { _myGangData->isSelfAnonymous = isAnonymous; };
  OpenPopup<PanelGangAnonymousOption>({.isDimming = false})->Init(_myGangData->isSelfAnonymous, {this, store});
}

// Other windows.

void PanelLobbyManageGang::OnSendMailClick() {
  // Checked in the same way as the notice, under another id.
  constexpr int32_t MAIL = 12;
  WriteIfAllowed(MAIL, "GANG_MAIL_NO_RIGHT", &Self::WriteMail);
}

void PanelLobbyManageGang::WriteMail() {
  PanelLobbyMailNew::Open()->SetData(lobby::protocol::social::LobbyMail::GangMail);
}
void PanelLobbyManageGang::OnRankClick() { OpenPopup<PanelTournamentGangScoreRankInfo>(); }
void PanelLobbyManageGang::OnChestsClick() { OpenPopup<PanelGangRewardChests>(); }

void PanelLobbyManageGang::OnLevelClick() {
  OpenPopup<PanelGangUpgradeInfo>()->Init(_myGangData->name, _myGangData->gangFlagBean.gangIcon.Stored());
}

// Clears away all popups, this window among them, so nothing covers the base. The loop ends only
// because each removal lowers PopupNum, and no member is touched after it.
void PanelLobbyManageGang::OnBaseClick() {
  while (UIManager::PopupNum() > 0) UIManager::RemovePopupPanel();
  GangSceneManager::Instance()->EnterGangScene();
}

// For all screens.

std::string PanelLobbyManageGang::GetDutyName(int32_t type) {
  // Listed in the order of the duties, with type - 1 as the index: 2 gives GANG_DEPUTYCHIEF. A new
  // duty needs its key at the matching place. Types outside the range give the untranslated
  // "ERROR".
  constexpr const char* KEYS[] = {"GANG_CHIEF", "GANG_DEPUTYCHIEF", "GANG_OFFICIAL", "GANG_ELITE",
                                  "GANG_NORMAL_MENBER"};
  return type >= GangDuty::Chief && type <= GangDuty::Member ? Localization::Get(KEYS[type - 1]) : "ERROR";
}

void PanelLobbyManageGang::UpdateScoreLevelView(const Ref<Object>& stars, int32_t scoreLevel, const std::string& name) {
  constexpr int STARS = 3;
  // Level 1 and below light no star; from 2 on the count runs from 1 to 3 and starts over. Level 2
  // lights 1, level 4 lights 3, and level 5 lights 1 again, with the icon of its own row.
  const int lit = scoreLevel <= 1 ? 0 : (scoreLevel - 2) % STARS + 1;
  const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGangBattlescoreLevel>().Get(scoreLevel);
  for (int i = 0; i < STARS; ++i) {
    // The children must be called by the given name plus 0, 1 and 2. One that is missing is
    // logged, and the others are still drawn.
    const auto star = GameUtils::GetChildComponent<SpriteWidget>(stars, name + std::to_string(i));
    if (!star) {
      Log::Error("there is no star {}{}", name, i);
      continue;
    }
    // Without a row or an icon the star keeps the sprite it has.
    if (row && !row->icon.IsEmpty()) star->SetSprite(row->icon.Stored());
    // An unlit star isn't hidden but tinted to a half-transparent black shape.
    star->SetColor(i < lit ? Color{1, 1, 1, 1} : Color{0, 0, 0, 0.5f});
  }
}

}  // namespace kx
