#pragma once

#include "app/kx.hpp"

namespace kx {

/// A mark of victory points that stands over something on the map until it has faded. It is a scene panel.
class PanelSceneWinPoint : public Component {
  COMPONENT_CLASS(PanelSceneWinPoint);

 public:
  void Init(Ref<Object> target) { _target = std::move(target); }

 private:
  void Wake() override;
  void Frame() override;
  void OnTweenFinished() { GetObject().Destroy(); }

  Ref<Object> _target;
  Vec3 _lastPos;  ///< where it stays when that is gone
};

}  // namespace kx
