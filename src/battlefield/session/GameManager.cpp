/*
 * Takes the server's news about a running battle, stores the latest ranks, victory race,
 * conditions and stage prizes, and raises events for whoever shows them. The first list of cities
 * sets off the first request for ranks. An answer restarts the countdown, which writes the time
 * left into the ranks and, once it is known, the race, so that both show the same figure. Drops
 * and policies are not stored but passed on to a panel or to actors.
 */
#include "battlefield/session/GameManager.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/Actor.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/overhead/PanelDrop.hpp"
#include "city/bubbles/BubbleEventManager.hpp"
#include "config/tech.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(GameManager) {}

// OnSynCityList relies on the bubble manager's instance, so it is added before Start registers
// that listener.
void GameManager::Wake() { GetObject().Add<BubbleEventManager>(); }

void GameManager::Start() {
  SocketWorker::AddProtListener<SynCityList>(this, &Self::OnSynCityList);
  SocketWorker::AddProtListener<LogicRankRep>(this, &Self::OnLogicRankRep);
  SocketWorker::AddProtListener<NotifyCanDeclareWin>(this, &Self::OnNotifyCanDeclareWin);
  SocketWorker::AddProtListener<CheckStageRep>(this, &Self::OnCheckStageRep);
  SocketWorker::AddProtListener<LogicSendArmyDropRep>(this, &Self::OnLogicSendArmyDropRep);
  SocketWorker::AddProtListener<PolicyShowEffectRes>(this, &Self::OnRecvShowAddBuffEff);
  SocketWorker::AddProtListener<VictoryProgress>(this, &Self::OnVictoryProgress);
  SocketWorker::AddProtListener<VictoryConditions>(this, &Self::OnVictoryConditions);
  StagePrizeMap = GetStagePrizeMap(GameLobbyManager::CurrentBattlefield());
}

void GameManager::OnSynCityList(const SynCityList::Data&) {
  // Only the first list gets past this line, as the exchange clears the flag while returning its
  // old value.
  if (!std::exchange(_first, false)) return;
  RequestLogicRank();
  BubbleEventManager::Instance()->Init();
}

// Notices.

void GameManager::OnLogicSendArmyDropRep(const LogicSendArmyDropRep::Data& drop) {
  const auto panel = UIManager::AddSceneUI("Panels", "panelDrop")->Get<PanelDrop>();
  // The drop's y is the map's second axis and becomes z: (3, 7) turns into (3, 0, 7).
  panel->Init(drop.dropMap.Use(), TerrainCamera::LogicPosToWorldPos({drop.pos.x, 0, drop.pos.y}));
}

void GameManager::OnRecvShowAddBuffEff(const PolicyShowEffectRes::Data& effect) {
  const path::Policy* policy = ResourceLoader::ConfigSets()._configPolicy.Get(effect.policyId, effect.policyLevel);
  for (const MapObjId& id : effect.targetId) {
    const auto actor = ActorManager::Instance()->TryGetActor(id);
    if (!actor) continue;
    if (policy) {
      actor->_policyQueue.push(policy);
      actor->ApplyChange();
    } else {
      Log::Error("can't find the policy,id:{},level{},target:{}", effect.policyId, effect.policyLevel, ToString(id));
    }
  }
}

// Ranks.

void GameManager::RequestLogicRank() { SocketWorker::Send<ls::protocol::battlearrange::LogicRankReq>({}); }

void GameManager::OnNotifyCanDeclareWin(const NotifyCanDeclareWin::Data& news) {
  constexpr int32_t RANKS_CHANGED = 3;
  if (news.notifyType == RANKS_CHANGED) RequestLogicRank();
}

void GameManager::OnLogicRankRep(const LogicRankRep::Data& ranks) {
  _rankData = ranks;
  // Computed from the message, since the countdown rounds leftTime in _rankData down to whole
  // steps.
  _endTime = GameLobbyManager::ServerTime() + ranks.leftTime;
  OnSynLogicRankData();
  // Two countdowns at once would overwrite each other's time left.
  if (_countdown) _countdown.Stop();
  _countdown = Run(CountDown());
}

/// The race and the ranks stand side by side.
void GameManager::SetTimeLeft(int64_t milliseconds) {
  _rankData.leftTime = milliseconds;
  OnSynLogicRankData();
  if (!BattlefieldProgressData) return;
  BattlefieldProgressData->leftTime = milliseconds;
  OnSynBattlefieldProgressData();
}

/// In whole steps, so that minutes change when they are over. What the server has told since may be less.
Task GameManager::CountDown() {
  constexpr int64_t STEP = 30'000;  // milliseconds
  const double end = World::Current().GameTime() + static_cast<double>(_rankData.leftTime) / 1000;
  while (true) {
    const int64_t left = std::max<int64_t>(std::llround((end - World::Current().GameTime()) * 1000), 0);
    // With 95,000 left this shows 90,000. The minimum keeps a lower figure from the server: if the
    // race has said 40,000, that stays until the countdown gets to the step of 30,000.
    SetTimeLeft(std::min(_rankData.leftTime, left / STEP * STEP));
    if (left == 0) co_return;
    // Sleeps until just past the next boundary: 95,000 waits 5.001 seconds. The extra millisecond
    // keeps the wait above zero when the time left is an exact multiple of the step.
    co_await Seconds(static_cast<float>(left % STEP + 1) / 1000);
  }
}

void GameManager::SetRankData(int32_t myRank, int32_t gangRank) {
  if (_rankData.roleRank == myRank && _rankData.gangRank == gangRank) return;
  _rankData.roleRank = myRank;
  _rankData.gangRank = gangRank;
  OnSynLogicRankData();
}

// The race for victory.

void GameManager::OnVictoryProgress(const VictoryProgress::Data& race) {
  // Stored first, because SetTimeLeft writes into this data and raises its event.
  BattlefieldProgressData = race;
  SetTimeLeft(race.leftTime);
}

void GameManager::OnVictoryConditions(const VictoryConditions::Data& conditions) {
  BattlefieldVcData = conditions;
  OnSynBattlefieldVcData();
}

// Stages.

void GameManager::RequestSingleBattleCheckCampStagePrize() {
  SocketWorker::Send<ls::protocol::prizepool::SingleBattleCheckCampStagePrizeReq>({});
}

void GameManager::OnCheckStageRep(const CheckStageRep::Data& stages) {
  _singleBattleCheckCampStagePrizeData = stages;
  OnSynCheckStageData();
}

GameManager::StagePrizes GameManager::GetStagePrizeMap(int32_t battlefieldId) {
  StagePrizes prizes;
  for (const auto& prize : ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldCampStagePrize>()) {
    if (prize.battleId == battlefieldId) prizes.Set(prize.stage, prize);
  }
  return prizes;
}

// Relies on the map's order by stage. If stages 1 to 3 need 100, 200 and 300 points, then 200
// points give 3, since an exact match counts as reached, and 300 give 4, one past the last.
// Without prizes the result is 1.
int32_t GameManager::GetCurStage(int32_t winPoint) const {
  int32_t last = 0;
  for (const auto& [stage, prize] : StagePrizeMap) {
    if (prize.needVPoint > winPoint) return stage;
    last = stage;
  }
  return last + 1;
}

}  // namespace kx
