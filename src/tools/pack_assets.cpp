// Packs assets/ into what clients download. The build runs it whenever something there has changed.

#include <cstdio>

#include "pack/pack.hpp"

int main(int count, char** words) {
  if (count != 3) {
    std::fputs("pack_assets ASSETS OUTPUT\n", stderr);
    return 2;
  }
  try {
    const pack::Packed packed = pack::PackAssets(words[1], words[2]);
    for (const std::string& file : packed.made) std::printf("%s\n", file.c_str());
    for (const std::string& warning : packed.warnings) std::fprintf(stderr, "%s/%s\n", words[1], warning.c_str());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s/%s\n", words[1], error.what());
    return 1;
  }
}
