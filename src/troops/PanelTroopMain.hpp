#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

class CountPicker;
class PanelTroopsInfo;
class TroopSizeBar;

/// The common part of the windows that form a new troop or add men to one: the count, its price, and the order. The
/// answer goes to the base's window, which opens them.
class PanelTroopMain : public Component {
  COMPONENT_CLASS(PanelTroopMain);

 public:
  using BuildList = ls::protocol::army::BuildListRes::Data;
  using CreateArmyInfo = ls::protocol::army::CreateArmyInfo;

  /// Whether one of these windows is open or about to open. Guides wait meanwhile.
  static inline auto& IsShowFormTroop = PerWorld<bool>();

  /// The most units that a troop of the player's may have at his level; the largest number there is when the tables
  /// don't tell.
  static int32_t GetMaxBuildTroopValue(int32_t weaponId);

  /// To be called first, by the window of the base.
  void Init(PanelTroopsInfo& base);
  /// Called with the first list, and with every later one while the window is open.
  virtual void SetData(const BuildList& data) = 0;

 protected:
  /// Shows a row of the list, and selects the largest possible count. If the row was shown before, the count stays.
  void UpdateInfo(const BuildList& data, const CreateArmyInfo& row);
  void OnHidePanel();
  const MapObjId& BaseId() const;
  /// The weapon type of the base.
  int32_t BaseType() const;
  /// How many units of the shown kind the base takes in one order.
  int32_t GetMaxSliderNum() const;

  MapObjId _curObjId;  ///< the troop that gets the men; none for a new one
  int32_t _oldNum = 0, _woundNum = 0;

 private:
  void Gone() override { IsShowFormTroop = false; }
  int32_t GetMaxValue(int32_t maxSliderNum) const;
  void UpdateNumLb();
  void OnWeaponDetail();
  void OnBuild();

  Ref<CountPicker> _count;
  Ref<TroopSizeBar> _size;
  Ref<Label> _lbTime, _lbPeople, _lbMoney, _lbWeaponNum, _lbWeaponName, _lbTroopNum, _lbTroopName, _lbTechLevel;
  Ref<TextureWidget> _txWeapon, _txTroop;
  Ref<SpriteWidget> _spTechQuality;
  Ref<Button> _btnBuild;

  Ref<PanelTroopsInfo> _base;
  BuildList _data;
  CreateArmyInfo _row;  ///< its type is 0 until a row is shown
  int32_t _maxNum = 0;
};

}  // namespace kx
