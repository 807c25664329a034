#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Stands in for the battlefield, which is still being built: shows its map with the role's place on it.
class PanelBattlefieldPreview : public Component {
  COMPONENT_CLASS(PanelBattlefieldPreview);

 private:
  void Start() override;
  void OnReturnClick();

  Ref<Label> _name, _role, _city, _place;
  Ref<TextureWidget> _map;
  Ref<Object> _pin;
};

}  // namespace kx
