#pragma once

#include "app/kx.hpp"

namespace kx {

/// The selected base with its troops and its queues. Its template, "panelTroopsInHouse", is not drawn yet.
class PanelTroopsInHouseNew : public Component {
 public:
  bool isInitTroop = false;  ///< goes on to forming a troop as soon as the queues are known
};

}  // namespace kx
