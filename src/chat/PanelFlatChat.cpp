#include "chat/PanelFlatChat.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelFlatChat) { type.Handler("OnClick", &Self::OnClick); }

void PanelFlatChat::OnClick() {
  OpenPopup("panelNewChat");
}

}  // namespace kx
