#pragma once

#include <filesystem>

#include "config/ConfigSets.hpp"

namespace kx {

/// Fills the tables from a folder as people write it: one JSON file for each table, with its name. A table without a
/// file stays empty. Throws std::invalid_argument with file, row and field of whatever doesn't fit.
///
/// Rows are written as ReadJson takes them. Those that have much in common can stand in a group, which gives its own
/// fields to all of them; a list among these makes one row for each of its values:
///
///     {"battlefieldId": [101, 102], "buildingId": 2005, "rows": [
///       {"level": 1, "costTime": 0},
///       {"level": 2, "costTime": 120}
///     ]}
///
/// A text with values in it is an object of its key and them: {"##LEVEL_GUNS": [420, "+150"]}.
///
/// The units of "weaponinfo" stand in "tcombat_weapon_info" too: its file holds only what that table knows beyond.
void ReadTables(const std::filesystem::path& folder, ConfigSets& sets);

}  // namespace kx
