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

/// Knows which guides the player has finished. The lobby stores that, and the device, too, in case a message is lost.
class LobbyGuideManager : public KeptSingleton<LobbyGuideManager> {
  COMPONENT_CLASS(LobbyGuideManager);

 public:
  /// Whether the player is too new for windows that open by themselves.
  static bool IsBeginner();
  /// Whether the guide to the situation map may run.
  static bool CanSituationGuide();

  // Panels call these to attach a guide to themselves. Each guide is shown until its step is done.
  static void LeaderShipGuide(const Ref<Object>& obj);
  /// Attaches the guide about leadership instead when the player has none left for a capture.
  static void CaptureGuide(const Ref<Object>& obj);
  static void CombineGuide(const Ref<Object>& obj);
  /// Leads through the result of a first battle: to the reward, and then to the close button.
  static void ResultGuide(const Ref<Object>& panel, const Ref<Object>& receiveBtn, const Ref<Object>& closeBtn);

  // The stages of the guide to the situation map. Each does nothing unless the stage before it was reached.
  /// Points at the progress strip.
  static void AddSituationGuide1(const Ref<Object>& obj);
  /// Explains the window, whose map is `length` wide.
  static void AddSituationGuide2(const Ref<Object>& obj, int32_t length);
  /// Points at its close button.
  static void AddSituationGuide3(const Ref<Object>& obj);
  /// Points at the tip of the mission flag.
  static void AddSituationGuide4();
  /// Ends the guide for good.
  static void EndSituationGuide();

  /// The finished steps as bits. The bit of a step is twice the value of its `GuideStepEnum`.
  int32_t GuideStep() const { return _guideStep; }
  /// Takes the steps that the lobby has stored, together with those that the device has.
  void SetGuideStep(int32_t steps);
  bool IsDone(GuideStepEnum step) const;
  void RequestSaveStep(GuideStepEnum step);

  bool isGetGuideData = false;  ///< the lobby has sent the steps since the sign-in

 private:
  void Wake() override { SetGuideStep(0); }

  /// Moves the guide to the situation map on to this stage. False when it isn't at the stage before.
  static bool ReachSituationStage(int32_t stage);

  static inline auto& _situationGuideStep = PerWorld<int32_t>();
  int32_t _guideStep = 0;
};

}  // namespace kx
