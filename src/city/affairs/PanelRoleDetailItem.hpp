#pragma once

#include "city/affairs/PanelPart_Outputs.hpp"

namespace kx {

/// One resource: how much there is, how fast it grows, and where it comes from. It is the piece `ResourceBlock`.
class PanelRoleDetailItem : public Component {
  COMPONENT_CLASS(PanelRoleDetailItem);

 public:
  using ResInfo = ls::protocol::login::ResInfo;

  /// Money has no limit, and `ri.max` isn't read for it.
  void SetData(const ResInfo& ri, int32_t goodsType, PanelPart_Outputs::Sources sources, Callback<> onCloseAction);
  /// The stock alone.
  void SetData(const ResInfo& ri, int32_t goodsType);
  /// The key of the text that a tap on its icon shows.
  void SetTip(std::string key) { _tip = std::move(key); }

 private:
  void OnIconPress(Ref<Object> icon);

  Ref<Label> _lbName, _lbStock, _lbGrow;
  Ref<SpriteWidget> _spIcon;
  Ref<Slider> _fill;
  Ref<PanelPart_Outputs> _outputs;
  std::string _tip;
};

}  // namespace kx
