#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// The icon of a resource that pops up over the building that makes it.
class PanelResGrowText : public PoppingWidget {
  COMPONENT_CLASS(PanelResGrowText);

 public:
  void Add(const std::string& spriteName, const Ref<Object>& target);

 private:
  void Animate(float age) override;

  Ref<Object> _line;
  Ref<SpriteWidget> _spOfficer;
};

}  // namespace kx
