/*
 * Requests the battle's missions, repeating until the server answers, then moves one goal along
 * from Frame by checking flags that replies and trip callbacks set. Each list goes into the
 * mission map, which shares its objects with the current goal, so an update reaches both.
 * DriveGoal takes the step that the goal's state calls for, and a finished goal stops further
 * steps until its submission is accepted or fails. Late places the arrow apart from this. The
 * battle's end stops Frame for good.
 */
#include "mission/BattleMissionManager.hpp"

#include "analytics/Monitor.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/session/PanelStartGame.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "engine/input/input.hpp"
#include "engine/space/lod_group.hpp"
#include "mission/CachedMissionData.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/PanelNewMissionComplete.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/guide_map.hpp"
#include "mission/requests.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/PolicyCaster.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {

using ls::protocol::battlearrange::StartTeachBattleRes;
using ls::protocol::battlefield::NotifyBattlefieldClose;
using ls::protocol::mission::LogicMissionCanSubmitRep;
using ls::protocol::mission::LogicSubmitMissionRep;
using ls::protocol::mission::LogicSubmitMissionReq;
using ls::protocol::mission::LogicSynMissionDataRep;
using ls::protocol::mission::LogicSynMissionDataReq;

COMPONENT(BattleMissionManager) {}

void BattleMissionManager::Wake() {
  IsPopMissionComplete = false;
  // The lambda captures nothing and asks for the instance at each call, so it doesn't depend on
  // this manager staying alive; 0 stands for no goal.
  Monitor::CurGoalMission = [] {
    return Instance() && Instance()->_curGoalMission ? Instance()->_curGoalMission->Id() : 0;
  };
}

void BattleMissionManager::Gone() {
  IsPopMissionComplete = false;
  _paramMap = {};
  if (_guideTrans) _guideTrans->Destroy();
}

void BattleMissionManager::AddListener() {
  if (const auto camera = TerrainCamera::Instance()) camera->OnLayerChange.Add(this, &Self::OnLayerChange);
  SocketWorker::AddProtListener<StartTeachBattleRes>(this, &Self::OnStartTeachBattleRes);
  SocketWorker::AddProtListener<LogicSynMissionDataRep>(this, &Self::OnSynMissionDataRep);
  SocketWorker::AddProtListener<LogicMissionCanSubmitRep>(this, &Self::OnMissionCanSubmitRes);
  SocketWorker::AddProtListener<LogicSubmitMissionRep>(this, &Self::OnSubmitMissionRep);
  SocketWorker::AddProtListener<NotifyBattlefieldClose>(this, &Self::OnNotifyBattlefieldClose);
}

Task BattleMissionManager::Open() {
  constexpr float REPEAT_SECONDS = 3;
  // Comes before any wait or request, so that no reply can arrive unheard.
  AddListener();
  // Runs beside this task: it waits for the answer that the loop below asks for, so awaiting it
  // here would never end.
  Run(WaitForScreen());
  if (GameLobbyManager::IsTeachBattle) {
    co_await Until([this] { return _hasClickStart; });
  } else {
    _hasClickStart = true;
    // The server answers only a role that has entered the battle, and its first list of cities tells that it has.
    co_await Until(
        [] { return SocketWorker::Instance()->BattleConnected() && !PlayerManager::Instance()->IsFirstLogin; });
  }
  // An answer is noticed only when the current pause is over: one after 1 second ends the loop at
  // 3, one after 4 seconds ends it at 6, with two requests sent. A refusal counts as an answer.
  do {
    IsReqSucess = false;
    SendSynMissionDataReq();
    co_await Seconds(REPEAT_SECONDS);
  } while (!IsReqSucess);
}

Task BattleMissionManager::WaitForScreen() {
  co_await Until([this] { return IsReqSucess && !World::Current().First<PanelStartGame>(); });
  _isScreenUp = true;
}

// The list.

template <class Test>
int32_t BattleMissionManager::CountMissions(Test test) const {
  int32_t count = 0;
  for (const auto& [id, mission] : _progressMissions) count += test(*mission);
  return count;
}

