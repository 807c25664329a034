/*
 * Drives the situation window through a chain of requests whose answers arrive at listeners. The
 * answer about missions starts the request for the situation; that answer paints the map and asks
 * for the vote. The vote's answer feeds the map and the target page, and leaves rank and score for
 * the reward page. Two flags remember whether the next answer about missions or the vote must also
 * reveal the tab's page. The kind of battlefield, fixed in `Start`, decides which request and
 * which page belong to a tab.
 */
#include "battlefield/situation/panelSituation.hpp"

#include "analytics/Monitor.hpp"
#include "base/clock.hpp"
#include "battlefield/hud/position/PanelPointInput.hpp"
#include "battlefield/hud/position/PanelPosition.hpp"
#include "battlefield/situation/SituationMap.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "battlefield/situation/goods_order.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/panelSituationCommonReward.hpp"
#include "battlefield/targets/panelSituationCommonTarget.hpp"
#include "battlefield/targets/panelSituationFastTarget.hpp"
#include "battlefield/targets/panelSituationNewbieReward.hpp"
#include "battlefield/targets/panelSituationNewbieTarget.hpp"
#include "mission/ExtMission.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
#include "protocol/ls/battlearrange.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelGoodsTip.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlefield;
using namespace ls::protocol::mission;
using namespace ls::protocol::situation;

/// The window's own listeners hear the answer.
template <class Req, class Rep>
void Ask(panelSituation* window, bool isMasked = true) {
  Request<Req, Rep>(window, {}, {.isMasked = isMasked, .isRepeated = true}).Always([](const typename Rep::Data&) {});
}

}  // namespace

COMPONENT(panelSituation) {
  Bind<&Self::_map, &Self::_tabs, &Self::_commonTargetScript, &Self::_fastTargetScript, &Self::_newbieTargetScript,
       &Self::_commonRewardScript, &Self::_newbieRewardScript>(type);
  Bind<&Self::OnClickVoteWinButton, &Self::OnClickNewbieGetReward, &Self::OnTipClick, &Self::OnJump,
       &Self::OnInputManual, &Self::OnClose>(type);
}

void panelSituation::Start() {
  LobbyGuideManager::AddSituationGuide2(&GetObject(), ToInt(_tabs->GetObject().Get<Widget>()->Width()));
  // The listeners must stand before the first request goes out, as `Ask` itself does nothing with
  // an answer.
  AddListener();
  InitRefreshTime();
  // The newcomer test comes first, so it wins if both tests hold.
  _battleFieldType = GameLobbyManager::IsNewbieBattlefield() ? BattleFieldType::NewBie
                     : GameLobbyManager::IsFastBattlefield() ? BattleFieldType::Fast
                                                             : BattleFieldType::Common;
  Monitor::ViewMiniMap();
  // A newcomer's targets are his missions, so his tab asks for them.
  if (_battleFieldType != BattleFieldType::NewBie) MissionRequest(false);
  // Needs the battlefield type set above, which picks the request. The tab state is still `Unknow`
  // here, so the call isn't taken for a repeat.
  SetTabState(PanelSituationTabState::Target);
  _tabs->onSelect.Add(this, &Self::OnTab);
}

void panelSituation::AddListener() {
  SocketWorker::AddProtListener<SituationDiagramRes>(this, &Self::OnSituationDiagramRes);
  // News of a city's holder goes straight to the map; the window keeps no copy.
  SocketWorker::AddProtListener<CityBelongInfoRes>(_map.Get(), &SituationMap::OnCityBelongInfoRes);
  SocketWorker::AddProtListener<DeclareWinInfoRep>(this, &Self::OnVoteDetail);
  SocketWorker::AddProtListener<DeclareWinRep>(this, &Self::OnDeclareWinRep);
  SocketWorker::AddProtListener<DeclareWinVoteRep>(this, &Self::OnDeclareWinVoteRep);
  SocketWorker::AddProtListener<CheckMyFutureIncomeRep>(this, &Self::OnCheckMyFutureIncome);
  SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &Self::OnMissionRequest);
  SocketWorker::AddProtListener<ls::protocol::battlearrange::BattlefieldVictoryProgressRes>(this, &Self::OnStanding);
  SocketWorker::AddProtListener<ls::protocol::battlearrange::LogicRankRep>(this, &Self::OnStanding);
}

void panelSituation::InitRefreshTime() {
  std::string& last = SitutationManager::Instance()->LastSitutationTime;
  const std::string now = FormatDate(Clock::LocalNow(), "yyyyMMddHHmm");
  // `last` refers to the manager's own string, so the new stamp outlives this window. If the kept
  // stamp ends in 1204, one of the same day ending in 1205 leaves it and 1206 replaces it. The
  // initial "0" gives way at once.
  if (ParseOr<int64_t>(now, 0) >= ParseOr<int64_t>(last, 0) + 2) last = now;
}

