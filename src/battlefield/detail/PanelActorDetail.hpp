/*
 * Declares the window about one map object, a troop or a building. Initialize is given the
 * object's id, OnMapObjInfoRes receives the server's reply, and the refresh methods and tabs
 * divide that reply among the head, the left side and the pages. Reply and table row are kept as
 * members, so a tab that is opened later can be filled without another request.
 */
#pragma once

#include "battlefield/detail/PanelActorDetail_Info.hpp"

namespace kx {

// Forward declarations are enough here because the members below hold these types only through
// Ref. A source file that calls one of them must include its header.
class PanelActorDetail_BaseArmyInfo;
class PanelActorDetail_CarrierArmyInfo;
class PanelActorDetail_CenterBuildingBaseInfo;
class PanelActorDetail_CommonBuildingInfo;
class PanelActorDetail_GoldMineInfo;
class PanelActorDetail_LeftMiddleInfo;
class PanelActorDetail_StorageInfo;
class PanelActorDetail_Tooltips;
class TabStrip;
class TroopGrades;
class TroopSizeBar;

/// All that the server tells of a troop or a building, as it was when the window opened. It goes with its object.
///
///     OpenPopup<PanelActorDetail>()->Initialize(id);
class PanelActorDetail : public Component {
  COMPONENT_CLASS(PanelActorDetail);

 public:
  void Initialize(const MapObjId& targetId, int32_t killNum = 0);

 private:
  // Tabs are named by what they hold and not by position, since ShowTabs takes a different list
  // for different objects.
  enum class eActorTabType { None, Army_BaseInfo, City_BaseInfo, Carrier, SpecialArmy_Storage, City_Storage };

  void Wake() override;
  void OnMapObjInfoRes(const ObjectDetail& data);
  template <class Message>
  void OnDelMapObject(const Message& message);
  bool IsTroop() const;

  void RefreshCommonInfo();
  void RefreshLeftMiddlePart();
  void RefreshBuffs();
  void RefreshOffierPart();

  void SetTabs();
  void ShowTabs(std::vector<eActorTabType> tabs);
  void OnTabChange(int index);
  void SelectTab(eActorTabType tab);
  static std::string GetTabTitle(eActorTabType tab);
  /// In place of the one that is shown. It gives the page, to be filled.
  template <class Page>
  Page& ShowPage(const Ref<Page>& page);

  void OnOfficerClick();
  void OnProtectInfoBtnClick();
  void OnClose();

  Ref<Object> _contents;  ///< hidden until the reply has come
  Ref<Label> _titleLabel, _actorNameLabel, _actorCount, _actorDesc, _buildingLevelLabel, _lbTechLevel;
  Ref<TextureWidget> _actorIcon;
  Ref<SpriteWidget> _levelSprite, _spTechQuality;
  Ref<Object> _capitalObj, _buildingLevelObj, _countObj, _protectButton;
  Ref<TroopSizeBar> _progress;
  Ref<Object> _buffTable, _buffTemplate;
  Ref<PanelActorDetail_Tooltips> _tip;
  Ref<TroopGrades> _abilityStatePart;
  Ref<PanelActorDetail_LeftMiddleInfo> _commonLeftMiddlePart;
  Ref<Button> _officerPart;
  Ref<SpriteWidget> _officerIconBorder, _officerStateSprite;
  Ref<TextureWidget> _officerIcon;
  Ref<Label> _officerName;

  Ref<TabStrip> _tabsPart;
  Ref<Label> _lblLoadInfo;
  Ref<PanelActorDetail_BaseArmyInfo> _troopInfoScr;
  Ref<PanelActorDetail_CarrierArmyInfo> _carrierInfoScr;
  Ref<PanelActorDetail_StorageInfo> _storeageInfoScr;
  Ref<PanelActorDetail_CommonBuildingInfo> _commonBuildingInfoScr;
  Ref<PanelActorDetail_CenterBuildingBaseInfo> _centerBuildingBaseInfoScr;
  Ref<PanelActorDetail_GoldMineInfo> _goldMineInfoScr;

  MapObjId _mapObjId;
  // Empty until there is a reply to keep, so it must be checked before it is read.
  std::optional<ObjectDetail> _data;
  // Not owned by the window, and null as long as no row has been looked up.
  const WeaponInfoBean* _protoData = nullptr;
  // Holds tab types in order, while OnTabChange gets a bare index; the two fit only if this order
  // is that of the strip.
  std::vector<eActorTabType> _tabs;
  Ref<Object> _rightBottomPart;
};

}  // namespace kx
