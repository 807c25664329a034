// The settings and the testers' console, through the whole client.

#include "app/device/AudioManager.hpp"
#include "app/device/SystemInfoConfig.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "app/testers/Cheater.hpp"
#include "app/testers/PanelCheater.hpp"
#include "base/clock.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "engine/device/device.hpp"
#include "lobby/PanelOptionNew.hpp"
#include "resources/Localization.hpp"
#include "server/world.hpp"
#include "tests/app/client.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// Begins each test in the lobby. A failed ASSERT in SetUp makes the test framework skip the test
// body, so the tests can rely on being there.
struct SettingsTest : ClientTest {
  void SetUp() override {
    ASSERT_TRUE(EnterLobby());
    Settle();
  }
  void Settle() { Frame(15); }
  Ref<Object> OpenSettings() {
    const auto panel = OpenPopup<PanelOptionNew>({.panel = "panelOptionNew"});
    Settle();
    return &panel->GetObject();
  }
  /// The switch beside a text.
  static Ref<Object> SwitchOf(const Ref<Object>& panel, const std::string& text) {
    // Finds the label with exactly this text and takes the first toggle below the label's parent.
    // The result is empty if no label matches.
    for (const auto& label : panel->AllBelow<Label>()) {
      if (label->Text() == text) return &label->GetObject().Parent()->Below<Toggle>()->GetObject();
    }
    return {};
  }
};

TEST_F(SettingsTest, SwitchesLastAcrossStarts) {
  // Pairs the text beside each switch with the function that tells its state. The lambdas capture
  // nothing and so convert to plain function pointers like the others.
  const std::pair<const char*, bool (*)()> switches[] = {
      {"Music", &AudioManager::MusicOpen},
      {"Effects", &AudioManager::EffectOpen},
      {"Keep the screen on", &SystemInfoConfig::AutoLock},
      {"Borders of countries", [] { return FrontierLoader::ShowNation(); }},
      {"Borders of territories", [] { return FrontierLoader::ShowKeyPoint(); }},
  };
  auto panel = OpenSettings();
  std::vector<bool> before;
  for (const auto& [text, isOn] : switches) {
    // The state is noted before the tap, so the test needs no knowledge of the defaults: whatever
    // a switch was, it must be the opposite after the new start.
    before.push_back(isOn());
    EXPECT_EQ(SwitchOf(panel, text)->Get<Toggle>()->IsOn(), isOn()) << text;
    Tap(SwitchOf(panel, text));
  }
  Start();
  ASSERT_TRUE(WaitForLobby());
  // The panel opened before belongs to the former run of the client, so it has to be opened again.
  panel = OpenSettings();
  for (size_t i = 0; i < before.size(); ++i) {
    EXPECT_EQ(switches[i].second(), !before[i]) << switches[i].first;
    EXPECT_EQ(SwitchOf(panel, switches[i].first)->Get<Toggle>()->IsOn(), !before[i]) << switches[i].first;
  }
}

TEST_F(SettingsTest, AnotherLanguageStartsTheClientAnew) {
  const auto choose = [&](const char* answer) {
    Tap("Language");
    Tap("繁體中文");
    Tap(answer);
  };
  const auto panel = OpenSettings();
  choose("Cancel");
  EXPECT_EQ(Localization::CurLanguage(), Language::en);
  // A refusal must leave both the language and the marked toggle as they were, although the tap
  // had already marked the other one.
  server->Break("LobbySaveLanguageReq", {.code = 900});
  choose("OK");
  EXPECT_TRUE(Wait([] { return !UIManager::IsWaiting(); }));
  EXPECT_EQ(Localization::CurLanguage(), Language::en);
  EXPECT_TRUE(panel->FindDeep("en")->Get<Toggle>()->IsOn()) << "the old one is marked again";
  while (World::Current().First<KXMessageBox>()) Tap("OK");
  server->Break("LobbySaveLanguageReq", {.isCut = true});
  choose("OK");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr("may have been done"));
  // The line is still cut here, so the change cannot go through and the mark has to return to
  // English.
  Tap("OK");
  EXPECT_TRUE(Wait([&] { return panel->FindDeep("en")->Get<Toggle>()->IsOn(); }));

  server->Mend();
  while (World::Current().First<KXMessageBox>()) Tap("OK");
  choose("OK");
  // Waits for the old lobby to close first; otherwise the wait for the lobby could be met by the
  // one that is about to go.
  ASSERT_TRUE(Wait([] { return !GameLobbyManager::IsOpen(); }));
  ASSERT_TRUE(WaitForLobby());
  EXPECT_TRUE(Shows("任務"));
  // The choice must have reached the lobby's record of the role, not just the client.
  OnRole([](server::World&, server::Role& role) { EXPECT_EQ(role.language.Stored(), "tc"); });
}

