#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class UIPageScroll;

/// The portraits that achievement points unlock, and which of them the role has reached.
class PanelAchievementsPoint : public Component {
  COMPONENT_CLASS(PanelAchievementsPoint);

 public:
  void Init(int32_t totalPoints);

 private:
  void OnClose();

  Ref<UIPageScroll> _pageView;
  Ref<Label> _totalPointsLabel;
};

}  // namespace kx
