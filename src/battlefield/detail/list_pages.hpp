#pragma once

#include "battlefield/detail/PanelActorDetail_Info.hpp"

namespace kx {

/// The troops that a transport or a carrier holds.
class PanelActorDetail_CarrierArmyInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_CarrierArmyInfo);

 public:
  using Cargo = Map<int32_t, int32_t>;  ///< units by weapon

  void SetData(const WeaponInfoBean* weapon, const Cargo& carrierInfo);
  /// The line that tells how full it is; empty without a weapon.
  void SetCarrierInfo(const WeaponInfoBean* weapon, const Cargo& carrierInfo, int32_t maxLoad, int32_t extMaxLoad);
  static int64_t GetCurrLoadNum(const Cargo& carryInfo);

  Ref<Label> _lblLoadInfo;  ///< may be none
};

/// The goods that a troop or a city stores, by their kinds.
class PanelActorDetail_StorageInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_StorageInfo);

 public:
  /// A troop's: amounts by goods.
  void SetData(const Map<int32_t, int32_t>& storeInfo);
  /// A city's, whose resources also tell how much there is room for.
  void SetData(const List<ls::protocol::view::PStorageItem>& storeInfo, const MapObjId& mapObjId);

 private:
  /// `pattern` writes a resource from its amount and its limit.
  void Fill(const List<ls::protocol::view::PStorageItem>& items, const char* pattern);
};

}  // namespace kx
