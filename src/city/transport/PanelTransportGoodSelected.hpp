#pragma once

#include "app/Callback.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

/// Goods that are added to a line, with a button that takes them off again.
class PanelTransportGoodSelected : public Component {
  COMPONENT_CLASS(PanelTransportGoodSelected);

 public:
  void SetData(const path::Goods& goods, int32_t num, Callback<> onSelectedDelete);

 private:
  void OnDelete();

  Ref<PanelPart_Good> _picture;
  Ref<Label> _lbName, _lbValue, _lbWeight;
  Callback<> _onSelectedDelete;
};

}  // namespace kx
