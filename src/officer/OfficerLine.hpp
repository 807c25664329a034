#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelPart_Officer;

/// A commander in a list: portrait, name, service, rank and power. It is the piece `OfficerLine`.
class OfficerLine : public Component {
  COMPONENT_CLASS(OfficerLine);

 public:
  /// Shows only the power of an officer without a row.
  void Show(int32_t prototypeId, int32_t rank, int32_t enhanceLevel, int32_t power);

 private:
  Ref<PanelPart_Officer> _portrait;
  Ref<Label> _lbOfficerName, _lbOfficerPower;
  Ref<SpriteWidget> _spOfficerServiceType, _spOfficerRank;
  Ref<Object> _spHistory;
};

}  // namespace kx
