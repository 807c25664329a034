#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The short choice after a defeat: to begin anew, or to give up. It folds into a small button.
class PanelDeadSelect : public SceneSingleton<PanelDeadSelect> {
  COMPONENT_CLASS(PanelDeadSelect);

 private:
  void OnBtn1Click();
  void OnBtn2Click();
  void OnOpenView() { ShowChoice(true); }
  void OnCloseView() { ShowChoice(false); }
  void ShowChoice(bool isShown);

  Ref<Object> _center, _sceneBtn;
};

}  // namespace kx
