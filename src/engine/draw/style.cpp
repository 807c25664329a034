/*
 * Answers requests for looks by name from one state shared by the whole process. Load empties that
 * state and has the files read into it. The getters search it and, for an unknown name, log once
 * and return a substitute, while FindSprite, Has and Names stay silent.
 */
#include "engine/draw/style.hpp"

#include <fmt/format.h>

#include <set>

#include "base/log.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/style_reader.hpp"

namespace engine {
namespace {

struct State : StyleSheet {
  std::set<std::string, std::less<>> reported;
};

// Allocated once and not deleted, so the looks are still there while other statics are destroyed
// at exit.
State& TheState() {
  static State* state = new State;
  return *state;
}

/// Logs once for each name.
void Report(const char* kind, std::string_view name) {
  std::string line = fmt::format("The style has no {} \"{}\"", kind, name);
  if (TheState().reported.insert(line).second) base::Log::Warning("{}", line);
}

}  // namespace

int Style::Load(const std::filesystem::path& assets) {
  TheState() = State();
  // Read in place, because skins point at sprites of the very sheet being filled. The reported
  // names were cleared as well, so a name still missing is logged again.
  return ReadStyle(assets, TheState());
}

Color Style::GetColor(std::string_view name) {
  if (const Color* color = TheState().colors.Find(name)) return *color;
  if (const auto color = ParseColor(name)) return *color;
  Report("colour", name);
  return Rgb(0xff00dc);
}

Color Style::Toned(const Color& color) {
  const auto& tones = TheState().tones;
  if (tones.empty()) return color;
  // The key leaves alpha out: 00ff00 at half alpha finds the tone for "#00ff00", which then takes
  // on that half alpha.
  const auto found = tones.find(HexOf(color));
  return found == tones.end() ? color : WithAlpha(found->second, color.a);
}

const TextStyle& Style::GetText(std::string_view name) {
  if (const TextStyle* text = TheState().texts.Find(name)) return *text;
  Report("text style", name);
  static const TextStyle plain;
  const TextStyle* usual = TheState().texts.Find("text");
  return usual ? *usual : plain;
}

const Skin& Style::GetSkin(std::string_view name) {
  if (const Skin* skin = TheState().skins.Find(name)) return *skin;
  Report("skin", name);
  static const Skin plain;
  return plain;
}

const Sprite* Style::FindSprite(std::string_view name) {
  // A sprite of the style wins over an icon, and the target of an alias is looked up only among
  // the icons.
  const auto find = [](std::string_view exactly) {
    const Sprite* sprite = TheState().sprites.Find(exactly);
    const std::string* icon = TheState().iconsByAlias.Find(exactly);
    return sprite ? sprite : TheState().icons.Find(icon ? *icon : exactly);
  };
  const Sprite* sprite = find(name);
  const bool hasSize = name.ends_with("_b") || name.ends_with("_s");
  // The full name has been tried by now, so a "steel_b" with a drawing of its own is preferred to
  // "steel".
  return sprite || !hasSize ? sprite : find(name.substr(0, name.size() - 2));
}

const Sprite& Style::GetSprite(std::string_view name) {
  if (const Sprite* sprite = FindSprite(name)) return *sprite;
  Report("sprite or icon", name);
  static const Sprite missing(Texture::Missing());
  return missing;
}

// Takes exact names only: unlike FindSprite, it follows neither aliases nor the endings "_b" and
// "_s".
bool Style::Has(Kind kind, std::string_view name) {
  const State& state = TheState();
  switch (kind) {
    case Kind::Color:
      return state.colors.Find(name);
    case Kind::Text:
      return state.texts.Find(name);
    case Kind::Skin:
      return state.skins.Find(name);
    case Kind::Sprite:
      return state.sprites.Find(name);
    case Kind::Icon:
      return state.icons.Find(name);
  }
  return false;
}

std::vector<std::string> Style::Names(Kind kind) {
  const State& state = TheState();
  switch (kind) {
    case Kind::Color:
      return state.colors.Names();
    case Kind::Text:
      return state.texts.Names();
    case Kind::Skin:
      return state.skins.Names();
    case Kind::Sprite:
      return state.sprites.Names();
    case Kind::Icon:
      return state.icons.Names();
  }
  return {};
}

}  // namespace engine
