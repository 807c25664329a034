#pragma once

#include <string>
#include <vector>

#include "protocol/ls/army.hpp"
#include "ui/boxes/KXCostBox.hpp"

/// How prices and conditions of buildings and weapons read.
namespace kx {

using ls::protocol::army::UnLockCondition;
using CostLine = KXCostBox::BuildingCostItem;

/// Amounts by the ids of their goods.
using Stocks = Map<int32_t, int32_t>;

/// Money and people, each unless it is 0, and then the other goods.
Stocks StocksOf(int32_t money, int32_t people, const Stocks& others);
/// The amounts out of a city's or a centre's records of its stocks.
template <class ResInfos>
Stocks StocksOf(const ResInfos& infos) {
  Stocks stocks;
  for (const auto& [goods, info] : infos) stocks.Set(goods, info.num);
  return stocks;
}

bool CanPay(const Stocks& price, const Stocks& held);

CostLine TimeLine(double seconds);
/// One for each of the goods, in red where less is held.
std::vector<CostLine> CostLines(const Stocks& price, const Stocks& held);
/// Shows them in copies of the piece `CostLine`.
void FillCosts(const Ref<Object>& container, const Ref<Object>& costItem, const std::vector<CostLine>& lines);

/// "1/2": how many of a kind stand and may stand, in green when there can be no more.
std::string BuiltCount(const ls::protocol::army::CreateUnitInfo& kind);
std::string BuildingTime(const ls::protocol::army::CreateUnitInfo& kind);

// In red, and empty where all are met. Conditions that name nothing known are left out.
std::string UnmetConditions(const List<UnLockCondition>& conditions);
std::string FirstUnmetCondition(const List<UnLockCondition>& conditions);
/// Also those that are met, in yellow.
std::string AllConditions(const List<UnLockCondition>& conditions);

}  // namespace kx
