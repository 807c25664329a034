#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class GuidePointer;

/// The tutorial's lesson about policies, in four screens that play the real controls: the button, the card, the circle
/// on the map, and the strike. It keeps out of sight during trips and while a window is open.
class PanelPolicyGuideRoot : public Component {
  COMPONENT_CLASS(PanelPolicyGuideRoot);

 public:
  static constexpr Vec3 effectPos{2168, 0, 2772};

  /// Whether it has been opened. The tutorial's missions clear this when they begin.
  static inline auto& isInit = PerWorld<bool>();
  /// Whether the strike is under way. The tutorial's world clears this when it has done the damage.
  static inline auto& IsDoingAttack = PerWorld<bool>();

  /// None when it has been opened before.
  static Ref<Object> InitPanel();
  void OnClose();

 private:
  void Wake() override;
  void Late() override;
  void Gone() override;
  void ShowOnly(const Ref<Object>& screen);
  void GoSecondGuide();
  void GoThirdGuide();
  void GoFourGuide();
  void ShowCircle();
  static void ShowEffect();

  Ref<Object> _screens;  ///< holds all that is seen
  Ref<Object> _firstGuide, _secondGuide, _thirdGuide, _fourGuide;
  Ref<Object> _target;  ///< the third screen's button, over the circle
  Ref<TextureWidget> _policyIcon;
  Ref<GuidePointer> _pointer;
  Ref<Object> _circleObj;
};

}  // namespace kx