bool BattleMissionManager::HasNew() const {
  return CountMissions([](const ExtMission& mission) { return CachedMissionData::CheckIsNewInBattle(mission.Id()); }) >
         0;
}

bool BattleMissionManager::CanSubmit() const {
  return CountMissions([](const ExtMission& mission) { return mission.IsFinished() && !mission.IsNewBeeMission(); }) >
         0;
}

bool BattleMissionManager::IsOpen(int32_t missionId) const {
  const auto* mission = _progressMissions.Find(missionId);
  return !_battleFinished && mission && (*mission)->State() == MissionState::Unfinished;
}

int32_t BattleMissionManager::GetNewbieAllNum() const {
  return CountMissions([](const ExtMission& mission) { return mission.IsNewBeeMission(); });
}

int32_t BattleMissionManager::GetNewbieAllfinishedNum() const {
  return CountMissions([](const ExtMission& mission) { return mission.IsFinished() && mission.IsNewBeeMission(); });
}

const BattleMissionManager::ParamBean* BattleMissionManager::FindParam(int32_t missionId, int32_t targetIndex) {
  const auto* params = _paramMap.Find(missionId);
  // A negative index becomes a huge one here and fails the bounds check, so -1 gives null just
  // like an index past the end. The pointer leads into the map, so it must not be kept beyond the
  // next reply.
  const auto index = static_cast<size_t>(targetIndex);
  return params && index < params->paramBeans.Size() ? &params->paramBeans[index] : nullptr;
}

std::optional<MapObjId> BattleMissionManager::GetMapObjId(int32_t missionId, int32_t targetIndex) {
  const ParamBean* param = FindParam(missionId, targetIndex);
  return param ? std::optional(param->mapObjId) : std::nullopt;
}

std::optional<Vector2D> BattleMissionManager::GetBattlePosition(int32_t missionId, int32_t targetIndex) {
  const ParamBean* param = FindParam(missionId, targetIndex);
  return param ? std::optional(param->point) : std::nullopt;
}

std::string BattleMissionManager::GetAreaName(int32_t missionId, int32_t targetIndex) {
  const ParamBean* param = FindParam(missionId, targetIndex);
  return param ? Localization::TryParse(param->name) : "??";
}

std::optional<Vec3> BattleMissionManager::PlaceOfGoal() {
  const ExtMission* goal = Instance() ? Instance()->CurGoalMission() : nullptr;
  // A missing entry is turned into the default id, which stands for no object. An entry with that
  // id gives no place either, even if a point came with it.
  const bool isKnown = goal && GetMapObjId(goal->Id(), 0).value_or(MapObjId()) != MapObjId();
  const auto place = isKnown ? GetBattlePosition(goal->Id(), 0) : std::nullopt;
  return place ? std::optional(Vec3{place->x, 0, place->y}) : std::nullopt;
}

void BattleMissionManager::SetProgressMissionList(const List<LogicMissionData>& list) {
  for (const LogicMissionData& record : list) {
    // A held mission is updated in place, because the goal is the same shared object and is
    // compared by pointer. Missions that the list leaves out stay; only a submission, accepted or
    // failed, removes them.
    if (const auto* held = _progressMissions.Find(record.id)) {
      (*held)->Update(record);
      if (*held == _curGoalMission) onGoalMissionUpdated();
    } else if (const auto mission = ExtMission::Of(record)) {
      _progressMissions.Add(record.id, std::make_shared<ExtMission>(*mission));
    }
  }
  // Lets TakeNextGoal search again, even if this list changed nothing.
  _isMissionListUpdated = true;
  if (const auto flag = PanelMissionFlag::Instance()) flag->RefreshState();
  OnMissionChanged();
}

// The server.

void BattleMissionManager::SendSynMissionDataReq() {
  _timeSinceLastSynMissionData = 0;
  SocketWorker::Send<LogicSynMissionDataReq>({});
}

void BattleMissionManager::SubmitBattleMission(int32_t missionId) {
  // An accepted submission is dealt with by the listener OnSubmitMissionRep; a failed one comes to
  // AskAfterGoal with its code.
  RequestForListeners<LogicSubmitMissionReq, LogicSubmitMissionRep>(this, {missionId}).Else(&Self::AskAfterGoal);
}

