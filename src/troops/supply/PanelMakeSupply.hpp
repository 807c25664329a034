#pragma once

#include "app/kx.hpp"
#include "city/construction/BuildingWatch.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/common.hpp"
#include "protocol/ls/view.hpp"
#include "troops/production.hpp"

namespace kx {

namespace path {
struct SupplyProduct;
}
class PanelQueue;
struct QueueItemData;

/// The selected depot: the supplies that it can make, the stock of them, and its queue.
class PanelMakeSupply : public Component {
  COMPONENT_CLASS(PanelMakeSupply);

  using SupplyProductListRes = ls::protocol::view::SupplyProductListRes;

  void Start() override;
  void Frame() override;
  void SendRefreshRequest();
  void Follow();
  void OnSupplyProductListRes(const SupplyProductListRes::Data& reply);

  /// Null when the depot is out of view, or has no row.
  const path::SupplyProduct* FindProduct(int32_t goodsId) const;
  int32_t GetMaxQueueNum() const;
  int32_t GetOwnSupplyNum(int32_t goodsId) const;
  void UpdateCatalog();
  void UpdateQueue();

  void OnCatalogClick(Ref<Object> card);
  void OnConfirm(int32_t goodsId, int32_t produceNum);
  void OnItemCancel(const QueueItemData& entry);
  void OnShowDetail(Ref<Object> button);
  void OnClose();

  Ref<Object> _typeProto;
  Ref<PanelQueue> _queue;
  Ref<Label> _lbMoney, _lbFood, _lbBullet, _lbFuel;

  MapObjId _factory;
  BuildingWatch _watch;
  SupplyProductListRes::Data _data;
};

}  // namespace kx
