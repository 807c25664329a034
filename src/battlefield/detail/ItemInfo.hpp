#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace kx {

/// A row of a detail page: what it is, how much, and what effects add to that. The extra is green where it helps and
/// red where it hurts; what doesn't apply is "--".
///
///     Figure("ACTOR_DETAIL_RANGE").SetSpecialAttr(troop.normalRange, troop.extRange)
struct ItemInfo {
  std::string _name, _value, _extra;

  ItemInfo& Set(std::string value);
  ItemInfo& Set(int32_t value) { return Set(std::to_string(value)); }
  ItemInfo& SetOutOf(int32_t value, int32_t most);
  ItemInfo& SetPerHour(int32_t value);
  ItemInfo& SetTime(int32_t seconds);

  ItemInfo& SetAttackInfo(int32_t curAttack, int32_t maxAttack, int32_t ext);
  ItemInfo& SetSpecialAttr(float baseValue, float extValue);
  ItemInfo& SetSpecialAttr(int32_t curValue, int32_t maxValue, int32_t extValue);
  /// What is used up in an hour, and for how many hours the load lasts.
  ItemInfo& SetCostAttr(int32_t value, int32_t extValue, float time);

  /// With `inverse`, more is worse.
  ItemInfo& SetExtInfo(int32_t value, bool inverse = false);
  ItemInfo& SetExtInfo(float value);
  ItemInfo& SetExtTimeInfo(int32_t seconds);
  ItemInfo& SetExtPercentInfo(int32_t value);
};

/// An empty row, named by the key of a text.
ItemInfo Figure(std::string_view key);

}  // namespace kx
