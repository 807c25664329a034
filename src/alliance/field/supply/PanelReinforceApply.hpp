/*
 * Declares a popup that composes a queue of goods for the map object it was given. SetData only
 * forwards to RefreshReq, so the same panel can be pointed at another object by calling either
 * again.
 */
#pragma once

#include "net/shared_record.hpp"
#include "protocol/ls/gang.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// Asks the alliance for goods for one place. Each change sends the whole queue, and the server's list shows it.
class PanelReinforceApply : public Component {
  COMPONENT_CLASS(PanelReinforceApply);

 public:
  void SetData(const MapObjId& mid) { RefreshReq(mid); }
  void RefreshReq(const MapObjId& mid);
  // The bound is inclusive: with _maxPortions 10 and _currPortions 7, a portVal of 3 fits and 4
  // does not.
  bool ValidatePortions(int32_t portVal) const { return _maxPortions >= portVal + _currPortions; }

 private:
  using Option = ls::protocol::gang::PBReinforceItem;
  using Entry = ls::protocol::gang::SelReinforceItem;

  void Wake() override;
  void OnReinforceListRes(const ls::protocol::gang::ReinforceListRep::Data& reply);
  void OnGoodTypeToggleChange(int tab);
  void ShowGroup(int tab);
  void UpdateQueueUI();
  void OnLeftTimeCallback();
  // The record's contents are ignored; its arrival alone takes the same path as
  // OnLeftTimeCallback.
  void OnSynCityList(const SharedRecord&) { OnLeftTimeCallback(); }

  void OnOptionItemClick(Ref<Object> row);
  void OnOptionHelpItemClick(Ref<Object> button);
  void OnDetailClick() { _detail->SetActive(false); }
  void OnQueueItemClick(Ref<Object> row);
  void Remove(const Entry& entry);
  void Change(const std::function<void(List<Entry>&)>& edit);
  void SendModifyReq(const List<Entry>& queue);
  void OnClose();

  Ref<TabStrip> _groups;
  Ref<Grid> _gridQueue, _gridContent;
  Ref<Object> _protoQueueItem, _protoContentItem, _emptyQueue, _noOptions, _detail;
  Ref<Label> _lbPortions, _lbDetail;

  MapObjId _currBuildingId;
  int32_t _currPortions = 0, _maxPortions = 0;
  List<Entry> _reinforcesSelected;
  List<Option> _reinforcesOptions, _currList;
};

}  // namespace kx
