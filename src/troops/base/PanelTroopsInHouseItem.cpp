/*
 * Passes a troop's supplies, level, officer and numbers to the inherited row, then adds the mark
 * for new troops and the load.
 */
#include "troops/base/PanelTroopsInHouseItem.hpp"

#include "base/format.hpp"
#include "protocol/ls/supply.hpp"

namespace kx {

COMPONENT(PanelTroopsInHouseItem) {
  type.Extends<TroopRow>();
  Bind<&Self::_capacityObj, &Self::_new, &Self::_loadLabel>(type);
}

void PanelTroopsInHouseItem::SetData(const ls::protocol::army::StockBean& bean) {
  // The values are matched by position, and many share a type, so a swapped pair could compile
  // unnoticed.
  Show({bean.id, bean.type.weapType, bean.name, bean.roleName, bean.food, bean.maxfood, bean.bullet, bean.maxbullet,
        bean.fuel, bean.maxfuel, bean.armyLevel, static_cast<int32_t>(bean.fightAttr.officer), bean.curNum,
        bean.woundedNum});
  _new->SetActive(bean.isNew);
  _capacityObj->SetActive(bean.maxCapacity > 0);
  _loadLabel->SetText(Format("{0}/{1}", bean.currCapacity, bean.maxCapacity));
}

}  // namespace kx
