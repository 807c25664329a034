/*
 * Fights out assaults on places that nobody owns and checks that the strength sent, divided by the
 * garrison's, foretells how they end. Attack sets up a fresh world for each army, steps the battle
 * until it is decided and returns a Storm of ratios, which the tests hold against DOUBTFUL and
 * ENOUGH. StrengthOf and GarrisonAt measure the two sides from the weapon table. The last test
 * fights nothing and uses them to weigh the table of recommended troops.
 */
#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

constexpr int32_t GANNET_STRAIT = 101;
/// Of a garrison's strength: the staff warns of defeat up to the one, and of losses up to the other.
constexpr float DOUBTFUL = 0.6f, ENOUGH = 1.1f;

// A kind without a row in the weapon table counts as 0.
float StrengthOf(const World& world, int32_t kind, int32_t count) {
  const auto* row = world.tables.GetConfig<kx::path::TCombatWeaponInfo>().Get(kind);
  return row ? static_cast<float>(row->armyStrength * count) : 0;
}

// Only units without an owner count, so attackers near the place don't swell its garrison. A
// building counts once whatever its Count, troops by their size.
float GarrisonAt(const Unit& centre) {
  float strength = 0;
  centre.battle.ForEachNear(centre.Place(), 150, [&](const Unit& unit) {
    if (!unit.Owner()) strength += StrengthOf(centre.battle.world, unit.kind.id, unit.IsBuilding() ? 1 : unit.Count());
  });
  return strength;
}

using Troops = std::vector<std::pair<int32_t, int32_t>>;  // kind and size

// With 200 sent against a garrison of 100 and 150 left at the end, share is 2 and left is 0.75.
struct Storm {
  float share;              ///< of the garrison's strength
  float left;               ///< the part of the attackers that is there in the end
  float leftAtCentresFall;  ///< 0 when it didn't fall
};

/// One place of this kind is attacked until it has fallen and its guards have had their minute, or nobody is left.
Storm Attack(int32_t centreKind, int32_t level, const Troops& troops) {
  World world{0, Downloads(DataBesideProgram(), "")};
  Role& role = world.AddRole(world.AddAccount(), "Ada");
  Battle& battle = world.Match(role, GANNET_STRAIT);
  Client me{battle, role};
  Unit* centre = nullptr;
  std::vector<Unit*> strangers;
  battle.ForEachUnit([&](Unit& unit) {
    if (unit.Owner() && !unit.IsBuilding()) strangers.push_back(&unit);
    if (!centre && !unit.Owner() && unit.kind.id == centreKind && unit.seen.level == level) centre = &unit;
  });
  // All troops with an owner go, the player's own included, so that only the staged army meets the
  // garrison. They are removed after the walk, not while the units are being visited.
  for (Unit* unit : strangers) battle.Remove(*unit);

  float sent = 0;
  // Ids, not pointers, since a beaten unit may be gone from the battle; Find is checked for null
  // at each step.
  std::vector<MapObjId> attackers;
  for (const auto& [kind, size] : troops) {
    // This is about 242 from the centre, outside the 150 within which GarrisonAt counts.
    const Vector2D start{centre->Place().x - 150, centre->Place().y + 190};
    attackers.push_back(Stage(me.commander, {.kind = kind, .size = size, .middle = start})[0]->Id());
    sent += StrengthOf(world, kind, size);
  }
  const float garrison = GarrisonAt(*centre);
  battle.TellChanges();
  for (const MapObjId& id : attackers) me.Send<AttackToReq>({.id = id, .type = 2, .targetId = centre->Id()});

  float left = sent, leftAtCentresFall = 0;
  double fallen = 0;
  for (double now = 0; now < 900 && now < fallen + 60 && left > 0; now += 0.25) {
    battle.Step(0.25);
    // While any building stands, fallen moves along with now, so the loop's limit of fallen + 60
    // stays ahead. If the last one falls in the step at 100, fallen stays at 99.75 and the loop
    // ends when now reaches 159.75. A place that holds out ends it at 900.
    if (!std::ranges::all_of(BuildingsAt(*centre), &Unit::IsBeaten)) fallen = now;
    left = 0;
    for (const MapObjId& id : attackers) {
      const Unit* unit = battle.Find(id);
      if (unit && !unit->IsBeaten()) left += StrengthOf(world, unit->kind.id, unit->Count());
    }
    // Zero also means "not recorded yet", so only the first step with a beaten centre sets this.
    if (centre->IsBeaten() && leftAtCentresFall == 0) leftAtCentresFall = left;
  }
  return {sent / garrison, left / sent, leftAtCentresFall / sent};
}

