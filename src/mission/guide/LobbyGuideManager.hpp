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

  // Guides that panels put on themselves. Each shows until its step is done.
  static void LeaderShipGuide(const Ref<Object>& obj);
  /// That about leadership instead, when there is none left to capture with.
  static void CaptureGuide(const Ref<Object>& obj);
  static void CombineGuide(const Ref<Object>& obj);
  /// On the result of a first battle: to the reward, and then to the way out.
  static void ResultGuide(const Ref<Object>& panel, const Ref<Object>& receiveBtn, const Ref<Object>& closeBtn);

  // The guide to the situation map. Each stage does nothing unless the one before has been.
  /// Points at the progress strip.
  static void AddSituationGuide1(const Ref<Object>& obj);
  /// Explains the window, whose map is `length` wide.
  static void AddSituationGuide2(const Ref<Object>& obj, int32_t length);
  /// Points at its close button.
  static void AddSituationGuide3(const Ref<Object>& obj);
  /// Points at the tip of the mission flag.
  static void AddSituationGuide4();
  /// For good: the player has found his own way.
  static void EndSituationGuide();

  /// The finished steps, each as the bit one place above its own value.
  int32_t GuideStep() const { return _guideStep; }
  /// Takes the lobby's word, together with what the device remembers.
  void SetGuideStep(int32_t steps);
  bool IsDone(GuideStepEnum step) const;
  void RequestSaveStep(GuideStepEnum step);

  bool isGetGuideData = false;  ///< the lobby has told the steps of this sign-in

 private:
  void Wake() override { SetGuideStep(0); }

  /// Whether the guide to the situation map is at the stage before this one; it is at this one then.
  static bool ReachSituationStage(int32_t stage);

  static inline auto& _situationGuideStep = PerWorld<int32_t>();
  int32_t _guideStep = 0;
};

}  // namespace kx
