#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// Who hears the buttons of a line's row.
class TransportListCallBacks {
 public:
  virtual void OnDelete(const protocol::common::MapObjId& transId) = 0;
  virtual void OnDetail(const protocol::common::MapObjId& transId) = 0;

 protected:
  ~TransportListCallBacks() = default;
};

/// One transport line, in the colour of its kind.
class PanelTransportListItem : public Component {
  COMPONENT_CLASS(PanelTransportListItem);

 public:
  /// `callback` is the window that this row is a part of.
  void SetData(const ls::protocol::army::TransportListItemInfo& info, int index, TransportListCallBacks& callback,
               bool isSend);

 private:
  void OnDelete() { _callback->OnDelete(_transId); }
  void OnDetail() { _callback->OnDetail(_transId); }

  Ref<Label> _lbIndex, _lbDist, _lbTimes, _lbTimeLeft, _lbTargetType, _lbStatus;
  Ref<Object> _deleteObj;

  protocol::common::MapObjId _transId;
  TransportListCallBacks* _callback = nullptr;
};

}  // namespace kx
