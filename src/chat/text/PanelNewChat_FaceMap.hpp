#pragma once

#include <span>
#include <string>
#include <string_view>

namespace kx {

/// The faces of the chat. A text names one by its word in brackets, "[smiley]"; its sprite is "001-smiley".
struct PanelNewChat_FaceMap {
  static std::span<const std::string_view> SpriteNames();
  // Both give nothing for what is no face.
  static std::string_view GetDesc(std::string_view spriteName);
  /// Dots in the word don't count.
  static std::string_view GetSpriteName(std::string_view desc);

  /// In a text with brackets, puts dots between the letters of all face words, so that no filter takes one for a
  /// forbidden phrase.
  static std::string DotFaceWords(std::string text);
};

}  // namespace kx
