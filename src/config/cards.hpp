#pragma once

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "base/text.hpp"
#include "config/ConfigSets.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/tech.hpp"

/// The tables of technologies and of policies, read alike: both are cards that a role unlocks and raises level by
/// level.
namespace kx {

enum class CardKind { Tech, Policy };

/// Sales tell their prices in parts of this.
constexpr int32_t FULL_PRICE = 10'000;

struct Card {
  CardKind kind = CardKind::Tech;
  int32_t id = 0;      ///< of the weapon or the policy
  int32_t itemId = 0;  ///< the goods that are collected for it
  int32_t type = 0;    ///< a weapon's kind of defence, or a policy's type
  int32_t phase = 0, sortNum = 0;
  bool isInitial = false;  ///< every role has it
  bool unlockByDiamond = false, levelUpByDiamond = false;

  static Card Of(const path::LobbyTechInfo& row) { return Of(CardKind::Tech, row.weaponId, row.defenceType, row); }
  static Card Of(const path::PolicyInfo& row) { return Of(CardKind::Policy, row.id, row.type, row); }

  /// Whether diamonds may make up for what is missing for the step from `level`.
  bool TakesDiamonds(int32_t level) const { return level > 0 ? levelUpByDiamond : unlockByDiamond; }

 private:
  template <class Row>
  static Card Of(CardKind kind, int32_t id, int32_t type, const Row& row) {
    return {kind,
            id,
            row.itemId,
            type,
            row.phase,
            row.sortNum,
            row.init == 1,
            row.unlockByDiamond == 1,
            row.levelUpByDiamond == 1};
  }
};

/// In the order of their table.
inline std::vector<Card> AllCards(const ConfigSets& tables, CardKind kind) {
  std::vector<Card> cards;
  const auto take = [&](const auto& table) {
    for (const auto& row : table) cards.push_back(Card::Of(row));
  };
  kind == CardKind::Tech ? take(tables.GetConfig<path::TLobbyTechInfo>()) : take(tables.GetConfig<path::TPolicyInfo>());
  return cards;
}

inline std::optional<Card> FindCard(const ConfigSets& tables, CardKind kind, int32_t id) {
  const auto of = [](const auto* row) { return row ? std::optional(Card::Of(*row)) : std::nullopt; };
  return kind == CardKind::Tech ? of(tables.GetConfig<path::TLobbyTechInfo>().Get(id))
                                : of(tables.GetConfig<path::TPolicyInfo>().Get(id));
}

/// What a level costs and brings.
struct CardCost {
  int32_t weaponCost = 1;         ///< of the card's own goods
  Map<int32_t, int32_t> resCost;  ///< all other goods
  int32_t roleExp = 0;

  int32_t Money() const {
    const int32_t* money = resCost.Find(Good::GOLD);
    return money ? *money : 0;
  }
};

/// Reads "goods|count,goods|count". Of goods that stand twice the later count holds.
inline CardCost GetCurCost(std::string_view costStr, int32_t goodId) {
  CardCost cost;
  for (const auto& entry : base::ParseRows(costStr, ",", "|")) {
    if (entry.size() != 2) continue;
    if (entry[0] == goodId) {
      cost.weaponCost = entry[1];
    } else {
      cost.resCost.Set(entry[0], entry[1]);
    }
  }
  return cost;
}

/// None beyond the highest level.
inline std::optional<CardCost> CostOfLevel(const ConfigSets& tables, const Card& card, int32_t level) {
  const auto of = [&](const auto* row) -> std::optional<CardCost> {
    if (!row) return {};
    CardCost cost = GetCurCost(row->cost.Stored(), card.itemId);
    cost.roleExp = row->roleExp;
    return cost;
  };
  return card.kind == CardKind::Tech ? of(tables.GetConfig<path::TLobbyTechCost>().Get(card.id, level))
                                     : of(tables.GetConfig<path::TPolicy>().Get(card.id, level));
}

/// What one piece of goods is worth in diamonds.
inline float DiamondPriceOf(const ConfigSets& tables, int32_t goodsId) {
  const path::Goods* goods = tables.GetConfig<path::TGoods>().Get(goodsId);
  return goods ? goods->diamondprice : 0;
}

/// What a role lacks for a step, and the diamonds that make up for it. No request names a price, so client and server
/// must come to the same one: it is reckoned in single precision, in this very order.
struct Shortfall {
  static constexpr float PER_SALE_UNIT = 0.0001f;

  Shortfall(const ConfigSets& tables, const Card& card, const CardCost& cost, int32_t heldCards, int32_t heldMoney)
      : cards(std::max(0, cost.weaponCost - heldCards)),
        money(std::max(0, cost.Money() - heldMoney)),
        cardPrice(DiamondPriceOf(tables, card.itemId)),
        moneyPrice(DiamondPriceOf(tables, Good::GOLD)) {}

  bool IsAny() const { return cards > 0 || money > 0; }
  int32_t Price() const { return static_cast<int32_t>(std::ceil(Worth())); }
  int32_t SalePrice(int32_t salePercent) const {
    return static_cast<int32_t>(std::ceil(static_cast<float>(salePercent) * Worth() * PER_SALE_UNIT));
  }
  float Worth() const { return cardPrice * static_cast<float>(cards) + moneyPrice * static_cast<float>(money); }

  int32_t cards, money;
  float cardPrice, moneyPrice;  ///< of one
};

}  // namespace kx
