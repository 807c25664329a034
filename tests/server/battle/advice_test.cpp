#include "base/text.hpp"
#include "config/battlefield.hpp"
#include "config/combat.hpp"
#include "tests/server/battle/field.hpp"

namespace server {
namespace {

/// The staff warns whoever brings no more than this share of a garrison's strength.
constexpr float ENOUGH = 1.1f;

TEST(Advice, WhoBringsWhatTheStaffAdvisesIsntWarnedAgain) {
  World world{0, Downloads(DataBesideProgram(), "")};
  Battle& battle = world.Match(world.AddRole(world.AddAccount(), "Ada"), 101);
  const auto& strengths = world.tables.GetConfig<kx::path::TCombatWeaponInfo>();
  int compared = 0;
  for (const auto& row : world.tables.GetConfig<kx::path::TRecommendTroops>()) {
    float advised = 0;
    for (const auto& troop : base::ParseRows<int32_t>(row.recommendtroops.Stored(), "#", "|", 0))
      advised += static_cast<float>(strengths.Get(troop.at(0))->armyStrength * troop.at(1));
    battle.ForEachUnit([&](const Unit& centre) {
      if (row.battlefieldId != battle.prototype || centre.Owner() || centre.kind.id != row.buildingId ||
          centre.seen.level != row.level)
        return;
      int32_t garrison = 0;
      battle.ForEachNear(centre.Place(), 150, [&](const Unit& unit) {
        const auto* strength = strengths.Get(unit.kind.id);
        if (strength && !unit.Owner()) garrison += strength->armyStrength * (unit.IsBuilding() ? 1 : unit.Count());
      });
      EXPECT_GT(advised, static_cast<float>(garrison) * ENOUGH) << row.id;
      ++compared;
    });
  }
  EXPECT_GT(compared, 5);
}

}  // namespace
}  // namespace server
