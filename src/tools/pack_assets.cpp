// Packs assets/ into what clients download. The build runs it whenever something there has changed.

#include <cstdio>
#include <span>
#include <string_view>

#include "engine/data/files.hpp"
#include "pack/pack.hpp"

int main(int count, char** words) {
  const std::span<char*> all(words + 1, words + count);
  // An option is looked for just when there are three words; otherwise this is empty and two words
  // mean plain packing.
  const std::string_view single = all.size() == 3 ? all[0] : "";
  const bool isStrict = single == "--strict";  // warnings are errors
  if (all.size() != 2 && single != "--picture" && single != "--sound" && !isStrict) {
    std::fputs(
        "pack_assets [--strict] ASSETS OUTPUT\npack_assets --picture assets/maps/NAME.txt PICTURE.png\n"
        "pack_assets --sound assets/sounds/FOLDER/NAME.score SOUND.ogg\n",
        stderr);
    return 2;
  }
  const std::span<char*> folders = all.last(2);
  // Put before messages from packing: with ASSETS "assets", the text "x" is printed as "assets/x".
  // It stays empty for a single picture or sound.
  const std::string folder = single.empty() || isStrict ? std::string(folders[0]) + "/" : "";
  try {
    if (!single.empty() && !isStrict) {
      // The second word is the source and the third the file to write; nothing is packed.
      engine::WriteFile(all[2], single == "--picture" ? pack::DrawSketch(all[1]) : pack::RecordScore(all[1]));
      return 0;
    }
    const pack::Packed packed = pack::PackAssets(folders[0], folders[1]);
    for (const std::string& file : packed.made) std::printf("%s\n", file.c_str());
    for (const std::string& warning : packed.warnings) std::fprintf(stderr, "%s%s\n", folder.c_str(), warning.c_str());
    // Warnings are printed either way, but they make the run fail only with --strict.
    return isStrict && !packed.warnings.empty() ? 1 : 0;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s%s\n", folder.c_str(), error.what());
    return 1;
  }
}
