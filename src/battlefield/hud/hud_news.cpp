// The red points, hints and notices of a battle's screen.

#include <algorithm>

#include "app/device/AudioManager.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/hud/NoticeStrip.hpp"
#include "battlefield/hud/PanelCharacterHead.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "protocol/lobby/battle.hpp"
#include "protocol/ls/battlefield.hpp"
#include "protocol/ls/login.hpp"
#include "resources/Localization.hpp"
#include "tech/TechAndPolicyManager.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/RedPoint.hpp"

namespace kx {

using lobby::protocol::common::RemindKey;

namespace {

/// As far as its centre is in view.
bool LiesInRuins(int32_t territory) {
  return std::ranges::any_of(ActorManager::Instance()->Actors(), [territory](const auto& entry) {
    const Actor& centre = *entry.second;
    // One actor has to meet all three conditions, so a ruined building that isn't the centre
    // doesn't count. If no centre of the territory is among the actors the answer is false, and
    // TellTaken uses the ordinary message.
    return centre.IsCenterBuilding() && centre.Attr().belong == territory && centre.HasState(MapObjState::RUIN);
  });
}

}  // namespace

template <class Reply>
void PanelCharacterHead::OnRedSignRes(const Reply& reply) {
  // Serves the replies of both servers. Only the pages named in a reply are overwritten, so what
  // the other server reported stays in the common map.
  for (const auto& [key, isOn] : reply.sign) _logicGiftRedState.Set(PanelEvents::GetTabTypeByKey(key), isOn);
  RefreshGiftRedUI();
  ShareRedState();
}

template <class Reply>
void PanelCharacterHead::OnLobbyVersionNoticeRes(const Reply& reply) {
  if (PanelEvents::HasUnseen(reply)) OnNewAnnouncement();
  ShareRedState();
}

/// Who comes into a battle gets his first territory without a fight.
void PanelCharacterHead::OnTerritoryChanged(const client::protocol::TerritoryChanged::Data& change) {
  const auto players = PlayerManager::Instance();
  // A change between two ids that are both the player's own is not a capture.
  const bool isTaken = Actor::IsMyId(change.newOwnerId) && !Actor::IsMyId(change.oldOwnerId);
  // A capital that is still missing is what marks the first territory.
  if (!isTaken || !players || !players->GetCapitalCityAttr()) return;
  if (const auto* about = TerrainDatabase::SubAreaDis().terDepictInfo.Find(change.id))
    Run(TellTaken(change.id, about->name));
}

/// Not over a window, which would hide what the player is told to tap, nor over the loading screen.
Task PanelCharacterHead::TellTaken(int32_t territory, std::string place) {
  constexpr float UNTIL_IN_VIEW = 0.5f;  // with its new owner a centre comes as another object
  // `place` is a parameter by value, so the coroutine holds its own copy through the waits; a
  // reference into the table's row would depend on that row staying put.
  co_await Seconds(UNTIL_IN_VIEW);
  // Both conditions must hold at the same moment, and there is no time limit: the news waits as
  // long as a window stays open.
  co_await Until([] { return !UIManager::Popuping() && !World::Current().First<PanelStartGame>(); });
  // Looked up only after the waits, so that the text fits the state of the centre at the time of
  // telling.
  const char* news = LiesInRuins(territory) ? "PUSH_STILL_IN_RUINS" : "Panelcapture_Taken";
  UIManager::ShowErrorMessage(Format(Localization::Get(news), place), true);
  AudioManager::Play("action_success");
}

void PanelCharacterHead::AskForNews() {
  using namespace ls::protocol::battlefield;
  using lobby::protocol::battle::LobbyVersionNoticeRes;
  using lobby::protocol::login::LobbyRedSignRes;
  using ls::protocol::login::LogicRedSignRes;
  SocketWorker::AddProtListener<NotifyCanDeclareWin>(this, &Self::OnVoteNews<NotifyCanDeclareWin::Data>);
  SocketWorker::AddProtListener<CheckMyVoteBoxStateRep>(this, &Self::OnVoteNews<CheckMyVoteBoxStateRep::Data>);
  SocketWorker::AddProtListener<DeclareWinVoteRep>(this, &Self::OnVoteNews<DeclareWinVoteRep::Data>);
  SocketWorker::AddProtListener<lobby::protocol::common::LobbySynPoolRep>(this, &Self::OnSynPoolRep);
  SocketWorker::AddProtListener<LogicRedSignRes>(this, &Self::OnRedSignRes<LogicRedSignRes::Data>);
  SocketWorker::AddProtListener<LobbyRedSignRes>(this, &Self::OnRedSignRes<LobbyRedSignRes::Data>);
  SocketWorker::AddProtListener<LobbyVersionNoticeRes>(this,
                                                       &Self::OnLobbyVersionNoticeRes<LobbyVersionNoticeRes::Data>);
  SocketWorker::AddProtListener<client::protocol::TerritoryChanged>(this, &Self::OnTerritoryChanged);
  GameLobbyManager::OnRemindMapChange.Add(this, &Self::OnRemindMapChange);
  GameLobbyManager::OnNewAnnouncement.Add(this, &Self::OnNewAnnouncement);
  DeadlineMissionManager::UpdateFunc.Add(this, &Self::OnDeadlineMissionUpdate);
  TechAndPolicyManager::SaleOrFreeChangeFunc.Add(this, &Self::FreshTechAndPolicyBlueTishi);
  CommonInfoManager::RandomShopRedFresh.Add(this, &Self::FreshRandomShopRed);
  CommonInfoManager::AffarisBuildPadChangeFunc.Add(this, &Self::FreshAffarisBuildPad);

  // The requests come after the listeners above, so that an answer finds its handler in place.
  Tell<ls::protocol::login::LogicRedSignReq>({});
  Tell<lobby::protocol::login::LobbyRedSignReq>({});
  PanelEvents::SendLobbyVersionNoticeReq(false);
  if (!GameLobbyManager::IsTeachBattle) TechAndPolicyManager::InitSale();  // who starts here has seen no lobby yet
}

void PanelCharacterHead::ShareRedState() {
  // Without an open window nothing is lost: the map keeps the state, and OpenEvents passes it on
  // later.
  if (const auto events = PanelEvents::Instance()) events->SetRedData(_logicGiftRedState);
}

void PanelCharacterHead::RefreshGiftRedUI(int32_t type, bool state) {
  _logicGiftRedState.Set(type, state);
  RefreshGiftRedUI();
}

void PanelCharacterHead::RefreshGiftRedUI() {
  constexpr float NOTICE_SECONDS = 12;
  const bool* hasPackage = _logicGiftRedState.Find(PanelEvents::BattlePackage);
  // A page that no reply has named yet counts as off.
  if (!hasPackage || !*hasPackage) {
    HideGiftNotice();
  } else if (!_isCheckGift && _notices->Add(_battlePackageNotice)) {
    // Set only if the strip accepted the notice, so a refused one is tried again at the next
    // refresh. Once it is set, later refreshes don't bring the notice back after its 12 seconds.
    _isCheckGift = true;
    CallLater(&Self::HideGiftNotice, NOTICE_SECONDS);
  }

  // Starts from the flag of the deadline missions, which has no entry of its own in the map; one
  // page that is on is then enough to light the point.
  bool isAnyOn = DeadlineMissionManager::lobbyActiveCanGetReward;
  for (const auto& [page, isOn] : _logicGiftRedState) isAnyOn |= isOn;
  _objGiftRed->SetActive(isAnyOn);
  // Has to follow the change of _objGiftRed, whose active state decides whether the small sale
  // hint is shown.
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::HideGiftNotice() {
  // A tap or a package that is gone can lead here before the time is up; the pending call is
  // dropped then.
  CancelCalls(&Self::HideGiftNotice);
  _notices->Remove(_battlePackageNotice);
}

void PanelCharacterHead::OnSynPoolRep(const lobby::protocol::common::LobbySynPoolRep::Data& reply) {
  // Stored before the event goes out, so that a handler that reads the map from GameLobbyManager
  // sees the new one.
  GameLobbyManager::RemindMap = reply.Reminders();
  GameLobbyManager::OnRemindMapChange(GameLobbyManager::RemindMap);

  if (reply.versionNotcie.IsEmpty() || !GameLobbyManager::MayShowNotice()) {
    _notices->Remove(_versionNotcie);
  } else if (_notices->Add(_versionNotcie)) {
    // Only the first entry is shown. There is one, as the branch above has dealt with an empty
    // map.
    _versionNotcie->Below<Label>()->SetText((*reply.versionNotcie.begin()).second);
  }
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::OnRemindMapChange(const Map<int32_t, bool>& remindMap) {
  // The key alone counts, not its value: an entry of Policy with false leads to the call, too.
  if (remindMap.Contains(RemindKey::Policy)) OnPolicyReadyUpgrade();
}

void PanelCharacterHead::OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t) {
  if (type == DeadlineMissionMsgType::UpdateRed) RefreshGiftRedUI();
}

void PanelCharacterHead::OnPolicyAccStateChange(bool tempState) {
  _freePolicyState = tempState;
  // Switched before the hints are worked out, because the small policy hint is shown only while
  // this point is off.
  _objPolicyRed->SetActive(tempState);
  FreshTechAndPolicyBlueTishi();
}

void PanelCharacterHead::FreshTechAndPolicyBlueTishi() {
  using Hints = TechAndPolicyManager;
  // Reads the active state of the version notice and of the red points, so it must be called after
  // any of them changes. Blue gives way to red in the small hints only: with a sale and a lit gift
  // point the bubble can still show, but the small sale hint is off.
  _blueSaleActivityQipao->SetActive(Hints::blueSaleActivity && !_versionNotcie->IsActiveSelf());
  _blueSaleActivityTishi->SetActive(Hints::blueSaleActivity && !_objGiftRed->IsActiveSelf());
  _blueTechQipao->SetActive(Hints::blueFreeTech);
  _blueTechTishi->SetActive(Hints::blueFreeTech && !RedPoint::IsOn(RemindKey::Tech));
  _bluePolicyQipao->SetActive(Hints::blueBattleFreePolicy);
  _bluePolicyTishi->SetActive(Hints::blueBattleFreePolicy && !_objPolicyRed->IsActiveSelf());
}

void PanelCharacterHead::FreshRandomShopRed() {
  _randomShopRedObj->SetActive(CommonInfoManager::GetRandomShopRedState());
}

void PanelCharacterHead::FreshAffarisBuildPad() {
  // The pad stays visible as long as at least one entry is left in the list.
  _buildPad->SetActive(!CommonInfoManager::GetInternalAffarisBuildPads().IsEmpty());
}

}  // namespace kx
