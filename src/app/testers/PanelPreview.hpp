#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// Shows panels by themselves, as their authors want to see them.
struct PanelPreview {
  /// Takes the texts straight from the assets, without a download. Nothing of it reaches the player's files as long as
  /// no data folder is open.
  static void LoadTexts(const std::string& language);

  /// The same for the tables. They are read once.
  static void LoadTables();

  /// Opens a panel as a popup over a map; none when there is no such panel.
  static Ref<Object> Show(const std::string& panel);
};

}  // namespace kx