void BattleMissionManager::OnStartTeachBattleRes(const StartTeachBattleRes::Data& reply) {
  if (reply.retCode != 0) return UIManager::ShowErrorMessage("StartTeachBattleRes Return Error!");
  _hasClickStart = true;
}

/// A refusal ends the loading screen as well: a battle can be played without missions.
void BattleMissionManager::OnSynMissionDataRep(const LogicSynMissionDataRep::Data& reply) {
  IsReqSucess = true;
  if (reply.retCode != 0) return;
  ExpRate = reply.expRate;
  // Comes before the list, so that listeners of the list's events already find the new places.
  _paramMap = reply.paramMap;
  SetProgressMissionList(reply.curMissionList);
}

void BattleMissionManager::OnMissionCanSubmitRes(const LogicMissionCanSubmitRep::Data& news) {
  if (!_hasClickStart || !news.needDisplay) return;
  // Only noted here; Frame sends the request, so several announcements in a short time cost just
  // one.
  _hasMissionCanSubmit = true;
  _refusedGoal = 0;
}

void BattleMissionManager::OnSubmitMissionRep(const LogicSubmitMissionRep::Data& reply) {
  if (reply.retCode != 0) return ErrCodeManager::ShowServerError(reply.retCode);
  _progressMissions.Remove(reply.missionId);
  SetProgressMissionList(reply.curMainMissionList);
  if (_curGoalMission && _curGoalMission->Id() == reply.missionId) {
    _isWaitngGoalSubmit = false;
    // The goal has left the map, so the list above can't have updated it. This state sends
    // DriveGoal on to the last trip.
    _curGoalMission->SetState(MissionState::Completed);
  }
  if (GameLobbyManager::IsTeachBattle)
    Monitor::CompleteBattleMission(reply.missionId, GameLobbyManager::CurrentBattlefield());
}

/// Nothing can be reached or submitted from now on, and the battle's result needs the screen.
void BattleMissionManager::OnNotifyBattlefieldClose(const NotifyBattlefieldClose::Data&) {
  _battleFinished = true;
  SetGoal(nullptr);
  if (_panleMissionComplete) _panleMissionComplete->GetObject().SetActive(false);
  IsPopMissionComplete = false;
}

// The goal.

void BattleMissionManager::Frame() {
  constexpr float LEAST_SYNC_GAP = 2;
  if (_battleFinished) return;
  _timeSinceLastSynMissionData += World::Current().FrameTime();
  // News that comes 0.5 seconds after a request stays noted until more than 2 seconds have passed.
  // This stands before the check for popups, so lists are still requested while one is open.
  if (_hasMissionCanSubmit && _timeSinceLastSynMissionData > LEAST_SYNC_GAP) {
    _hasMissionCanSubmit = false;
    SendSynMissionDataReq();
  }
  const bool hasCity = PlayerManager::Instance()->HasCapital();
  // Only the change from no city to a city lifts the refusal. Lifting it in each frame with a city
  // would offer a refused reward over and over.
  if (!std::exchange(_hadCity, hasCity) && hasCity) _refusedGoal = 0;
  if (IsHeldUp()) return;
  if (!_curGoalMission) TakeNextGoal();
  // A refused goal remains the goal, but its window stays shut until `_refusedGoal` is cleared.
  if (!_curGoalMission || (_curGoalMission->IsFinished() && _curGoalMission->Id() == _refusedGoal)) return;
  // A goal that is over is cleared even during an order, since that opens no window and starts no
  // trip.
  if (IsOver(*_curGoalMission) || !IsPlayerOrdering()) DriveGoal();
}

bool BattleMissionManager::IsHeldUp() const {
  if (!_hasClickStart || !_isScreenUp || _isWaitngGoalSubmit || UIManager::IsLoadingBkg()) return true;
  return CameraTripManage::IsAnyPlaying() || UIManager::Popuping();
}

