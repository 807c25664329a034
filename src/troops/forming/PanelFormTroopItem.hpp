#pragma once

#include "troops/PanelTroopMain.hpp"
#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// A kind of troop in the carousel of `PanelFormTroop`: the weapons in stock, the price of one man or vehicle, and the
/// reason why it can't be formed.
class PanelFormTroopItem : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelFormTroopItem);

 public:
  struct Data {
    PanelTroopMain::CreateArmyInfo info;
    int32_t moneyTotal = 0, peopleTotal = 0, weaponsTotal = 0;
  };

  /// `data` holds a `Data`.
  void UpdateInfo(const Any& data) override;
  /// What a locked row needs: "Needs Airfield level 2".
  static std::string NeededBuilding(const PanelTroopMain::CreateArmyInfo& info);

 private:
  void OnShowDetail();

  Ref<Label> _lbCount, _lbName, _lbMoney, _lbPeople, _lbTime, _lbCondition;
  Ref<TextureWidget> _texIcon;
  Ref<SpriteWidget> _spGangFlag;
  Ref<Object> _lock;
  int32_t _weaponType = 0;
};

}  // namespace kx
