#pragma once

#include <cstdint>
#include <string>

namespace kx {

/// What the lobby's stores take, where the player is now: in the lobby or in a battle.
class Currency {
 public:
  /// By the `costType` of a ware: 2 is gold, any other diamonds.
  explicit Currency(int32_t costType) : _isDiamond(costType != 2) {}
  static Currency Diamonds() { return Currency(1); }
  static Currency Gold() { return Currency(2); }

  bool IsDiamond() const { return _isDiamond; }
  std::string Icon() const { return _isDiamond ? "gDiamond_s" : "gGold_s"; }
  int32_t Balance() const;
  /// What is shown until the lobby tells it anew. Work it out from the balance before the request: the lobby may have
  /// told the new one meanwhile.
  void SetBalance(int64_t balance) const;

 private:
  bool _isDiamond;
};

/// Counts them at once, and has the lobby tell how many there are: after a lost answer it may have told of these
/// already.
void GainHorns(int32_t count);

}  // namespace kx
