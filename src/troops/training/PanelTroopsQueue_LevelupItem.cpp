/*
 * Extends a stock row with the level that training leads to, or with a flag when no level is left.
 * The base row's `SetData` runs first and calls the `Validate` given here, so the added reasons
 * also disable the button.
 */
#include "troops/TroopRow.hpp"
#include "troops/training/PanelTroopsQueue_StockItem.hpp"

namespace kx {

/// A troop that can be trained, with its next level.
class PanelTroopsQueue_LevelupItem : public PanelTroopsQueue_StockItem {
  COMPONENT_CLASS(PanelTroopsQueue_LevelupItem);

  void SetData(const SupplyBean& data, const TrainingMeans& means) override {
    PanelTroopsQueue_StockItem::SetData(data, means);
    const bool canRise = data.armyLevel < means.maxLevel;
    _maxFlag->SetActive(!canRise);
    _nextLevelPart->SetActive(canRise);
    // At level 3 with `maxLevel` 4 this shows 4; at level 4 the part is hidden and the sprite
    // isn't touched.
    if (canRise) ShowTroopLevel(*_nextLevelSprite, data.armyLevel + 1);
  }

  std::string_view Validate(const SupplyBean& data, const TrainingMeans& means) const override {
    // The order decides which reason is shown: those that means can't cure come before a lack of
    // them.
    if (data.armyLevel >= means.maxLevel) return "TROOP_INFO_WARN_MAX_LEVEL";
    if (data.currHp < data.maxHp) return "TROOP_INFO_LEVEL_UP_WARN_HP";
    return PanelTroopsQueue_StockItem::Validate(data, means);
  }

  Ref<Object> _nextLevelPart, _maxFlag;
  Ref<SpriteWidget> _nextLevelSprite;
};

COMPONENT(PanelTroopsQueue_LevelupItem) {
  type.Extends<PanelTroopsQueue_StockItem>();
  Bind<&Self::_nextLevelPart, &Self::_maxFlag, &Self::_nextLevelSprite>(type);
}

}  // namespace kx
