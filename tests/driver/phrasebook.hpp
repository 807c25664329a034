#pragma once

#include <string>
#include <vector>

namespace engine {

/// Lets tests, which are written in English, play in another language: `PLAY_IN=tc PICTURES=/tmp ./test -R Mail` takes
/// the pictures of a Chinese player. `Tap("Redeem")` then presses what the texts have for "Redeem". Whatever else a
/// test expects to read in English fails there.
struct Phrasebook {
  /// That of the variable PLAY_IN; usually none, and tests play as they are written.
  static const std::string& Language();
  /// All that an English text of the game may read there, first the text itself.
  static std::vector<std::string> Readings(const std::string& english);
};

}  // namespace engine