TEST(Advice, WhoIsWarnedOfDefeatMostlyLosesAndWhoIsntWarnedWinsWell) {
  const Troops armies[] = {{{Kind::STUART, 12}},
                           {{Kind::STUART, 18}},
                           {{Kind::STUART, 30}, {Kind::STUART, 30}, {Kind::STUART, 30}},
                           {{Kind::RIFLEMEN, 200}},
                           {{Kind::RIFLEMEN, 200}, {Kind::RIFLEMEN, 200}},
                           {{Kind::RIFLEMEN, 200}, {Kind::RIFLEMEN, 200}, {Kind::STUART, 12}, {Kind::STUART, 12}}};
  constexpr std::pair<int32_t, int32_t> PLACES[] = {
      {Kind::VILLAGE, 1}, {Kind::PORT, 1}, {Kind::FORTRESS, 2}, {Kind::CITY, 1}, {Kind::CITY, 5}};
  for (const auto& [centre, level] : PLACES) {
    for (const Troops& army : armies) {
      SCOPED_TRACE(testing::Message() << centre << " of level " << level << ", army " << &army - armies);
      const Storm storm = Attack(centre, level, army);
      // Up to 0.6 nobody may be left, and above 1.1 more than two thirds must be. Between the two,
      // nothing is asked of the outcome.
      if (storm.share <= DOUBTFUL) {
        EXPECT_EQ(storm.left, 0);
      } else if (storm.share > ENOUGH) {
        EXPECT_GT(storm.left, 2 / 3.0f);
      }
    }
  }
}

/// Whoever brings down a city's centre still has to beat its tower. That takes more than strength alone tells, so the
/// staff doesn't say that he can't win.
TEST(Advice, WhoIsWarnedOfDefeatAtACityLosesAllOrWinsDearly) {
  const struct {
    Troops army;
    bool wins;
  } cases[] = {{{{Kind::STUART, 12}, {Kind::STUART, 12}}, false}, {{{Kind::SHERMAN, 12}}, true}};
  for (const auto& [army, wins] : cases) {
    SCOPED_TRACE(testing::Message() << "wins: " << wins);
    const Storm storm = Attack(Kind::CITY, 1, army);
    EXPECT_LE(storm.share, DOUBTFUL);
    // Both armies are warned and both still have over 0.8 of their strength when the centre falls;
    // the difference between them comes in the fighting after that.
    EXPECT_GT(storm.leftAtCentresFall, 0.8f);
    EXPECT_EQ(storm.left > 0, wins);
    EXPECT_LT(storm.left, 0.5f);
  }
}

TEST(Advice, WhoBringsWhatTheStaffAdvisesAgainstAPlaceIsntWarnedAgain) {
  constexpr int32_t SORREL_PLAIN = 102;
  World world{0, Downloads(DataBesideProgram(), "")};
  for (const int32_t battlefield : {GANNET_STRAIT, SORREL_PLAIN}) {
    world.BeginBattle(battlefield).ForEachUnit([&](const Unit& centre) {
      if (!centre.IsCentre() || centre.Owner()) return;
      const auto& rows = world.tables.GetConfig<kx::path::TRecommendTroops>();
      const auto row = std::ranges::find_if(rows, [&](const auto& each) {
        return each.battlefieldId == battlefield && each.buildingId == centre.kind.id &&
               each.level == centre.seen.level;
      });
      // In a lambda a failed ASSERT returns from that one call only, so the walk goes on to the
      // other centres.
      ASSERT_NE(row, rows.end()) << battlefield << " " << centre.seen.name.Stored();
      float advised = 0;
      for (const auto& troop : base::ParseRows<int32_t>(row->recommendtroops.Stored(), "#", "|", 0))
        advised += StrengthOf(world, troop.at(0), troop.at(1));
      // The first number of each troop is its kind and the second its size. Against a garrison of
      // 1000 they must add up to more than 1100, which is past the point where the staff warns of
      // losses.
      EXPECT_GT(advised, GarrisonAt(centre) * ENOUGH) << row->id;
    });
  }
}

}  // namespace
}  // namespace server
