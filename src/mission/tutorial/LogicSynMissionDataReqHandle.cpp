/*
 * Leads the player through the tutorial's missions, one after another. The first request builds
 * the chain and begins the mission at the saved index; replies go out from Frame. Other handlers
 * report progress through RunNextMission, which marks the current mission as finished and tells
 * the client that it can be submitted. GetNextMissionData then gives the reward, saves and begins
 * the next one. `_index` and `_current` belong together: Begin sets the second from the first, and
 * past the end of the chain the battle closes.
 */
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"

#include "battlefield/camera/TerrainCamera.hpp"
#include "config/mission.hpp"
#include "engine/space/lod_group.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelPolicyGuideRoot.hpp"
#include "mission/tutorial/BuildListReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/scripts/tutorial_saves.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

std::vector<const path::Mission*> LogicSynMissionDataReqHandle::Chain() {
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TMission>();
  // The chain starts at the tutorial row that has no predecessor. Without such a row it is empty.
  const auto head =
      std::ranges::find_if(table, [](const auto& row) { return row.isTutorial && row.frontId.IsEmpty(); });
  std::vector<const path::Mission*> chain;
  for (const path::Mission* row = head == table.end() ? nullptr : &*head; row;) {
    // Stops at a row that is in the chain already, so links that form a circle can't loop forever:
    // 1 to 2 and back to 1 gives 1, 2.
    if (std::ranges::count(chain, row) > 0) break;
    chain.push_back(row);
    // The regular end. A link that can't be read or found ends the chain too, but is logged.
    if (row->nextId.IsEmpty()) break;
    const auto next = TryParse<int32_t>(row->nextId.Stored());
    if (!next) Log::Error("Error parse next mission id ({}) in tutorial", row->id);
    row = next ? table.Get(*next) : nullptr;
    if (next && !row) Log::Error("Can't found mission id ({}) in tutorial", *next);
  }
  return chain;
}

void LogicSynMissionDataReqHandle::Wake() {
  _index = tutorial::MissionIndex;
  // StartPolicyGuide does nothing while this flag is set, and being static it outlives the
  // handler, so each new tutorial has to clear it.
  PanelPolicyGuideRoot::isInit = false;
}

void LogicSynMissionDataReqHandle::Gone() {
  if (_arrow) _arrow->Destroy();
}

void LogicSynMissionDataReqHandle::SetData(std::span<const uint8_t> bytes) {
  const auto stored = Decode<ls::protocol::mission::LogicSynMissionDataRepOld::Data>(bytes);
  // The stored record has the older form, so its fields are moved into the current one. The target
  // to capture then takes the name of the target to destroy.
  _data = {stored.retCode, stored.mainMissionDoneList, stored.curMissionList, stored.paramMap, 1};
  _data.paramMap.At(tutorial::CAPTURE_CENTRE).paramBeans.First().name =
      _data.paramMap.At(tutorial::DESTROY_CENTRE).paramBeans.First().name;
}

void LogicSynMissionDataReqHandle::ProcessRequestProtocol(const SharedRecord&) {
  if (_missions.empty()) Init();
  // Only marks the reply as due, so several requests before the next Frame get a single answer.
  _isDirty = true;
}

void LogicSynMissionDataReqHandle::Frame() {
  if (!std::exchange(_isDirty, false)) return;
  // Built from `_current` for every reply, so the list that came with the save is never sent.
  _data.curMissionList = {};
  if (_current) _data.curMissionList.Add(*_current);
  TeachBattleManager::SendProtocol<ls::protocol::mission::LogicSynMissionDataRep>(_data);
}

// From mission to mission.

void LogicSynMissionDataReqHandle::Init() {
  _missions = Chain();
  if (_index < std::ssize(_missions)) {
    Begin();
    return Fellow<MoveToEnterHandle>().UpdateMissionActor(_current->id);
  }
  // All missions were done before: the last one is shown as completed, and the battle closes at
  // once.
  if (!_missions.empty()) _current = {.id = _missions.back()->id, .state = LogicMissionData::Completed};
  TeachBattleManager::Instance()->NotifyBattleClose();
}

void LogicSynMissionDataReqHandle::Begin() {
  _current = {.id = _missions[_index]->id};
  // Both missions are about the centre, so the arrow stays from one to the other; ShowArrow leaves
  // an existing one alone.
  if (IsCurrent(tutorial::DESTROY_CENTRE) || IsCurrent(tutorial::CAPTURE_CENTRE)) {
    ShowArrow();
  } else if (_arrow) {
    _arrow->Destroy();
  }
  if (IsCurrent(tutorial::USE_POLICY)) CallLater(&LogicSynMissionDataReqHandle::StartPolicyGuide, POLICY_GUIDE_DELAY);
  // The player may have done the task ahead of time. If the base already stands when its mission
  // begins, the mission is finished right here.
  CheckCurMission();
}

