/*
 * Builds the texts for the rows of a detail page. `Figure` starts a row with its name; the setters
 * each write the value, the extra or both, and return the row so that calls can be chained. Where
 * the deciding figure is zero, the setters for attacks, attributes and costs write a dash and
 * leave the extra alone. The extras go through `SignedExtra`, which alone settles sign and colour.
 */
#include "battlefield/detail/ItemInfo.hpp"

#include "app/Utility.hpp"
#include "app/kx.hpp"
#include "base/format.hpp"
#include "resources/Localization.hpp"

namespace kx {

namespace {

constexpr const char* NO_FIGURE = "--";
constexpr float NEARLY_NOTHING = 0.0001f;

/// `amount` is the text of the value without its sign.
std::string SignedExtra(double value, const std::string& amount, bool inverse) {
  if (std::abs(value) < NEARLY_NOTHING) return "";
  // Green where sign and `inverse` differ: 5 gives "[00ff00]+5[-]", or "[ff0000]+5[-]" with
  // `inverse`, and -3 with `inverse` is green.
  return Format("[{0}]{1}{2}[-]", (value > 0) != inverse ? "00ff00" : "ff0000", value > 0 ? "+" : "-", amount);
}

// Widened first, because the lowest 32-bit value has no positive counterpart in 32 bits.
std::string Magnitude(int32_t value) { return std::to_string(std::abs(int64_t{value})); }

}  // namespace

ItemInfo Figure(std::string_view key) { return {Localization::Get(std::string(key))}; }

ItemInfo& ItemInfo::Set(std::string value) {
  _value = std::move(value);
  return *this;
}

ItemInfo& ItemInfo::SetOutOf(int32_t value, int32_t most) { return Set(Format("{0}/{1}", value, most)); }
ItemInfo& ItemInfo::SetPerHour(int32_t value) { return Set(Format("{0}/{1}", value, Localization::Get("CN_TIME_H"))); }
ItemInfo& ItemInfo::SetTime(int32_t seconds) { return Set(Utility::SecondsToTimeLeftString(seconds)); }

ItemInfo& ItemInfo::SetAttackInfo(int32_t curAttack, int32_t maxAttack, int32_t ext) {
  // The maximum decides, so a current attack of 0 out of 50 still shows as "0".
  return maxAttack == 0 ? Set(NO_FIGURE) : Set(curAttack).SetExtInfo(ext);
}

ItemInfo& ItemInfo::SetSpecialAttr(float baseValue, float extValue) {
  return std::abs(baseValue) < NEARLY_NOTHING ? Set(NO_FIGURE) : Set(Format("{0}", baseValue)).SetExtInfo(extValue);
}

ItemInfo& ItemInfo::SetSpecialAttr(int32_t curValue, int32_t maxValue, int32_t extValue) {
  return maxValue == 0 ? Set(NO_FIGURE) : SetOutOf(curValue, maxValue).SetExtInfo(extValue);
}

ItemInfo& ItemInfo::SetCostAttr(int32_t value, int32_t extValue, float time) {
  if (value == 0) return Set(NO_FIGURE);
  // 2.5 shows as 2.5 hours and 0.5 as 30 minutes. The cast drops parts of a minute, and zero or
  // less shows as 0 minutes.
  const std::string lasts =
      time >= 1 ? Format("{0:0.0}{1}", time, Localization::Get("CN_TIME_H"))
                : Format("{0}{1}", time > 0 ? static_cast<int32_t>(time * 60) : 0, Localization::Get("CN_TIME_M"));
  // `SetPerHour` has to write the value first, since it replaces what the duration is added to.
  SetPerHour(value)._value += " · " + lasts;
  return SetExtInfo(extValue, true);
}

ItemInfo& ItemInfo::SetExtInfo(int32_t value, bool inverse) {
  _extra = SignedExtra(value, Magnitude(value), inverse);
  return *this;
}

ItemInfo& ItemInfo::SetExtInfo(float value) {
  _extra = SignedExtra(value, Format("{0}", std::abs(value)), false);
  return *this;
}

ItemInfo& ItemInfo::SetExtTimeInfo(int32_t seconds) {
  // More time counts as worse here. The sign is taken off as a double, which also holds the
  // opposite of the lowest integer.
  _extra = SignedExtra(seconds, Utility::SecondsToTimeLeftString(std::abs(static_cast<double>(seconds))), true);
  return *this;
}

ItemInfo& ItemInfo::SetExtPercentInfo(int32_t value) {
  _extra = SignedExtra(value, Magnitude(value) + "%", false);
  return *this;
}

}  // namespace kx
