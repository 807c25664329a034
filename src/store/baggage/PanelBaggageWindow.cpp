/*
 * Opens the bag as a popup of its own, under the name panelBaggage, and closes it.
 */
#include "store/baggage/PanelBaggageWindow.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelBaggageWindow) { Bind<&Self::OnCancel>(type); }

void PanelBaggageWindow::Open() { OpenPopup<PanelBaggageWindow>({.panel = "panelBaggage"}); }

void PanelBaggageWindow::OnCancel() { ClosePopup(this); }

}  // namespace kx
