#pragma once

#include <optional>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The portrait of the officer who leads a troop, in the frame of his quality. It is the piece `TroopOfficer`.
class PanelPart_Officer : public Component {
  COMPONENT_CLASS(PanelPart_Officer);

 public:
  /// By the id of his row. For an unknown id, the slot is shown empty.
  void SetData(int32_t officerId);
  /// Moves it to this height above its original place, unless it is hidden.
  void SetPosYOffset(float yOffset);

 private:
  Ref<SpriteWidget> _officerBorder;
  Ref<Object> _officerSketch;
  Ref<TextureWidget> _officerTex;
  Ref<Label> _officerValueLabel;
  std::optional<Vec3> _initPos;
};

}  // namespace kx
