#include "battlefield/overhead/PanelActorHead.hpp"

#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(PanelActorHead) {}

void PanelActorHead::Detach() {
  _actor = nullptr;
  UIManager::RecycleNamePane(&GetObject());
}

}  // namespace kx
