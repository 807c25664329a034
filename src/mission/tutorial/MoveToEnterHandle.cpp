/*
 * Keeps the records of the tutorial's battlefield and holds them in step with the actors that
 * stand for them. SetData fills the list and starts two tasks: the timed rounds of combat and a
 * loop that runs every frame, copies places from the actors and turns beaten objects into dead
 * ones. Orders go through SetState, which writes record and actor together; objects that come or
 * are replaced go through Add, which also tells the scripts and the client. An order to move and
 * an order to attack exclude each other, so giving one withdraws the other. Until SetData has run,
 * there is nothing to save.
 */
#include "mission/tutorial/MoveToEnterHandle.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/random.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "config/combat.hpp"
#include "mission/guide/PanelPolicyGuideRoot.hpp"
#include "mission/tutorial/CreateCommonBuildingReqHandle.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/combat_rules.hpp"
#include "mission/tutorial/scripts/TeachBattleScirptManager.hpp"
#include "mission/tutorial/scripts/tutorial_seeds.hpp"
#include "mission/tutorial/small_handlers.hpp"
#include "mission/tutorial/state_handlers.hpp"

namespace kx {
namespace {

namespace word = tutorial::word;

// The map is flat for the rules: x and z of the actor become x and y here, and its height is
// dropped.
Vector2D PlaceOfActor(const Actor& actor) { return {actor.TransformPosLogic().x, actor.TransformPosLogic().z}; }

// The limit itself doesn't count: a troop at a distance of 7.9 has arrived, one at exactly 8 has
// not.
bool HasReached(const Actor& actor, const Vector2D& place) {
  constexpr float NEAR_ENOUGH = 8;
  return tutorial::Distance(PlaceOfActor(actor), place) < NEAR_ENOUGH;
}

}  // namespace

// Every loaded object is enrolled for combat at once; those added later are enrolled by Follow.
// The first round comes ROUND_SECONDS after loading, because StartCheckHp waits before it looks
// for fights.
void MoveToEnterHandle::SetData(std::span<const uint8_t> bytes) {
  _data = Decode<client::protocol::MoveToEnter::Data>(bytes);
  _addEnterAttrs = tutorial::Seeds::Load().missionAttrs;
  for (EnterAttr& attr : _data.enterList) {
    _attactAttrs.Add(attr.id);
    // Work that was under way when the world was saved has to be started again, since the record
    // holds only the state and not the task that ends it.
    if (attr.objAttr.curState.value == word::BUILDING) Fellow<CreateCommonBuildingReqHandle>().BeginWork(attr);
  }
  UpdateShortInfo();
  _isLoaded = true;
  // The handle is kept so that UpdateMoveEnterAttr can stop the rounds and start them afresh after
  // a policy's strike.
  _checkHp = Run(StartCheckHp());
  Run(UpdateMoveEnterAttr());
}

SharedRecord MoveToEnterHandle::SaveData() {
  if (!_isLoaded) return {};
  // Lists are shared handles, so the objects are copied before the loop below changes their
  // states. Without the copy, saving would alter the battle that is still running.
  client::protocol::MoveToEnter::Data saved{_data.enterList.Copy(), _data.fightObjList};
  for (EnterAttr& attr : saved.enterList) {
    // The first test compares the whole value, the second looks for a bit. A gun with SET_UP and a
    // further bit such as FIRING therefore keeps its state, while anything with OCCUPYING in it
    // becomes idle.
    const int32_t state = attr.objAttr.curState.value;
    // A capture isn't resumed, and nothing else would end this state.
    attr.objAttr.curState = {state == word::SET_UP || state & word::OCCUPYING ? word::IDLE : state};
  }
  return saved;
}

EnterAttr* MoveToEnterHandle::GetAttrByID(const MapObjId& id) {
  EnterAttr* found = std::ranges::find(_data.enterList, id, &EnterAttr::id);
  return found == _data.enterList.end() ? nullptr : found;
}

bool MoveToEnterHandle::CheckIsDead(const MapObjId& id) {
  const EnterAttr* attr = GetAttrByID(id);
  return !attr || attr->objAttr.curState.value == word::RUIN;
}

bool MoveToEnterHandle::CheckRoleIsInPos(const MapObjId& id) {
  const EnterAttr* attr = GetAttrByID(id);
  return !attr || attr->objAttr.curState.Has(MapObjState::IDLE);
}

bool MoveToEnterHandle::CheckIsBuild() const {
  return std::ranges::any_of(_data.enterList, [](const EnterAttr& attr) {
    return attr.id.owner == tutorial::PLAYER && attr.objAttr.curState.value == word::BUILDING;
  });
}

// Objects that come and go.

void MoveToEnterHandle::UpdateMissionActor(int32_t missionId) {
  // The new objects are collected first and added in one go, so the scripts and the client are
  // told once for the whole mission.
  List<EnterAttr> objects;
  for (const MapObjId& id : TeachBattleScirptManager::Instance()->ObjectsOf(missionId)) {
    const EnterAttr* pattern = std::ranges::find(_addEnterAttrs, id, &EnterAttr::id);
    // An object that is already on the map is passed over, so a second call for the same mission
    // doesn't double it. Ids without a pattern are passed over too.
    if (pattern == _addEnterAttrs.end() || GetAttrByID(id)) continue;
    EnterAttr& object = objects.Add(*pattern);
    if (id.owner == tutorial::PLAYER) object.pName = GameLobbyManager::EnterBattleData.userName;
  }
  if (!objects.IsEmpty()) Add(objects);
}

void MoveToEnterHandle::UpdateArmyActor(int32_t weaponId, int32_t count) {
  constexpr Vector2D MUSTER{2018, 2621}, SPREAD{5, 15};
  constexpr int32_t MOST_OFFSET = 999'999;
  // A pattern for a troop is found under an id whose instance is the weapon's own number; the copy
  // gets another instance below.
  const EnterAttr* pattern = std::ranges::find(_addEnterAttrs, MapObjId{tutorial::PLAYER, weaponId}, &EnterAttr::id);
  if (pattern == _addEnterAttrs.end()) return;

  Random& random = Random::Main();
  EnterAttr troop = *pattern;
  // Draws again until the id is free. The player's centre is excluded by name as well, so a troop
  // can't take its id even while the centre has no record.
  do {
    troop.id.instance = weaponId + random.Whole(0, MOST_OFFSET);
  } while (GetAttrByID(troop.id) || troop.id == tutorial::OWN_CENTRE);
  troop.pName = GameLobbyManager::EnterBattleData.userName;
  // The troop appears around MUSTER, with more room along y than along x. Offsets of 0.5 and -1,
  // for example, give 2018 + 2.5 = 2020.5 and 2621 - 15 = 2606.
  troop.curpos = {MUSTER.x + SPREAD.x * random.InDisc()[0], MUSTER.y + SPREAD.y * random.InDisc()[1]};
  troop.curNum = count;
  // The pattern's curHp is the health of one unit, and sumHp that of the whole troop: 10 units of
  // 50 make 500.
  troop.objAttr.sumHp = count * troop.objAttr.curHp;
  Add({troop});
}

// Records are removed before the new ones are appended, and both steps may move the list's
// elements. Pointers from GetAttrByID must not be used after this call. The scripts are updated
// once the list is complete, so they see the new objects.
void MoveToEnterHandle::Add(const List<EnterAttr>& objects, const List<MapObjId>& inPlaceOf) {
  _data.enterList.RemoveIf([&](const EnterAttr& attr) { return inPlaceOf.Contains(attr.id); });
  _data.enterList.Append(objects.begin(), objects.end());
  TeachBattleScirptManager::Instance()->UpdateScript();
  SendChangeViewRes(objects, inPlaceOf);
  UpdateShortInfo();
}

/// The message carries differences, so the new ones are added to one that hasn't been delivered yet.
void MoveToEnterHandle::SendChangeViewRes(const List<EnterAttr>& enterList, const List<MapObjId>& leaveList) {
  using client::protocol::ChangeViewRes;
  const SharedRecord waiting = TeachBattleManager::Instance()->Pending(ChangeViewRes::PROTOCOL_TYPE);
  ChangeViewRes::Data change = waiting ? *waiting.As<ChangeViewRes::Data>() : ChangeViewRes::Data();
  // An object that came and left before delivery is taken out of the entering ones. Its id still
  // goes on the leaving list.
  change.enterList.RemoveIf([&](const EnterAttr& attr) { return leaveList.Contains(attr.id); });
  change.enterList.Append(enterList.begin(), enterList.end());
  change.leaveList.Append(leaveList.begin(), leaveList.end());
  TeachBattleManager::SendProtocol<ChangeViewRes>(change);
}

void MoveToEnterHandle::UpdateShortInfo() {
  auto& infos = Fellow<ShortcutInfoReqHandle>();
  for (const EnterAttr& attr : _data.enterList) {
    infos.SetInfo(
        {.targetId = attr.id, .name = attr.name, .plusLevel = 1, .roleName = attr.pName, .gangName = attr.gangName});
  }
}

// Orders and states.

void MoveToEnterHandle::SetState(Actor& actor, const MapObjState& state) {
  // The record may be gone already while the actor is still there; the actor gets its state all
  // the same.
  if (EnterAttr* attr = GetAttrByID(actor.Id())) attr->objAttr.curState = state;
  actor.Attr().objAttr.curState = state;
  ++actor.Attr().lastUpdateTime;
  actor.ApplyChange();
}

void MoveToEnterHandle::SetBuildingFinish(const MapObjId& id) {
  if (const auto actor = ActorManager::Instance()->TryGetActor(id)) SetActorIdle(*actor);
  UpdateShortInfo();
}

// Nothing happens unless both the actor and its record exist.
void MoveToEnterHandle::OrderMove(const MapObjId& id, const Vector2D& dest) {
  const auto actor = ActorManager::Instance()->TryGetActor(id);
  if (!actor || !GetAttrByID(id)) return;
  // If the older destination stayed, SetActorIdle would send the troop there as soon as it arrived
  // at the new one.
  _attackToAttrs.Remove(id);
  SetActorMove(*actor, dest);
  // SetActorMove may refuse, for instance while a gun is setting up. Such a troop must not be
  // listed as moving, or CheckCanAttack would keep it from firing although it stands still.
  if (actor->HasState(MapObjState::MOVE)) _movingAttrs.Add(id);
}

void MoveToEnterHandle::OrderAttack(const MapObjId& id, const Vector2D& dest, const MapObjId& targetId) {
  const EnterAttr *attr = GetAttrByID(id), *target = GetAttrByID(targetId);
  if (!attr) return;
  const bool canAttack = target && CheckCanAttack(*attr, *target);
  _movingAttrs.Remove(id);
  _attactAttrs.Add(id);
  // The destination is stored even if the troop stays to fight, because SetActorIdle looks it up
  // when the fight is over and sends the troop on.
  _attackToAttrs.Set(id, dest);
  if (const auto actor = ActorManager::Instance()->TryGetActor(id); actor && !canAttack) SetActorMove(*actor, dest);
}

void MoveToEnterHandle::SetActorMove(Actor& actor, const Vector2D& dest) {
  // The dead can't move, and neither can those in the middle of setting up or of a capture. The
  // order is dropped without a reply.
  if (actor.StateValue() & (word::SETTING_UP | word::OCCUPYING | word::RUIN | word::DYING)) return;
  // The destination has to be in place before SetState, which applies the change to the actor.
  actor.Attr().destList = {dest};
  SetState(actor, {word::MOVING});
}

// Ends a march or a fight but keeps what outlasts it: a gun stays set up, and unfinished work goes
// on. The new state must be written before CheckAttackToAttrs, which may set the troop moving
// again; the other way round, that move would be overwritten.
void MoveToEnterHandle::SetActorIdle(Actor& actor) {
  const MapObjState old = actor.Attr().objAttr.curState;
  if (old.value & (word::DYING | word::RUIN)) return;
  if (old.value & word::SET_UP) {
    SetState(actor, {word::SET_UP | word::IDLE});
  } else if (const int32_t work = old.value & (word::SETTING_UP | word::OCCUPYING)) {
    // The processes are carried over, since they hold the timing of the work that goes on.
    SetState(actor, {work | word::IDLE, old.processes});
  } else {
    SetState(actor, {word::IDLE});
  }
  _movingAttrs.Remove(actor.Id());
  CheckAttackToAttrs(actor);
}

/// After a fight on the way, the troop goes on.
void MoveToEnterHandle::CheckAttackToAttrs(Actor& actor) {
  const Vector2D* dest = _attackToAttrs.Find(actor.Id());
  if (!dest) return;
  // A gun that has been set up doesn't march on. Its order is then forgotten, just as on arrival.
  if (!HasReached(actor, *dest) && !(actor.StateValue() & word::SET_UP)) return SetActorMove(actor, *dest);
  _attackToAttrs.Remove(actor.Id());
}

void MoveToEnterHandle::SetActorDie(Actor& actor) {
  // FollowActors removes the record of a dying troop right after this. A building stays in the
  // list as a ruin.
  if (!actor.IsBuilding()) return SetState(actor, {word::DYING});
  // FollowActors may hand over the same beaten building in frame after frame. Without this line,
  // each of them would start the next mission or call for the camp's objects again.
  if (actor.HasState(MapObjState::RUIN)) return;
  SetState(actor, {word::RUIN});
  if (actor.Id() == tutorial::ENEMY_CENTRE) {
    Fellow<LogicSynMissionDataReqHandle>().RunNextMission(tutorial::DESTROY_CENTRE);
  } else if (actor.Id() == tutorial::ENEMY_CAMP) {
    UpdateMissionActor(tutorial::CAMP_HAS_FALLEN);
  }
}

// The capture.

void MoveToEnterHandle::ChangeRelationShip(const MapObjId& id, int64_t roleId) {
  constexpr int32_t CANNOT_BE_CAPTURED = 131;
  if (id.owner == roleId) return;
  if (id != tutorial::ENEMY_CENTRE) return TeachBattleManager::SendErrorCode(CANNOT_BE_CAPTURED);
  // Further requests are ignored while one capture runs. The flag is cleared at the end of
  // WaitChangeRelationShip, or by Gone if the world ends first.
  if (std::exchange(isOccypying, true)) return;
  CommandManager::Instance()->UpdateCommandsBar(false);
  Run(WaitChangeRelationShip(id, roleId));
}

// The id is taken by value because the task outlives the call that started it. The occupier may
// die or vanish during the waits, so it is tested anew before each use.
Task MoveToEnterHandle::WaitChangeRelationShip(MapObjId id, int64_t roleId) {
  constexpr int32_t SECONDS = 3;
  const Ref<Actor> occupier = ActorManager::Instance()->TryGetActor(tutorial::OCCUPIER);
  const auto isAlive = [&] { return occupier && !occupier->HasState(MapObjState::DEAD); };
  if (isAlive()) SetState(*occupier, {word::OCCUPYING, {{MapObjState::Occupying, {.totalTime = SECONDS}}}});
  co_await Frames(3);
  TerrainCamera::Instance()->FreezingCamera(true);
  co_await Seconds(SECONDS);

  // The capture goes through whether or not the occupier is still alive; only its own change of
  // state depends on that.
  Capture(id, roleId);
  if (isAlive()) SetState(*occupier, {word::IDLE});
  TerrainCamera::Instance()->FreezingCamera(false);
  isOccypying = false;
}

// The owner is part of the id, so a captured centre is a new object that takes the place of the
// old one. Name, gang and camp come from the first record that the new owner has in the list;
// without one, nothing is captured.
void MoveToEnterHandle::Capture(const MapObjId& id, int64_t roleId) {
  constexpr int32_t LEADERSHIP = 4;
  const EnterAttr* old = GetAttrByID(id);
  const EnterAttr* victor = std::ranges::find(_data.enterList, roleId, [](auto& attr) { return attr.id.owner; });
  if (!old || victor == _data.enterList.end()) return;

  // This must be a copy, since Add removes the record that `old` points to.
  EnterAttr centre = *old;
  centre.id.owner = roleId;
  centre.pName = victor->pName;
  centre.gangId = victor->gangId;
  centre.gangName = victor->gangName;
  centre.gangIcon = victor->gangIcon;
  centre.campId = victor->campId;
  centre.level = tutorial::BUILDING_LEVEL;
  centre.curNum = 1;
  centre.objAttr.sumHp = centre.objAttr.maxHp;
  centre.objAttr.curState = {word::IDLE};
  centre.lastUpdateTime = 1;
  Add({centre}, {id});
  // The mission is checked after the exchange, when the list already shows the new owner.
  Fellow<LogicSynMissionDataReqHandle>().CheckCurMission();
  Fellow<SynRoleInfoHandle>().AddLeadPoint(LEADERSHIP);
}

// Keeping in step with the actors.

Task MoveToEnterHandle::UpdateMoveEnterAttr() {
  co_await NextFrame();
  while (ActorManager::Instance()) {
    FollowActors();
    // The flag is reset as it is read, so one attack by policy strikes once. The running round is
    // stopped and begun anew, which puts the next ordinary round a full ROUND_SECONDS after the
    // strike.
    if (std::exchange(PanelPolicyGuideRoot::IsDoingAttack, false)) {
      _checkHp.Stop();
      FindFights();
      StrikeByPolicy();
      _checkHp = Run(StartCheckHp());
    }
    co_await NextFrame();
  }
}

// Health goes from the record to the actor, place and direction from the actor to the record.
// Objects without an actor are left as they are.
void MoveToEnterHandle::FollowActors() {
  std::vector<Ref<Actor>> fallen;
  int32_t ownTroops = 0;
  for (EnterAttr& attr : _data.enterList) {
    const auto actor = ActorManager::Instance()->TryGetActor(attr.id);
    if (!actor) continue;
    if (tutorial::IsBeaten(attr)) {
      attr.objAttr.sumHp = 0;
      fallen.push_back(actor);
    } else {
      ownTroops += attr.id.owner == tutorial::PLAYER && actor->IsTroop();
      Follow(attr, *actor);
    }
    // The actor is refreshed only if its health differs. With 500 in the actor and 430 in the
    // record, the actor gets 430 and applies the change; in the next frame both are equal and
    // nothing happens.
    if (std::exchange(actor->Attr().objAttr.sumHp, attr.objAttr.sumHp) != attr.objAttr.sumHp) actor->ApplyChange();
  }
  // Not in the loop above, since this may add objects to the list.
  for (const Ref<Actor>& actor : fallen) SetActorDie(*actor);
  _data.enterList.RemoveIf([](const EnterAttr& attr) { return attr.objAttr.curState.value == word::DYING; });
  // The role hears of its troops only when their number changes. Beaten ones were left out of the
  // count above.
  if (std::exchange(tempTroopNum, ownTroops) != ownTroops) Fellow<SynRoleInfoHandle>().SetTroopNum(ownTroops);
}

void MoveToEnterHandle::Follow(EnterAttr& attr, Actor& actor) {
  attr.curpos = actor.Attr().curpos = PlaceOfActor(actor);
  attr.orientation = actor.Attr().orientation;
  attr.destList = actor.Attr().destList;
  if (actor.HasState(MapObjState::MOVE) && !attr.destList.IsEmpty()) {
    // SetActorIdle may set the troop moving again if it has an order to attack and hasn't reached
    // that destination.
    if (HasReached(actor, attr.destList.First())) SetActorIdle(actor);
  } else if (actor.HasState(MapObjState::IDLE)) {
    // This is how objects that were added during the battle come to take part in the rounds: they
    // are enrolled once they stand idle.
    _attactAttrs.Add(attr.id);
  }
}

}  // namespace kx
