/*
 * Slides a strip of buttons by a fixed offset and back. ShowBtnList flips the state and starts the
 * tween; the pulse and the red point follow in OnTweenPosFinish, once the strip has arrived.
 */
#include "lobby/PanelLobbyBtnEffect.hpp"

#include <algorithm>

namespace kx {

COMPONENT(PanelLobbyBtnEffect) {
  Bind<&Self::_btMore>(type);
  BindOptional<&Self::_pad>(type);
  Bind<&Self::_moveWidth, &Self::_moveHeight, &Self::ShowBtnList>(type);
}

void PanelLobbyBtnEffect::Wake() {
  _tween = GetObject().GetOrAdd<TweenPosition>();
  _tween->SetEnabled(false);
  _tween->duration = 0.25f;
  _tween->onFinished.Add(this, &Self::OnTweenPosFinish);
}

void PanelLobbyBtnEffect::ShowBtnList() {
  // Read only while the strip stands still at home; taken in mid-slide, the rest would drift with
  // quick presses.
  if (!_isAway && !_tween->IsEnabled()) _rest = GetObject().Position();
  const Vec3 away = _rest + Vec3{_moveWidth, _moveHeight, 0};
  _isAway = !_isAway;
  _tween->from = _isAway ? _rest : away;
  _tween->to = _isAway ? away : _rest;
  _tween->Restart();
}

void PanelLobbyBtnEffect::OnTweenPosFinish() {
  _btMore->SetEnabled(_isAway);
  if (!_isAway) _btMore->GetObject().SetScale({1, 1, 1});
  if (_pad.empty()) return;
  const auto isShown = [](const Ref<Object>& point) { return point && point->IsActive(); };
  _pad.back()->SetActive(_isAway && std::any_of(_pad.begin(), _pad.end() - 1, isShown));
}

}  // namespace kx
