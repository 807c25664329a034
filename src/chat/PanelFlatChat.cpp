#include "chat/PanelFlatChat.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelFlatChat) { type.Handler("OnClick", &Self::OnClick); }

void PanelFlatChat::OnClick() {
  UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelNewChat", true);
}

}  // namespace kx
