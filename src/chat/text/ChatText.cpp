/*
 * Places words, links and sprites one after another on lines of a given width, with no help from
 * the layout. Begin empties the state; then each piece is taken from a pool by Take, given its x
 * by MakeRoom, which moves the pen `_posX` on, and set down by Place. NewLine moves the pen to the
 * next line, or on the last one allowed writes "..." and sets `_endOfLine`, after which nothing
 * more is added until the next Begin.
 */
#include "chat/text/ChatText.hpp"

#include <algorithm>
#include <cctype>
#include <regex>

#include <fribidi/fribidi.h>

#include "base/text.hpp"
#include "base/utf.hpp"

namespace kx {
namespace {

// Kept free on the last line only, where NewLine may still have to put "...". With a limit of 0 no
// line is the last, since the count starts at 1.
constexpr float SPARE_WIDTH_FOR_END = 15;
// Marks without a width, from which a text takes its direction.
constexpr std::string_view FROM_LEFT = "\u200e", FROM_RIGHT = "\u200f";

std::string OnOneLine(std::string_view text) {
  std::string flat(text);
  // The letters are compared unsigned: as signed chars the bytes of UTF-8 above 127 would be
  // negative and turn into spaces too.
  std::ranges::replace_if(
      flat, [](unsigned char letter) { return letter < ' '; }, ' ');
  return flat;
}

bool IsInWord(std::string_view text, size_t at) {
  // In the default C locale only ASCII signs count here, so a line may end between two Chinese
  // characters but not within "smiley".
  const auto isLetter = [&](size_t i) { return std::isgraph(static_cast<unsigned char>(text[i])); };
  return at > 0 && at < text.size() && isLetter(at - 1) && isLetter(at);
}

/// Whether each letter that has a direction runs from the right.
std::vector<bool> DirectionsOf(std::string_view text) {
  std::vector<bool> directions;
  for (size_t at = 0; at < text.size();) {
    // NextCharacter moves `at` on; the loop has no other step. Digits and blanks have no strong
    // direction and leave no entry, so the result may be shorter than the text, or empty.
    const FriBidiCharType type = fribidi_get_bidi_type(base::NextCharacter(text, at));
    if (FRIBIDI_IS_STRONG(type)) directions.push_back(FRIBIDI_IS_RTL(type));
  }
  return directions;
}

/// Whether the last of them runs from the left, and with it a number that comes next.
bool EndsFromLeft(std::string_view text) {
  const auto directions = DirectionsOf(text);
  return !directions.empty() && !directions.back();
}

}  // namespace

COMPONENT(ChatText) { Bind<&Self::textStyle, &Self::cellHeight>(type); }

void ChatText::Begin(float lineWidth, int maxLines) {
  if (!_content) _content = Object::Create("Content", &GetObject());
  // Old pieces are only switched off. Take switches on again those that the new text needs.
  for (const auto& piece : _content->Children()) piece->SetActive(false);
  _usedLabels = _usedSprites = 0;
  _lineWidth = lineWidth;
  _maxLines = maxLines;
  _longest = _posX = 0;
  _totalLines = 1;
  _endOfLine = false;
  _isBackwards.reset();
  _backwardPieces.clear();
  Changed();
}

void ChatText::Arrange(const Rect& inner, Pass) {
  // The content hangs from the upper edge, and Middle() counts down from there: with a cell height
  // of 30 the first line is at -15, the second at -45.
  if (_content) _content->SetPosition({inner.x, inner.y + inner.height, 0});
}

float ChatText::RoomLeft() const { return _lineWidth - _posX - (IsLastLine() ? SPARE_WIDTH_FOR_END : 0); }

void ChatText::NewLine() {
  if (IsLastLine()) {
    PutLabel("...", Style::GetText(textStyle).color, {});
    _endOfLine = true;
    return;
  }
  // Pieces of the finished line must be forgotten, or MakeRoom would go on pushing them to the
  // right.
  _posX = _backwardX = 0;
  _backwardPieces.clear();
  ++_totalLines;
  Changed();
}

void ChatText::AddText(std::string_view text, const Color& color, const Callback<>& onTap) {
  const std::string flat = OnOneLine(text);
  const TextStyle& look = Style::GetText(textStyle);
  std::optional<bool> isBackwards;  // as a whole
  for (std::string_view rest = flat; !rest.empty() && !_endOfLine;) {
    // The layout needs some width even where the line is full or overfull; the part that comes out
    // is then found cramped below and tried again on a new line.
    const TextLayout layout(rest, look, {.width = std::max(RoomLeft(), 1.0f), .overflow = Overflow::Grow});
    const auto lines = layout.Lines();
    if (lines.empty()) return;
    if (!isBackwards) isBackwards = _isBackwards.value_or(lines[0].isBackwards);
    // A word is broken only where a whole line is too short for it.
    const bool isCramped = lines[0].width > RoomLeft() || (IsInWord(rest, lines[0].end) && !IsLastLine());
    // On an empty line even a part that is too wide is put down. Without the check of `_posX` such
    // a word would ask for new lines for ever when there is no limit.
    if (_posX > 0 && isCramped) {
      NewLine();
      continue;
    }
    // A part of a text runs as the whole does, whatever it starts with.
    std::string part(*isBackwards ? FROM_RIGHT : lines[0].isBackwards ? FROM_LEFT : "");
    // Each part is laid out alone and can't see the letters before it. When a Hebrew text breaks
    // between "abc" and "12", this mark stands in for "abc".
    if (*isBackwards && EndsFromLeft(std::string_view(flat).substr(0, flat.size() - rest.size()))) part += FROM_LEFT;
    part += lines.size() == 1 ? rest : rest.substr(0, lines[0].end);
    PutLabel(part, color, onTap);
    if (lines.size() == 1) return;
    // Takes off at least one byte, so that the loop comes to an end.
    rest.remove_prefix(std::max<size_t>(lines[1].begin, 1));
    NewLine();
  }
}

void ChatText::BeginMessage(const std::vector<ChatSymbol>& message) {
  for (const ChatSymbol& symbol : message) {
    const auto* text = std::get_if<std::string>(&symbol);
    // Pictures, links and texts without a letter are passed over until one has a direction. If
    // none has, `_isBackwards` stays empty and each AddText goes by its own first line.
    const auto directions = text ? DirectionsOf(StripMarkup(*text)) : std::vector<bool>();
    if (directions.empty()) continue;
    _isBackwards = directions[0];
    // What stands on the line already, such as the sender's name, keeps its place; the message
    // grows from here.
    _backwardX = _posX;
    return;
  }
}

void ChatText::AddWritten(std::string_view text, const Color& ink) {
  static const std::regex mark(R"(\[(-|[0-9A-Fa-f]{6})\])");
  Color color = ink;
  const char* begin = text.data();
  const char* const end = begin + text.size();
  // "[ff0000]so[-]!" gives "so" in red and "!" in `ink`. The empty text before the first mark adds
  // nothing.
  for (std::cmatch found; std::regex_search(begin, end, found, mark); begin = found[0].second) {
    AddText(Verbatim({begin, found[0].first}), color);
    color = ParseColor(found.str(1)).value_or(ink);
  }
  AddText(Verbatim({begin, end}), color);
}

Ref<SpriteWidget> ChatText::AddSprite(std::string name, const Color& color) {
  if (!_endOfLine && RoomLeft() < cellHeight) NewLine();
  // Asked again because NewLine may just have ended the text. Callers then get an empty reference.
  if (_endOfLine) return {};
  SpriteWidget& sprite = Take(_spriteList, _usedSprites);
  sprite.SetSprite(std::move(name));
  sprite.SetColor(color);
  sprite.SetSize({cellHeight - 2, cellHeight - 2});
  sprite.GetObject().SetEulerAngles({});
  Place(sprite.GetObject(), {MakeRoom(cellHeight) + cellHeight / 2, Middle()});
  return &sprite;
}

void ChatText::PutLabel(std::string_view text, const Color& color, const Callback<>& onTap) {
  Label& label = Take(_labelList, _usedLabels);
  label.SetStyle(textStyle);
  label.SetColor(color);
  label.SetText(std::string(text));
  Object& piece = label.GetObject();
  // A label from the pool may have been a link before. For plain text its touch area is looked up
  // only to be switched off, and none is added.
  if (const auto area = onTap ? piece.GetOrAdd<TouchArea>() : piece.Get<TouchArea>()) {
    area->SetEnabled(static_cast<bool>(onTap));
    area->onClick.Set(Ref<Component>(this), [onTap] { onTap(); });
  }
  const float width = label.Width(), x = MakeRoom(width);
  Place(piece, {x, Middle()});
  if (onTap) {
    SpriteWidget& line = Take(_spriteList, _usedSprites);
    line.SetSprite("chat_underline");
    line.SetColor(color);
    line.SetSize({width, 1});
    line.GetObject().SetEulerAngles({});
    Place(line.GetObject(), {x + width / 2, Middle() - label.FontSize() * 0.6f});
  }
}

float ChatText::MakeRoom(float width) {
  const float x = _isBackwards == true ? _backwardX : _posX;
  // Runs before the new piece joins the list, so only the earlier ones move. With `_backwardX` 50,
  // a piece 20 wide goes to 50; the next, 30 wide, pushes it to 80 and takes 50 itself.
  for (const auto& piece : _backwardPieces) piece->SetPosition(piece->Position() + Vec3{width, 0, 0});
  _posX += width;
  _longest = std::max(_longest, _posX);
  Changed();
  return x;
}

void ChatText::Place(Object& piece, Vec2 place) {
  piece.SetPosition({place.x, place.y, 0});
  if (_isBackwards == true) _backwardPieces.emplace_back(&piece);
}

template <class Piece>
Piece& ChatText::Take(std::vector<Ref<Piece>>& pool, size_t& used) {
  if (used == pool.size()) pool.push_back(Object::Create("Piece", _content)->Add<Piece>());
  Piece& piece = *pool[used++];
  piece.GetObject().SetActive(true);
  return piece;
}

}  // namespace kx
