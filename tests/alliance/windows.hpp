#pragma once

#include "mission/guide/LobbyGuideManager.hpp"
#include "tests/mail/social.hpp"

namespace kx {

/// A player past his first battle, in windows whose buttons ask the lobby.
struct AllianceWindowsTest : SocialTest {
  void SetUp() override {
    SocialTest::SetUp();
    LobbyGuideManager::Instance()->RequestSaveStep(GuideStepEnum::Step4);
  }

  void Press(const std::string& text, Caller caller = Caller::current()) {
    Tap(text, caller);
    WaitForAnswers(caller);
  }
  /// Waits for it, too: pages fill a moment after they are shown.
  void PressNamed(const std::string& name, Caller caller = Caller::current()) {
    if (!Wait([&] { return static_cast<bool>(Named(name)); }, caller)) return;
    Tap(Named(name), caller);
    WaitForAnswers(caller);
  }
};

}  // namespace kx
