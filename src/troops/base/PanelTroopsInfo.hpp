#pragma once

#include <set>

#include "battlefield/command/PickInfo.hpp"
#include "engine/ui.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/army.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/supply.hpp"

namespace kx {

class PanelTroopsInHouse;
class PanelTroopsInHouseNew;

/// The window of the selected base or carrier, "panelTroopsInHouse". It asks for the troops inside and hands them to
/// its pages: the player's own with the forming queue, those of allies, filling up and training.
class PanelTroopsInfo : public Component {
  COMPONENT_CLASS(PanelTroopsInfo);

 public:
  const MapObjId& Id() const { return *_pi._id; }
  int32_t WeaponType() const { return _pi._weaponType; }
  bool IsCarrier() const;
  bool IsAircraft() const;
  bool IsOwn() const;
  /// Whether it fills up and trains troops, assigns officers and has sorties. The tutorial's base only forms troops.
  bool HasServices() const;
  bool IsGangCity() const;
  bool IsOtherTroopBase() const { return !IsCarrier() && !IsOwn() && !IsGangCity(); }

  int32_t CurBuildingLevel() const;
  /// The lowest levels with these queues; -1 when no level has one.
  int32_t OpenFillupLevel() const { return _openFillupLevel; }
  int32_t OpenLevelupLevel() const { return _openLevelupLevel; }

  void SendStockReq();
  /// The same under the waiting mask.
  void AwaitStock();
  /// See `PanelTroopsInHouse`.
  void EndSelection();
  void OnClose();

 private:
  void Start() override;
  void CheckFunctionLimit();
  void OnStockInfoRep(const ls::protocol::army::StockInfoRep::Data& stock);
  void OnSupplyListRes(const ls::protocol::supply::SupplyListRes::Data&) { SendStockReq(); }
  void OnDelMapObject(const client::protocol::DelMapObject::Data& message);
  void OnMoveToEnter(const client::protocol::MoveToEnter::Data& message);
  void FollowTroops();
  void AskForTroops();
  void OnRequestRes(const ls::protocol::common::RequestRes::Data& result);
  void OnInfoBtnClick();

  Ref<Label> _titleLabel;
  Ref<Object> _tabTableObj;
  Ref<PanelTroopsInHouseNew> _listPart;
  Ref<PanelTroopsInHouse> _gangListPart;

  PickInfo _pi{._id = MapObjId()};
  int32_t _buildingLevel = 0;
  std::set<int64_t> _comrades;  ///< who have been in sight: of troops that leave the map, only the owner is known
  bool _isLost = false;         ///< the base has fallen into other hands, or the ship has sunk
  int32_t _openFillupLevel = -1, _openLevelupLevel = -1;
};

}  // namespace kx
