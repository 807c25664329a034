#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// What a transport line carries.
class PanelTransportDetail : public Component {
  COMPONENT_CLASS(PanelTransportDetail);
  using MapObjId = protocol::common::MapObjId;

 public:
  /// `list` is collapsed meanwhile, and comes back when this one closes.
  void Init(const MapObjId& tradeId, const MapObjId& id, const Ref<Object>& list);

 private:
  void OnDetail(const ls::protocol::army::TransportListItemDetailRes::Data& line);
  void OnClose();

  Ref<Grid> _grid;
  Ref<Object> _protoObj, _list;
  Ref<Label> _lbWeight, _lbHowLongVal;
};

}  // namespace kx
