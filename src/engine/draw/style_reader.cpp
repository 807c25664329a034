/*
 * Fills a style sheet from the XML files of one folder and the SVG icons of another. The style's
 * elements are read kind by kind, each by its own method, which stores the result under its name.
 * These methods throw when something is wrong, and the loops around them log it, count it and go
 * on. Drawings get their colours filled in as text before they are parsed, and sprites keep that
 * text. The style has to come before the icons, which use its palette and may not share a name
 * with its sprites.
 */
#include "engine/draw/style_reader.hpp"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <pugixml.hpp>
#include <sstream>

#include "base/log.hpp"
#include "base/text.hpp"
#include "engine/data/files.hpp"
#include "engine/draw/color.hpp"
#include "engine/draw/font.hpp"

namespace engine {
namespace {

namespace fs = std::filesystem;

/// Reads the files of one folder. A fault costs only the element it is in.
class StyleReader {
 public:
  StyleReader(StyleSheet& sheet, fs::path folder) : _sheet(sheet), _folder(std::move(folder)) {}

  int Faults() const { return _faults; }

  void ReadStyle() {
    // Both lists grow together, so that files[i] is where documents[i] came from. A file that
    // cannot be parsed enters neither.
    std::vector<pugi::xml_document> documents;
    std::vector<fs::path> files;
    for (const fs::path& file : Files(".xml")) {
      pugi::xml_document document;
      if (const auto result = document.load_file(file.c_str()); !result) {
        Fault(file, fmt::format("{} at byte {}", result.description(), result.offset));
        continue;
      }
      documents.push_back(std::move(document));
      files.push_back(file);
    }
    // Kind after kind, since sprites name colours and skins name sprites and texts.
    const std::pair<const char*, void (StyleReader::*)(pugi::xml_node)> kinds[] = {
        {"Color", &StyleReader::ReadColor},     {"Tone", &StyleReader::ReadTone},     {"Font", &StyleReader::ReadFont},
        {"Text", &StyleReader::ReadText},       {"Sprite", &StyleReader::ReadSprite}, {"Skin", &StyleReader::ReadSkin},
        {"Icon", &StyleReader::ReadIconAliases}};
    for (auto [kind, read] : kinds) {
      for (size_t i = 0; i < documents.size(); i++) {
        _file = files[i];
        // The path "//Text" finds elements at any depth. Files come sorted by name, so "like" can
        // reach back into an earlier file but not ahead into a later one.
        for (const auto& found : documents[i].select_nodes(fmt::format("//{}", kind).c_str())) {
          _node = found.node();
          try {
            (this->*read)(_node);
          } catch (const std::exception& error) {
            Fault(_file, fmt::format("{} \"{}\": {}", kind, _node.attribute("name").value(), error.what()));
          }
        }
      }
    }
  }

  void ReadIcons() {
    for (const fs::path& file : Files(".svg")) {
      try {
        // Such an icon could not be reached through Style::FindSprite, which prefers the sprite.
        if (_sheet.sprites.Find(file.stem().string()))
          throw std::runtime_error("a sprite of the style has the same name");
        // The empty node has no attributes, so every "$name" in the drawing is taken from the
        // palette. The file "sword.svg" becomes the icon "sword".
        _sheet.icons.Put(file.stem(), MakeSprite({file}, {}, Sprite::Simple, {}));
      } catch (const std::exception& error) {
        Fault(file, error.what());
      }
    }
  }

 private:
  std::vector<fs::path> Files(std::string_view ending) {
    std::vector<fs::path> files;
    std::error_code error;
    // With an error code instead of exceptions, a missing folder counts as one fault and gives no
    // files.
    for (fs::directory_iterator i(_folder, error), end; !error && i != end; i.increment(error)) {
      if (i->path().extension() == ending) files.push_back(i->path());
    }
    if (error) Fault(_folder, error.message());
    // A directory lists its files in no fixed order, yet later elements build on earlier ones or
    // replace them.
    std::sort(files.begin(), files.end());
    return files;
  }

  void Fault(const fs::path& file, const std::string& what) {
    base::Log::Error("{}: {}", file.string(), what);
    _faults++;
  }

  static std::string NameOf(pugi::xml_node node) {
    const std::string name = node.attribute("name").value();
    if (name.empty()) throw std::runtime_error("it has no name");
    return name;
  }

