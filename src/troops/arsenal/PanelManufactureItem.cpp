/*
 * Turns the conditions and the price of one weapon into a card. WeaponHindrance::Of picks what
 * stands in the way, and the costs, the message, the lock and the greying follow from that one
 * result. SetData can be called repeatedly, for the same weapon or another; Unlock adds an effect
 * that ends by itself or when the card changes its weapon.
 */
#include "troops/arsenal/PanelManufactureItem.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "troops/arsenal/weapon_prices.hpp"
#include "troops/production.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {
namespace {

using ls::protocol::army::CreateUnitInfo;

Stocks PriceOfWeapon(const CreateUnitInfo& info) { return SortedByGoods(StocksOf(info.money, 0, info.ress)); }

/// The price and time of one, or the price of unlocking it. Nothing while it needs a level or a technology.
std::vector<CostLine> CostsOfWeapon(const CreateUnitInfo& info, const WeaponHindrance& hindrance, const Stocks& held) {
  if (hindrance.isLocked) return CostLines(GetUnlockCost(info.goodsId), held);
  if (hindrance.IsThere()) return {};
  std::vector<CostLine> lines = CostLines(PriceOfWeapon(info), held);
  // The time goes on top, in whole seconds: 7.8 becomes 7, and anything below 1 gets no line.
  if (info.time >= 1) lines.insert(lines.begin(), TimeLine(std::trunc(info.time)));
  return lines;
}

/// Tells what is missing to make one; empty when nothing is, or when it only has to be unlocked.
std::string MissingForWeapon(const CreateUnitInfo& info, const WeaponHindrance& hindrance, const Stocks& held) {
  // The hindrances are checked before the price, so a player short of both level and goods reads
  // about the level.
  if (hindrance.needLevel > 0)
    return Format(Localization::Get("MESSAGEBOX_NEED_BUILD"), hindrance.needLevelTip, hindrance.needLevel);
  if (hindrance.needTechId > 0) return Localization::Get("MESSAGEBOX_NEED_SCIENCE");
  if (hindrance.isLocked) return "";
  const bool isAffordable = std::ranges::all_of(
      PriceOfWeapon(info), [&](const auto& part) { return AmountOf(held, part.first) >= part.second; });
  return isAffordable ? "" : Localization::Get("MESSAGEBOX_NEED_RECOURCES");
}

}  // namespace

WeaponHindrance WeaponHindrance::Of(const CreateUnitInfo& weapon) {
  using ls::protocol::army::UnLockType;
  // The first unmet condition in the list decides. If a build condition stands before a lock, the
  // result has a level and isLocked stays false, so a click doesn't offer the unlocking yet. Types
  // not named in the switch are passed over.
  for (const UnLockCondition& condition : weapon.conditions) {
    if (condition.state) continue;
    switch (condition.type.value) {
      case UnLockType::build:
        return {.needLevel = condition.level, .needLevelTip = ActorKinds::GetArmyTypeString(condition.id)};
      case UnLockType::science:
        return {.needTechId = weapon.goodsId};
      case UnLockType::armamentLock:
        return {.isLocked = true};
    }
  }
  return {};
}

COMPONENT(PanelManufactureItem) {
  Bind<&Self::spIcon, &Self::lbName, &Self::lbCondition, &Self::_curOwnNumLabel, &Self::_cost, &Self::_gangFlag,
       &Self::_lockObj, &Self::_freeObj, &Self::_unlockEffect>(type);
}

void PanelManufactureItem::SetData(const CreateUnitInfo& info, bool isFree, const Stocks& held) {
  // A refresh of the same weapon lets a running effect go on; a card that gets another weapon
  // mustn't keep it.
  if (std::exchange(_goodsId, info.goodsId) != info.goodsId) EndUnlockEffect();
  const path::Goods* goods = GoodsManager::GetGoods(_goodsId);
  // PanelManufacture finds a card by this name, to scroll to it and to start its effect.
  GetObject().name = std::to_string(_goodsId);
  spIcon->SetTexture(IconBundleManager::Get(IconBundleType::icon_weapon, IconNameOfGoods(_goodsId)));
  lbName->SetText(NameOfGoods(_goodsId));
  _curOwnNumLabel->SetText(ToText(AmountOf(held, _goodsId)));
  _gangFlag->SetActive(goods && goods->flag == 1);
  _freeObj->SetActive(isFree);

  const WeaponHindrance hindrance = WeaponHindrance::Of(info);
  FillCosts(_cost->Parent(), _cost, CostsOfWeapon(info, hindrance, held));
  const std::string condition = MissingForWeapon(info, hindrance, held);
  lbCondition->SetText(condition);
  lbCondition->GetObject().Parent()->SetActive(!condition.empty());
  _lockObj->SetActive(hindrance.isLocked);

  // Both tests are needed: a locked weapon has no message, and a weapon that is merely too
  // expensive has no hindrance.
  const bool canBuild = !hindrance.IsThere() && condition.empty();
  SetGreyed(&spIcon->GetObject(), !canBuild);
  spIcon->SetAlpha(canBuild ? 1 : 0.5f);
}

void PanelManufactureItem::Unlock() {
  constexpr float UNLOCK_EFFECT_TIME = 5;
  _unlockEffect->SetActive(true);
  // EndUnlockEffect is called after 5 seconds, unless SetData has already done so for another
  // weapon.
  CallLater(&Self::EndUnlockEffect, UNLOCK_EFFECT_TIME);
}

}  // namespace kx
