/*
 * Turns a chat text into a row of plain strings, faces, links and places, and gives links and
 * places their readable form. ParseSymbol looks for brackets and hands what is inside to ReadTag,
 * which tells the kinds apart by how they begin and leaves the digits to NumbersBetween. Brackets
 * that ReadTag doesn't know stay part of the text around them.
 */
#include "chat/text/chat_markup.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "chat/text/PanelNewChat_FaceMap.hpp"
#include "config/battlefield.hpp"
#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

/// The numbers of a text that has exactly these signs between them. None when it is otherwise, or one is too large.
std::optional<std::vector<int32_t>> NumbersBetween(std::string_view text, std::string_view signs) {
  std::vector<int32_t> numbers;
  // There is one number more than signs, and the last runs to the end of the text: "101,7:120,45"
  // with ",:," gives 101, 7, 120 and 45. With no signs the whole text must be one number.
  for (size_t i = 0; i <= signs.size(); ++i) {
    const size_t end = i < signs.size() ? text.find(signs[i]) : text.size();
    if (end == text.npos) return {};
    const auto number = base::TryParse<int32_t>(text.substr(0, end));
    if (!number) return {};
    numbers.push_back(*number);
    // After the last number `end + 1` lies beyond the text, and remove_prefix must not go that
    // far.
    text.remove_prefix(std::min(end + 1, text.size()));
  }
  return numbers;
}

/// Of what stands between the brackets.
std::optional<ChatSymbol> ReadTag(std::string_view inner) {
  if (inner.starts_with("pos")) {
    // The tag has the battlefield first and the battle second, so "pos101,7:120,45" is battle 7 on
    // battlefield 101. In ChatPlace::Parse the battle comes first.
    if (const auto n = NumbersBetween(inner.substr(3), ",:,")) return ChatPlace{(*n)[1], (*n)[0], (*n)[2], (*n)[3]};
  } else if (inner.starts_with("g:") || inner.starts_with("m:")) {
    const auto type = inner[0] == 'g' ? EmbedGoodType::Good : EmbedGoodType::Medal;
    if (const auto id = NumbersBetween(inner.substr(2), "")) return EmbedGood{type, id->front()};
  } else if (const std::string_view face = PanelNewChat_FaceMap::GetSpriteName(inner); !face.empty()) {
    return ChatFace{std::string(face)};
  }
  return {};
}

}  // namespace

std::string EmbedGood::ToShowString() const {
  const auto* medal = ResourceLoader::ConfigSets().GetConfig<path::TLobbyAchievementMetal>().Get(id);
  return type == EmbedGoodType::Medal && medal ? base::Format("({0})", medal->name) : "Unknown";
}

std::string EmbedGood::ToRealString() const { return type == EmbedGoodType::Medal ? base::Format("[m:{0}]", id) : " "; }

std::optional<ChatPlace> ChatPlace::Parse(std::string_view text) {
  const auto numbers = NumbersBetween(text, ",,,");
  if (!numbers) return {};
  return ChatPlace{(*numbers)[0], (*numbers)[1], (*numbers)[2], (*numbers)[3]};
}

std::string ChatPlace::ToShowString() const {
  const auto* field =
      ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldLegacy>().battlefieldMap.Find(battleProtoId);
  return field ? base::Format("{0}({1},{2})", field->name, x, y) : "";
}

std::vector<ChatSymbol> ParseSymbol(std::string_view value) {
  std::vector<ChatSymbol> symbols;
  size_t done = 0;
  for (size_t open = value.find('['); open != value.npos;) {
    // A space or a hyphen ends the search as well, and then it is no tag: "[a b]" stays text. If
    // none of the three signs follows, no later bracket can close either.
    const size_t end = value.find_first_of(" ]-", open + 1);
    if (end == value.npos) break;
    if (auto tag = value[end] == ']' ? ReadTag(value.substr(open + 1, end - open - 1)) : std::nullopt) {
      // `done` is where the text not yet handed out begins. "hi [ok]!" gives "hi ", the face and
      // "!"; an unknown tag leaves `done` alone and so goes out with the next string.
      if (open > done) symbols.emplace_back(std::string(value.substr(done, open - done)));
      symbols.push_back(std::move(*tag));
      done = end + 1;
    }
    open = value.find('[', end);
  }
  if (done < value.size()) symbols.emplace_back(std::string(value.substr(done)));
  return symbols;
}

}  // namespace kx
