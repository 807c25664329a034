/*
 * Keeps the timed buffs of units and commanders and lets them act on figures. Bestow records the
 * times, ApplyBuffs refreshes the units concerned, and CountBuffs changes their figures when these
 * are counted. EndSpentBuffs clears what has run out as the seconds pass. A commander's buff
 * reaches his units through HasBuff, while protection is borne by a centre and covers its annexes.
 * A commander who attacks another loses it on all his centres at once.
 */
#include "server/battle/commanders/buffs.hpp"

#include "config/client.hpp"
#include "protocol/ls/buff.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/map/territories.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

struct BuffTime {
  int64_t begin = 0;  ///< on the battle's clock
  int64_t end = 0;    ///< or FOREVER
};

/// Of a unit or a commander.
struct Buffs {
  // A row stands here once at most, so buffs of the same row don't add up.
  kxio::Map<int32_t, BuffTime> times;  ///< by row
};

namespace {

using namespace kx::ls::protocol::buff;
using kx::protocol::common::PNBuff;

bool Bears(const Stateful& bearer, int32_t buffId) {
  const Buffs* buffs = bearer.FindState<Buffs>();
  return buffs && buffs->times.Contains(buffId);
}

// Bestowing a row again starts its time anew. With 30 seconds given at 5000 on the battle's clock,
// it runs from 5000 to 35000.
const BuffTime& Bestow(const Battle& battle, Stateful& bearer, int32_t buffId, int32_t seconds) {
  const int64_t now = battle.Elapsed();
  // FOREVER is a mark and not a number of seconds, so it is singled out before the sum. The 64-bit
  // factor keeps long times from overflowing, which 32 bits would do beyond some 2.1 million
  // seconds.
  return bearer.State<Buffs>().times.Set(buffId, {now, seconds == FOREVER ? FOREVER : now + seconds * int64_t(1000)});
}

PNBuff DescribeBuff(const Battle& battle, int32_t buffId, const BuffTime& time) {
  // A timed buff is told with at least 1 second, even if its end has come and EndSpentBuffs hasn't
  // removed it yet.
  const int64_t left = time.end == FOREVER ? FOREVER : std::max(1, SecondsUp(time.end - battle.Elapsed()));
  return {.id = buffId, .buffId = buffId, .starttime = battle.StartTime() + time.begin, .lifetime = left, .layer = 1};
}

kxio::List<PNBuff> ListBuffs(const Battle& battle, const Stateful& bearer) {
  kxio::List<PNBuff> list;
  if (const Buffs* buffs = bearer.FindState<Buffs>()) {
    for (const auto& [buffId, time] : buffs->times) list.Add(DescribeBuff(battle, buffId, time));
  }
  return list;
}

// Only collects the ids, since removing a buff while going through the map would disturb the loop.
// A buff that ends at 35000 is spent at 35000, not at 34999.
std::vector<int32_t> FindSpentBuffs(const Battle& battle, const Stateful& bearer) {
  std::vector<int32_t> spent;
  if (const Buffs* buffs = bearer.FindState<Buffs>()) {
    for (const auto& [buffId, time] : buffs->times) {
      if (time.end != FOREVER && time.end <= battle.Elapsed()) spent.push_back(buffId);
    }
  }
  return spent;
}

void ApplyBuffs(Unit& unit) {
  unit.Refresh();
  if (!unit.IsCentre()) return;
  // CountBuffs takes the protection of an annex from its centre, so annexes have to be counted
  // anew along with it.
  for (Unit* annex : AnnexesOf(unit)) annex->Refresh();
  if (unit.IsCity() || IsGangCentre(unit)) TellKeepers(unit);
}

void ApplyBuffs(Commander& commander) {
  for (Unit* unit : commander.battle.UnitsOf(commander.id)) unit->Refresh();
}

void EndSpentBuffs(Battle& battle) {
  battle.ForEachUnit([&](Unit& unit) {
    for (const int32_t buffId : FindSpentBuffs(battle, unit)) RemoveBuff(unit, buffId);
  });
  for (auto& [role, commander] : battle.commanders) {
    for (const int32_t buffId : FindSpentBuffs(battle, commander)) {
      // Done here and not by RemoveBuff, which would send the whole list. For a buff that has run
      // its time, the client is told just that one id.
      commander.State<Buffs>().times.Remove(buffId);
      commander.Send<RoleBuffFadeOut>({buffId});
      ApplyBuffs(commander);
    }
  }
}

// A truce holds whether the unit or its owner bears it. Protection is looked for on the centre
// alone: an annex asks its home, which may be null, and other units ask themselves.
void CountBuffs(const Unit& unit, Figures& figures) {
  const Unit* centre = unit.IsAnnex() ? HomeOf(unit) : &unit;
  if (HasBuff(unit, TRUCE) || (centre && Bears(*centre, PROTECTION))) figures.isInvincible = true;
  if (HasBuff(unit, SILENCE)) figures.canAttack = false;
}

void EndProtection(const Commander& commander) {
  for (Unit* centre : CentresOf(commander)) RemoveBuff(*centre, PROTECTION);
}

/// Whoever holds a centre holds the land around it.
bool IsOnLandOf(int64_t commander, const Unit& unit) {
  // The nearest site decides which territory the unit stands in. Without a site, or with no holder
  // recorded for the territory, the land is nobody's.
  const Site* site = unit.battle.ground.NearestSite(unit.Place());
  const int64_t* holder = site ? unit.battle.State<Territories>().owners.Find(site->territory) : nullptr;
  return holder && *holder == commander;
}

/// Not for who fires back on his way to somebody else's, meets troops where he keeps a watch, or drives them off his
/// own land.
bool WasSentAgainst(const Unit& attacker, const Unit& defender) {
  // Comes first, so on his own land even shelling of troops doesn't count. Buildings of others are
  // never exempt by this.
  if (!defender.IsBuilding() && IsOnLandOf(attacker.OwnerId(), defender)) return false;
  if (attacker.isShelling) return true;
  if (!attacker.Does(ExecuteListBean::Attack)) return false;
  const int32_t behaviour = BehaviourOf(attacker);
  if (behaviour == CommandId::Patrol || behaviour == CommandId::Guard) return defender.IsBuilding();
  const MapObjId& target = attacker.orders.First().targetId;
  // An attack without a named target counts against whomever it hits. Otherwise the owners are
  // compared: troops sent against A that hit B on the way count only if A and B are friends.
  return target == MapObjId() || AreFriends(attacker.battle, target.owner, defender.OwnerId());
}

/// Who only defends himself keeps it.
void ForfeitProtection(Unit& attacker, Unit& defender, int32_t) {
  // Both sides need a commander as owner; a fight with anyone else costs no protection.
  if (attacker.Owner() && defender.Owner() && WasSentAgainst(attacker, defender)) EndProtection(*attacker.Owner());
}

RoleBuffList::Data ListRoleBuffs(Commander& commander, const RoleBuffListReq::Data&) {
  return {ListBuffs(commander.battle, commander)};
}

const Feature buffs = {
    Saved<Buffs>("buffs"),
    When(SecondPasses, EndSpentBuffs),
    When(FiguresCounted, CountBuffs),
    When(UnitDescribed, [](const Unit& unit, EnterAttr& seen) { seen.objAttr.nbuffs = ListBuffs(unit.battle, unit); }),
    When(UnitHit, ForfeitProtection),
    On<RoleBuffListReq, RoleBuffList>(ListRoleBuffs),
};

}  // namespace

