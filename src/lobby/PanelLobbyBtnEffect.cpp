#include "lobby/PanelLobbyBtnEffect.hpp"

#include <algorithm>

namespace kx {

COMPONENT(PanelLobbyBtnEffect) {
  type.Field("_btMore", &Self::_btMore);
  type.Optional("_pad", &Self::_pad);
  type.Field("_moveWidth", &Self::_moveWidth);
  type.Field("_moveHeight", &Self::_moveHeight);
  type.Handler("ShowBtnList", &Self::ShowBtnList);
}

void PanelLobbyBtnEffect::Wake() {
  _tween = GetObject().GetOrAdd<TweenPosition>();
  _tween->SetEnabled(false);
  _tween->duration = 0.25f;
  _tween->onFinished.Add(this, &Self::OnTweenPosFinish);
}

void PanelLobbyBtnEffect::ShowBtnList() {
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
