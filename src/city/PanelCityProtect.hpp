#pragma once

#include "app/kx.hpp"
#include "protocol/common.hpp"

namespace kx {

/// Where the player protects a city from attack. So far it has no template, and only knows its city.
class PanelCityProtect : public Component {
  COMPONENT_CLASS(PanelCityProtect);

 public:
  void Init(const MapObjId& id) { _id = id; }

 private:
  MapObjId _id;
};

}  // namespace kx
