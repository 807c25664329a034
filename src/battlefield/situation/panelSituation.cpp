#include "battlefield/situation/panelSituation.hpp"

#include "analytics/Monitor.hpp"
#include "base/clock.hpp"
#include "battlefield/hud/position/PanelPointInput.hpp"
#include "battlefield/hud/position/PanelPosition.hpp"
#include "battlefield/situation/SituationMap.hpp"
#include "battlefield/situation/SitutationManager.hpp"
#include "battlefield/situation/goods_order.hpp"
#include "mission/guide/LobbyGuideManager.hpp"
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
using ls::protocol::common::RequestRes;

/// The window's own listeners hear the answer, and end the mask.
template <class Req>
void AskUnderMask() {
  UIManager::BeginWaiting();
  Tell<Req>({});
}

}  // namespace

COMPONENT(panelSituation) {
  Bind<&Self::_map, &Self::_tabs>(type);
  Bind<&Self::OnClickVoteWinButton, &Self::OnClickNewbieGetReward, &Self::OnTipClick, &Self::OnJump,
       &Self::OnInputManual, &Self::OnClose>(type);
}

void panelSituation::Start() {
  LobbyGuideManager::AddSituationGuide2(&GetObject(), ToInt(_tabs->GetObject().Get<Widget>()->Width()));
  AddListener();
  InitRefreshTime();
  _battleFieldType = GameLobbyManager::IsNewbieBattlefield() ? BattleFieldType::NewBie
                     : GameLobbyManager::IsFastBattlefield() ? BattleFieldType::Fast
                                                             : BattleFieldType::Common;
  Monitor::ViewMiniMap();
  Run(SitutationRequest());
  SetTabState(PanelSituationTabState::Target);
  _tabs->onSelect.Add(this, &Self::OnTab);
}

void panelSituation::AddListener() {
  SocketWorker::AddProtListener<SituationDiagramRes>(this, &Self::OnSituationDiagramRes);
  SocketWorker::AddProtListener<CityBelongInfoRes>(_map.Get(), &SituationMap::OnCityBelongInfoRes);
  SocketWorker::AddProtListener<DeclareWinInfoRep>(this, &Self::OnVoteDetail);
  SocketWorker::AddProtListener<DeclareWinRep>(this, &Self::OnDeclareWinRep);
  SocketWorker::AddProtListener<DeclareWinVoteRep>(this, &Self::OnDeclareWinVoteRep);
  SocketWorker::AddProtListener<RequestRes>(this, &Self::OnRequestReturn);
}

void panelSituation::InitRefreshTime() {
  std::string& last = SitutationManager::Instance()->LastSitutationTime;
  const std::string now = FormatDate(Clock::LocalNow(), "yyyyMMddHHmm");
  if (ParseOr<int64_t>(now, 0) >= ParseOr<int64_t>(last, 0) + 2) last = now;
}

/// The mask of the painting is the map's to end.
void panelSituation::EndWaiting() {
  if (!_map->IsPainting()) UIManager::EndWaiting();
}

// Tabs.

void panelSituation::OnTab(int tab) {
  SetTabState(tab == 0 ? PanelSituationTabState::Target : PanelSituationTabState::Reward);
}

void panelSituation::SetTabState(PanelSituationTabState state) { _tabeState = state; }

Task panelSituation::SitutationRequest() {
  co_await NextFrame();
  co_await NextFrame();
  AskUnderMask<SituationDiagramReq>();
}

void panelSituation::OnSituationDiagramRes(const SituationDiagramRes::Data& situation) { _map->Show(situation.cities); }

// The vote.

void panelSituation::SendVoteDetail(bool needFreshPanel) {
  _needFreshPanelRecvGetDeclareWinInfo = needFreshPanel;
  AskUnderMask<DeclareWinInfoReq>();
}

void panelSituation::OnVoteDetail(const DeclareWinInfoRep::Data& vote) {
  EndWaiting();
  _selfRank = vote.selfRank;
  _selfJiFen = std::to_string(vote.score);
  _map->ShowVote(vote);
}

void panelSituation::SendDeclareWinReq() { AskUnderMask<DeclareWinReq>(); }

void panelSituation::OnDeclareWinRep(const DeclareWinRep::Data& reply) {
  EndWaiting();
  reply.retCode == 0 ? SendVoteDetail(false) : ErrCodeManager::ShowServerError(reply.retCode);
}

void panelSituation::OnDeclareWinVoteRep(const DeclareWinVoteRep::Data& reply) {
  EndWaiting();
  ErrCodeManager::ShowServerError(reply.retCode);
}

// Rewards.

void panelSituation::OnClickNewbieGetReward() {
  if (_totalNewbieNum == 0 || _completeNewbieNum < _totalNewbieNum) return;
  AskUnderMask<LogicSubmitNoobMissionReq>();
  Monitor::FinishPVEBattle(FormatDate(GameLobbyManager::ServerDateTimeNow(), "yyyy-MM-dd HH:mm:ss"));
}

void panelSituation::OnTipClick(Ref<Object> go) {
  const path::Goods* goods = GoodsManager::GetGoods(ParseOr<int32_t>(go->name, 0));
  if (goods) PanelGoodsTip::ShowPanel(*goods, go->WorldPosition());
}

// The ways out.

void panelSituation::OnJump() {
  if (!_map->LookAtSelection()) return UIManager::ShowErrorMessage(Localization::Get("SITUATION_TAP_FIRST"));
  Monitor::DirectOnMiniMap();
  OnClose();
}

void panelSituation::OnInputManual() {
  OpenPopup<PanelPointInput>({.panel = "panelPointInput"})->SetAction(&PanelPosition::OnGoto);
  ClosePopup(this);
}

void panelSituation::OnClose() {
  ClosePopup(this);
  UIManager::ShowEvents({});
  LobbyGuideManager::AddSituationGuide4();
}

}  // namespace kx
