#pragma once

#include "app/Callback.hpp"
#include "troops/arsenal/PanelManufactureItem.hpp"

namespace kx {

class CountPicker;

/// Lets the player choose how many of a weapon to make, or tells him what is still needed for it. The panel that opens
/// it sends the order.
class PanelWeaponCountBox : public Component {
  COMPONENT_CLASS(PanelWeaponCountBox);

 public:
  struct Offer {
    int32_t weaponId = 0;
    WeaponHindrance hindrance;
    int32_t ownCount = 0;
    int32_t limitNum = 0;   ///< of one order
    int32_t troopSize = 0;  ///< the most that a new troop can have of them; 0 when the player can't command another
    Stocks held;            ///< the stock, with money and people as goods
    float secondsForOne = 0;
    int64_t freeTime = 0;  ///< the server time at which the free use of its technology ends; 0 when it isn't free
    MapObjId factory;
  };

  /// `callBack` gets false and the count, or true and the id of the technology that the player wants to unlock.
  void Init(Offer offer, Callback<bool, int32_t> callBack);

 private:
  /// Reads the price, and gives the largest count that the stock is enough for.
  int32_t InitMaterials();
  /// Of what keeps the player from having new troops of it; empty when nothing does.
  std::string Warning() const;
  void ShowHindrance();
  void ShowFreeTime();
  void UpdateConsumeInfo();
  void OnFreeTimeOver();
  void OnClickProduceBtn();
  void OnClickeUnlock();
  void OnClose();

  Ref<CountPicker> _count;
  Ref<TextureWidget> _texIcon;
  Ref<Label> _lblEquipName, _lblEquipCount, _lbNeedLevel, _lbTroopSize, _lbShortage, _freeTime;
  Ref<Button> _btnProduce;
  Ref<Object> _cost, _lock, _freeObj, _canceObj, _unlockObj;

  Offer _offer;
  Stocks _price;  ///< of one
  Callback<bool, int32_t> _onClickProduce;
};

}  // namespace kx
