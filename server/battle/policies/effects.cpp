/*
 * Turns a policy that has passed its checks into its effect. The policy's row leads to a buff, and
 * that to a Script with kind, size and duration. Some kinds act at once, such as levies, repairs
 * and strikes; the others are only attached as buffs to a unit or the commander and take effect
 * when figures are counted. CheckRoomFor and CheckGainOf have to come before TakeEffect, which
 * refuses nothing itself. Lent scout planes carry a PhotoFlight and are taken away once their buff
 * is gone.
 */
#include "server/battle/policies/effects.hpp"

#include "base/numbers.hpp"
#include "base/text.hpp"
#include "config/kinds.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/buffs.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/income.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/policies/policy_codes.hpp"
#include "server/battle/supply/wounded.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/marching.hpp"
#include "server/saved.hpp"
#include "server/world.hpp"

namespace server {

/// Of a scout plane that a policy has lent. It goes home when that policy's buff ends.
struct PhotoFlight {
  // 0 means that the troop isn't lent; see IsLent.
  int32_t buffId = 0;
  float radius = 0;
};

namespace {

struct Script {
  int32_t buffId = 0;
  PolicyScript kind{};
  int32_t size = 0;
  int32_t seconds = 0;

  // The size as a fraction: 25 gives 0.25. It makes sense only for kinds whose size is in per
  // cent.
  float Share() const { return static_cast<float>(size) / 100; }
};

Script ScriptOf(const Battle& battle, int32_t buffId) {
  const auto* buff = battle.world.tables.GetConfig<kx::path::TBuff>().Get(buffId);
  // An unknown buff gives a kind of 0, which is none of the enumerators, so CountScript changes
  // nothing for it.
  if (!buff) return {};
  return {buffId, PolicyScript(buff->scriptId), base::TryParse<int32_t>(buff->vars.Stored()).value_or(0),
          buff->lifetime};
}

Script ScriptOf(const Cast& cast) {
  return ScriptOf(cast.caster.battle, base::TryParse<int32_t>(cast.policy.buff.Stored()).value_or(0));
}

/// Null when the policy names no weapon.
Unit* BringTroop(const Cast& cast, const Vector2D& place, int32_t count) {
  const std::vector<int32_t> weapon = base::ParseNumbers(cast.policy.addArmyParam.Stored(), ",");
  if (weapon.empty()) return nullptr;
  // Only the first number of the parameter is used, as the kind of unit. Place may fail, which
  // callers see as null, the same as for a policy without a weapon.
  Unit* troop = cast.caster.battle.Place({.owner = cast.caster.id, .kind = weapon[0], .place = place, .count = count});
  if (!troop) return nullptr;
  KeepApart(*troop);
  Spawn(*troop);
  return troop;
}

void SendScout(const Cast& cast, const Script& script) {
  Unit* plane = BringTroop(cast, cast.place, 1);
  if (!plane) return;
  plane->State<PhotoFlight>() = {script.buffId, static_cast<float>(cast.policy.circleRadius)};
  // The size is in minutes here, so 5 becomes 300 seconds; the buff's own lifetime isn't used. The
  // buff has to be there before RecallScouts next runs, or the plane would go at once.
  AddBuff(*plane, script.buffId, script.size * 60);
}

void RecallScouts(Battle& battle) {
  battle.ForEachUnit([&](Unit& unit) {
    // The buff is the only clock of the flight: this test, made each second, notices that it has
    // run out.
    if (IsLent(unit) && !HasBuff(unit, unit.State<PhotoFlight>().buffId)) battle.Remove(unit);
  });
}

/// The wounded come back to their troop.
void Patch(Unit& troop, float share) {
  const int32_t full = FullStrength(troop), men = troop.Count();
  // The share is of full strength, not of what is left: at 700 of 1000, a quarter brings it to
  // 950, and at 900 it stops at 1000.
  troop.SetStrength(std::min(full, troop.Strength() + static_cast<int32_t>(static_cast<float>(full) * share)));
  // Only the men who really came back leave the wounded, so the count before the change is needed.
  troop.seen.objAttr.woundedNum -= troop.Count() - men;
  troop.NoteChange();
}

/// It leaves something of everybody. Like any attack on a commander it ends the caster's own protection.
void Strike(Commander& caster, Unit& enemy, float share) {
  if (enemy.figures.isInvincible) return;
  const int32_t men = enemy.Count(), damage = static_cast<int32_t>(static_cast<float>(enemy.Strength()) * share);
  // With 1000 left and a share of 0.25 it keeps 750. The lower bound of 1 means that a policy
  // alone beats nobody, so there is no case for UnitBeaten here.
  enemy.SetStrength(std::max(1, enemy.Strength() - damage));
  enemy.NoteChange();
  // Kills and losses are counted in men, which is why Count is compared before and after and the
  // damage itself isn't used.
  caster.kills += men - enemy.Count();
  Commander* victim = enemy.Owner();
  // Without an owner nobody has losses to note, and the caster keeps his protection.
  if (!victim) return;
  victim->losses += men - enemy.Count();
  for (Unit* centre : CentresOf(caster)) RemoveBuff(*centre, PROTECTION);
}

void ActOn(Unit& unit, const Cast& cast, const Script& script) {
  constexpr float CITY_GATE = 70;  // south of its middle
  switch (script.kind) {
    case PolicyScript::Levy:
      // South is toward smaller y, so the new troop stands before the gate and not in the city's
      // middle.
      BringTroop(cast, {cast.place.x, cast.place.y - CITY_GATE}, script.size);
      return;
    case PolicyScript::People:
      return Receive(unit, {{Good::PEOPLE, script.size}});
    case PolicyScript::Repair:
      return Patch(unit, script.Share());
    case PolicyScript::Strike:
      return Strike(cast.caster, unit, script.Share());
    default:
      // Lasting effects are only attached here; CountPolicies later works out what they do.
      return AddBuff(unit, script.buffId, script.seconds);
  }
}

/// The goods whose works yield more; 0 for none.
int32_t RaisedGoods(PolicyScript kind) {
  return kind == PolicyScript::Steel ? Good::STEEL : kind == PolicyScript::Oil ? Good::OIL : 0;
}

void CountScript(const Script& script, const Unit& unit, Figures& figures) {
  // Each buff multiplies what the earlier ones left, so 10 and 20 per cent together give 1.1 * 1.2
  // = 1.32.
  const float gain = 1 + script.Share();
  if (script.kind == PolicyScript::Speed) figures.speed *= gain;
  if (script.kind == PolicyScript::Attack) figures.attack *= gain;
  if (script.kind == PolicyScript::Defence) figures.defence *= gain;
  // Cover takes its share off the damage by dividing: 50 per cent doubles the defence. The floor
  // of 0.1 limits it to ten times and prevents a division by zero at 100.
  if (script.kind == PolicyScript::Cover) figures.defence /= std::max(0.1f, 1 - script.Share());
  if (script.kind == PolicyScript::Taxes && unit.IsCentre()) figures.yield *= gain;
  // The test for 0 comes first, or a unit without a product could match a kind that raises
  // nothing.
  if (RaisedGoods(script.kind) != 0 && ProductOf(unit) == RaisedGoods(script.kind)) figures.yield *= gain;
}

/// An annex has a share in what was cast on its centre.
void CountPolicies(const Unit& unit, Figures& figures) {
  // Buffs may hang on the unit, on its owner or on the centre of an annex. The last two may be
  // null and are skipped.
  const Stateful* const bearers[] = {&unit, unit.Owner(), unit.IsAnnex() ? HomeOf(unit) : nullptr};
  for (const Stateful* bearer : bearers) {
    if (!bearer) continue;
    for (const int32_t buffId : BuffsOf(*bearer)) CountScript(ScriptOf(unit.battle, buffId), unit, figures);
  }
  if (const auto* flight = unit.FindState<PhotoFlight>()) {
    // The plane sees as far as the policy's circle: 600 against a view radius of 300 gives a
    // factor of 2. It doesn't shrink a view that is wider already.
    figures.view *= std::max(1.0f, flight->radius / std::max<float>(1, unit.kind.viewRadius));
  }
}

const Feature policyEffects = {
    Saved<PhotoFlight>("photoFlight"),
    When(FiguresCounted, CountPolicies),
    When(SecondPasses, RecallScouts),
};

}  // namespace

void CheckRoomFor(const Cast& cast) {
  if (cast.policy.addArmyFlag == 1 && CountTroopPlaces(cast.caster) >= TroopLimit(cast.caster))
    throw Refusal(NoRoomForLevy);
}

void CheckGainOf(const Cast& cast) {
  const PolicyScript kind = ScriptOf(cast).kind;
  const auto isSound = [](const Unit* troop) { return troop->Strength() >= FullStrength(*troop); };
  // One damaged troop in the circle is enough to let the repair go ahead.
  if (kind == PolicyScript::Repair && std::ranges::all_of(cast.units, isSound)) throw Refusal(NothingToRepair);
  const int32_t goods = RaisedGoods(kind);
  // Beyond this line the first unit is the centre that AimAtCentre has set; other targets may have
  // no units, and front would fail on them.
  if (goods == 0 || cast.policy.target.Stored() != "MapObject") return;
  const auto makesIt = [goods](const Unit* works) { return ProductOf(*works) == goods && works->IsAtWork(); };
  if (std::ranges::none_of(AnnexesOf(*cast.units.front()), makesIt)) throw Refusal(NothingToRaise);
}

bool IsLent(const Unit& troop) {
  const auto* flight = troop.FindState<PhotoFlight>();
  // Asking with FindState creates no entry for ordinary troops.
  return flight && flight->buffId != 0;
}

void TakeEffect(const Cast& cast) {
  const Script script = ScriptOf(cast);
  // Comes before the loop over units, because the plane flies even when the circle holds nobody,
  // and there is one plane however many it holds.
  if (script.kind == PolicyScript::Scout) return SendScout(cast, script);
  if (cast.policy.target.Stored() == "Role") return AddBuff(cast.caster, script.buffId, script.seconds);
  for (Unit* unit : cast.units) ActOn(*unit, cast, script);
  // Raised once for the whole cast, after all losses are taken, so those who listen see the units
  // as the strike has left them.
  if (script.kind == PolicyScript::Strike) PolicyStrikes(cast);
}

float PaceOfArsenals(const Commander& commander) {
  float pace = 1;
  for (const int32_t buffId : BuffsOf(commander)) {
    const Script script = ScriptOf(commander.battle, buffId);
    // Only buffs on the commander himself count, and they multiply: 50 and 20 per cent make 1.8
    // times the pace. Without any it is 1.
    if (script.kind == PolicyScript::Weapons) pace *= 1 + script.Share();
  }
  return pace;
}

}  // namespace server
