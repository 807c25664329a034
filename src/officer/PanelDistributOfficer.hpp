#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Gives a city or a troop its officer. It has no template yet.
class PanelDistributOfficer : public Component {
 public:
  void SetData(const MapObjId& id, Callback<> notifyCloseAction) {
    _id = id;
    _notifyCloseAction = std::move(notifyCloseAction);
  }

 private:
  MapObjId _id;
  Callback<> _notifyCloseAction;
};

}  // namespace kx
