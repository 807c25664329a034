// What goes into journals by itself: fights, attacks on land, and its change of hands.

#include "server/battle/battle.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/logs/journal.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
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

/// Of a centre, and of a commander for his troops.
struct Alarm {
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
  if (!Rings(centre.State<Alarm>(), battle)) return;
  const LogValue city("city", centre.seen.name), enemy("attacker", NameOfParty(battle, attacker.OwnerId()));
  if (Commander* owner = centre.Owner()) {
    Notify(owner, PushMsgType::BuildUnderAttack, Words("PUSH_UNDER_ATTACK", centre.seen.name, enemy.value),
           centre.Place());
    return WriteLog(*owner, LogKind::Attacked, centre.Place(), {city, enemy});
  }
  WriteGangLog(centre, LogKind::GangAttacked, {city, enemy});
}

/// Troops that have orders are expected to meet enemies.
void WarnOfAttack(const Unit& troop, const Unit& attacker) {
  Commander* owner = troop.Owner();
  if (!owner || !troop.orders.IsEmpty() || !Rings(owner->State<Alarm>(), troop.battle)) return;
  Notify(owner, PushMsgType::ArmyUnderAttack,
         Words("PUSH_TROOPS_ATTACKED", troop.kind.name, NameOfParty(troop.battle, attacker.OwnerId())), troop.Place());
}

void NoteHit(Unit& attacker, Unit& defender, int32_t loss) {
  defender.State<Engagement>() = {defender.battle.Elapsed(), LossesOf(defender) + loss};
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

void NoteFight(Unit& beaten, Unit* winner) {
  if (!winner) return;
  WriteFight(LogKind::Beaten, *winner, beaten, beaten.Place());
  WriteFight(LogKind::Defeated, beaten, *winner, beaten.Place());
}

void NoteCapture(Unit& centre, const MapObjId& former) {
  if (!centre.IsCentre()) return;
  centre.State<Alarm>() = {};  // its new owner has heard none
  Battle& battle = centre.battle;
  const LogValue place("place", centre.seen.name), enemy("attacker", NameOfParty(battle, centre.OwnerId()));
  if (Commander* loser = battle.FindCommander(former.owner)) {
    Notify(loser, PushMsgType::CityLose, Words("PUSH_PLACE_LOST", centre.seen.name, enemy.value), centre.Place());
    WriteLog(*loser, LogKind::Lost, centre.Place(), {place, enemy});
  } else if (MapObjId::isPlayerGang(former.owner)) {
    WriteGangLog(battle, former.owner, LogKind::GangLost, centre.Place(), {place, enemy});
  }
  if (Commander* captor = centre.Owner()) {
    WriteLog(*captor, LogKind::Captured, centre.Place(),
             {{"place", centre.seen.name},
              {"owner", NameOfParty(battle, former.owner)},
              {"held", static_cast<int32_t>(CentresOf(*captor).size())}});
  }
}

/// A new city is called after its commander.
void Welcome(Unit& unit) {
  Commander* owner = unit.IsCity() ? unit.Owner() : nullptr;
  if (owner) WriteLog(*owner, LogKind::Welcome, unit.Place(), {{"city", owner->role.name}});
}

const Feature warDiary = {
    Saved<Engagement>("engagement"), Saved<Alarm>("alarm"),       When(UnitPlaced, Welcome),
    When(UnitHit, NoteHit),          When(UnitBeaten, NoteFight), When(OwnerChanged, NoteCapture),
};

}  // namespace
}  // namespace server
