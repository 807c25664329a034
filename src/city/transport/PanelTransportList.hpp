#pragma once

#include "app/Callback.hpp"
#include "city/transport/PanelTransportListItem.hpp"
#include "net/shared_record.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

/// The transport lines that leave the city of a trade office, and those that reach it.
///
///     OpenPopup<PanelTransportList>()->InitData(office, {this, &Self::Refresh});
class PanelTransportList : public Component, TransportListCallBacks {
  COMPONENT_CLASS(PanelTransportList);
  using MapObjId = protocol::common::MapObjId;
  using Lines = ls::protocol::army::TransportListRes::Data;

 public:
  /// `onCloseAction` is handed on to the window of a new line, and runs when that one closes.
  void InitData(const MapObjId& id, Callback<> onCloseAction);
  /// The level from which there are transport lines.
  static int32_t GetValueLimit();

 private:
  enum TransType { Send, Receive };

  void Wake() override;
  void OnTransportListRes(const Lines& lines);
  void OnSynCityList(const SharedRecord&) { Renew(); }
  void SetTransType(int tab);
  void ShowLines();
  void AwaitArrival();
  void Renew();
  void OnDelete(const MapObjId& transId) override;
  void OnDetail(const MapObjId& transId) override;
  void OnBt1();
  void OnBt2();
  void AddLine(int32_t transType);
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<Grid> _grid;
  Ref<Object> _protoObj, _objLabelsRoot, _noLines, _bt1Obj, _bt2Obj;
  Ref<Label> _lbSrcOrDist, _lbCurrCity, _lbMyTransportLines;

  MapObjId _currId;
  Callback<> _onCloseAction;
  std::optional<Lines> _lines;
};

}  // namespace kx
