// Rules for the game's sources that the compiler can't check.

#include <gmock/gmock.h>

#include "base/text.hpp"
#include "base/translations.hpp"
#include "engine/data/files.hpp"

namespace kx {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Calls `visit` with each source of the game, its comments blanked out.
void EachGameSource(const std::function<void(const std::string& path, const std::string& code)>& visit) {
  // Folders of src that these rules leave out. Paths are relative, so the tests must run in the
  // folder that holds src and assets.
  static const std::set<std::string> others = {"base", "web", "net", "protocol", "config", "engine", "pack", "tools"};
  for (const auto& room : std::filesystem::directory_iterator("src")) {
    if (!room.is_directory() || others.contains(room.path().filename())) continue;
    for (const auto& file : std::filesystem::recursive_directory_iterator(room)) {
      if (!file.is_regular_file()) continue;
      std::string code;
      // A comment line becomes an empty one instead of vanishing, so that PlaceIn still counts the
      // right line. Comments behind code on the same line stay.
      for (const std::string& line : base::Split(engine::ReadFile(file.path()), "\n"))
        code += (base::Trim(line).starts_with("//") ? "" : line) + "\n";
      visit(file.path(), code);
    }
  }
}

// Counts the line breaks before `at`, so a find in the first line gives 1.
std::string PlaceIn(const std::string& path, std::string_view code, size_t at) {
  return fmt::format("{}:{}", path, 1 + std::ranges::count(code.substr(0, at), '\n'));
}

/// The texts in quotes that are a whole argument of the call whose bracket is at `open`, or a branch of "?:" there.
std::vector<std::string> QuotedArguments(std::string_view code, size_t open) {
  std::vector<std::string> found;
  // Starts within the bracket at depth 1 and stops when that bracket closes.
  for (size_t at = open + 1, depth = 1; at < code.size() && depth > 0; ++at) {
    if (code[at] == '(') ++depth;
    if (code[at] == ')') --depth;
    if (code[at] != '"') continue;
    const size_t end = code.find('"', at + 1);
    // The nearest signs on both sides, past blanks and line breaks, tell whether the text stands
    // alone or is part of a longer expression.
    const char before = code[code.find_last_not_of(" \n", at - 1)],
               after = code[code.find_first_not_of(" \n", end + 1)];
    const bool isWhole = std::strchr("(,?:", before) && std::strchr("),:", after);
    // Texts of inner calls and empty texts are left out.
    if (depth == 1 && isWhole && end > at + 1) found.emplace_back(code.substr(at + 1, end - at - 1));
    // Jumps over the text, so that a bracket inside quotes doesn't change the depth.
    at = end;
  }
  return found;
}

/// Whether the declaration that follows "static " is of a variable that would keep its value for the next world.
bool OutlivesWorld(std::string_view declaration) {
  if (declaration.starts_with("inline ")) declaration.remove_prefix(7);
  // Constants can't change, and a Ref reads as none once its target is gone, so these may stay
  // static.
  for (const char* harmless : {"const ", "constexpr ", "consteval ", "Ref<"}) {
    if (declaration.starts_with(harmless)) return false;
  }
  int depth = 0;
  for (size_t at = 0; at < declaration.size(); ++at) {
    const char letter = declaration[at];
    // Signs within angle brackets are skipped. Otherwise the round bracket in
    // `std::function<void()> Hook;` would make it look like a function.
    depth += (letter == '<') - (letter == '>');
    if (depth > 0) continue;
    if (letter == '(' || letter == '&') return false;  // a function, or a reference as `PerWorld` gives it
    if (letter == '=' || letter == ';' || letter == '{') return true;
  }
  return false;
}

TEST(Sources, AreReadAsTheCompilerWould) {
  // "a)" lies one call deeper, "C" is followed by a plus, and "F" comes after the closing bracket.
  // "B" is a branch and "E" an argument, so these two remain.
  EXPECT_THAT(QuotedArguments(R"-(Get(Is("a)") ? "B" : "C" + d, "E") + Get("F"))-", 3), ElementsAre("B", "E"));
  for (const char* lasting : {"inline bool IsOn = false;", "Event<const Text&> OnName;", "std::function<void()> Hook;"})
    EXPECT_TRUE(OutlivesWorld(lasting)) << lasting;
  // The first ends at its "&" before the "=" is reached, the second at its round bracket, and the
  // third is let through by its Ref.
  for (const char* other : {"inline auto& IsOn = PerWorld<bool>();", "List<int> All();", "inline Ref<Object> _window;"})
    EXPECT_FALSE(OutlivesWorld(other)) << other;
}

TEST(Sources, NameOnlyTextsThatAreThere) {
  std::set<std::string> keys;
  const auto read = [&](const std::filesystem::path& file) {
    // Complaints of the reader are dropped, as this test is about keys alone.
    for (auto& text : base::ReadTranslations(engine::ReadFile(file), [](int, const std::string&) {}))
      keys.insert(text.key);
  };
  read("assets/builtin/texts.txt");
  for (const auto& file : std::filesystem::directory_iterator("assets/texts")) {
    if (file.path().extension() == ".txt") read(file.path());
  }

  std::vector<std::string> missing;
  EachGameSource([&](const std::string& path, const std::string& code) {
    for (const std::string_view call : {"Localization::Get(", "Texts::Get(", "SetKey(", "SetHintKey(", "ShowInfo(",
                                        "ShowConnectionError(", "ReLoginForError(", "BeginWaiting("}) {
      // Finds the end of longer names, too: "SetKey(" also matches a call whose name merely ends
      // that way.
      for (size_t at = code.find(call); at != code.npos; at = code.find(call, at + 1)) {
        // Every name in the list ends with its bracket, so the last letter of the match is where
        // the arguments open.
        for (const std::string& key : QuotedArguments(code, at + call.size() - 1)) {
          if (!keys.contains(key)) missing.push_back(PlaceIn(path, code, at) + ": " + key);
        }
      }
    }
  });
  EXPECT_THAT(missing, IsEmpty()) << "write these into assets/texts";
}

TEST(Sources, HaveNoStaticsThatOutliveTheirWorld) {
  std::vector<std::string> lasting;
  EachGameSource([&](const std::string& path, const std::string& code) {
    // The two blanks limit the search to indented statics, in classes and functions; one at the
    // start of a line is not found.
    constexpr std::string_view STATIC = "  static ";
    for (size_t at = code.find(STATIC); at != code.npos; at = code.find(STATIC, at + 1)) {
      if (OutlivesWorld(std::string_view(code).substr(at + STATIC.size()))) lasting.push_back(PlaceIn(path, code, at));
    }
  });
  EXPECT_THAT(lasting, IsEmpty()) << "declare these with PerWorld";
}

}  // namespace
}  // namespace kx
