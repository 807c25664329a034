// What goes into journals by itself: fights, attacks on land, and its change of hands.

#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/policies/effects.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"
#include "server/world.hpp"

namespace server {

/// Of a unit: how it has fared since it was last left in peace.
struct Engagement {
  int64_t lastHit = INT32_MIN;  ///< on the battle's clock
  int32_t losses = 0;           ///< men of a troop, hit points of a building

  bool IsOver(const Battle& battle) const { return battle.Elapsed() - lastHit > MINUTE; }
};

struct Alarm {
  int64_t quietUntil = 0;  ///< on the battle's clock
};

/// Of a centre. Raids from the air come often, and don't tell of an army.
struct PlaceAlarms {
  Alarm ofTroops, ofAircraft;
};

/// Of a commander: for his troops, by whoever attacks them and the territory where he does.
struct TroopAlarms {
  kxio::Map<MapObjId, Alarm> byEnemy, byAircraft;
  Alarm withoutFlak;  ///< for whatever aircraft attack where nothing shoots at them
};

/// Of a commander: the troops that he has lost since he was last told.
struct UntoldLosses {
  int32_t count = 0;
  kxio::Text kind;  ///< of the last one
  int64_t enemy = 0;
  Vector2D place;
  int64_t quietUntil = 0;  ///< on the battle's clock
};

namespace {

int32_t LossesOf(const Unit& unit) {
  const auto* engagement = unit.FindState<Engagement>();
  return engagement && !engagement->IsOver(unit.battle) ? engagement->losses : 0;
}

int32_t RestOf(const Unit& unit) { return unit.IsBuilding() ? unit.Strength() : unit.Count(); }

/// Whether an alarm is due; the next one isn't for a while.
bool Rings(Alarm& alarm, const Battle& battle) {
  constexpr int64_t PAUSE = 5 * MINUTE;
  if (battle.Elapsed() < alarm.quietUntil) return false;
  alarm.quietUntil = battle.Elapsed() + PAUSE;
  return true;
}

void RaiseAlarm(Unit& centre, const Unit& attacker) {
  Battle& battle = centre.battle;
  PlaceAlarms& alarms = centre.State<PlaceAlarms>();
  if (!Rings(attacker.IsAircraft() ? alarms.ofAircraft : alarms.ofTroops, battle)) return;
  const LogValue city("city", centre.seen.name), enemy("attacker", NameOfParty(battle, attacker.OwnerId()));
  if (Commander* owner = centre.Owner()) {
    Notify(owner, PushMsgType::BuildUnderAttack, Words("PUSH_UNDER_ATTACK", TitleOf(centre), enemy.value),
           centre.Place());
    return WriteLog(*owner, LogKind::Attacked, centre.Place(), {city, enemy});
  }
  WriteGangLog(centre, LogKind::GangAttacked, {city, enemy});
}

/// Troops that were sent to attack are expected to be shot at, but not by a commander whom they don't attack, such as
/// by his aircraft.
bool IsExpected(const Unit& troop, const Unit& attacker) {
  if (!troop.Does(ExecuteListBean::Attack)) return false;
  const MapObjId& target = troop.orders.First().targetId;
  return !attacker.Owner() || target == MapObjId() || target.owner == attacker.OwnerId();
}

/// The computer's parties hold places everywhere: who has heard of one doesn't know of the next.
Alarm& AlarmFor(const Unit& troop, const Unit& attacker) {
  const Site* site = troop.battle.ground.NearestSite(troop.Place());
  TroopAlarms& alarms = troop.Owner()->State<TroopAlarms>();
  return (attacker.IsAircraft() ? alarms.byAircraft : alarms.byEnemy)
      .GetOrAdd({attacker.OwnerId(), site ? site->territory : 0});
}

void WarnOfAttack(const Unit& troop, const Unit& attacker) {
  Commander* owner = troop.Owner();
  if (!owner || IsExpected(troop, attacker)) return;
  if (!Rings(AlarmFor(troop, attacker), troop.battle)) return;
  Notify(owner, PushMsgType::ArmyUnderAttack,
         Words("PUSH_TROOPS_ATTACKED", troop.kind.name, NameOfParty(troop.battle, attacker.OwnerId()),
               NearestPlace(troop.battle, troop.Place())),
         troop.Place());
}

/// Nothing on the screen tells why no shot is fired at them.
void AdviseOnAircraft(const Unit& defender, const Unit& attacker) {
  constexpr float AROUND = 300;
  Commander* owner = attacker.IsAircraft() ? defender.Owner() : nullptr;
  if (!owner) return;
  bool isDefended = false;
  Battle& battle = defender.battle;
  battle.ForEachNear(defender.Place(), AROUND,
                     [&](const Unit& unit) { isDefended |= unit.OwnerId() == owner->id && CanHarm(unit, attacker); });
  if (isDefended || !Rings(owner->State<TroopAlarms>().withoutFlak, battle)) return;
  Rings(AlarmFor(defender, attacker), battle);  // which would say less
  Notify(owner, PushMsgType::ArmyUnderAttack,
         Words("PUSH_AIR_ATTACK", battle.FindKind(Kind::BOFORS)->name, NearestPlace(battle, defender.Place())),
         defender.Place());
}

void NoteHit(Unit& attacker, Unit& defender, int32_t loss) {
  defender.State<Engagement>() = {defender.battle.Elapsed(), LossesOf(defender) + loss};
  AdviseOnAircraft(defender, attacker);
  if (!defender.IsBuilding()) return WarnOfAttack(defender, attacker);
  if (defender.Owner() || MapObjId::isPlayerGang(defender.OwnerId())) RaiseAlarm(CentreOf(defender), attacker);
}

/// Centres have names of their own.
const kxio::Text& NameInFight(const Unit& unit) { return unit.IsCentre() ? unit.seen.name : unit.kind.name; }

void WriteFight(LogKind kind, const Unit& own, const Unit& enemy, const Vector2D& place) {
  Commander* commander = own.Owner();
  if (!commander) return;
  WriteLog(*commander, kind, place,
           {{"troop", NameInFight(own)},
            {"enemy", NameInFight(enemy)},
            {"commander", commander->role.name},
            {"opponent", NameOfParty(own.battle, enemy.OwnerId())},
            {"lost", LossesOf(own)},
            {"left", RestOf(own)},
            {"enemyLost", LossesOf(enemy)},
            {"enemyLeft", RestOf(enemy)}});
}

void NoteLoss(const Unit& troop, const Unit& winner) {
  Commander* owner = troop.Owner();
  if (!owner || troop.IsBuilding()) return;
  UntoldLosses& losses = owner->State<UntoldLosses>();
  losses = {losses.count + 1, troop.kind.name, winner.OwnerId(), troop.Place(), losses.quietUntil};
}

/// The first one at once; those that fall soon after are told together.
void TellLosses(Battle& battle) {
  constexpr int64_t PAUSE = 30 * SECOND;
  for (auto& [id, commander] : battle.commanders) {
    UntoldLosses& losses = commander.State<UntoldLosses>();
    if (losses.count == 0 || battle.Elapsed() < losses.quietUntil) continue;
    const kxio::Text enemy = NameOfParty(battle, losses.enemy), place = NearestPlace(battle, losses.place);
    Notify(&commander, PushMsgType::ArmyUnderAttack,
           losses.count == 1 ? Words("PUSH_TROOP_LOST", losses.kind, enemy, place)
                             : Words("PUSH_TROOPS_LOST", losses.count, enemy, place),
           losses.place);
    losses = {.quietUntil = battle.Elapsed() + PAUSE};
  }
}

/// Nobody sees who brings it down.
void NoteStrike(const Cast& strike) {
  kxio::Map<int64_t, int32_t> hits;
  for (const Unit* unit : strike.units) hits.GetOrAdd(unit->OwnerId()) += !unit->figures.isInvincible;
  for (const auto& [party, count] : hits) {
    Commander* victim = strike.caster.battle.FindCommander(party);
    if (!victim || count == 0) continue;
    const kxio::Text &policy = strike.policy.name, &enemy = strike.caster.role.name;
    Notify(victim, PushMsgType::ArmyUnderAttack,
           Words("PUSH_STRUCK", policy, enemy, count, NearestPlace(victim->battle, strike.place)), strike.place);
    WriteLog(*victim, LogKind::Struck, strike.place, {{"policy", policy}, {"attacker", enemy}, {"hit", count}});
  }
}

void NoteFight(Unit& beaten, Unit* winner) {
  if (!winner) return;
  NoteLoss(beaten, *winner);
  WriteFight(LogKind::Beaten, *winner, beaten, beaten.Place());
  WriteFight(LogKind::Defeated, beaten, *winner, beaten.Place());
}

void NoteCapture(Unit& centre, const MapObjId& former) {
  if (!centre.IsCentre()) return;
  centre.State<PlaceAlarms>() = {};  // its new owner has heard none
  Battle& battle = centre.battle;
  const LogValue place("place", centre.seen.name), enemy("attacker", NameOfParty(battle, centre.OwnerId()));
  if (Commander* loser = battle.FindCommander(former.owner)) {
    Notify(loser, PushMsgType::CityLose, Words("PUSH_PLACE_LOST", TitleOf(centre), enemy.value), centre.Place());
    WriteLog(*loser, LogKind::Lost, centre.Place(), {place, enemy});
  } else if (MapObjId::isPlayerGang(former.owner)) {
    WriteGangLog(battle, former.owner, LogKind::GangLost, centre.Place(), {place, enemy});
  }
  if (Commander* captor = centre.Owner()) {
    if (centre.IsCity() && battle.FindCommander(former.owner)) {
      Notify(captor, PushMsgType::TowardWinMoveOn,
             Words("PUSH_CITY_TAKEN", centre.seen.name, NameOfParty(battle, former.owner)), centre.Place());
    }
    WriteLog(*captor, LogKind::Captured, centre.Place(),
             {{"place", centre.seen.name},
              {"owner", NameOfParty(battle, former.owner)},
              {"held", static_cast<int32_t>(CentresOf(*captor).size())}});
  }
}

void Welcome(Unit& unit) {
  Commander* owner = unit.IsCity() ? unit.Owner() : nullptr;
  if (owner) WriteLog(*owner, LogKind::Welcome, unit.Place(), {{"city", unit.seen.name}});
}

const Feature warDiary = {
    Saved<Engagement>("engagement"),     Saved<PlaceAlarms>("placeAlarms"), Saved<TroopAlarms>("troopAlarms"),
    Saved<UntoldLosses>("untoldLosses"), When(UnitPlaced, Welcome),         When(UnitHit, NoteHit),
    When(UnitBeaten, NoteFight),         When(SecondPasses, TellLosses),    When(PolicyStrikes, NoteStrike),
    When(OwnerChanged, NoteCapture),
};

}  // namespace
}  // namespace server
