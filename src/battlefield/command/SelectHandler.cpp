/*
 * Draws the marks that belong to the active pick: a flag for each queued order, a single marker
 * for the place of one order, and effects with a highlight on what is attacked. A change of
 * selection takes them off and builds them anew from the picks and the stored queues. Tasks then
 * look again every second, and hide or replace what no longer holds. `_showTarget` is shared by
 * the flags and the single marker, so the order in which they are cleared and shown matters. Flags
 * and effects move between a pool of spare ones and one of those in use.
 */
#include "battlefield/command/SelectHandler.hpp"

#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/Selector.hpp"
#include "engine/space/lod_group.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

// The zoom layers from which on they are hidden.
constexpr int32_t MARKER_LAYERS = 2, EFFECT_LAYERS = 3, FLAG_LAYERS = 4;

const char* GetFlagNameByTargetType(int32_t eventType) {
  switch (eventType) {
    case ExecuteListBean::Move:
      return "target_move";
    case ExecuteListBean::Enter:
      return "target_jinru";
    case ExecuteListBean::Attack:
      return "target_jingong";
    case ExecuteListBean::Hold:
      return "target_zhufang";
    case ExecuteListBean::Capture:
      return "target_zhanling";
    default:
      return nullptr;
  }
}

void ShowMarker(const Ref<Object>& marker, bool show) {
  if (marker) marker->SetActive(show);
}

/// It grows with the camera's distance, so that it stays readable.
void FitToLayer(Object& marker) {
  constexpr int LOWEST_DETAIL = 9;
  const auto& layers = TerrainCamera::Instance()->Layers();
  // The exponent below 1 lets the marker grow more slowly than the distance: at four times the
  // distance of the lowest layer it is about three times as large.
  const float scale = std::pow(layers[ZoomLayerIndex()]._disMiddle / layers.front()._disMiddle, 0.8f);
  marker.SetScale({scale, scale, scale});
  if (const auto details = marker.Get<LodGroup>()) details->ForceLevel(ZoomLayerIndex() > 2 ? LOWEST_DETAIL : -1);
}

void PlantMarker(Object& marker, const Vector2D& place) {
  marker.SetPosition(TerrainCamera::LogicPosToWorldPos({place.x, 0, place.y}));
  FitToLayer(marker);
}

/// Above those of the orders that lead to the same place, which it would hide.
void HoistFlag(Object& marker, ptrdiff_t flagsBelow) {
  constexpr float CLOTH_HEIGHT = 14;
  const auto flag = marker.Find("flag");
  // Set for 0 too, because a flag from the pool may still hang at the height of its last use. With
  // two flags below it rises by 28 along its own upward axis.
  if (flag) flag->SetPosition(flag->Rotation() * Vec3{0, CLOTH_HEIGHT * static_cast<float>(flagsBelow), 0});
}

/// The active pick is the player's and has something to do, in view or out of it.
bool IsActivePickBusy() {
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  if (!active || !active->IsMy()) return false;
  const int32_t state = active->StateNow();
  // Idle takes both tests; if either fails, the pick counts as busy.
  return !(MapObjState::Has(state, MapObjState::STATE_Idle) && MapObjState::Has(state, MapObjState::IDLE));
}

}  // namespace

COMPONENT(SelectHandler) {}

void SelectHandler::Wake() {
  _markers = Object::Create("Markers");
  // A missing model leaves a null entry here, which the later uses check for.
  _mapTarget = {{MOVE_TARGET, MakeMarker("target_move")},
                {ATTACK_TARGET, MakeMarker("target_jingong")},
                {HOLD_TARGET, MakeMarker("target_zhufang")}};
  _curTarget = _mapTarget[MOVE_TARGET];
  _protoEffect = ResourceLoader::LoadFromKernelBundle("Effect", "target_gongji");
}

/// Hidden; none when the model is missing.
Ref<Object> SelectHandler::MakeMarker(std::string_view name) const {
  const Ref<Object> model = ResourceLoader::LoadFromKernelBundle("Effect", name);
  if (!model) return {};
  const auto marker = Object::Copy(model, _markers);
  marker->SetEulerAngles({0, 180, 0});  // its face to the player
  marker->SetActive(false);
  return marker;
}

void SelectHandler::Start() {
  SocketWorker::AddProtListener<ls::protocol::view::ShortcutInfoRes>(this, &Self::OnShortcutInfoRes);
  Selector::Instance()->OnSelectionChange.Add(this, &Self::OnSelectionChange);
  TerrainCamera::Instance()->OnLayerChange.Add(this, &Self::OnLayerChange);
  CommandManager::Instance()->OnCommandConfirm.Add(this, &Self::HandleOnCommandConfirm);
}

void SelectHandler::OnSelectionChange() {
  _isOrderedAnew = false;
  _targetId = {};
  // Before the flags are planted: it resets `_showTarget`, and the watch over the new queue would
  // otherwise hide its flag after a second.
  ClearFlagTarget();
  RefreshFlagTargetOnChange();
  ShowAttackTarget();
}

