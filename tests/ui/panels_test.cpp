// Reads every panel of the client with the classes and texts that it names.
#include <gmock/gmock.h>

#include "base/translations.hpp"
#include "engine/data/files.hpp"
#include "engine/draw/style.hpp"
#include "engine/ui.hpp"

namespace kx {
namespace {

using namespace engine;

// Maps every key to its text in one language. The built-in texts are read last and so replace
// those of the same key. The transparent comparison lets a string_view be looked up without making
// a string.
std::map<std::string, std::string, std::less<>> ReadTexts(std::string_view language) {
  std::map<std::string, std::string, std::less<>> texts;
  for (const char* folder : {"assets/texts", "assets/builtin"}) {
    for (auto& file : std::filesystem::directory_iterator(folder)) {
      // Only .txt files are texts, and one named config isn't.
      if (file.path().extension() != ".txt" || file.path().stem() == "config") continue;
      for (auto& text : ReadTranslations(ReadFile(file.path()), [](int, const std::string&) {})) {
        texts[text.key] = text.In(language);
      }
    }
  }
  return texts;
}

TEST(Panels, AreSoundAndFitEveryScreenInEveryLanguage) {
  Style::Load("assets");
  for (const char* language : {"en", "tc"}) {
    // A new world for each language, so that nothing is carried over from the one before.
    World world;
    Texts::SetSource([texts = ReadTexts(language)](std::string_view key) {
      const auto found = texts.find(key);
      return found == texts.end() ? std::nullopt : std::optional(found->second);
    });
    // All faults go into one string, so that a single failed run lists every one and names its
    // language.
    std::string faults;
    for (auto& fault : Templates::Check()) faults += fault.Print() + "\n";
    EXPECT_EQ(faults, "") << language;
  }
}

}  // namespace
}  // namespace kx
