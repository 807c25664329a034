/*
 * Moves the visible part of a light texture across a button in an endless loop. Wake sets the
 * texture and prepares the task; Shown stops it and runs it each time the object appears. Sweep
 * waits a second, slides the uv rectangle from _uvBox to _uv1 and pauses for _waitTime.
 */
#include "ui/effects/UIButtonEffect.hpp"

#include <algorithm>

#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(UIButtonEffect) { Bind<&Self::_waitTime, &Self::_tweenTime, &Self::_uvBox, &Self::_uv1>(type); }

void UIButtonEffect::Wake() {
  _texture = GetObject().Get<TextureWidget>();
  if (!_texture) return Log::Error("{} has no Texture to show its light on", GetObject().Path());
  _texture->uv = _uvBox;
  _texture->SetTexture(IconBundleManager::Get(IconBundleType::icon_campaign, "ui_light_effect"));
  _process = Sweep();
}

void UIButtonEffect::Shown() {
  _process.Stop();
  Run(_process);
}

Task UIButtonEffect::Sweep() {
  const Vec2 start = {_uvBox.x, _uvBox.y};
  co_await Seconds(1);
  for (;;) {
    for (float passed = 0; passed < _tweenTime;) {
      co_await NextFrame();
      // The cap makes the last step land exactly on _uv1: 0.98 + 0.05 counts as 1 when a sweep
      // takes 1 second.
      passed = std::min(_tweenTime, passed + World::Current().FrameTime());
      const Vec2 at = Lerp(start, _uv1, passed / _tweenTime);
      _texture->uv = {at.x, at.y, _uvBox.width, _uvBox.height};
    }
    co_await Seconds(_waitTime);
  }
}

}  // namespace kx
