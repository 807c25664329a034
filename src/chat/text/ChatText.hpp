#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "chat/text/chat_markup.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Words, pictures and links in running lines. It uses its labels and sprites again for each new text.
///
///     text->Begin(width, 2);
///     text->AddText(Verbatim(name) + ":", Style::GetColor("info"));
///     text->BeginMessage(message);
///     text->AddWritten("Well done", Style::GetColor("text"));
///     text->AddSprite("001-smiley");
class ChatText : public Layout {
  COMPONENT_CLASS(ChatText);

 public:
  /// Empties it. What goes beyond `maxLines` gives way to "..."; 0 is no limit.
  void Begin(float lineWidth, int maxLines = 0);
  /// With `onTap` it is an underlined link.
  void AddText(std::string_view text, const Color& color, const Callback<>& onTap = {});
  /// A player's message begins here. When its first letter runs from the right, as in Hebrew, so do all its words,
  /// pictures and links.
  void BeginMessage(const std::vector<ChatSymbol>& message);
  /// What a player wrote. Its colours, "[ff0000]so[-]", are the only marks that count.
  void AddWritten(std::string_view text, const Color& ink);
  /// A square as high as a line.
  Ref<SpriteWidget> AddSprite(std::string name, const Color& color = {});
  int Lines() const { return _totalLines; }

  /// As wide as its longest line, up to the width that it was given.
  Vec2 Measure(Vec2) const override { return {_longest, static_cast<float>(_totalLines) * cellHeight}; }
  void Arrange(const Rect& inner, Pass) override;
  float Greed(int) const override { return 0; }
  float Softness(int) const override { return 0; }

 private:
  void Changed() const { GetObject().Get<Widget>()->Changed(); }
  bool IsLastLine() const { return _totalLines == _maxLines; }
  float RoomLeft() const;
  /// Goes on in the next line, or ends the text when there is none.
  void NewLine();
  void PutLabel(std::string_view text, const Color& color, const Callback<>& onTap);
  template <class Piece>
  Piece& Take(std::vector<Ref<Piece>>& pool, size_t& used);
  void Place(Object& piece, Vec2 place);
  /// Where a piece `width` wide goes on the line.
  float MakeRoom(float width);
  float Middle() const { return cellHeight * (0.5f - static_cast<float>(_totalLines)); }

  std::string textStyle = "text";
  float cellHeight = 30;

  Ref<Object> _content;  ///< has no widget, so that no layout moves the pieces
  std::vector<Ref<Label>> _labelList;
  std::vector<Ref<SpriteWidget>> _spriteList;
  size_t _usedLabels = 0, _usedSprites = 0;
  float _lineWidth = 0, _longest = 0, _posX = 0;
  int _maxLines = 0, _totalLines = 1;
  bool _endOfLine = false;
  std::optional<bool> _isBackwards;          ///< the message; none before it, and when it has no letter
  std::vector<Ref<Object>> _backwardPieces;  ///< on this line, from `_backwardX` on
  float _backwardX = 0;
};

}  // namespace kx
