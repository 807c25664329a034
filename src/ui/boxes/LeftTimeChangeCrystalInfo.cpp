/*
 * Picks the current battlefield's price rule for a kind of waiting time and turns the time left
 * into a price. The rule's text is copied into the object, so GetCost does not look up the
 * battlefield again.
 */
#include "ui/boxes/LeftTimeChangeCrystalInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "config/battlefield.hpp"
#include "config/quick_price.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {

std::optional<LeftTimeChangeCrystalInfo> LeftTimeChangeCrystalInfo::Of(CrystalPriceType type) {
  if (type == CrystalPriceType::Common || !ResourceLoader::HasConfigSets()) return {};
  const auto& table = ResourceLoader::ConfigSets().GetConfig<path::TInitGConfig>();
  const auto* row = table.Get(GameLobbyManager::CurrentBattlefield());
  if (!row) return {};
  // Building time is the fallback here, so a new price type gets its rule unless it is added to
  // this choice.
  const Text& rule = type == CrystalPriceType::RepireLeftTime   ? row->eBuildingQuickPacifyX
                     : type == CrystalPriceType::WeaponLeftTime ? row->eArmyQuickProductX
                                                                : row->eBuildingQuickProductX;
  if (rule.IsEmpty()) return {};
  return LeftTimeChangeCrystalInfo(type, rule.Get());
}

int32_t LeftTimeChangeCrystalInfo::GetCost(int64_t time) const {
  if (_type != CrystalPriceType::WeaponLeftTime && path::IsFreeToFinish(time)) return 0;
  return path::QuickPrice(_rule, time);
}

}  // namespace kx