/// The stroke goes down the left side and along the bottom.
TEST_F(SettingsTest, TestersOpenTheirConsoleByAStroke) {
  const auto draw = [&](std::vector<Vec2> places) {
    // Plays one finger: down at the first place, a move and a frame for each place, then up at the
    // last. The frame between moves lets the client see every place on the way. The result tells
    // whether the console is there.
    GetWindow().Inject({.kind = WindowEvent::TouchDown, .at = places.front()});
    for (const Vec2& place : places) {
      GetWindow().Inject({.kind = WindowEvent::TouchMove, .at = place});
      Frame();
    }
    GetWindow().Inject({.kind = WindowEvent::TouchUp, .at = places.back()});
    Frame();
    return static_cast<bool>(World::Current().First<PanelCheater>());
  };
  // This stroke starts halfway down the left side and stops in the middle of the bottom, which
  // must not be enough.
  EXPECT_FALSE(draw({{200, 400}, {200, 600}, {640, 600}}));
  ASSERT_TRUE(draw({{200, 200}, {200, 400}, {200, 600}, {640, 600}, {1200, 600}}));

  const auto console = World::Current().First<PanelCheater>();
  Tap(&console->GetObject().Below<TextInput>()->GetObject());
  Type("/dl gem 777");
  Key("Return");
  EXPECT_TRUE(Wait([] { return Shows("777"); })) << "the header follows";

  // Switches last, and one turns off another.
  Tap("PassGateway");
  EXPECT_TRUE(Cheater::GetValue(Cheater::KEY_PASSGATEWAY));
  // Turning on PassGateway must have turned this one off.
  EXPECT_FALSE(Cheater::GetValue(Cheater::KEY_UseMonitor));
  Tap("Start anew");
  ASSERT_TRUE(Wait([] { return Shows("Choose a server"); }));
  const auto address = World::Current().All<TextInput>()[0];
  // Text without a port must be met with the hint and leave the window open for another try.
  address->SetText("nowhere");
  Tap("Connect");
  EXPECT_TRUE(Wait([] { return Shows("An address is a host and a port, such as 127.0.0.1:8080."); }));
  // Blanks around the host and the port must be forgiven. The port is that of the running test
  // server.
  address->SetText(" 127.0.0.1 : " + std::to_string(SocketWorker::_ServerPort));
  Tap("Connect");
  EXPECT_TRUE(WaitForLobby());
}

TEST_F(SettingsTest, TestersSeeTheLogOverAllElse) {
  // Both are set before the new start, which builds the overlay that is looked up below.
  Cheater::SetValue(Cheater::KEY_ShowFPS, true);
  Cheater::SetValue(Cheater::KEY_ShowLog, true);
  Start();
  ASSERT_TRUE(WaitForLobby());
  OpenSettings();
  const auto overlay = World::Current().First<Cheater>()->GetObject().FindDeep("Log");
  const auto lines = overlay->Below<Label>(true);
  Log::Info("All is well.");
  Log::Error("The harbour is missing.");
  // The error is logged after the other line, so once it has arrived, a missing "All is well." was
  // really left out and isn't just late.
  EXPECT_TRUE(Wait([&] { return lines->Text().ends_with("The harbour is missing.\n"); }));
  EXPECT_THAT(lines->Text(), testing::Not(testing::HasSubstr("All is well.")));
  Tap("Clear");
  EXPECT_TRUE(Wait([&] { return !overlay->IsActive(); }));

  Cheater::SetValue(Cheater::KEY_ShowFPS, false);
  Cheater::SetValue(Cheater::KEY_ShowLog, false);
  // Applies the switches to the running client without a new start and so takes the overlay away.
  // The error that follows has nowhere to be shown and must do no harm.
  Cheater::Init();
  Log::Error("The harbour is missing.");
  Pass(0.6f);  // nothing may be drawn on the overlay that is gone
}

}  // namespace
}  // namespace kx