  Color ToColor(std::string_view text) const {
    // "brass 50%": a colour and how much of it.
    float alpha = 1;
    if (const size_t space = text.find(' '); space != text.npos) {
      // In "brass 50%" the space is at 5, so 9 - 5 - 1 - 1 = 2 characters are read, "50", which
      // gives 0.5. The percent sign may be left out.
      alpha = ToNumbers(text.substr(space + 1, text.size() - space - 1 - text.ends_with('%')))[0] / 100;
      text = text.substr(0, space);
    }
    // The palette comes first, so a name in it wins even if it could be read as a colour value.
    const Color* known = _sheet.colors.Find(text);
    const auto parsed = known ? *known : ParseColor(text);
    if (!parsed) throw std::runtime_error(fmt::format("there is no colour \"{}\"", text));
    // The share multiplies what the colour has: a palette colour with alpha 0.8 at 50% ends up
    // with 0.4.
    return WithAlpha(*parsed, parsed->a * alpha);
  }

  // The result has at least one number, so callers may take the first without asking. Only spaces
  // separate: "10 20" gives two numbers, while "10,20" throws at the comma.
  static std::vector<float> ToNumbers(std::string_view text) {
    std::vector<float> numbers;
    const char *at = text.data(), *end = at + text.size();
    while (at < end) {
      if (*at == ' ') {
        at++;
        continue;
      }
      float value = 0;
      const auto result = std::from_chars(at, end, value);
      if (result.ec != std::errc()) throw std::runtime_error(fmt::format("\"{}\" is no number", text));
      numbers.push_back(value);
      at = result.ptr;
    }
    if (numbers.empty()) throw std::runtime_error("a number is missing");
    return numbers;
  }

  /// One number for all sides, two for left and right and for top and bottom, or left, top, right, bottom.
  static Borders ToBorders(std::string_view text) {
    const auto n = ToNumbers(text);
    if (n.size() == 1) return {n[0], n[0], n[0], n[0]};
    if (n.size() == 2) return {n[0], n[1], n[0], n[1]};
    if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
    throw std::runtime_error(fmt::format("\"{}\" should be one, two or four numbers", text));
  }

  void ReadColor(pugi::xml_node node) { _sheet.colors.Put(NameOf(node), ToColor(node.attribute("value").value())); }

  // Every colour listed in "of" leads to the same tone. The keys are written by HexOf, just as
  // Style::Toned looks them up, and a later tone for the same colour replaces the earlier one.
  void ReadTone(pugi::xml_node node) {
    const Color color = ToColor(node.attribute("value").value());
    for (const std::string& of : base::Split(node.attribute("of").value(), " "))
      _sheet.tones[HexOf(ToColor(of))] = color;
  }

  // The two lists stay equally long, with the regular name repeated where no bold one is given.
  // The family goes to Fonts and not into the sheet.
  void ReadFont(pugi::xml_node node) {
    FontFamily family;
    for (pugi::xml_node file : node.children("File")) {
      const std::string name = NameOf(file);
      const std::string bold = file.attribute("bold").value();
      family.regular.push_back(name);
      family.bold.push_back(bold.empty() ? name : bold);
    }
    Fonts::Define(NameOf(node), std::move(family));
  }

  void ReadText(pugi::xml_node node) { _sheet.texts.Put(NameOf(node), ToText(node, {})); }

  /// The text style that `node` tells, on top of `text`.
  TextStyle ToText(pugi::xml_node node, TextStyle text) {
    // Attributes take effect in the order in which they are written. Since "like" replaces the
    // whole style, it has to stand before those that change it.
    for (pugi::xml_attribute attribute : node.attributes()) {
      const std::string_view name = attribute.name(), value = attribute.value();
      if (name == "like") {
        const TextStyle* other = _sheet.texts.Find(value);
        if (!other) throw std::runtime_error(fmt::format("there is no text style \"{}\" before it", value));
        text = *other;
      } else if (name == "font") {
        text.font = value;
      } else if (name == "size") {
        text.size = ToNumbers(value)[0];
      } else if (name == "bold") {
        text.bold = attribute.as_bool();
      } else if (name == "color") {
        text.color = ToColor(value);
      } else if (name == "spacing") {
        text.spacing = ToNumbers(value)[0];
      } else if (name == "lineHeight") {
        text.lineHeight = ToNumbers(value)[0];
      } else if (name == "outline") {
        text.outline = ToNumbers(value)[0];
      } else if (name == "outlineColor") {
        text.outlineColor = ToColor(value);
      } else if (name == "shadow") {
        const auto n = ToNumbers(value);
        // A single number moves the shadow straight down: "2" gives (0, 2).
        text.shadow = n.size() > 1 ? Vec2{n[0], n[1]} : Vec2{0, n[0]};
      } else if (name == "shadowColor") {
        text.shadowColor = ToColor(value);
      } else if (name != "name") {
        // A misspelt attribute costs the whole style, because the exception comes before anything
        // is stored.
        throw std::runtime_error(fmt::format("a text style has no \"{}\"", name));
      }
    }
    return text;
  }

