// The rounds of combat in the tutorial's world. Who is beaten in one dies in the next frame.
#include "base/random.hpp"
#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/overhead/PanelHudText.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/combat_rules.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

/// Gives the actor its new count, and shows its losses as a number that rises over it.
void ShowTeachBattleHurt(const EnterAttr& defender, int32_t hurt) {
  // An actor gets its new count even if it is out of sight; only the number over it depends on
  // being visible. Buildings show none.
  const auto actor = ActorManager::Instance()->TryGetActor(defender.id);
  if (!actor || hurt < 1) return;
  actor->Attr().curNum = defender.curNum;
  actor->ApplyChange();
  if (!actor->IsVisible() || actor->IsBuilding() || Actor::IsTroopBuilding(actor->WeaponType())) return;
  const auto panel = UIManager::AddSceneUI("Panels", "panelHUDText")->Get<PanelHudText>();
  panel->Add("", actor->ActorTransform(), Format("-{0}", hurt), 0);
}

}  // namespace

// A round finds its fights and deals their damage without a pause between the two. The wait comes
// first, so a restarted task gives a full interval before it strikes.
Task MoveToEnterHandle::StartCheckHp() {
  co_await Seconds(ROUND_SECONDS);
  while (ActorManager::Instance()) {
    FindFights();
    DealDamage();
    co_await Seconds(ROUND_SECONDS);
  }
}

// Targets.

void MoveToEnterHandle::FindFights() {
  // The list starts empty in each round, or old fights would deal their damage again.
  _data.fightObjList = {};
  // FindTarget may change the orders to move and to attack, but it must neither touch this set nor
  // add or remove records while the loop runs.
  for (const MapObjId& id : _attactAttrs) {
    if (const EnterAttr* attr = GetAttrByID(id); attr && !tutorial::IsBeaten(*attr)) FindTarget(*attr);
  }
}

bool MoveToEnterHandle::CheckCanAttack(const EnterAttr& attr, const EnterAttr& enemy) const {
  return !_movingAttrs.Contains(attr.id) && tutorial::CanFireAt(attr, enemy);
}

/// Fires at the first enemy of the list that is in range, not at the nearest.
void MoveToEnterHandle::FindTarget(const EnterAttr& attr) {
  // Without an actor the object still fights: its hits are recorded and counted, only nothing is
  // shown and it can't chase.
  const auto actor = ActorManager::Instance()->TryGetActor(attr.id);
  for (const EnterAttr& enemy : _data.enterList) {
    if (CheckCanAttack(attr, enemy)) {
      SetActorAttact(attr, enemy);
      AddFightObj(attr, enemy);
      if (!actor || !tutorial::Splashes(actor->ArmyType())) return;
      for (const EnterAttr& other : _data.enterList) {
        // The main target is skipped by its address, as it has been added already. Each neighbour
        // must be a valid target in its own right. A shot at one tank with two others in its
        // splash thus makes three entries.
        if (&other != &enemy && tutorial::IsInSplash(enemy, other) && CheckCanAttack(attr, other))
          AddFightObj(attr, other);
      }
      return;
    }
    // An enemy that is out of range but can be found is chased, and the order to attack is given
    // up for it. The search goes on, so a later enemy in range is still fired at. If there is
    // none, the last one found sets the destination.
    if (actor && !_movingAttrs.Contains(attr.id) && tutorial::CheckCanFindEnemy(attr, enemy)) {
      _attackToAttrs.Remove(attr.id);
      SetActorMove(*actor, enemy.curpos);
    }
  }
  // No enemy was in range, so a troop that was firing comes to rest. `attr` is the live record: a
  // chase begun above has already changed the state that is read here.
  if (actor && attr.objAttr.curState.Has(MapObjState::ATTACK)) SetActorIdle(*actor);
}

void MoveToEnterHandle::AddFightObj(const EnterAttr& attacker, const EnterAttr& defender) {
  _data.fightObjList.Add({attacker.id, attacker.curpos, defender.id, defender.curpos});
}

// What is seen of a shot.