// Tabs.

void panelSituation::OnTab(int tab) {
  SetTabState(tab == 0 ? PanelSituationTabState::Target : PanelSituationTabState::Reward);
}

void panelSituation::SetTabState(PanelSituationTabState state) {
  // Choosing the open tab again sends nothing and leaves its page as it is.
  if (std::exchange(_tabeState, state) == state) return;
  if (state == PanelSituationTabState::Target) {
    _battleFieldType == BattleFieldType::NewBie ? MissionRequest(true) : SendVoteDetail(true);
    // An empty reference matches none of the pages, so all are hidden. The answer to the request
    // above brings the right one back through its flag.
    ShowPage({});
  } else if (state == PanelSituationTabState::Reward) {
    // Unlike the targets, the reward page is shown at once and filled as the answers come.
    FreshPanelVisible();
    const auto brackets = NewbieBattlefieldManager::Instance();
    if (!brackets->NeedFreshCurrentBattleRewards()) return SendRewardMessage();
    // The reward request is handed over as the callback, because `SendRewardMessage` reads the
    // bracket rewards that are being refreshed here.
    brackets->SendCheckBattlefieldRankReward({this, &Self::SendRewardMessage});
  }
}

void panelSituation::FreshPanelVisible() {
  const bool isNewbie = _battleFieldType == BattleFieldType::NewBie;
  if (_tabeState == PanelSituationTabState::Reward) {
    // Fast battlefields share the common reward page; only their target page is their own.
    isNewbie ? ShowPage(_newbieRewardScript) : ShowPage(_commonRewardScript);
  } else if (isNewbie) {
    ShowPage(_newbieTargetScript);
  } else {
    _battleFieldType == BattleFieldType::Fast ? ShowPage(_fastTargetScript) : ShowPage(_commonTargetScript);
  }
}

void panelSituation::ShowPage(const Ref<Component>& page) {
  const Ref<Component> pages[] = {_commonTargetScript, _fastTargetScript, _newbieTargetScript, _commonRewardScript,
                                  _newbieRewardScript};
  for (const auto& other : pages) other->GetObject().SetActive(other == page);
}

// Missions, and after them the situation.

void panelSituation::MissionRequest(bool needFreshPanel) {
  _needFreshPanelRecvGetMission = needFreshPanel;
  Ask<LogicSynMissionDataReq, LogicSynMissionDataRep>(this);
}

void panelSituation::OnMissionRequest(const LogicSynMissionDataRep::Data& missions) {
  // The page is revealed before the return code is looked at, so an error doesn't leave the tab
  // blank.
  if (std::exchange(_needFreshPanelRecvGetMission, false)) FreshPanelVisible();
  // Counted anew from each answer. After an error both stay 0, and `OnClickNewbieGetReward` then
  // does nothing.
  _completeNewbieNum = _totalNewbieNum = 0;
  if (missions.retCode != 0) {
    ErrCodeManager::ShowServerError(missions.retCode);
  } else {
    _newbieTargetScript->InitData(missions.curMissionList);
    for (const auto& record : missions.curMissionList) {
      const auto mission = ExtMission::Of(record);
      // Other missions count in neither number: of five records with three newcomer missions, two
      // of them finished, the result is 2 of 3.
      if (!mission || !mission->IsNewBeeMission()) continue;
      ++_totalNewbieNum;
      _completeNewbieNum += mission->IsFinished();
    }
  }
  // Runs after an error too, since the map doesn't depend on the missions. The flag is never set
  // again, so later mission answers don't fetch the situation once more.
  if (std::exchange(_bNeedSendSituationMsg, false)) Run(SitutationRequest());
}

/// The mask stays until the map has come: between two of them the window would look as if it took taps.
Task panelSituation::SitutationRequest() {
  UIManager::BeginWaiting(this, UIWaitingEndType::Never);
  co_await NextFrame();
  co_await NextFrame();
  Ask<SituationDiagramReq, SituationDiagramRes>(this);
  UIManager::EndWaiting(this);
}

void panelSituation::OnSituationDiagramRes(const SituationDiagramRes::Data& situation) {
  // Passes the flag on as it stands. A plain false would cancel the reveal that `SetTabState` may
  // still be waiting for, and the target page would stay hidden.
  SendVoteDetail(_needFreshPanelRecvGetDeclareWinInfo);
  _map->Show(situation.cities);
}

// The vote.

/// Only a page that waits for it has the mask.
void panelSituation::SendVoteDetail(bool needFreshPanel) {
  _needFreshPanelRecvGetDeclareWinInfo = needFreshPanel;
  Ask<DeclareWinInfoReq, DeclareWinInfoRep>(this, needFreshPanel);
}

