#include "mail/PanelMessages.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelMessages) {}

Ref<PanelMessages> PanelMessages::Open() { return OpenPopup<PanelMessages>({.panel = "panelMessages"}); }

}  // namespace kx