void MoveToEnterHandle::SetActorAttact(const EnterAttr& attr, const EnterAttr& target) {
  namespace word = tutorial::word;
  // This is the time that the behaviour is told. The first shot comes earlier, after the wait of
  // WaitFinshSetup.
  constexpr int32_t SHOWN_SETUP_SECONDS = 4;
  const auto a = ActorManager::Instance()->TryGetActor(attr.id), b = ActorManager::Instance()->TryGetActor(target.id);
  if (!a || !b || b->StateValue() & (word::DYING | word::RUIN | word::OCCUPYING)) return;
  if (!tutorial::SetsUp(a->ArmyType())) return Fire(*a, *b, word::FIRING);
  // A gun that is still setting up when the next round finds it a target counts as ready and
  // fires.
  if (a->StateValue() & (word::SET_UP | word::SETTING_UP)) return Fire(*a, *b, word::SET_UP | word::FIRING);
  SetState(*a, {word::SETTING_UP, {{MapObjState::SpecialBehavior1, {.totalTime = SHOWN_SETUP_SECONDS}}}});
  Run(WaitFinshSetup(a, b));
}

// Both actors are held as references of the task's own, because either may be gone when the wait
// is over. A dead gun is left alone; without a target, the gun is ready but idle.
Task MoveToEnterHandle::WaitFinshSetup(Ref<Actor> gun, Ref<Actor> target) {
  namespace word = tutorial::word;
  co_await NextFrame();
  co_await Seconds(ROUND_SECONDS);
  if (!gun || gun->HasState(MapObjState::DEAD)) co_return;
  if (target) {
    Fire(*gun, *target, word::SET_UP | word::FIRING);
  } else {
    SetState(*gun, {word::SET_UP | word::IDLE});
  }
}

// Concerns only what is seen. The damage comes from the fights that FindTarget records, so a shot
// shown here takes nothing from anyone.
void MoveToEnterHandle::Fire(Actor& shooter, const Actor& target, int32_t stateWord) {
  SetState(shooter, {stateWord});
  shooter.SetAttackTarget(target.Id(), target.ServerPosLogic(), tutorial::Splashes(shooter.ArmyType()));
}

// Damage.

void MoveToEnterHandle::DealDamage() {
  constexpr int32_t WHILE_FORMING = 3;  // the enemy's light tanks are harmless in this mission of the chain
  const bool areTanksHarmless = Fellow<LogicSynMissionDataReqHandle>().Index() == WHILE_FORMING;
  // Hits on the same defender are added up: losses of 40 and 25 appear as a single -65.
  Losses losses;
  for (const FightObjAttr& fight : _data.fightObjList) {
    // Both ids are looked up without a test for null. That holds because the fights were found
    // just before in the same step, so no record may be removed between FindFights and this.
    const EnterAttr& attacker = *GetAttrByID(fight.attackerId);
    if (areTanksHarmless && attacker.objAttr.weaType == Kind::STUART) continue;
    losses.GetOrAdd(fight.defenderId) += tutorial::Hit(attacker, *GetAttrByID(fight.defenderId));
  }
  // Shown after all hits are dealt, so the actor gets its final count for the round.
  for (const auto& [id, lost] : losses) ShowTeachBattleHurt(*GetAttrByID(id), lost);
}

/// Replaces the damage of one round.
void MoveToEnterHandle::StrikeByPolicy() {
  // Strikes the enemy's troops wherever they stand and spares buildings. Each troop gets a draw of
  // its own, so the losses differ. The fights found just before serve for the show of firing;
  // their damage isn't dealt.
  constexpr float LEAST_LEFT = 0.4f, MOST_LEFT = 0.6f;
  for (EnterAttr& attr : _data.enterList) {
    if (attr.id.owner != tutorial::ENEMY || tutorial::IsBuildingType(attr.objAttr.weaType)) continue;
    ShowTeachBattleHurt(attr, tutorial::CutDown(attr, Random::Main().Between(LEAST_LEFT, MOST_LEFT)));
  }
}

}  // namespace kx