void AddBuff(Unit& unit, int32_t buffId, int32_t seconds) {
  Bestow(unit.battle, unit, buffId, seconds);
  ApplyBuffs(unit);
  unit.Tell<kx::client::protocol::NotifyBuffActive>({unit.Id(), buffId});
}

void AddBuff(Commander& commander, int32_t buffId, int32_t seconds) {
  const BuffTime& time = Bestow(commander.battle, commander, buffId, seconds);
  ApplyBuffs(commander);
  commander.Send<RoleBuffActive>({DescribeBuff(commander.battle, buffId, time)});
}

void RemoveBuff(Unit& unit, int32_t buffId) {
  // EndProtection calls this for all centres of a commander. Those without the buff are left alone
  // here, which spares them a needless refresh.
  if (!Bears(unit, buffId)) return;
  unit.State<Buffs>().times.Remove(buffId);
  ApplyBuffs(unit);
}

/// Clients take a buff off by its own countdown; before its time, only a new list does.
void RemoveBuff(Commander& commander, int32_t buffId) {
  if (!Bears(commander, buffId)) return;
  commander.State<Buffs>().times.Remove(buffId);
  ApplyBuffs(commander);
  commander.Send<RoleBuffList>({ListBuffs(commander.battle, commander)});
}

bool IsProtected(const Commander& commander) {
  return std::ranges::any_of(CentresOf(commander), [](const Unit* centre) { return Bears(*centre, PROTECTION); });
}

// The troop must have a commander as owner, as his protection is ended without a check for null.
// Troops without an attack range never end it, wherever they go.
void EndProtectionBeside(const Unit& troop, const Vector2D& goal) {
  constexpr float SPREAD = 32;  // clients ask about one place, and send a crowd to places around it
  const auto* setting =
      troop.battle.world.tables.GetConfig<kx::path::TClientConfig>().Get("eBuildingRadiusForProtectAlert");
  if (!setting || troop.kind.attackRange <= 0) return;
  bool isAttack = false;
  // The spread is taken off so that troops sent to the edge of a crowd aren't judged by more than
  // the client asked about: a setting of 100 gives a radius of 68.
  const float radius = static_cast<float>(std::atof(setting->value.Stored().c_str())) - SPREAD;
  troop.battle.ForEachNear(goal, radius, [&](const Unit& unit) {
    // Gathers the answer over all units near the goal. Protection is ended after the search, and
    // at most once, so units aren't refreshed in the middle of it.
    isAttack |= unit.IsCentre() && unit.Owner() && AreEnemies(troop.battle, troop.OwnerId(), unit.OwnerId());
  });
  if (isAttack) EndProtection(*troop.Owner());
}

std::vector<int32_t> BuffsOf(const Stateful& bearer) {
  std::vector<int32_t> ids;
  if (const Buffs* buffs = bearer.FindState<Buffs>()) {
    for (const auto& [buffId, time] : buffs->times) ids.push_back(buffId);
  }
  return ids;
}

// Counts the owner's buffs as the unit's own; use Bears where only the bearer itself matters.
bool HasBuff(const Unit& unit, int32_t buffId) {
  const Commander* owner = unit.Owner();
  return Bears(unit, buffId) || (owner && Bears(*owner, buffId));
}

// Looks at the unit's own buffs only, unlike HasBuff. A unit that has a buff through its commander
// therefore gives 0 here, while an endless one of its own gives FOREVER.
int64_t BuffSecondsLeft(const Unit& unit, int32_t buffId) {
  return Bears(unit, buffId) ? DescribeBuff(unit.battle, buffId, unit.State<Buffs>().times.At(buffId)).lifetime : 0;
}

}  // namespace server
