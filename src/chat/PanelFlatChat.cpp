/*
 * Opens the popup "panelNewChat" when the strip is pressed.
 */
#include "chat/PanelFlatChat.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelFlatChat) { Bind<&Self::OnClick>(type); }

void PanelFlatChat::OnClick() { OpenPopup("panelNewChat"); }

}  // namespace kx
