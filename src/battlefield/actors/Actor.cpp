/*
 * Keeps an actor's server record, place, visibility and target, and applies the server's messages
 * to them. Edits of the record end in ApplyChange, which marks the actor as changed and enables
 * it; Frame then raises OnChanged once for all that came in. Initialize needs SetEnterAttr before
 * it, since it reads the weapon's config and the position. Server times decide whether a result or
 * a new record is still taken, and _lastSyncTime ties the record's processes to the game's clock.
 */
#include "battlefield/actors/Actor.hpp"

#include "base/numbers.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/actors/bearing.hpp"
#include "battlefield/actors/zoom.hpp"
#include "battlefield/presenters/Presenter.hpp"
#include "battlefield/presenters/units/TroopsPresenter.hpp"
#include "battlefield/session/DiplomacyManager.hpp"
#include "config/combat.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

constexpr float SUB_BUILDING_REACH = 150;

float AltitudeOf(int32_t serviceType) {
  if (serviceType == Actor::SERVICE_NAVY) return Common::ACTOR_Y_NAVY;
  return serviceType == Actor::SERVICE_AIR ? Common::ACTOR_Y_AIR : Common::ACTOR_Y_GROUND;
}

int32_t HurtIn(const BattleMapObjInfo& info) {
  constexpr int32_t DAMAGE = 2;
  const int32_t* damage = info.attrMap.Find(DAMAGE);
  // The absolute value of INT32_MIN doesn't fit into an int32_t, so the number is first raised to
  // -INT32_MAX.
  return damage ? std::abs(std::max(*damage, -INT32_MAX)) : 0;
}

/// The state with exactly one of IDLE and MOVE.
int32_t WithMotion(int32_t state, int32_t motion) {
  return (state & ~(1 << MapObjState::IDLE | 1 << MapObjState::MOVE)) | 1 << motion;
}

}  // namespace

void Actor::Initialize() {
  _altitude = AltitudeOf(_config->serviceType);
  SetTransformPos(TerrainCamera::LogicPosToWorldPos({_attr.curpos.x, _altitude, _attr.curpos.y}));
  PredictedPos = _transPos;
  const Vector2D& facing = _attr.orientation;
  const bool hasFacing = ToInt(facing.x) != 0 || ToInt(facing.y) != 0;
  SetTransformRot(hasFacing ? Quaternion::Look({facing.x, 0, facing.y}) : Quaternion());
  // The first record is no change to be told: the mark that ApplyChange set is taken back, and the
  // actor rests until the next ApplyChange enables it.
  _actorChanged = false;
  SetEnabled(false);
}

void Actor::Leave() {
  // ApplyChange copies this flag into _actorChanged, so edits made from here on no longer raise
  // OnChanged.
  _isRegistered = false;
  _actorChanged = false;
  _isVisible = true;  // so that its listeners hear of it even while a chip stands for it
  SetExposed(false);
}

// The record.

void Actor::SetEnterAttr(const EnterAttr& attr) {
  if (_config && Equals(_attr, attr)) return;
  if (!_config || attr.objAttr.weaType != WeaponType()) {
    // The lookup stands before any assignment. If At throws, the record, the config and the army
    // type still belong together.
    _config = &ResourceLoader::ConfigSets()._configGameUnit.weapons.At(attr.objAttr.weaType);
    _armyType = _config->armyType;
  }
  _attr = attr;
  _instName.reset();
  ApplyChange();
}

void Actor::ApplyChange() {
  _actorChanged = _isRegistered;
  SetEnabled(true);
  // An edit without a new server time, such as a state set on this side, must not move
  // _lastSyncTime, or the record's countdowns would begin anew.
  if (_attr.lastUpdateTime == _lastUpdateTimeSrv) return;
  _lastUpdateTimeSrv = _attr.lastUpdateTime;
  _lastSyncTime = static_cast<float>(World::Current().GameTime());
}

void Actor::Frame() {
  // The mark is cleared before the listeners run. A change made by one of them sets it again, and
  // the next line then keeps the actor enabled.
  if (std::exchange(_actorChanged, false)) OnChanged();
  SetEnabled(_actorChanged);  // what a listener has changed is told in the next frame
}

// The name is fetched on the first request and kept until SetEnterAttr takes in a different
// record.
const std::string& Actor::InstName() const {
  if (!_instName) _instName = _attr.name.Get();
  return *_instName;
}

void Actor::SetState(int32_t state) {
  _attr.objAttr.curState.value = state;
  ApplyChange();
}

void Actor::SetIsSpawn(bool isSpawn) {
  _attr.objAttr.extState = isSpawn ? ActorExtendState::Spawn : 0;
  ApplyChange();
}

void Actor::SetAttackTarget(const MapObjId& targetId, const Vector2D& targetPos, bool aoe) {
  _targetId = targetId == MapObjId() ? std::nullopt : std::optional(targetId);
  _targetLogicPos = {targetPos.x, 0, targetPos.y};
  _aoeAttacking = aoe;
  ApplyChange();
}

