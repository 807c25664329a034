#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "store/boxes/ShowInfo.hpp"

namespace kx {

/// Shows goods, an officer or a medal with their number and name; a tap on goods tells more. It is the piece `Reward`.
///
///     <Row field="_rewards"><Reward field="_reward" sample="true"/></Row>
///
///     PanelPart_Reward::Fill(_rewards, _reward, entries);
class PanelPart_Reward : public Component {
  COMPONENT_CLASS(PanelPart_Reward);

 public:
  /// A copy of `sample` in `container` for each entry.
  static void Fill(const Ref<Object>& container, const Ref<Object>& sample, const std::vector<ShowInfo>& entries);

  /// Stays blank for what the tables don't know. `index` is for the log.
  void Show(const ShowInfo& info, size_t index = 0);
  void OnTipClick();

 private:
  void Draw(const std::string& name, int quality, TexturePtr picture, const std::string& count);

  Ref<SpriteWidget> _frame, _fragment;
  Ref<TextureWidget> _icon;
  Ref<Label> _count, _name;
  int32_t _goodsId = 0;  ///< 0 for officers and medals
};

}  // namespace kx