  void ReadSprite(pugi::xml_node node) {
    std::istringstream names(node.attribute("file").value());
    std::vector<fs::path> files;
    for (std::string name; names >> name;) files.push_back(_folder / node.attribute("folder").value() / name);
    if (files.empty()) throw std::runtime_error("it has no file");
    const Borders borders = node.attribute("borders") ? ToBorders(node.attribute("borders").value()) : Borders{};
    // "tiled" wins over borders, which the sprite still receives.
    const Sprite::Kind kind = node.attribute("tiled").as_bool() ? Sprite::Tiled
                              : borders.IsEmpty()               ? Sprite::Simple
                                                                : Sprite::Sliced;
    Sprite sprite = MakeSprite(files, node, kind, borders);
    if (node.attribute("outset")) sprite.SetOutset(ToBorders(node.attribute("outset").value()));
    std::istringstream others(node.attribute("also").value());
    // The copies are made with the outset already set, and before the last line moves the sprite
    // away.
    for (std::string name; others >> name;) _sheet.sprites.Put(name, sprite);
    _sheet.sprites.Put(NameOf(node), std::move(sprite));
  }

  // Whether the icon exists cannot be checked here, since the icons are read only after all
  // elements of the style.
  void ReadIconAliases(pugi::xml_node node) {
    std::istringstream others(node.attribute("also").value());
    for (std::string name; others >> name;) _sheet.iconsByAlias.Put(name, NameOf(node));
  }

  /// An SVG may name colours: "$face" is the sprite's own attribute "face" or else the palette's colour of that name.
  std::string FillIn(const std::string& svg, pugi::xml_node node) {
    std::string result;
    for (size_t at = 0; at < svg.size();) {
      // Without a further "$" this is the end of the text, so the rest is copied and the loop
      // ends.
      const size_t mark = std::min(svg.find('$', at), svg.size());
      result.append(svg, at, mark - at);
      if (mark == svg.size()) break;
      // A name ends at the first character that is no letter, digit or hyphen, so "$face_top" asks
      // for "face".
      const size_t end =
          std::min(svg.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-", mark + 1),
                   svg.size());
      const std::string name = svg.substr(mark + 1, end - mark - 1);
      const std::string own = node.attribute(name.c_str()).value();
      // Numbers, such as opacities, go in as they are.
      const bool isNumber = !own.empty() && own.find_first_not_of("0123456789.") == own.npos && own.size() < 6;
      // The limit of five characters keeps "336699" a colour, while "0.5" goes in unchanged. HexOf
      // drops alpha, so an opacity in the drawing needs a number of its own.
      result += isNumber ? own : HexOf(ToColor(own.empty() ? name : own));
      at = end;
    }
    return result;
  }

  pugi::xml_document ReadDrawing(const fs::path& file, pugi::xml_node node) {
    pugi::xml_document document;
    // The byte in the message counts within the filled-in text, which may differ in length from
    // the file.
    if (const auto result = document.load_string(FillIn(ReadFile(file), node).c_str()); !result) {
      throw std::runtime_error(
          fmt::format("{}: {} at byte {}", file.filename().string(), result.description(), result.offset));
    }
    return document;
  }

