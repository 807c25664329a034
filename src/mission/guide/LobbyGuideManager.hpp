#pragma once

#include "app/kx.hpp"

namespace kx {

enum class GuideStepEnum : int32_t {
  Step1 = 1,
  Step2 = 2,
  Step3 = 4,
  Step4 = 8,  ///< has entered a battle
  Step5 = 16,
  Step6 = 32,
  Step7 = 64,
  Step8 = 128,
  Step9 = 256,
  Step10 = 512,
  Step11 = 1024,
  Step12 = 2048,
  Step13 = 4096  ///< has seen the guide to the situation map
};

/// Knows which guides the player is through with. The lobby keeps that, and so does the device, should a message be
/// lost.
class LobbyGuideManager : public KeptSingleton<LobbyGuideManager> {
  COMPONENT_CLASS(LobbyGuideManager);

 public:
  /// Whether the player is too new for windows that open by themselves.
  static bool IsBeginner();
  /// Whether the guide to the situation map may run.
  static bool CanSituationGuide();

  /// The finished steps, each as the bit one place above its own value.
  int32_t GuideStep() const { return _guideStep; }
  /// Takes the lobby's word, together with what the device remembers.
  void SetGuideStep(int32_t steps);
  bool IsDone(GuideStepEnum step) const;
  void RequestSaveStep(GuideStepEnum step);

  bool isGetGuideData = false;  ///< the lobby has told the steps of this sign-in

 private:
  void Wake() override { SetGuideStep(0); }

  int32_t _guideStep = 0;
};

}  // namespace kx
