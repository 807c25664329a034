#pragma once

#include "app/kx.hpp"

namespace kx {

/// Shows the player step by step how something is done on the battlefield. So far it shows no steps.
class PanelGuide : public SceneSingleton<PanelGuide> {
  COMPONENT_CLASS(PanelGuide);

 public:
  /// Begins the guide with this id in "tinput_guide".
  static void Play(int32_t /*level*/) {}
  /// Ends the one that runs, if any.
  static void FinshGuideByTask() {}
  /// Leads through the result of the tutorial's battle.
  static void PlayBattleFieldResult() {}
};

}  // namespace kx
