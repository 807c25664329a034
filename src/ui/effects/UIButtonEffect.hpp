#pragma once

#include "app/kx.hpp"
#include "engine/ui/pictures.hpp"

namespace kx {

/// Lets a light sweep over a button again and again. It stands on a Texture, which shows the light.
class UIButtonEffect : public Component {
  COMPONENT_CLASS(UIButtonEffect);

 public:
  float _waitTime = 3;      ///< seconds between two sweeps
  float _tweenTime = 1;     ///< seconds that a sweep takes
  Rect _uvBox{0, 0, 1, 1};  ///< the part of the light that is seen at the start of a sweep
  Vec2 _uv1{0, 1};          ///< the corner of that part at the end

 private:
  void Wake() override;
  void Shown() override;
  Task Sweep();

  Ref<TextureWidget> _texture;
  Task _process;
};

}  // namespace kx
