#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "troops/TroopChoice.hpp"

namespace kx {

/// Shows what troops need and what is in store, and asks whether to supply them. That is possible with too little, too.
class PanelSupplyMessageBox : public Component {
  COMPONENT_CLASS(PanelSupplyMessageBox);

 public:
  void Init(const Supplies& needs, const Supplies& stores, Callback<> onConfirm);

 private:
  void ConfirmSupply();
  void OnClose();

  Ref<Label> _food, _bullet, _fuel;
  Callback<> _callback;
};

}  // namespace kx
