#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelPart_Good;

/// The adviser at the foot of the battlefield, with something to say and a reward. It is a flat panel.
class PanelDialogBox : public LatestInstance<PanelDialogBox> {
  COMPONENT_CLASS(PanelDialogBox);

 public:
  /// `callback` gets `data` when the player goes on. Goods that nobody knows stay away.
  void Init(const std::string& dialogue, int32_t goodsId, int32_t num, Any data, Callback<const Any&> callback);
  void OnClose();

 private:
  void Wake() override;

  Ref<Label> _lbl_dialogue, _lbl_num;
  Ref<PanelPart_Good> _reward;
  Any _data;
  Callback<const Any&> _callback;
};

}  // namespace kx
