/*
 * Carries a cast from the tap on an entry to the request that applies it. ReleaseAction stores the
 * policy and, by range type, asks the server at once or opens a choice on the map, whose commit
 * leads to the same check. If the server allows the cast, OnCheckPolicyUsabilityRep shows it, and
 * EffectOver sends it and raises Applied, which starts the cool-down in the lists of the casters
 * that listen. `_latest` is shared per world, so a new cast first ends the one before. EndCast is
 * the common way out and drops the target, so whatever reads the target must run earlier.
 */
#include "tech/casting/PolicyCaster.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/SocketWorker.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/orders/GuardedOrder.hpp"
#include "battlefield/command/troops/PanelCapture.hpp"
#include "battlefield/map/Common.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/presenters/PresenterTools.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "tech/casting/PanelPolicyReleaseConfirm.hpp"
#include "tech/casting/PanelSelectToReleasePolicy.hpp"
#include "tech/policies/PanelPolicesBarItem.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace ls::protocol::policy;
using ls::protocol::common::RequestRes;

/// 0 for a policy that brings no troops.
int32_t ArmyTypeBroughtBy(const path::Policy& policy) {
  const auto fields = ParseNumbers<int32_t>(policy.addArmyParam.Stored(), ",", 0);
  // The flag must be 1 and the first field must be a known weapon's id. Otherwise the 0 makes
  // OnSelecting skip its passability test.
  if (policy.addArmyFlag != 1 || fields.empty()) return 0;
  const auto* weapon = ResourceLoader::ConfigSets()._configGameUnit.weapons.Find(fields[0]);
  return weapon ? weapon->armyType : 0;
}

bool IsOnTheMap(const Vec3& logicPos) {
  const auto side = static_cast<float>(Common::BASICBLOCK_SIDECOUNT() * 64);
  // Both edges count as on the map: with a side count of 10 the side is 640, and x = 640 still
  // passes. The height isn't looked at.
  return logicPos.x >= 0 && logicPos.x <= side && logicPos.z >= 0 && logicPos.z <= side;
}

Ref<Object> MakeCircleMarker(const path::Policy& policy) {
  constexpr float CIRCLE_SCALE = 130;  // the model's radius
  const auto marker = PresenterTools::AddChild(nullptr, ResourceLoader::LoadFromKernelBundle("Effect", "Circle"));
  // A circleRadius of 270 gives (270 - 10) / 130 = 2, so the model is drawn at twice the marker's
  // own scale.
  if (marker) marker->Find("Circle")->SetScale(marker->Scale() * ((policy.circleRadius - 10) / CIRCLE_SCALE));
  return marker;
}

}  // namespace

std::string PolicyCaster::RangeTypeOf(const path::Policy& policy) {
  const bool needsCentre = policy.rangeType.Stored() == RANGE_TYPE_SELF && policy.target.Stored() == "MapObject";
  return needsCentre ? std::string(RANGE_TYPE_AREA) : policy.rangeType.Stored();
}

void PolicyCaster::Wake() {
  SocketWorker::AddProtListener<RequestRes>(this, &PolicyCaster::OnRequestRes);
  Applied.Add(this, &PolicyCaster::OnApplied);
}

void PolicyCaster::Gone() {
  // The marker was added without a parent, so it has to be destroyed by hand here.
  if (_circleObj) _circleObj->Destroy();
}

// The list.

void PolicyCaster::ClearEntries() {
  // The map is emptied before the objects go. AddEntry turns away ids that are still in it, so a
  // refill would otherwise add nothing for them.
  for (const auto& [id, entry] : std::exchange(_policyMap, {})) entry->GetObject().Destroy();
}

void PolicyCaster::AddEntry(const path::Policy& policy, int64_t timeLeft, PolicyType type) {
  if (HasEntry(policy.id)) return;
  const auto view = Object::Copy(_protoItem, _gridPolicies);
  view->name = std::to_string(policy.idX);
  view->SetActive(true);
  const Entry entry = _policyMap[policy.id] = view->Get<PanelPolicesBarItem>();
  // The callback names a virtual method, so a tap reaches the override in a derived class, such as
  // the one that first slides the drawer out.
  entry->InitData(policy, timeLeft, {this, &PolicyCaster::OnShowConfirmDialog}, type);
}

bool PolicyCaster::HasEntry(int32_t policyId, int32_t level, PolicyType type) const {
  return HasEntry(policyId) && _policyMap.at(policyId)->Shows(level, type);
}

void PolicyCaster::OnApplied(int32_t policyId) {
  // This is kept even if the policy isn't in this list, because a later RequestRes tells the kind
  // of request but not the policy.
  _applied = policyId;
  if (HasEntry(policyId)) _policyMap[policyId]->ResetTime();
}

// The beginning and the end of a cast.

