/*
 * Binds the panel's fields and, on waking, adds the panel to the current world's Screen.
 */
#include "engine/ui/panel.hpp"

#include "engine/ui/screen.hpp"

namespace engine {

COMPONENT(Panel) {
  Bind<&Self::depth, &Self::alpha, &Self::clipping, &Self::clipCenter, &Self::clipSize, &Self::softness>(type);
}

void Panel::Wake() { World::Current().Service<Screen>().Add(*this); }

}  // namespace engine
