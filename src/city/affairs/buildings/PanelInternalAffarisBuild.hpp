#pragma once

#include <optional>
#include <vector>

#include "city/affairs/PanelInternalAffaris.hpp"
#include "city/affairs/buildings/build_lists.hpp"

namespace kx {

class AffarisBuildQueueItem;
struct PayFinishedEventArgs;

/// The page of home affairs where the player builds without going to the map. At the left he chooses a centre, in the
/// middle one of its buildings and a command for it (centre_buildings.cpp); at the right stand its build queues and its
/// waiting queue (centre_queues.cpp). The chosen building is the battlefield's selection, so the commands are the
/// usual ones.
class PanelInternalAffarisBuild : public SceneSingleton<PanelInternalAffarisBuild> {
  COMPONENT_CLASS(PanelInternalAffarisBuild);

 public:
  using BuildId = build_lists::BuildId;
  using CurrBuildInfo = build_lists::CurrBuildInfo;
  using RightData = build_lists::RightData;
  using MapObjId = protocol::common::MapObjId;

  /// With `isAuto` it goes back to the centre that `info` names.
  void Show(bool isAuto, const PanelInternalAffaris::AutoSaveInfo* info);
  PanelInternalAffaris::AutoSaveInfo GetAutoSaveInfo();
  /// Asks the server anew once the windows above it have closed.
  void HandleOnCommandConfirm();

  void ChooseCentre(MapObjId id);
  /// Goes back to the first centre of the area that is open.
  void LeftSelectFirst();
  /// Folds that area in. With `resetFirst` the next list opens its first one.
  void ClearLeft(bool resetFirst);

  // What the commands of buildings read, always as of the latest reply. Pointers are null while there is nothing.
  const BuildId* GetCurRightSelectId() const { return _curSelectId ? &*_curSelectId : nullptr; }
  const RightData* GetRightData() const { return _rightData ? &*_rightData : nullptr; }
  void ClearBuildSelect();

  std::optional<CurrBuildInfo> _curSelectCenterBuildingId;
  std::optional<MapObjId> _nextOpenMapObj;  ///< to open on next time, in place of the chosen centre

 private:
  using BuildCityListRep = ls::protocol::globallist::BuildCityListRep;

  void Wake() override;
  void Reload();
  Task ReloadWhenUncovered();
  void OnChanged(const SharedRecord& push);
  void OnSynCityList(const SharedRecord&) { Reload(); }
  void OnCityList(const BuildCityListRep::Data& reply);
  /// The index of the area that has this centre.
  std::optional<size_t> FindArea(const std::optional<MapObjId>& centre) const;
  void OpenArea(size_t area);
  void OnShowCityDetail(Ref<Object> header);
  void FreshCityList();
  Task ScrollToCentre();
  void RequestBuildings();

  void OnBuildingListRes(const RightData& data);
  void FreshMoneys();
  void OrderItems();
  void FreshRightSelectId();
  void OnRightBuildingClick(Ref<Object> row);
  void FreshOperation();
  void OnCmd(Ref<Object> button);
  void PopUpList(Ref<Object> button);
  void ShowOrder();

  void FreshQueues();
  void FreshWaitQueue();
  bool IsGangCentre() const;
  int32_t WaitPlaces() const;
  int32_t UsedWaitPlaces() const;
  void ShowWaitTitle();
  void ShowWaitTime();
  void ShowWaitPlaces();
  void ShowWaitOffer();
  void OnDelWait(const ls::protocol::globallist::BuildDelQueueRep::Data& reply);
  void OnQuickProgressDiamondRes(const SharedRecord& reply);
  void RequestProdutcs();
  void BuyItem();
  void OnPayFinished(const PayFinishedEventArgs& ea);
  void OnLobbySynPoolRep(const SharedRecord& reply);
  void OnRecvBuyWaitQueue(const SharedRecord&);
  void ShowBuySuc(int64_t millisecondsLeft);

  Ref<Object> _showObj, _notShowObj, _item, _rightPanel;
  std::optional<BuildCityListRep::Data> _data;
  std::optional<size_t> _openArea;
  std::optional<MapObjId> _centre, _initMapObj;
  bool _firstTime = true;  ///< the next list opens its first area
  Task _freshFunc;

  Ref<Object> _objItem, _commandItem;
  Ref<Label> _moneyLabel, _steelLabel, _rubberLabel, _oilLabel, _buildTitle, _curOrderTypeLb, _curSelectBuildingName;
  std::optional<RightData> _rightData;
  std::vector<BuildId> _buildIds;
  std::optional<BuildId> _curSelectId;
  bool _needFreshBuildBuildPos = false;  ///< the next reply is of another centre

  Ref<AffarisBuildQueueItem> _leftQueueItem, _rightQueueItem;
  Ref<Object> _waitItem, _buyWaitObj, _saleWaitObj;
  Ref<Label> _queueTitle, _waitTitle, _waitTimeLabel, _waitShopItemNameLabel, _waitPriceLabel, _yuanJiaWaitPriceLabel;
  bool _hasWaitQueue = false;
  bool _needShowBuySuc = false;  ///< a purchase was begun here, and has neither failed nor arrived
};

}  // namespace kx