void SelectHandler::OnLayerChange(int32_t, int32_t now) {
  // `_showTarget` may have been set by the flags alone. Without the test for the running task, a
  // zoom would bring back the marker of an earlier order.
  ShowMarker(_curTarget, _showTarget && _corRefreshTarget.IsRunning() && now < MARKER_LAYERS);
  if (_curTarget) FitToLayer(*_curTarget);
  for (const Flag& flag : _usingFlagPool) FitToLayer(*flag.object);
  for (const Ref<Object>& effect : _usedPool) ShowMarker(effect, now < EFFECT_LAYERS);
}

// Never ends by itself; whoever clears the marker stops the task. Once the pick is found idle,
// `_showTarget` stays false until something new is shown, so a hidden marker doesn't return when
// the pick gets busy again. The first look comes after a second, which is how long a marker shows
// even for an idle pick.
Task SelectHandler::ShowWhileBusy(Ref<Object> marker, int32_t belowLayer) {
  while (true) {
    co_await Seconds(1);
    _showTarget = _showTarget && IsActivePickBusy();
    ShowMarker(marker, _showTarget && ZoomLayerIndex() < belowLayer);
  }
}

// The flags of a queue.

void SelectHandler::RefreshFlagTargetOnChange() {
  // Comes first, so that the old flags also go when the new pick has no queue.
  RecycleAllFlagObj();
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  const auto* queue = active ? active->QueuedOrders() : nullptr;
  if (queue) ShowExeQueueFlagTarget({.id = *active->_id, .type = 1, .eventList = *queue});
}

void SelectHandler::ShowExeQueueFlagTarget(const client::protocol::AddExecuteListRep::Data& retData) {
  RecycleAllFlagObj();
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  // `IsMy` proves that there is an id, so the id may be read only after it.
  if (!active || !active->IsMy() || active->_id->instance != retData.id.instance) return;
  std::vector<DestPoint> points;
  for (const ExecuteListBean& order : retData.eventList) points.push_back({order.eventType, order.despos});
  ShowFlagOnTargetPos(points);
}

void SelectHandler::ShowFlagOnTargetPos(const std::vector<DestPoint>& pList) {
  for (const DestPoint& point : pList) {
    const auto flag = GetFlagObj(point.pointType);
    if (!flag) continue;
    _showTarget = true;
    flag->SetActive(ZoomLayerIndex() < FLAG_LAYERS);
    PlantMarker(*flag, point.pointPos);
    const auto isThere = [&](const DestPoint& other) { return Equals(other.pointPos, point.pointPos); };
    // Counts only the points before this one, by its address in the vector. For orders to A, B and
    // A again the counts are 0, 0 and 1, so the third flag hangs one cloth higher.
    HoistFlag(*flag, std::count_if(pList.data(), &point, isThere));
    if (&point != &pList.front()) continue;
    _corRefreshFlag.Stop();
    _corRefreshFlag = Run(ShowWhileBusy(flag, FLAG_LAYERS));
  }
}

// Takes a spare flag of the same type, or makes one. A flag is in one of the two pools at a time.
// An unknown type and a missing model both give null, and nothing is pooled.
Ref<Object> SelectHandler::GetFlagObj(int32_t flagType) {
  const char* name = GetFlagNameByTargetType(flagType);
  if (!name) {
    Log::Error("Can't get objName, flagType = {}", flagType);
    return {};
  }
  Ref<Object> flag;
  if (const auto spare = std::ranges::find(_targetFlagPool, flagType, &Flag::type); spare != _targetFlagPool.end()) {
    flag = spare->object;
    _targetFlagPool.erase(spare);
  } else {
    flag = MakeMarker(name);
  }
  if (flag) _usingFlagPool.push_back({flagType, flag});
  return flag;
}

// The flag has to be among those in use, as the search result is used unchecked. It is copied to
// the spare ones before the erasure, which invalidates the iterator.
void SelectHandler::RecycleFlagObj(Ref<Object> obj) {
  const auto flag = std::ranges::find(_usingFlagPool, obj, &Flag::object);
  obj->SetActive(false);
  _targetFlagPool.push_back(*flag);
  _usingFlagPool.erase(flag);
}

void SelectHandler::RecycleAllFlagObj() {
  // Or the watch could switch a recycled flag on again.
  _corRefreshFlag.Stop();
  while (!_usingFlagPool.empty()) RecycleFlagObj(_usingFlagPool.back().object);
}

// The single marker.

void SelectHandler::ShowFlagTarget(int32_t targetType, const Vector2D& targetPos) {
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  // A point on the ground passes, as it has no id; an object of somebody else gets no marker.
  if (active && active->_id && !active->IsMy()) return;
  // Has to run while `_curTarget` is still the former marker, or that one would stay on the map.
  ClearFlagTarget();
  // Throws for a type other than the three constants of the class.
  _curTarget = _mapTarget.at(targetType);
  if (!_curTarget) return;
  _showTarget = true;
  _curTarget->SetActive(ZoomLayerIndex() < MARKER_LAYERS);
  PlantMarker(*_curTarget, targetPos);
  _corRefreshTarget = Run(ShowWhileBusy(_curTarget, MARKER_LAYERS));
}

