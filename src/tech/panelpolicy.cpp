/*
 * Adds the panel as a child of the UI's right anchor, and opens the popup of that name.
 */
#include "tech/panelpolicy.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(panelpolicy) {}

Ref<panelpolicy> panelpolicy::CreatePanelPolicy() {
  return Object::Create("panelpolicy(Clone)", UIManager::Instance()->_anchorRight)->Add<panelpolicy>();
}

void panelpolicy::ShowPanel() { OpenPopup("panelpolicy"); }

}  // namespace kx