/// Whether the next goal may take its place, without a film between.
bool BattleMissionManager::IsOver(const ExtMission& goal) const {
  // A negative successAnim means that there is no trip to wait for: a submitted goal with -1 is
  // over at once, one with 4 only after OnEndCameraTripAnimEnd.
  return goal.State() == MissionState::Completed && (goal.Proto().successAnim < 0 || _hadPlayEndAnim);
}

/// Whatever comes up then takes the tap that is for the target.
bool BattleMissionManager::IsPlayerOrdering() {
  return CommandManager::Instance()->isShowCancel || PolicyCaster::IsAwaitingTarget() ||
         !World::Current().Service<Input>().Touches().empty();
}

void BattleMissionManager::TakeNextGoal() {
  // Using up the flag limits the search to once per list. It stays set while another goal is
  // running, so a list that came in the meantime still counts.
  if (!std::exchange(_isMissionListUpdated, false)) return;
  for (const auto& [id, mission] : _progressMissions) {
    if (!mission->IsGoalMission()) continue;
    _hadPlayStartAnim = _hadPlayEndAnim = false;
    return SetGoal(mission);
  }
}

void BattleMissionManager::SetGoal(std::shared_ptr<ExtMission> goal) {
  if (goal == _curGoalMission) return;
  _curGoalMission = std::move(goal);
  onGoalMissionChanged();
}

void BattleMissionManager::DriveGoal() {
  const path::Mission& row = _curGoalMission->Proto();
  if (_curGoalMission->State() == MissionState::Unfinished) {
    if (_hadPlayStartAnim) return;
    // Without a trip its end is reported at once, which sets the flag and starts the guide. With
    // one, IsHeldUp keeps Frame from coming here again while it plays.
    if (row.startAnim < 0) return OnStartCameraTripAnimEnd();
    return CameraTripManage::Instance()->PlayCameraTripByID(row.startAnim, {this, &Self::OnStartCameraTripAnimEnd});
  }
  PanelGuide::FinshGuideByTask();
  if (_curGoalMission->IsFinished()) return ShowFinishedGoal();
  if (IsOver(*_curGoalMission)) return SetGoal(nullptr);
  CameraTripManage::Instance()->PlayCameraTripByID(row.successAnim, {this, &Self::OnEndCameraTripAnimEnd});
}

bool BattleMissionManager::AreTroopsAt(const Vec3& place, bool isRuin) {
  using client::protocol::ExecuteListBean;
  // An offset of 90 by 120 units makes 150 and counts; 120 by 160 makes exactly 200 and doesn't.
  constexpr float FARTHEST = 200;  // map units
  const auto leadsThere = [&](const ExecuteListBean& order) {
    if (isRuin && order.eventType != ExecuteListBean::Capture) return false;
    return std::hypot(order.despos.x - place.x, order.despos.y - place.z) < FARTHEST;
  };
  for (const auto& [troop, orders] : ActorManager::Instance()->ExeQueueData()) {
    if (std::ranges::any_of(orders, leadsThere)) return true;
  }
  return static_cast<bool>(FirstActorWhere([&](const Actor& actor) {
    const bool isFighting = !isRuin && actor.HasState(MapObjState::ATTACK);
    // A troop counts when it occupies or, outside ruins, attacks; another kind of actor counts
    // only when it pacifies.
    const bool isAtIt =
        actor.IsTroop() ? isFighting || actor.HasState(MapObjState::Occupying) : actor.HasState(MapObjState::Pacifying);
    return actor.IsMy() && isAtIt && Flat(actor.TransformPosLogic() - place).Length() < FARTHEST;
  }));
}

void BattleMissionManager::OnStartCameraTripAnimEnd() {
  _hadPlayStartAnim = true;
  if (_battleFinished || !_curGoalMission) return;
  const int32_t guide = _curGoalMission->Proto().operateGuide;
  // Outside the tutorial, a goal that wants the arrow but has no known place gets no guide, as
  // there is nothing to lead to. Its opening stage still counts as passed.
  const bool isNowhere = !GameLobbyManager::IsTeachBattle && _curGoalMission->Proto().needGuide == 1 && !PlaceOfGoal();
  if (guide > 0 && !isNowhere) PanelGuide::Play(guide);
}