void SelectHandler::ClearFlagTarget() {
  _showTarget = false;
  _corRefreshTarget.Stop();  // or the flags of the next queue would bring it back
  ShowMarker(_curTarget, false);
}

// What is attacked.

void SelectHandler::OnShortcutInfoRes(const ls::protocol::view::ShortcutInfoRes::Data& info) {
  const PickInfo* active = Selector::Instance()->ActiveSelection();
  // A pick of the ground has no id and so never equals the one in the answer.
  if (active && active->_id == info.targetId && !_isOrderedAnew) _targetId = info.assignedTargetId;
}

void SelectHandler::HandleOnCommandConfirm() {
  _isOrderedAnew = true;
  // Until the next answer for a new selection, the marks follow the target that the actor itself
  // reports.
  _targetId = {};
}

void SelectHandler::ShowAttackTarget() {
  _corAttackTarget.Stop();
  // The stopped task was most likely in its wait, with its marks still on the map.
  RemoveAttackMarks();
  const Picks& picks = Selector::Instance()->Selections();
  const auto actor = picks.size() == 1 && picks.front().IsMy() ? picks.front().FindActor() : nullptr;
  if (actor) _corAttackTarget = Run(UpdateAttackTarget(actor));
}

Task SelectHandler::UpdateAttackTarget(Ref<Actor> actor) {
  while (actor) {
    // The target is settled first, because `VictimsOf` reads it. The marks stay for a second, then
    // all are taken off and worked out afresh, so that a victim which is no longer hit loses its
    // own.
    _target = ActorManager::Instance()->TryGetActor(_targetId);
    if (!_target) _target = actor->Target();
    _targetList = VictimsOf(*actor);
    ShowAttackTargetEffect(true);
    SetActorHighLight(_target, true);
    co_await Seconds(1);
    RemoveAttackMarks();
  }
}

// For a single target the list may hold a null, which the users of the list check. An area attack
// hits other camps within 50 of the target point, and only those that are in the air or on the
// ground as the target is; without a target, those on the ground. An actor 30 and 40 away along
// the two axes lies exactly on the rim and is left out.
std::vector<Ref<Actor>> SelectHandler::VictimsOf(const Actor& attacker) const {
  constexpr float AREA_RADIUS = 50;
  if (!attacker.HasState(MapObjState::ATTACK)) return {};
  if (!attacker.AoeAttacking()) return {_target};
  const bool sky = _target && _target->TransformPosLogic().y > 0;
  std::vector<Ref<Actor>> victims;
  for (const auto& [id, other] : ActorManager::Instance()->Actors()) {
    if (other->CampId() == attacker.CampId() || (other->TransformPos().y > 0) != sky) continue;
    if (SqrLength(Flat(other->TransformPosLogic()) - attacker.TargetLogicPos()) < AREA_RADIUS * AREA_RADIUS) {
      victims.push_back(other);
    }
  }
  return victims;
}

// Showing highlights each victim but puts an effect only on visible ones. Hiding also empties the
// list and returns the effects to the pool.
void SelectHandler::ShowAttackTargetEffect(bool show) {
  for (const Ref<Actor>& victim : _targetList) {
    if (show && victim && victim->IsVisible()) AddAttackEffect(*victim);
    SetActorHighLight(victim, show);
  }
  if (show) return;
  _targetList.clear();
  for (const Ref<Object>& effect : std::exchange(_usedPool, {})) {
    if (!effect) continue;
    effect->SetActive(false);
    // A spare effect must not stay a child of the victim, or it would go when the victim does.
    effect->SetParent(nullptr);
    _effectPool.push_back(effect);
  }
}

void SelectHandler::AddAttackEffect(const Actor& victim) {
  if (!_protoEffect) return;
  if (_effectPool.empty()) _effectPool.push_back(Object::Copy(_protoEffect));
  const Ref<Object> effect = _usedPool.emplace_back(_effectPool.back());
  _effectPool.pop_back();
  effect->name = _protoEffect->name;
  effect->SetParent(victim.ActorTransform(), Placement::Reset);
  effect->SetActive(ZoomLayerIndex() < EFFECT_LAYERS);
}

void SelectHandler::RemoveAttackMarks() {
  ShowAttackTargetEffect(false);
  // The target is highlighted even when it isn't among the victims, for instance before the attack
  // has begun, so it has to be cleared apart from them.
  SetActorHighLight(std::exchange(_target, nullptr), false);
}

void SelectHandler::SetActorHighLight(const Ref<Actor>& a, bool highlight) {
  if (a && a->CurrentPresenter() && (highlight || !a->IsSelected())) a->CurrentPresenter()->DrawSelected(highlight);
}

}  // namespace kx
