#pragma once

#include "protocol/ls/army.hpp"
#include "troops/TroopRow.hpp"

namespace kx {

/// A troop in a base, with its load if it can carry others.
class PanelTroopsInHouseItem : public TroopRow {
  COMPONENT_CLASS(PanelTroopsInHouseItem);

 public:
  void SetData(const ls::protocol::army::StockBean& bean);

 private:
  Ref<Object> _capacityObj, _new;
  Ref<Label> _loadLabel;
};

}  // namespace kx
