#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Asks before goods are paid for others. `UIManager::ShowCostAndGetBox` opens it.
class PanelCostAndGetBox : public Component {
  COMPONENT_CLASS(PanelCostAndGetBox);

 public:
  /// The texts come as people read them. Only a yes is told.
  void Init(Callback<> callback, const std::string& title, const std::string& msg, int32_t getId, int32_t getNum,
            int32_t costId, int32_t costNum, const std::string& btn1Name);

  void OnBtnClick(Ref<Object> button);

 private:
  Ref<Label> _lbl_title, _lbl_msg, _lbl_get, _lbl_cost;
  Ref<TextureWidget> _spr_get, _spr_cost;
  Ref<Object> _btn_yes;
  Callback<> _callback;
};

}  // namespace kx
