/*
 * Keeps count of what units can spend. FindHeap picks the number that holds a kind of goods,
 * either the owner's money or an entry in a city's stock, and reading, paying and receiving all go
 * through it. Pay checks the whole price with CanPay before AddAmounts takes anything, which is
 * what makes it all or nothing.
 */
#include "server/battle/economy/stocks.hpp"

#include "base/text.hpp"
#include "config/kinds.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/building/jobs.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/saved.hpp"

namespace server {
namespace {

/// Where the unit's goods of this kind are counted; null when there is no such place.
double* FindHeap(const Unit& unit, int32_t goods) {
  if (goods == Good::MONEY && !MapObjId::isPlayerGang(unit.OwnerId()))
    return unit.Owner() ? &unit.Owner()->money : nullptr;
  Unit* city = CityOf(unit);
  // Even a mere look adds an entry for goods that the city hasn't had yet.
  return city ? &city->State<Stock>().goods.GetOrAdd(goods) : nullptr;
}

void AddAmounts(Unit& unit, const Amounts& amounts, double factor) {
  for (const auto& [goods, amount] : amounts) {
    // Amounts below 0 count as 0, so receiving can't take and paying can't give.
    if (double* heap = FindHeap(unit, goods)) *heap += factor * std::max(0, amount);
  }
  if (amounts.IsEmpty()) return;
  if (Commander* owner = unit.Owner()) return owner->NoteChange();
  if (MapObjId::isPlayerGang(unit.OwnerId())) TellKeepers(unit);
}

const Feature stocks = {Saved<Stock>("stock")};

}  // namespace

int32_t AmountHeld(const Unit& unit, int32_t goods) {
  const double* heap = FindHeap(unit, goods);
  return heap ? Whole(*heap) : 0;
}

bool CanPay(const Unit& unit, const Amounts& price) {
  // Whole amounts are compared: 49.9 in stock doesn't pay a price of 50. A part of 0 passes even
  // where there is no heap.
  return std::ranges::all_of(
      price, [&](const auto& part) { return part.second >= 0 && AmountHeld(unit, part.first) >= part.second; });
}

void Pay(Unit& unit, const Amounts& price) {
  if (!CanPay(unit, price)) throw CityOf(unit) ? Refusal(NotEnoughStock) : Refusal(NoCity);
  AddAmounts(unit, price, -1);
}

void Receive(Unit& unit, const Amounts& amounts) { AddAmounts(unit, amounts, 1); }

void CheckCanReceive(const Unit& unit, const Amounts& amounts) {
  for (const auto& [goods, amount] : amounts) {
    if (amount > 0 && !FindHeap(unit, goods)) throw Refusal(NoCity);
  }
}

int32_t StorageOf(const Unit& city) {
  constexpr int32_t STORAGE_PER_LEVEL = 20'000;
  return STORAGE_PER_LEVEL * city.seen.level;
}

Amounts ParseAmounts(const kxio::Text& text, std::string_view separator) {
  Amounts amounts;
  for (const std::vector<int32_t>& row : base::ParseRows(text.Stored(), separator, ",")) {
    // Goods named twice are added up: "3,100" and "3,50" give 150. Rows without exactly two
    // numbers are skipped.
    if (row.size() == 2) amounts.GetOrAdd(row[0]) += row[1];
  }
  return amounts;
}

}  // namespace server