Ref<Actor> Actor::Target() const { return _targetId ? ActorManager::Instance()->TryGetActor(*_targetId) : nullptr; }

// Place and look.

void Actor::SetTransformPos(const Vec3& world) {
  GetObject().SetPosition(world);  // the actors' root stands at the origin
  _transPos = world;
  _transPosLogic = TerrainCamera::WorldPosToLogicPos(world);
}

void Actor::SetTransformRot(const Quaternion& rotation) {
  _transRot = rotation;
  _transForward = rotation * Vec3{0, 0, 1};
  TurnModel();
}

void Actor::TurnModel() {
  if (TroopsPresenter* formation = MyTroopsPresenter()) return formation->SetTransformRot(_transRot);
  GetObject().SetRotation(_transRot);
}

void Actor::SetExposed(bool exposed) {
  const bool wasExposed = std::exchange(_exposed, exposed);
  UpdateVisibleState();
  // Only the step from hidden to exposed is reported, and after UpdateVisibleState, so that the
  // manager meets an actor whose visibility is up to date.
  if (exposed && !wasExposed) ActorManager::Instance()->OnActorExposed(this);
}

void Actor::UpdateVisibleState() {
  const bool visible = _exposed && !(IsTroop() && IsFarLayer());
  if (std::exchange(_isVisible, visible) != visible) OnVisible(visible);
}

void Actor::SetPileUp(bool pileUp) {
  _pileUp = pileUp;
  // Models that have to be made first are left to the scouting pass, which spreads them over many frames.
  if (pileUp || _presenter || ActorManager::Instance()->IsModelCached(WeaponType())) UpdateVisibleState();
}

void Actor::SetIsSelected(bool selected) {
  if (std::exchange(_isSelected, selected) == selected) return;
  LastSelectedTime = static_cast<float>(World::Current().GameTime());
  OnSelected(selected);
}

void Actor::SetCurrentPresenter(const Ref<BasePresenter>& presenter) {
  const Ref<BasePresenter> previous = std::exchange(_presenter, presenter);
  if (previous == presenter) return;
  // PresenterAs casts _presenter, so this has to follow the exchange. TurnModel in turn needs the
  // new pointer to decide between turning the soldiers and turning the actor's own object.
  _troopsPresenter = PresenterAs<TroopsPresenter>();
  TurnModel();  // soldiers out of a pool still face where their last troop did
  OnModelChange(previous, presenter);
}

// Relations.

DiplomacyType Actor::GetDiplomacyType() const {
  return DiplomacyManager::Instance()->GetDiplomacy(PlayerId(), GangId(), 0);
}

DiplomacyType Actor::Relation() const {
  return DiplomacyManager::Instance()->GetDiplomacy(PlayerId(), GangId(), CampId());
}

bool Actor::IsOnesSubBuilding(const Ref<Actor>& sub, const Ref<Actor>& center) {
  // Squares are compared, which spares a root. The reach itself is outside: at a distance of 150,
  // 22500 < 22500 fails.
  return sub && center && sub->IsSubBuilding() && center->IsCenterBuilding() && sub->PlayerId() == center->PlayerId() &&
         SqrLength(sub->_transPosLogic - center->_transPosLogic) < SUB_BUILDING_REACH * SUB_BUILDING_REACH;
}

std::vector<Ref<Actor>> Actor::GetSubBuildings(const Ref<Actor>& center) {
  std::vector<Ref<Actor>> subs;
  for (const auto& [id, actor] : ActorManager::Instance()->Buildings()) {
    if (IsOnesSubBuilding(actor, center)) subs.push_back(actor);
  }
  return subs;
}

bool Actor::HasStandingSubBuilding(const Ref<Actor>& center) {
  return std::ranges::any_of(GetSubBuildings(center), [](const Ref<Actor>& sub) { return sub->Hp() > 0; });
}

std::vector<Ref<Actor>> Actor::GetStandingBuildings(const Ref<Actor>& center) {
  std::vector<Ref<Actor>> buildings = GetSubBuildings(center);
  std::erase_if(buildings, [](const Ref<Actor>& sub) { return sub->Hp() <= 0; });
  // The centre is judged by its RUIN state, the others by their strength, and it goes to the front
  // of the list. It must not be null here, although GetSubBuildings accepts that and finds
  // nothing.
  if (!center->HasState(MapObjState::RUIN)) buildings.insert(buildings.begin(), center);
  return buildings;
}

bool Actor::CanActorBeCaptured(const Ref<Actor>& actor) {
  return actor && actor->HasState(MapObjState::RUIN) && !HasStandingSubBuilding(actor);
}

// Messages. A result that is older than the record still shows its numbers.

