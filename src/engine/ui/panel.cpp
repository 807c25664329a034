#include "engine/ui/panel.hpp"

#include "engine/ui/screen.hpp"

namespace engine {

COMPONENT(Panel) {
  type.Field("depth", &Self::depth);
  type.Field("alpha", &Self::alpha);
  type.Field("clipping", &Self::clipping);
  type.Field("clipCenter", &Self::clipCenter);
  type.Field("clipSize", &Self::clipSize);
  type.Field("softness", &Self::softness);
}

void Panel::Wake() { World::Current().Service<Screen>().Add(*this); }

}  // namespace engine
