#pragma once

#include "city/construction/building_texts.hpp"

namespace kx {

/// What keeps a weapon from being made, the first thing of several: a level, a technology, or the price of its tools.
struct WeaponHindrance {
  int32_t needLevel = -1;
  std::string needLevelTip;  ///< the name of the building that needs this level
  int32_t needTechId = -1;
  bool isLocked = false;  ///< it has to be unlocked for a price

  static WeaponHindrance Of(const ls::protocol::army::CreateUnitInfo& weapon);
  bool IsThere() const { return needLevel > 0 || needTechId > 0 || isLocked; }
};

/// A weapon in the arsenal's catalogue, with its price or with what it still needs.
class PanelManufactureItem : public Component {
  COMPONENT_CLASS(PanelManufactureItem);

 public:
  /// `held` is the stock, with money and people as goods.
  void SetData(const ls::protocol::army::CreateUnitInfo& info, bool isFree, const Stocks& held);
  /// Shows for a few seconds that it has been unlocked.
  void Unlock();

 private:
  void EndUnlockEffect() { _unlockEffect->SetActive(false); }

  Ref<TextureWidget> spIcon;
  Ref<Label> lbName, lbCondition, _curOwnNumLabel;
  Ref<Object> _cost, _gangFlag, _lockObj, _freeObj, _unlockEffect;
  int32_t _goodsId = 0;
};

}  // namespace kx
