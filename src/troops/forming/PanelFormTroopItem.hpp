#pragma once

#include "troops/PanelTroopMain.hpp"

namespace kx {

/// A kind of troop in the row of `PanelFormTroop`: the weapons in stock, the price of one man or vehicle, and the
/// reason why it can't be formed.
class PanelFormTroopItem : public Component {
  COMPONENT_CLASS(PanelFormTroopItem);

 public:
  /// With what the base has.
  void SetData(const PanelTroopMain::CreateArmyInfo& info, int32_t money, int32_t people, int32_t weapons);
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
