#pragma once

#include "city/affairs/PanelPart_Outputs.hpp"

namespace kx {

class PanelActorDetail_Tooltips;

/// One resource: how much there is, how fast it grows, and where it comes from. It is the piece `ResourceBlock`.
class PanelRoleDetailItem : public Component {
  COMPONENT_CLASS(PanelRoleDetailItem);

 public:
  using ResInfo = ls::protocol::login::ResInfo;

  /// Money has no limit, and `ri.max` isn't read for it.
  void SetData(const ResInfo& ri, int32_t goodsType, PanelPart_Outputs::Sources sources, Callback<> onCloseAction);
  /// The stock alone.
  void SetData(const ResInfo& ri, int32_t goodsType);
  /// The key of the text that stands beside its icon while that is pressed.
  void SetTip(std::string key) { _tipKey = std::move(key); }

 private:
  void OnIconPress(bool isDown);

  Ref<Label> _lbName, _lbStock, _lbGrow;
  Ref<SpriteWidget> _spIcon;
  Ref<Slider> _fill;  ///< none where the stock is shown without its limit
  Ref<PanelPart_Outputs> _outputs;
  Ref<PanelActorDetail_Tooltips> _tip;
  std::string _tipKey;
};

}  // namespace kx
