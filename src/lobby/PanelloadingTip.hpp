#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Shows hints by chance while something is being loaded.
class PanelloadingTip : public Component {
  COMPONENT_CLASS(PanelloadingTip);

 private:
  void Start() override { Run(ShowTips()); }
  Task ShowTips();

  Ref<Label> _Context;    ///< the hint
  Ref<Label> _lbl_info;   ///< advice, before there are hints
  int32_t _showTime = 5;  ///< seconds for each
};

}  // namespace kx
