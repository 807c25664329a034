/*
 * Turns the tables of technologies and policies into lines that the player reads. For a technology
 * it adds the weapon's own figures to those of a level, and finds the gains by comparing that sum
 * with the next level's. For a policy it splits a text from the tables and colours the signs in
 * it.
 */
#include "tech/card_values.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "config/combat.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

using path::CombatWeaponInfo;
using path::LobbyTechCost;

// Each row serves both the sum and the list, and the lines appear in this order. The last row has
// no caption, so it is summed but not shown.
constexpr struct {
  const char* caption;  ///< null for one that isn't listed
  float LobbyTechCost::*factor;
  float CombatWeaponInfo::*own;  ///< null for the defence, which is a whole number
} TECH_FIGURES[] = {
    {"ACTOR_DETAIL_UNITS", &LobbyTechCost::hpFactor, &CombatWeaponInfo::hpFactor},
    {"ACTOR_DETAIL_INFO_DEFENSE", &LobbyTechCost::dfFactor, nullptr},
    {"ACTOR_DETAIL_INFANTRY_ATTACK", &LobbyTechCost::infantryFactor, &CombatWeaponInfo::infantryFactor},
    {"ACTOR_DETAIL_VEHICLE_ATTACK", &LobbyTechCost::vehicleFactor, &CombatWeaponInfo::vehicleFactor},
    {"ACTOR_DETAIL_ARMOR_ATTACK", &LobbyTechCost::armorFactor, &CombatWeaponInfo::armorFactor},
    {"ACTOR_DETAIL_BUILDING_ATTACK", &LobbyTechCost::buildFactor, &CombatWeaponInfo::buildFactor},
    {"ACTOR_DETAIL_SHIP_ATTACK", &LobbyTechCost::shipFactor, &CombatWeaponInfo::shipFactor},
    {"ACTOR_DETAIL_AIR_ATTACK", &LobbyTechCost::airFactor, &CombatWeaponInfo::airFactor},
    {"TRANSPORT_LABEL_WEIGHT", &LobbyTechCost::loadFactor, &CombatWeaponInfo::loadFactor},
    {nullptr, &LobbyTechCost::subFactor, &CombatWeaponInfo::subFactor},
};

/// Between two figures as people read them, without the noise that floats leave.
float Gain(float from, float to) {
  // From 1.1 to 1.3 the floats differ by about 0.19999993; read back from their texts they give
  // 0.2. A text that can't be parsed falls back to the value itself.
  const auto asRead = [](float value) { return ParseOr<double>(ToText(value), value); };
  return static_cast<float>(asRead(to) - asRead(from));
}

/// Gains in green and losses in red. "--" stands for no value; a line with one keeps all its minus signs as they are.
CardValue MarkSigns(const CardValue& value) {
  const bool hasNone = value.now.find("--") != std::string::npos || value.next.find("--") != std::string::npos;
  const auto mark = [&](const std::string& text) {
    const std::string marked = Replace(text, "+", "[00ff00]+");
    return hasNone ? marked : Replace(marked, "-", "[ff0000]-");
  };
  return {value.caption, mark(value.now), mark(value.next)};
}

}  // namespace

std::optional<LobbyTechCost> TechFiguresAt(int32_t weaponId, int32_t level) {
  const ConfigSets& tables = ResourceLoader::ConfigSets();
  const CombatWeaponInfo* weapon = tables.GetConfig<path::TCombatWeaponInfo>().Get(weaponId);
  const LobbyTechCost* added = tables._configLobbyTechCost.Get(weaponId, level);
  // Level 0 needs only the weapon, as the table is asked for a row from level 1 on.
  if (!weapon || (level > 0 && !added)) return {};
  LobbyTechCost sum = level > 0 ? *added : LobbyTechCost();
  for (const auto& figure : TECH_FIGURES) {
    // With 20 in the level's row and 100 of the weapon's own, the sum is 120.
    sum.*figure.factor += figure.own ? weapon->*figure.own : static_cast<float>(weapon->defenceVal);
  }
  return sum;
}

std::vector<CardValue> GetTechValues(int32_t weaponId, int32_t level) {
  const LobbyTechCost now = TechFiguresAt(weaponId, level).value_or(LobbyTechCost());
  // After the last level there is no next row, so it equals the present one and all gains are 0.
  // Level 0 is treated the same way.
  const LobbyTechCost next = level > 0 ? TechFiguresAt(weaponId, level + 1).value_or(now) : now;
  std::vector<CardValue> values;
  for (const auto& figure : TECH_FIGURES) {
    const float value = now.*figure.factor, gain = Gain(value, next.*figure.factor);
    // A figure of 0 is still listed if the next level raises it.
    if (!figure.caption || (value <= 0 && gain <= 0)) continue;
    values.push_back(
        {Localization::Get(figure.caption), ToText(value), gain > 0 ? "[18D80E]+" + ToText(gain) + "[-]" : ""});
  }
  return values;
}

std::vector<CardValue> GetPolicyValues(const path::Policy& policy, bool isLock) {
  std::vector<CardValue> values;
  for (const std::string& entry : Split(policy.content.Get(), "|")) {
    const auto parts = Split(entry, ",");
    if (parts.size() < 2) continue;
    const CardValue value = MarkSigns({parts[0], parts[1], parts.size() > 2 && !isLock ? parts[2] : ""});
    // A repeated caption overwrites its earlier line in place: "a,1|b,2|a,3" gives a with 3, then
    // b with 2.
    const auto earlier = std::ranges::find(values, value.caption, &CardValue::caption);
    (earlier == values.end() ? values.emplace_back() : *earlier) = value;
  }
  return values;
}

}  // namespace kx