void panelSituation::OnVoteDetail(const DeclareWinInfoRep::Data& vote) {
  if (std::exchange(_needFreshPanelRecvGetDeclareWinInfo, false)) FreshPanelVisible();
  // Kept on either tab, because `OnCheckMyFutureIncome` hands rank and score to the common reward
  // page.
  _selfRank = vote.selfRank;
  _selfJiFen = std::to_string(vote.score);
  if (_tabeState == PanelSituationTabState::Target) {
    if (_battleFieldType == BattleFieldType::Common) _commonTargetScript->InitData(vote);
    if (_battleFieldType == BattleFieldType::Fast) _fastTargetScript->InitData(vote);
  }
  _map->ShowVote(vote);
}

/// His points and rank have changed, and with them what he will earn. He may be pressing something meanwhile.
void panelSituation::OnStanding(const SharedRecord&) {
  if (_battleFieldType == BattleFieldType::NewBie) return;
  // Uses `Ask` and not `SendVoteDetail`, which would overwrite a pending request to reveal the
  // page.
  Ask<DeclareWinInfoReq, DeclareWinInfoRep>(this, false);
  if (_tabeState == PanelSituationTabState::Reward) Ask<CheckMyFutureIncomeReq, CheckMyFutureIncomeRep>(this, false);
}

void panelSituation::SendDeclareWinReq() {
  Request<DeclareWinReq, DeclareWinRep>(this, {}).Always([](const DeclareWinRep::Data&) {}).Else([this](int32_t) {
    SendVoteDetail(false);
  });
}

void panelSituation::OnDeclareWinRep(const DeclareWinRep::Data& reply) {
  // The reply is used only for its code; how the vote stands now comes from a fresh request.
  reply.retCode == 0 ? SendVoteDetail(false) : ErrCodeManager::ShowServerError(reply.retCode);
}

void panelSituation::OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply) {
  ErrCodeManager::ShowServerError(reply.retCode);
}

// Rewards.

void panelSituation::SendRewardMessage() {
  if (_battleFieldType != BattleFieldType::NewBie) SendVoteDetail(false);  // tells his rank and score
  Ask<CheckMyFutureIncomeReq, CheckMyFutureIncomeRep>(this);
  // This can run as a late callback, when the player may have gone back to the targets, so the tab
  // is checked again.
  if (_tabeState != PanelSituationTabState::Reward || _battleFieldType == BattleFieldType::NewBie) return;
  _commonRewardScript->InitRanks(NewbieBattlefieldManager::Instance()->GetCurrentBattleRewards());
}

void panelSituation::OnCheckMyFutureIncome(const CheckMyFutureIncomeRep::Data& income) {
  // An answer that arrives after a change of tab is dropped; opening the reward tab again asks
  // anew.
  if (_tabeState != PanelSituationTabState::Reward) return;
  const std::vector<int32_t> goods = BestGoodsFirst(income.rewardMap);
  // A newcomer's page takes the counts from `OnMissionRequest`, the common one the rank and score
  // from `OnVoteDetail`.
  if (_battleFieldType == BattleFieldType::NewBie) {
    _newbieRewardScript->InitData(goods, income.rewardMap, _completeNewbieNum, _totalNewbieNum);
  } else {
    _commonRewardScript->InitMyDatas(_selfRank, _selfJiFen, goods, income.rewardMap, _battleFieldType);
  }
}

void panelSituation::OnClickNewbieGetReward() {
  // The test for zero is needed: with no missions known, 0 of 0 would pass the second test as
  // complete.
  if (_totalNewbieNum == 0 || _completeNewbieNum < _totalNewbieNum) return;
  Request<LogicSubmitNoobMissionReq>(this, {}).Else([this](int32_t) { MissionRequest(true); });
  Monitor::FinishPVEBattle(FormatDate(GameLobbyManager::ServerDateTimeNow(), "yyyy-MM-dd HH:mm:ss"));
}

void panelSituation::OnTipClick(Ref<Object> go) {
  // A name that isn't a number is looked up as id 0, and an id without an entry shows no tip.
  const path::Goods* goods = GoodsManager::GetGoods(ParseOr<int32_t>(go->name, 0));
  if (goods) PanelGoodsTip::ShowPanel(*goods, go->WorldPosition());
}

// The ways out.

void panelSituation::OnJump() {
  // Without a selected territory the window stays open and only the hint appears.
  if (!_map->LookAtSelection()) return UIManager::ShowErrorMessage(Localization::Get("SITUATION_TAP_FIRST"));
  Monitor::DirectOnMiniMap();
  OnClose();
}

void panelSituation::OnInputManual() {
  OpenPopup<PanelPointInput>({.panel = "panelPointInput"})->SetAction(&PanelPosition::OnGoto);
  // Closes the popup directly, so the events and the guide step in `OnClose` are left out on this
  // way.
  ClosePopup(this);
}

void panelSituation::OnClose() {
  ClosePopup(this);
  UIManager::ShowEvents({});
  LobbyGuideManager::AddSituationGuide4();
}

}  // namespace kx
