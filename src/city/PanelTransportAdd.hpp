#pragma once

#include <optional>

#include "app/kx.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// Sets up a transport between two cities. So far it only keeps which ones were chosen.
class PanelTransportAdd : public Component {
  COMPONENT_CLASS(PanelTransportAdd);

 public:
  using City = ls::protocol::army::PlayerCityListItem;

  void OnSelectSrcCityCallBack(const City& city) { srcCity = city; }
  void OnSelectDistCityCallBack(const City& city) { distCity = city; }

  std::optional<City> srcCity, distCity;
};

}  // namespace kx
