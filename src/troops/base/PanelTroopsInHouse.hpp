#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"
#include "troops/TroopChoice.hpp"

namespace kx {

class PanelScrollView;
class PanelTroopsInfo;

/// A page of `PanelTroopsInfo` that lists troops, and has buttons for the selected ones. Without a subclass it is the
/// page of the allies' troops.
class PanelTroopsInHouse : public Component {
  COMPONENT_CLASS(PanelTroopsInHouse);

 public:
  using Stock = ls::protocol::army::StockInfoRep::Data;
  using StockBean = ls::protocol::army::StockBean;

  virtual void Init(PanelTroopsInfo& parent);
  /// Lists also come by themselves. Whom the player has selected stays so while he is there.
  virtual void SetData(const Stock& data);
  /// After each order, since the next one needn't be for the same troops.
  void EndSelection();

 protected:
  List<StockBean> GetSelectTroops() const { return _troops.Selected(); }
  void OnLanchOut() { Unload(LAUNCH); }

  Ref<PanelTroopsInfo> _parent;
  std::optional<Stock> _data;
  bool _isInHouse = false;  ///< the window is that of a base of the player's that forms troops

 private:
  enum UnloadType { LAUNCH = 1, EXPEL };

  void Shown() override;
  void OnFillData(Ref<Object> row, int index);
  void OnItemSelected(Ref<Object> row);
  void OnSelectAll();
  void ShowSelection();
  void CheckBtnsState(const List<StockBean>& selected);
  void CheckNeedCombineGuide();

  /// Orders something that the base answers with its troops as they are now.
  template <class Req>
  void OrderInBase(typename Req::Data data);
  void OnDismiss();
  void OnConbine();
  void OnDisconbine();
  void OnExpelBtnClick() { Unload(EXPEL); }
  void Unload(UnloadType type);
  void OnAutoLaunchToggleChanged(bool isOn);
  void OnDisOfficer();
  void OnDetailClick(Ref<Object> button);

  bool _isGangTroops = false;
  Ref<PanelScrollView> _scrollView;
  Ref<Label> _capacityValueLabel, _selectNumValueLabel;
  Ref<Object> _selectAllBtn, _tips, _btnRoot, _officersBtn;
  Ref<Toggle> _autoLaunchToggle;

  TroopChoice<StockBean> _troops;
};

}  // namespace kx