void Actor::ProcessProtocol(const client::protocol::MapStartAttack::Data& attack) {
  const FightObjAttr& fight = attack.fightAttrObj;
  // Whoever isn't the attacker is taken for the defender, so the message may be handed to these
  // two alone.
  const bool isAttacker = Id() == fight.attackerId;
  if (isAttacker) {
    TakeState(attack.curState);
    SetAttackTarget(fight.defenderId, fight.defenderPos, false);
  }
  _attr.curpos = isAttacker ? fight.attackerPos : fight.defenderPos;
  ApplyChange();
}

void Actor::ProcessProtocol(const client::protocol::MapAttackResult::Data& result) {
  const FightObjAttr& fight = result.fightAttrObj;
  const bool isAttacker = Id() == fight.attackerId;
  if (isAttacker) {
    // Shown before TakeFigures runs, while the actor still holds its old strength beside the new
    // one passed here.
    Presenter::ShowTreat(*this, HpIn(result.attackerInfo));
  } else {
    Presenter::ShowHurt(fight.attackerId, *this, HurtIn(result.defenderInfo), false);
  }
  if (result.time < _attr.lastUpdateTime) return;
  _attr.curpos = isAttacker ? fight.attackerPos : fight.defenderPos;
  TakeFigures(isAttacker ? result.attackerInfo : result.defenderInfo, result.time);
}

void Actor::ProcessProtocol(const client::protocol::MapStartAoeAttack::Data& attack) {
  // No id is compared: the message is taken as the attacker's own. SetAttackTarget comes second
  // because it also applies the change.
  TakeState(attack.curState);
  SetAttackTarget(attack.defenderId, attack.targetPos, true);
}

void Actor::ProcessProtocol(const client::protocol::MapAoeAttackResult::Data& result) {
  const bool isAttacker = Id() == result.attackerId;
  const BattleMapObjInfo* own = isAttacker ? &result.attackerInfo : result.defenderInfoList.Find(Id());
  // An actor that is neither the attacker nor in the list of defenders is left as it is.
  if (!own) return;
  if (isAttacker) {
    Presenter::ShowTreat(*this, HpIn(*own));
  } else {
    Presenter::ShowHurt(result.attackerId, *this, HurtIn(*own), false);
  }
  if (result.time >= _attr.lastUpdateTime) TakeFigures(*own, result.time);
}

void Actor::ProcessProtocol(const client::protocol::NotifyChange::Data& change) {
  const EnterAttr& next = change.mapObj;
  // A whole record must be newer than the present one, while a result of the same time is still
  // taken. At 5000, a result of 5000 counts and a record of 5000 doesn't.
  if (next.lastUpdateTime <= _attr.lastUpdateTime) return;
  Presenter::ShowTreat(*this, IsBuilding() ? next.objAttr.sumHp : next.curNum);
  SetEnterAttr(next);
}

/// With its processes, which are those of this moment.
void Actor::TakeState(const MapObjState& state) {
  _attr.objAttr.curState = state;
  _lastSyncTime = static_cast<float>(World::Current().GameTime());
}

void Actor::TakeFigures(const BattleMapObjInfo& info, int64_t time) {
  MapObjAttr& figures = _attr.objAttr;
  figures.speed = info.speed;
  figures.curHp = info.curHp;
  figures.maxHp = info.maxHp;
  figures.sumHp = info.sumHp;
  _attr.curNum = info.curNum;
  // This has to come before SetState. It sets both update times to the same value, so the
  // ApplyChange inside SetState sees no new server time and leaves _lastSyncTime where it was
  // moved to.
  AdvanceProcesses(time);
  SetState(info.curState.value);
}

/// A result brings no processes. They and the time from which they count go on by the same whole seconds, so that work
/// neither stands still nor begins anew under hits that follow each other quickly.
void Actor::AdvanceProcesses(int64_t time) {
  const int32_t seconds = ToInt(static_cast<float>(time - _attr.lastUpdateTime) * 0.001f);
  // curTime and _lastSyncTime grow alike, so curTime + (now - _lastSyncTime) stays the same. With
  // curTime 10, sync 100 and now 105 that is 15; a result 2000 ms later makes it 12 + (105 - 102),
  // again 15.
  for (auto& [state, process] : _attr.objAttr.curState.processes) process.curTime += seconds;
  _attr.objAttr.extStartTime += int64_t{seconds} * 1000;
  _lastSyncTime += static_cast<float>(seconds);
  _lastUpdateTimeSrv = _attr.lastUpdateTime = time;
}

void ActorTroop::ProcessProtocol(const client::protocol::MoveBroadcast::Data& move) {
  Attr().curpos = move.curPos;
  Attr().destList = move.toList;
  // Place and route are set first, as SetState applies the change. The message brings no server
  // time, so the countdowns go on undisturbed.
  SetState(WithMotion(StateValue(), MapObjState::MOVE));
}

void ActorTroop::ProcessProtocol(const client::protocol::MoveStopBroadcast::Data& stop) {
  Attr().curpos = stop.curpos;
  // destList keeps its old route, so it is the state and not an empty list that tells that the
  // troop stands.
  SetState(WithMotion(StateValue(), MapObjState::IDLE));
}

}  // namespace kx