  /// Several drawings lie over each other, and the first one tells the size.
  Sprite MakeSprite(const std::vector<fs::path>& files, pugi::xml_node node, Sprite::Kind kind, Borders borders) {
    const fs::path& file = files.front();
    // The first file decides: anything but an SVG is loaded as a texture, and further files are
    // not read.
    if (file.extension() != ".svg") return Sprite(Texture::Load(file), kind, borders);
    const pugi::xml_document document = ReadDrawing(file, node);
    pugi::xml_node root = document.child("svg");
    for (size_t i = 1; i < files.size(); ++i) {
      const pugi::xml_document more = ReadDrawing(files[i], node);
      // SVG paints in document order, so parts appended later lie on top. They are copied because
      // `more` is gone after this round.
      for (const pugi::xml_node part : more.child("svg")) root.append_copy(part);
    }
    Vec2 size = {root.attribute("width").as_float(), root.attribute("height").as_float()};
    // If either side is missing it reads as 0, and the viewBox tells the size instead: "0 0 24 32"
    // gives 24 by 32.
    if (size.x <= 0 || size.y <= 0) {
      const auto box = ToNumbers(root.attribute("viewBox").value());
      if (box.size() != 4) throw std::runtime_error(fmt::format("{}: it tells no size", file.filename().string()));
      size = {box[2], box[3]};
    }
    std::ostringstream svg;
    document.save(svg, "", pugi::format_raw);
    return Sprite(svg.str(), size, kind, borders);
  }

  void ReadSkin(pugi::xml_node node) {
    Skin skin;
    if (const char* like = node.attribute("like").value(); *like) {
      const Skin* other = _sheet.skins.Find(like);
      if (!other) throw std::runtime_error(fmt::format("there is no skin \"{}\" before it", like));
      skin = *other;
    }
    if (auto padding = node.attribute("padding")) skin.padding = ToBorders(padding.value());
    if (auto size = node.attribute("size")) {
      const auto n = ToNumbers(size.value());
      if (n.size() != 2) throw std::runtime_error("its size should be two numbers");
      skin.size = {n[0], n[1]};
    }
    // What the skin says holds for all states, what a state says for it alone.
    const char* const names[] = {"Normal", "Hover", "Pressed", "Disabled"};
    // The first pass lays the skin's own attributes over all four states, even those that "like"
    // brought along; the second adds what each state says. The names must keep the order of
    // SkinState, which is the index into the states. A state without an element gives an empty
    // node, which changes nothing.
    for (size_t i = 0; i < skin.states.size(); i++) ReadState(node, skin.states[i]);
    for (size_t i = 0; i < skin.states.size(); i++) ReadState(node.child(names[i]), skin.states[i]);
    _sheet.skins.Put(NameOf(node), std::move(skin));
  }

  void ReadState(pugi::xml_node node, Skin::State& state) {
    if (auto sprite = node.attribute("sprite")) {
      // The skin keeps a pointer into the sheet, so the sprite must not move or go while the skin
      // is in use. Icons are not searched.
      state.sprite = _sheet.sprites.Find(sprite.value());
      if (!state.sprite) throw std::runtime_error(fmt::format("there is no sprite \"{}\"", sprite.value()));
    }
    if (auto text = node.attribute("text")) {
      const TextStyle* style = _sheet.texts.Find(text.value());
      if (!style) throw std::runtime_error(fmt::format("there is no text style \"{}\"", text.value()));
      state.text = *style;
    }
    // Has to follow "text", which replaces the whole style and its colour with it.
    if (auto color = node.attribute("color")) state.text.color = ToColor(color.value());
    if (auto shift = node.attribute("shift")) state.shift = {0, ToNumbers(shift.value())[0]};
  }

  StyleSheet& _sheet;
  // `_file` is where the element being read stands, for the message if it fails.
  fs::path _folder, _file;
  pugi::xml_node _node;
  int _faults = 0;
};

}  // namespace

// Each part is clamped and rounded to a byte: 0.5 becomes 128, written "80". Alpha is left out, so
// colours that differ only in it give the same text.
std::string HexOf(const Color& color) {
  auto byte = [](float part) { return int(std::clamp(part, 0.f, 1.f) * 255 + 0.5f); };
  return fmt::format("#{:02x}{:02x}{:02x}", byte(color.r), byte(color.g), byte(color.b));
}

int ReadStyle(const fs::path& assets, StyleSheet& sheet) {
  StyleReader style(sheet, assets / "style"), icons(sheet, assets / "icons");
  style.ReadStyle();
  icons.ReadIcons();
  return style.Faults() + icons.Faults();
}

}  // namespace engine
