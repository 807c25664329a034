/*
 * Gives a defeated player two ways on and folds into its small button after either, so the choice
 * can be opened again.
 */
#include "battlefield/areas/PanelDeadSelect.hpp"

#include "battlefield/areas/PanelQuiteBattle.hpp"
#include "battlefield/areas/PanelSelectArea.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelDeadSelect) {
  Bind<&Self::_center, &Self::_sceneBtn, &Self::OnBtn1Click, &Self::OnBtn2Click, &Self::OnOpenView, &Self::OnCloseView>(
      type);
}

void PanelDeadSelect::OnBtn1Click() {
  OpenPopup<PanelSelectArea>({.panel = "panelSelectArea"});
  OnCloseView();
}

void PanelDeadSelect::OnBtn2Click() {
  // This panel owns the question, so it folds instead of closing.
  PanelQuiteBattle::OnLeaveBattle2(GetObject());
  OnCloseView();
}

void PanelDeadSelect::ShowChoice(bool isShown) {
  _center->SetActive(isShown);
  _sceneBtn->SetActive(!isShown);
}

}  // namespace kx
