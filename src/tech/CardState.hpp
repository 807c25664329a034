#pragma once

#include <string>

#include "tech/TechAndPolicyManager.hpp"

namespace kx {

/// Where the player stands with one card, and what its next step takes.
struct CardState {
  /// With the offers that are known now.
  static CardState Of(const Card& card, const CardTree& tree, int32_t heldMoney);

  Card card;
  int32_t level = 0;   ///< 0 while it is locked
  int32_t curNum = 0;  ///< of its goods
  int32_t money = 0;
  bool isMaxLevel = false;
  CardCost cost;
  TechAndPolicyManager::FreeUse free;
  int64_t saleTime = 0;
  int32_t salePercent = FULL_PRICE;

  bool IsLock() const { return level < 1; }
  /// Locked, but in its free period.
  bool IsFree() const;
  /// The level at which it can be used now.
  int32_t GetShowLevel() const { return IsFree() ? free.freeLevel : level; }
  bool GetIsSale() const;

  /// There are enough cards for the next step.
  bool CanUpdate() const { return !isMaxLevel && curNum > 0 && curNum >= cost.weaponCost; }
  /// And enough money.
  bool IsReady() const { return CanUpdate() && money >= cost.Money(); }
  Shortfall Missing() const;
  bool LackOfResource() const { return Missing().IsAny(); }

  /// A row without name or quality where the tables have none.
  const path::Goods& Goods() const;
  std::string GetTypeDesc() const;
  /// A policy's is that of the level shown.
  std::string GetDesc() const;
  /// What has to stand in a battle before the weapon can be made there; empty for policies.
  std::string GetBuildingNeeds() const;
};

std::string GetTypeName(const Card& card);
std::string GetQualityName(int32_t quality);
/// "3/5", with the first number in red while it is the smaller one.
std::string GetNumStr(int32_t curNum, int32_t needNum);

}  // namespace kx
