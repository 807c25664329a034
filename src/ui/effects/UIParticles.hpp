#pragma once

#include "app/kx.hpp"
#include "engine/space/particles.hpp"

namespace kx {

/// Shows the first spark of an effect in a scrolled list at once. The panel clips the effect by itself.
class UIParticleClip : public Component {
  COMPONENT_CLASS(UIParticleClip);

 private:
  void Wake() override;
};

/// Draws the particles on its object and below it in front of a widget, all of one size.
class UIParticleDepth : public Component {
  COMPONENT_CLASS(UIParticleDepth);

 public:
  int depth = 1;  ///< steps in front of the widget
  Ref<Widget> widget;
  float size = 1;

 private:
  void Wake() override { Show(); }
  void Frame() override { Show(); }
  void Show();

  bool _includeSubs = true;  ///< also the particles below
};

}  // namespace kx
