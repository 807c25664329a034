#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// A text that swells over an object, on every zoom layer.
class PanelBuffActiveText : public PoppingWidget {
  COMPONENT_CLASS(PanelBuffActiveText);

 public:
  void Add(const std::string& text, const Ref<Object>& target);

 private:
  void Animate(float age) override;

  Ref<Label> _label;
};

}  // namespace kx
