#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace kx {

/// What is to be finished for crystals, which decides the rule of its price.
enum class CrystalPriceType : int32_t {
  Common,  ///< a fixed price
  BuildingLeftTime,
  WeaponLeftTime,
  RepireLeftTime  ///< pacifying and rebuilding
};

/// The price of finishing something at once, as it falls with the time that is left.
///
///     if (const auto rule = LeftTimeChangeCrystalInfo::Of(CrystalPriceType::BuildingLeftTime)) rule->GetCost(seconds);
class LeftTimeChangeCrystalInfo {
 public:
  /// The rule of the present battlefield. None where it has none, and for a fixed price.
  static std::optional<LeftTimeChangeCrystalInfo> Of(CrystalPriceType type);

  /// For so many seconds. The last minute is free, except that of weapons.
  int32_t GetCost(int64_t time) const;

 private:
  LeftTimeChangeCrystalInfo(CrystalPriceType type, std::string rule) : _type(type), _rule(std::move(rule)) {}

  CrystalPriceType _type;
  std::string _rule;
};

}  // namespace kx