std::optional<LogicSynMissionDataReqHandle::LogicMissionData> LogicSynMissionDataReqHandle::GetNextMissionData() {
  if (_index >= std::ssize(_missions)) return {};
  const path::Mission& done = *_missions[_index];
  if (done.rewardId2 > 0) Fellow<BuildListReqHandle>().AddBuildListById(done.rewardId2, done.rewardNum2);
  ++_index;
  // Without room on the disk, the battle goes on unsaved.
  Guard("saving the tutorial", [this] {
    // Comes before the index is stored: if saving throws, MissionIndex keeps the value that goes
    // with the older save.
    TeachBattleManager::Instance()->SaveAllData();
    tutorial::MissionIndex = _index;
  });
  if (_index < std::ssize(_missions)) {
    Begin();
    // May be finished already, through the check in Begin.
    return _current;
  }
  _current->state = LogicMissionData::Completed;
  DestroyPolicyGuide();
  TeachBattleManager::Instance()->NotifyBattleClose();
  return {};
}

// Progress.

void LogicSynMissionDataReqHandle::RunNextMission(int32_t missionId, int32_t process) {
  constexpr int32_t HIGHEST_COUNT = 2000;  // a higher first parameter is an id, and the second one counts
  if (!IsCurrent(missionId) || _current->state != LogicMissionData::Unfinished) return;
  const path::Mission& row = *_missions[_index];
  // With a first parameter of 3, the target is 3. With 5001 and a second parameter of 2, the
  // target is 2.
  const int32_t target = row.tOnePOne > HIGHEST_COUNT ? row.tOnePTwo : row.tOnePOne;
  // A `process` equal to ALL_OF_IT fills any target instead of adding 100. Other values add up and
  // stop at the target: 2 of 3 plus 2 gives 3.
  _current->progress1 = process == ALL_OF_IT ? target : std::min(_current->progress1 + process, target);
  if (_current->progress1 < target) return;

  // Set before the calls below, so a further report for this mission that they might cause is
  // ignored.
  _current->state = LogicMissionData::Finished;
  if (missionId == tutorial::USE_POLICY) {
    // The guide opens after a delay. If the mission is done sooner, it must not open any more.
    CancelCalls(&LogicSynMissionDataReqHandle::StartPolicyGuide);
    if (_policyGuide) _policyGuide->Get<PanelPolicyGuideRoot>()->OnClose();
  }
  TeachBattleManager::SendProtocol<ls::protocol::mission::LogicMissionCanSubmitRep>({.needDisplay = true});
}

// Needs a current mission. One without an entry in `paramMap` isn't done by this test, while an
// entry with an empty target list counts as done.
bool LogicSynMissionDataReqHandle::AreTargetsGone() const {
  const auto* params = _data.paramMap.Find(_current->id);
  return params && std::ranges::all_of(params->paramBeans, [this](const auto& target) {
           return Fellow<MoveToEnterHandle>().CheckIsDead(target.mapObjId);
         });
}

void LogicSynMissionDataReqHandle::CheckCurMission() {
  if (!_current) return;
  auto& world = Fellow<MoveToEnterHandle>();
  const EnterAttr* base = world.GetAttrByID(tutorial::FACTORY);
  // Capturing is done once the player has a centre, and building once the base exists and is no
  // longer under construction. Other missions are judged by their targets.
  const bool isDone = IsCurrent(tutorial::CAPTURE_CENTRE) ? world.GetCenterEnttr() != nullptr
                      : IsCurrent(tutorial::BUILD_BASE)
                          ? base && base->objAttr.curState.value != tutorial::word::BUILDING
                          : AreTargetsGone();
  if (isDone) RunNextMission(_current->id);
}

// Hints.

void LogicSynMissionDataReqHandle::ShowArrow() {
  constexpr Vec3 OVER_THE_CENTRE{2090, 0, 2592};
  const Ref<Object> model = ResourceLoader::LoadFromKernelBundle("Effect", "arrow_red");
  // Returning early while there is an arrow also keeps the layer event from being subscribed again
  // for it.
  if (_arrow || !model) return;
  _arrow = Object::Copy(model);
  _arrow->SetActive(true);
  _arrow->SetWorldPosition(OVER_THE_CENTRE);
  TerrainCamera::Instance()->OnLayerChange.Add(this, &LogicSynMissionDataReqHandle::RefreshGuideLOD);
  // Called by hand for the present layer, since the event tells only of later changes.
  RefreshGuideLOD(0, TerrainCamera::Instance()->LayerIndex());
}

void LogicSynMissionDataReqHandle::RefreshGuideLOD(int32_t, int32_t newLayer) {
  if (const auto levels = _arrow ? _arrow->Below<LodGroup>(true) : nullptr)
    levels->ForceLevel(std::max(0, newLayer - 1));
}

void LogicSynMissionDataReqHandle::StartPolicyGuide() {
  if (PanelPolicyGuideRoot::isInit) return;
  PanelGuide::FinshGuideByTask();
  _policyGuide = PanelPolicyGuideRoot::InitPanel();
}

void LogicSynMissionDataReqHandle::DestroyPolicyGuide() {
  // Covers a guide still waiting for its delay; the next line covers one that is open.
  CancelCalls(&LogicSynMissionDataReqHandle::StartPolicyGuide);
  if (_policyGuide) _policyGuide->Destroy();
}

}  // namespace kx