void BattleMissionManager::OnEndCameraTripAnimEnd() { _hadPlayEndAnim = true; }

void BattleMissionManager::ShowFinishedGoal() {
  // Holds up the goal until OnSubmitMissionRep or AskAfterGoal clears it, so the window isn't
  // opened a second time while the reply is on its way.
  _isWaitngGoalSubmit = true;
  if (!_panleMissionComplete) {
    const auto root =
        UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelNewMissionComplete");
    _panleMissionComplete = root->Get<PanelNewMissionComplete>();
  }
  _panleMissionComplete->GetObject().SetActive(true);
  IsPopMissionComplete = true;
  _panleMissionComplete->SetData(*_curGoalMission, {this, &Self::SubmitGoalMission});
}

/// A submission was refused, or got no answer. The server's next list tells whether the goal is still one. Who was
/// refused its reward isn't offered it again at once: without a city he has no stock for it, and plays on.
void BattleMissionManager::AskAfterGoal(int32_t code) {
  if (_curGoalMission && std::exchange(_isWaitngGoalSubmit, false)) {
    if (code != NO_ANSWER) _refusedGoal = _curGoalMission->Id();
    // Dropped from the map as well, so that the next list decides: if it names the mission again,
    // a fresh object is made and can become the goal. After no answer its window then opens again;
    // after a refusal `_refusedGoal` keeps it shut.
    _progressMissions.Remove(_curGoalMission->Id());
    SetGoal(nullptr);
  }
  SendSynMissionDataReq();
}

void BattleMissionManager::SkipBattle() {
  TeachBattleManager::DestroyPolicyGuide();
  // Set before the trip is skipped, so that a trip end reported by the skip starts no guide.
  _battleFinished = true;
  if (CameraTripManage::IsAnyPlaying()) CameraTripManage::Instance()->SkipCameraTrip();
  PanelGuide::FinshGuideByTask();
}

// The arrow.

Ref<Actor> BattleMissionManager::CurGuideActor() const {
  if (!_curGoalMission || _curGoalMission->Proto().needGuide != 1) return {};
  const auto id = GetMapObjId(_curGoalMission->Id(), 0);
  return id ? ActorManager::Instance()->TryGetActor(*id) : nullptr;
}

void BattleMissionManager::Late() {
  const auto actor = CurGuideActor();
  const bool isShown = actor && actor->IsVisible() && (_curGoalMission->Proto().startAnim < 0 || _hadPlayStartAnim);
  // A model is loaded only once an arrow has to be shown. Otherwise the one at hand, if there is
  // one, is merely hidden.
  const Ref<Object> arrow = isShown ? GetGuideObjTrans(actor->IsSubBuilding()) : _guideTrans;
  if (!arrow) return;
  arrow->SetActive(isShown);
  if (isShown) arrow->SetWorldPosition(actor->TransformPos());
}

Ref<Object> BattleMissionManager::GetGuideObjTrans(bool isLow) {
  if (_guideTrans && _isLow == isLow) return _guideTrans;
  const Ref<Object> model = ResourceLoader::LoadFromKernelBundle("Effect", isLow ? "arrow_red_low" : "arrow_red");
  if (!model) return {};
  // Waits until the other model has been found, so a failed load leaves the old arrow in place.
  if (_guideTrans) _guideTrans->Destroy();
  _isLow = isLow;
  _guideTrans = Object::Copy(model);
  // The camera's event tells only of changes, so a new copy must be given the current layer by
  // hand.
  OnLayerChange(0, TerrainCamera::Instance()->LayerIndex());
  return _guideTrans;
}

void BattleMissionManager::OnLayerChange(int32_t, int32_t newLayer) {
  // Layers 0 and 1 both give level 0, and layer 3 gives level 2.
  if (const auto levels = _guideTrans ? _guideTrans->Below<LodGroup>(true) : nullptr)
    levels->ForceLevel(std::max(0, newLayer - 1));
}

}  // namespace kx
