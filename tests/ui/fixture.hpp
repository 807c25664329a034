#pragma once

#include "resources/Localization.hpp"
#include "tests/engine/ui/fixture.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

/// A scene with nothing but the panel manager and all texts.
struct PanelTest : engine::UiTest {
  PanelTest();

  /// The game's own tables, for panels that read them.
  static void LoadTables();
  static std::string Text(std::string_view key) { return Localization::Get(key); }
  /// Makes a template from a text and opens it.
  Ref<Object> OpenText(const std::string& xml, bool isDimming, bool popup = true);

  Ref<UIManager> ui = UIManager::Create();
};

}  // namespace kx
