#pragma once

#include "app/kx.hpp"

namespace kx {

/// A text and a number that rise over an object. It shows nothing yet.
class PanelHudText : public Component {
  COMPONENT_CLASS(PanelHudText);

 public:
  void Add(const std::string& text, const Ref<Object>& target, const std::string& number, float delay);
};

}  // namespace kx
