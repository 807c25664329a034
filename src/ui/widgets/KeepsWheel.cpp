#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Over a drawer that lies on the map, the wheel doesn't zoom the map, even where the drawer has nothing to scroll.
class KeepsWheel : public Component, public TouchListener {
  COMPONENT_CLASS(KeepsWheel);

 public:
  bool TakesScrolls() const override { return true; }
};

COMPONENT(KeepsWheel) {}

}  // namespace kx
