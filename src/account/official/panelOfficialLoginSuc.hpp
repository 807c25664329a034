#pragma once

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The banner that slides in to welcome who has signed in. It outlasts the scene.
class panelOfficialLoginSuc : public Component {
  COMPONENT_CLASS(panelOfficialLoginSuc);

 public:
  static void Open(const std::string& userName);

 private:
  Task Show();

  Ref<Label> _label;
  Ref<SpriteWidget> _icon;
  Ref<TweenPosition> _tween;
};

}  // namespace kx
