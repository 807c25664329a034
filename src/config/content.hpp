#pragma once

#include <filesystem>

#include "config/ConfigSets.hpp"

namespace kx {

/// Fills the tables from a folder as people write it: one JSON file for each table, with its name. A table without a
/// file stays empty. Throws std::invalid_argument with file, row and field of whatever doesn't fit.
///
/// Rows are written as ReadJson takes them, and shorter:
///
///     // What rows have in common stands before them. A list in place of a single value is one row for each.
///     {"battlefieldId": [101, 102], "buildingId": 2019, "rows": [
///       {"level": 1, "costTime": 60},
///       // A text with values in it.
///       {"level": 2, "costTime": 120, "levelUpRequirement": {"##LEVEL_NEEDS_CITY": [3]}}
///     ]}
///
/// The units of "weaponinfo" stand in "tcombat_weapon_info" too: its file holds only what that table knows beyond.
void ReadTables(const std::filesystem::path& folder, ConfigSets& sets);

}  // namespace kx
