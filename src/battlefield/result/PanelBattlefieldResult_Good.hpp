#pragma once

#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

/// Goods of a battle's reward with their name below. The piece `ResultGood` has all of it.
class PanelBattlefieldResult_Good : public Component {
  COMPONENT_CLASS(PanelBattlefieldResult_Good);

 public:
  void SetData(const path::Goods& good, int num);

 private:
  Ref<Label> _nameLabel;
  Ref<PanelPart_Good> _goodPart;
};

}  // namespace kx
