#pragma once

#include "protocol/ls/army.hpp"
#include "troops/training/PanelTroopsQueue_StockItem.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

namespace path {
struct ArmyBuildingProduct;
}
class PanelQueue;
class PanelTroopsInfo;

/// A page of `PanelTroopsInfo` with a queue of troops that are filled up or trained one after the other, and a list of
/// the troops that can be added to it. `PanelTroopsFillup` and `PanelTroopsLevelup` have the messages and texts of
/// each.
class PanelTroopsQueue : public Component {
  COMPONENT_CLASS(PanelTroopsQueue);

 public:
  /// Goes through the list, and takes each troop that there is a place for and that can still be paid for.
  static List<MapObjId> ChooseAffordable(const List<SupplyBean>& stock, TrainingMeans means, int32_t places);

  /// Requests the price of finishing one troop of the queue at once, and then asks the player.
  void SendFinishImmediateCostReq(const SupplyBean& troop);
  /// Asks the server whether a troop is finished. Only a refusal is shown.
  void SendCheckTroopFinishReq(const MapObjId& troopId);

 protected:
  using SupplyArmyListRep = ls::protocol::army::supplyArmy::SupplyArmyListRep;

  enum ContentType { Fillup = 1, Levelup };
  enum OrderType { ADD = 0, FINISH_AT_ONCE };

  virtual ContentType Content() const = 0;
  virtual int32_t GetOpenLevel() const = 0;
  virtual std::string_view NotOpenKey() const = 0;
  virtual std::string_view DiamondCostKey() const = 0;
  /// Gives the size of the queue. The subclass may take more from the row.
  virtual int32_t SetMaxQueueCount(const path::ArmyBuildingProduct& product) = 0;
  virtual void SortStockList(List<SupplyBean>& stock) const = 0;
  virtual void SendOrder(OrderType type, const List<MapObjId>& troops, int32_t num) = 0;
  virtual void SendCancelQueueItemReq(const SupplyBean& troop, int32_t index) = 0;
  virtual void ReportOrder(const SupplyBean& troop) const = 0;

  const PanelTroopsInfo& Base() const;
  void RequestQueueData();

  TrainingMeans _means;

 private:
  using ArmyQuickCostRep = ls::protocol::army::supplyArmy::ArmyQuickCostRep;

  void Wake() override;
  void Shown() override;
  void OnProgressFinished();
  void OnStockInfoRep(const ls::protocol::army::StockInfoRep::Data& stock);
  void OnSupplyArmyListRep(const SupplyArmyListRep::Data& lists);
  void ShowQueue(int64_t passTime);
  void OnArmyQuickCostRep(const ArmyQuickCostRep::Data& price);
  int32_t FindInQueue(const MapObjId& id) const;

  void MoveFromStockToQueue(Ref<Object> row);
  /// Without the troops whose rows are disabled whatever the player has.
  List<SupplyBean> Trainable() const;
  void FillupQueue();

  Ref<PanelQueue> _queue;
  Ref<PanelScrollView> _stockScrollView;
  Ref<Object> _switchObj, _emptyDescLabel, _notOpenTips;
  Ref<Label> _peopleLabel, _moneyLabel, _diamondLabel, _notOpenLabel;
  Ref<Button> _addAllBtn;

  ShownList<SupplyBean> _stockList;
  List<SupplyBean> _queueList;
  int32_t _diamond = 0;
  int32_t _maxQueueCount = 0;
  bool _isLost = false;
};

}  // namespace kx
