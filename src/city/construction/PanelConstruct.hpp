#pragma once

#include "app/Callback.hpp"
#include "city/construction/BuildingWatch.hpp"
#include "city/construction/PanelConstructItem.hpp"
#include "city/construction/PanelPart_CityStocks.hpp"

namespace kx {

/// The menu of what can be built around a centre.
class PanelConstruct : public Component {
  COMPONENT_CLASS(PanelConstruct);

 public:
  static constexpr int32_t NONE = -1;

  /// `onOk` gets the kind of each card that is tapped, and `NONE` when the menu is closed without its commit button.
  void Init(const MapObjId& centerBuildingId, Callback<int32_t> onOk);
  int32_t SelectedBuildingId() const { return _curSelectUnit; }

  /// Shows a text in place of the cards.
  void OnShowDetail(const std::string& info);
  void OnHideDetail() { OnShowDetail({}); }

 private:
  using BuildingListRes = ls::protocol::army::BuildingListRes;

  void Frame() override;
  Task FollowQueues();
  void ShowQueues(const MapObjId& centre);
  void OnBuildingListRes(const BuildingListRes::Data& reply);
  void Choose(int32_t type);
  void OnCard(Ref<Object> card);
  void OnCommit();
  void OnClose();

  Ref<Object> _viewPanel, _grid, _objItem, _rightBottom, _objToogleDetail;
  Ref<Label> _lbDetail, _lbChoice, _lbQueues;
  Ref<Button> _btnCommit;
  Ref<PanelPart_CityStocks> _stocks;
  int32_t _curSelectUnit = NONE;
  MapObjId _centre;
  BuildingWatch _watch;
  Stocks _held;
  bool _hasToldOfLack = false;  ///< that nothing can be paid for, and where to get what is missing
  Callback<int32_t> _onOk;
};

}  // namespace kx
