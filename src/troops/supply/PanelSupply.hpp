#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "net/shared_record.hpp"
#include "protocol/ls/supply.hpp"

namespace kx {

class PanelSupply_Page;

/// Supplies the troops around the selected centre or ship: the player's on one page, those of allies on another.
class PanelSupply : public Component {
  COMPONENT_CLASS(PanelSupply);

 public:
  /// For a ship, the level is -1. `onCmdEnd` is called when the player closes the window or sends supplies. `onAirDrop`
  /// is called when he wants them dropped somewhere, with whether allies get a share.
  void Init(const MapObjId& id, int32_t centerBuildingLevel, Callback<> onCmdEnd, Callback<bool> onAirDrop);
  /// Sends the order, and closes the window.
  void Supply(const List<MapObjId>& armyList);

 private:
  void RequestList();
  void OnSynCityList(const SharedRecord&);
  template <class Reply>
  void OnSupplyListRes(const Reply& reply);
  void ShowGangPanel(bool isGang);
  void OnSwitchChange();
  void SendSwitches(bool isAuto, bool isAir);
  void OnAirDrop();
  void OnClose();

  Ref<PanelSupply_Page> _selfPage, _alliesPage;
  Ref<Toggle> _toggleAutoSupplyIncludeAllies, _toggleAirSupplyIncludeAllies;
  Ref<Object> _switchObj, _notOpenTips, _switches, _airDropBtn, _gangPanelObj, _normalPanelObj;
  Ref<Label> _lbl_supply, _notOpenLabel, _lbFoodVal, _lbAmmoVal, _lbFuelVal;

  MapObjId _id;
  bool _isBuilding = false, _isLost = false;
  bool _lastAutoSupplyIncludeAllies = false, _lastAirSupplyIncludeAllies = false;  ///< as the server has them
  int32_t _switchOrders = 0;                                                       ///< under way
  Callback<> _onCmdEnd;
  Callback<bool> _onStartAirDrop;
};

}  // namespace kx
