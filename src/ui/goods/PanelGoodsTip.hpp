#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

/// Tells what goods are for, beside their icon. The next tap closes it.
class PanelGoodsTip : public Component {
  COMPONENT_CLASS(PanelGoodsTip);

 public:
  static void ShowPanel(const path::Goods& good, const Vec3& worldPosition);
  void Init(const path::Goods& good, const Vec3& worldPosition);
  void OnClose();

 private:
  Ref<Widget> _bg;
  Ref<PanelPart_Good> _panelGood;
  Ref<Label> _name, _type, _des;
};

}  // namespace kx