void PolicyCaster::OnShowConfirmDialog(const path::Policy& p, Entry t) {
  // Policies that need a target skip the dialog, as the choice on the map has its own commit and
  // cancel buttons.
  if (RangeTypeOf(p) != RANGE_TYPE_SELF) return ReleaseAction(p, t);
  const auto dialog = OpenPopup<PanelPolicyReleaseConfirm>();
  dialog->InitData(p, t, {this, &PolicyCaster::ReleaseAction}, {this, &PolicyCaster::EndCast});
}

void PolicyCaster::ReleaseAction(const path::Policy& p, Entry t) {
  CommandManager::Instance()->StopCurrentCommand();
  // The earlier cast may be this object's own, so it must end before the fields below are
  // overwritten; EndCast has to find the old entry to make it touchable again.
  if (_latest) _latest->EndCast();
  _latest = this;
  _policy = &p;
  _armyType = ArmyTypeBroughtBy(p);
  _selectedPolicy = t;
  // The entry can't be tapped again until EndCast frees it.
  if (t) t->SetTouchable(false);

  const std::string rangeType = RangeTypeOf(p);
  if (rangeType == RANGE_TYPE_SELF) {
    CheckUsability();
  } else if (rangeType == RANGE_TYPE_AREA) {
    OpenChoice("POLICY_RELEASE_TITLE_AREA", &PolicyCaster::OnSelectCenterCommit);
    Selector::Instance()->OnSelecting.Add(this, &PolicyCaster::OnSelectingCenter);
  } else if (rangeType == RANGE_TYPE_CIRCLE) {
    OpenChoice("POLICY_RELEASE_TITLE_CIRCLE", &PolicyCaster::OnSelectingCommit);
    Selector::Instance()->OnSelecting.Add(this, &PolicyCaster::OnSelecting);
  }
}

void PolicyCaster::OpenChoice(const char* title, void (PolicyCaster::*commit)()) {
  Selector::Instance()->ClearSelection();
  OnChoosing(true);
  if (const auto capture = World::Current().First<PanelCapture>()) capture->OnBtnClose();  // it would hide the map
  const auto panel =
      UIManager::AddFlatPanel(UIManager::Instance()->_anchorBottom, "Panels", "panelSelectToReleasePolicy");
  _selectPanelObj = panel->Get<PanelSelectToReleasePolicy>();
  _selectPanelObj->InitData(Localization::Get(title), *_policy, {this, &PolicyCaster::EndCast}, {this, commit});
}

void PolicyCaster::CloseChoice() {
  if (!_selectPanelObj) return;
  // ReleaseAction adds one of these two handlers. Removing both saves keeping track of which it
  // was.
  Selector::Instance()->OnSelecting.Remove(this, &PolicyCaster::OnSelecting);
  Selector::Instance()->OnSelecting.Remove(this, &PolicyCaster::OnSelectingCenter);
  _selectPanelObj->GetObject().Destroy();
  OnChoosing(false);
}

// Also runs when no choice is open, as after a refused check or a cancelled dialog. `_policy`
// stays set, and EffectOver still reads it afterwards.
void PolicyCaster::EndCast() {
  CloseChoice();
  if (_circleObj) _circleObj->Destroy();
  if (const Entry entry = std::exchange(_selectedPolicy, {})) entry->SetTouchable(true);
  _actorId.reset();
  _currActor = {};
}

bool PolicyCaster::CancelChoice() {
  if (!IsAwaitingTarget()) return false;
  _latest->EndCast();
  return true;
}

// A circle.

void PolicyCaster::OnSelecting(const Picks& picks, Selector::EventBroadcast& broadcast) {
  const Vec3 logic = Selector::Instance()->TargetPointOf(picks);
  // A pick beside the map returns before SkipEvent, so the event isn't held back from others.
  if (!IsOnTheMap(logic)) return;
  broadcast.SkipEvent();
  // Type 0 brings no troops and may be placed on any ground. After a refusal, a marker from an
  // earlier pick stays where it was and remains the target.
  if (_armyType >= 1 && !TerrainDatabase::CanPass(_armyType, TerrainDatabase::getPassabilityType(logic))) {
    return UIManager::ShowErrorMessage(Localization::Get("POLICY_ERROR_POSITION_CANT_DROP"));
  }
  if (!_circleObj) _circleObj = MakeCircleMarker(*_policy);
  if (_circleObj) _circleObj->SetWorldPosition(TerrainCamera::LogicPosToWorldPos({logic.x, 3, logic.z}));
  _selectPanelObj->SetReady();
}

