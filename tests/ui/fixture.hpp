#pragma once

#include <cstdlib>

#include "app/testers/PanelPreview.hpp"
#include "resources/Localization.hpp"
#include "tests/engine/ui/fixture.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// A scene with nothing but the panel manager and all texts, touched like the real one.
struct PanelTest : engine::UiTest {
  PanelTest() {
    PanelPreview::LoadTexts("en");
    Frame();
  }
  ~PanelTest() override { Log::RemoveSink(_sink); }

  void Pass(float seconds) { Frame(static_cast<int>(std::ceil(seconds * 30)) + 1); }

  /// The depths of all panels of a popup, in tree order.
  static std::vector<int> Depths(const Ref<Object>& popup) {
    std::vector<int> depths;
    for (auto& panel : popup->AllBelow<Panel>(true)) depths.push_back(panel->depth);
    return depths;
  }
  /// Makes a template from a text and opens it.
  Ref<Object> OpenText(const std::string& xml, bool isDimming, bool popup = true) {
    const auto panel = world.Service<Templates>().Read(xml, "panel");
    return UIManager::AddPopPanelInner(ui->_anchorCenter, panel, isDimming, popup);
  }

  /// The text that is shown somewhere, to find and press what it stands on.
  Ref<Label> Shown(const std::string& text) {
    for (auto& label : world.All<Label>()) {
      if (label->Text() == text) return label;
    }
    return {};
  }
  void Press(const std::string& text) {
    const auto label = Shown(text);
    ASSERT_TRUE(label) << "nothing says " << text;
    Tap(&label->GetObject());
  }
  static std::string Text(std::string_view key) { return Localization::Get(key); }

  /// Keeps the screen as it is now, in the folder that the variable PICTURES names.
  void Picture(const std::string& name) {
    Frame(3);
    if (const char* folder = std::getenv("PICTURES"))
      program.GetWindow().SaveScreenshot(std::filesystem::path(folder) / (name + ".png"));
  }

  Ref<UIManager> ui = UIManager::Create();
  /// What went wrong and was caught.
  std::vector<std::string> exceptions;

 private:
  int _sink = Log::AddSink([this](LogLevel level, const std::string& line) {
    if (level == LogLevel::Exception) exceptions.push_back(line);
  });
};

}  // namespace kx
