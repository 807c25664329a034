#pragma once

#include "battlefield/detail/PanelActorDetail_Info.hpp"

namespace kx {

/// The figures of a troop, or of one unit of a weapon.
class PanelActorDetail_BaseArmyInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_BaseArmyInfo);

 public:
  void SetData(const ObjectDetail& data, int32_t weaponId);
  /// The time that it tells is that of making the weapon with `weaponProduct`, otherwise that of forming its troop.
  void SetData_Single(const WeaponInfoBean& weaponInfo, bool weaponProduct);
};

/// Those of a building beside a centre.
class PanelActorDetail_CommonBuildingInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_CommonBuildingInfo);

 public:
  void SetData(const ObjectDetail& data);
};

/// Those of a city or another centre.
class PanelActorDetail_CenterBuildingBaseInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_CenterBuildingBaseInfo);

 public:
  void SetData(const ObjectDetail& data);
};

/// Those of a gold mine.
class PanelActorDetail_GoldMineInfo : public PanelActorDetail_Info {
  COMPONENT_CLASS(PanelActorDetail_GoldMineInfo);

 public:
  void SetData(const ObjectDetail& data);
};

}  // namespace kx