void PolicyCaster::OnSelectingCommit() {
  // The marker's position is the chosen point, so no marker means that nothing was picked. The
  // panel stays open for another try.
  if (!_circleObj) return UIManager::ShowErrorMessage(Localization::Get("POLICY_ERROR_POSITION_NOT_SET"));
  const Vec3 centre = TerrainCamera::WorldPosToLogicPos(_circleObj->WorldPosition());
  // The warning comes up if the policy targets enemies, the player's protection is on and a
  // hostile player is near the circle. Its callback then goes on with the cast.
  const bool endsProtection = _policy->target.Stored() == "Enemy" && PlayerManager::Instance()->HasProtectCity() &&
                              IsNearHostilePlayer({centre.x, centre.z});
  if (endsProtection) return UIManager::ShowAttackRemoveProtectMsgBox({this, &PolicyCaster::CastOnCircle});
  CastOnCircle();
}

/// Unless the choice was called off while a warning was open.
void PolicyCaster::CastOnCircle() {
  if (!IsChoosing()) return;
  // Just the panel is closed, not the whole cast: WithTarget still needs the marker for the
  // position.
  CloseChoice();
  CheckUsability();
}

// A centre.

/// One from a list may be out of sight, and has no actor then.
void PolicyCaster::OnSelectingCenter(const Picks& picks, Selector::EventBroadcast& broadcast) {
  broadcast.SkipEvent();
  const Picks targets = Selector::Instance()->TargetsOf(picks);
  const auto centre = std::ranges::find_if(targets, &Actor::IsCenterBuildingTp, &PickInfo::_armyType);
  // A pick without a centre leaves an earlier choice in place.
  if (centre == targets.end()) return;
  // The id is what the server gets. The actor may be empty and serves for the name and the place
  // of the effect.
  _actorId = centre->_id;
  _currActor = centre->FindActor();
  const std::string name = _currActor ? _currActor->InstName() : centre->_name;
  _selectPanelObj->SetTitle(Format(Localization::Get("POLICY_RELEASE_SELECTED_AREA"), Verbatim(name)));
  _selectPanelObj->SetReady();
}

void PolicyCaster::OnSelectCenterCommit() {
  CloseChoice();
  if (_actorId) return CheckUsability();
  // Unlike a circle, committing without a centre ends the cast, and the player has to tap the
  // entry again.
  EndCast();
  UIManager::ShowErrorMessage(Localization::Get("POLICY_RELEASE_NO_CENTER_SELECT"));
}

// The server.

template <class Message>
typename Message::Data PolicyCaster::WithTarget() const {
  // A policy on the caster himself has neither centre nor marker, so it is sent with a default id
  // and an untouched position.
  typename Message::Data request{.id = _policy->id, .mapObjId = _actorId.value_or(MapObjId())};
  if (_circleObj) {
    const Vec3 centre = TerrainCamera::WorldPosToLogicPos(_circleObj->WorldPosition());
    request.position = {centre.x, centre.z};
  }
  return request;
}

/// The mask keeps the player from beginning another cast, which would end this one.
void PolicyCaster::CheckUsability() {
  Request<CheckPolicyUsabilityReq, CheckPolicyUsabilityRep>(this, WithTarget<CheckPolicyUsabilityReq>())
      .Then(&PolicyCaster::OnCheckPolicyUsabilityRep)
      .Else([this](int32_t) { EndCast(); });
}

void PolicyCaster::OnCheckPolicyUsabilityRep(const CheckPolicyUsabilityRep::Data& reply) {
  if (reply.usability != 0) {
    ErrCodeManager::ShowServerError(reply.usability, false);
    return EndCast();
  }
  // This comes before EffectOver, whose EndCast drops the centre and the marker that PlaceEffect
  // reads.
  ShowCast(*_policy);
  EffectOver();
}

/// `ErrCodeManager` has told the player why.
void PolicyCaster::OnRequestRes(const RequestRes::Data& result) {
  // Results of other kinds of request arrive here too, hence the test of reqType.
  if (result.ret != 0 && result.reqType == ApplyPolicyReq::PROTOCOL_TYPE) TakeBack(_applied);
}

/// What has changed since the check has kept the policy from being cast, so it doesn't cool down.
void PolicyCaster::TakeBack(int32_t policyId) {
  if (HasEntry(policyId)) _policyMap[policyId]->CoolDown(0);
}

void PolicyCaster::PlaceEffect(const path::Policy& policy) const {
  if (policy.effect.IsEmpty() || (!_currActor && !_circleObj)) return;
  const auto effect =
      PresenterTools::AddChild(nullptr, ResourceLoader::LoadFromKernelBundle("zhengce", policy.effect.Stored()));
  if (effect) effect->SetWorldPosition(_currActor ? _currActor->TransformPos() : _circleObj->WorldPosition());
}

void PolicyCaster::EffectOver() {
  Monitor::UsePolicy(_policy->name, _policy->id);
  // The target has to be read before EndCast clears it. Applied follows without waiting for an
  // answer, so the cool-down starts at once, and TakeBack undoes it if the server refuses.
  SocketWorker::Send<ApplyPolicyReq>(WithTarget<ApplyPolicyReq>());
  EndCast();
  Applied(_policy->id);
}

}  // namespace kx
