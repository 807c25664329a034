#pragma once

#include "app/kx.hpp"

namespace kx {

/// The window around the bag, where that is no page of the store.
class PanelBaggageWindow : public Component {
  COMPONENT_CLASS(PanelBaggageWindow);

 public:
  static void Open();
  void OnCancel();
};

}  // namespace kx
