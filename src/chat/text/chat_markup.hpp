#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <variant>
#include <vector>

/// The tags that a chat text may hold:
///
///     [smiley]  a face       [m:12]  a medal       [g:5]  goods       [pos101,7:120,45]  a place of battle 7
///
/// All else in brackets is text.
namespace kx {

enum class EmbedGoodType { Good, Medal };

/// A link to goods or to a medal.
struct EmbedGood {
  EmbedGoodType type = EmbedGoodType::Good;
  int32_t id = 0;

  /// As people read it, and as it is sent.
  std::string ToShowString() const;
  std::string ToRealString() const;
  bool operator==(const EmbedGood&) const = default;
};

struct ChatFace {
  std::string spriteName;
  bool operator==(const ChatFace&) const = default;
};

struct ChatPlace {
  int32_t battleId = 0;       ///< the running battle
  int32_t battleProtoId = 0;  ///< its battlefield in the tables
  int32_t x = 0, y = 0;       ///< as players read them

  /// The text of a message that shares a place: the four numbers with commas between them.
  static std::optional<ChatPlace> Parse(std::string_view text);
  /// "Gannet Strait(120,45)"; empty for a battlefield that the tables don't know.
  std::string ToShowString() const;
  bool operator==(const ChatPlace&) const = default;
};

using ChatSymbol = std::variant<std::string, ChatFace, EmbedGood, ChatPlace>;

std::vector<ChatSymbol> ParseSymbol(std::string_view value);

}  // namespace kx
