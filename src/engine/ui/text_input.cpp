/*
 * Edits a text by keys, typed characters and touches, and draws it with caret, selection and hint.
 * Caret and anchor are byte offsets into the UTF-8 text, with the selection between them; edits
 * end in Change, and plain caret moves in MoveTo. What is seen is derived from that: Printed puts
 * in composed text and password dots, Layout caches its arrangement, Late scrolls to the caret,
 * and Draw paints. Offsets in the printed text can differ from those in the text, so PrintedAt has
 * to translate them.
 */
#include "engine/ui/text_input.hpp"

#include "base/text.hpp"
#include "base/utf.hpp"
#include "engine/input/input.hpp"
#include "engine/ui/screen.hpp"
#include "engine/ui/texts.hpp"

namespace engine {
namespace {

constexpr double BLINK_SECONDS = 0.5;
constexpr double DOUBLE_CLICK_SECONDS = 0.4;

size_t CountCharacters(std::string_view text) {
  size_t count = 0;
  for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
  return count;
}

// Steps back over UTF-8 continuation bytes (10xxxxxx) to the start of a character: in "aé", which
// has 3 bytes, 3 leads to 1. At 0 it stays.
size_t Before(std::string_view text, size_t at) {
  while (at > 0 && (text[--at] & 0xC0) == 0x80) {
  }
  return at;
}

// At the end it stays there, so callers need no check of their own.
size_t After(std::string_view text, size_t at) {
  if (at < text.size()) NextCharacter(text, at);
  return at;
}

/// Texts from elsewhere may have several lines. In a field of one they stand beside each other.
std::string OnOneLine(std::string_view text) {
  // The pair has to go first, or "\r\n" would end up as two line breaks and so as two spaces.
  const std::string lines = base::Replace(base::Replace(text, "\r\n", "\n"), "\r", "\n");
  // Line breaks at the end are dropped instead of becoming spaces: "a\nb\n" gives "a b". A text of
  // nothing but breaks becomes empty, as npos + 1 is 0.
  return base::Replace(std::string_view(lines).substr(0, lines.find_last_not_of('\n') + 1), "\n", " ");
}

/// A field with room for several lines wraps its text, scrolls up and down, and takes Enter for a new line.
bool HasLines(const Rect& inner) {
  constexpr float TWO_LINES = 60;
  return inner.height >= TWO_LINES;
}

}  // namespace

COMPONENT(TextInput) {
  type.Extends<SpriteWidget>();
  type.Field("hint", &Self::_hint);
  type.Field("literal", &Self::_text);
  Bind<&Self::limit>(type);
  type.Field("digitsOnly", &Self::isDigitsOnly);
  type.Field("password", &Self::isPassword);
  type.Field("change", &Self::onChange);
  type.Field("submit", &Self::onSubmit);
  type.Field("focus", &Self::onFocus);
  type.Field("staysOpen", &Self::staysOpen);
}

TextInput::TextInput() { SetSkin("input"); }

Vec2 TextInput::OwnSize(Vec2 space, bool hasContents) const {
  constexpr float USUAL = 200;
  return {std::min(USUAL, space.x), SpriteWidget::OwnSize(space, hasContents).y};
}

bool TextInput::HasFocus() const { return World::Current().Service<Screen>().Focus() == this; }

// Does nothing when the state is already right. So a field without the focus can't take it from
// another one by giving it up.
void TextInput::SetFocus(bool hasFocus) {
  Screen& screen = World::Current().Service<Screen>();
  if (hasFocus != HasFocus()) screen.SetFocus(hasFocus ? Ref<TextInput>(this) : nullptr);
}

// The selection collapses to the caret both when the focus comes and when it goes, so a selection
// has to be made after this.
void TextInput::NoticeFocus(bool hasFocus) {
  SetSkin(hasFocus ? "input.focus" : "input");
  _anchor = _caret;
  _caretSince = World::Current().GameTime();
  onFocus.Call(GetObject(), hasFocus);
}

// Cuts by whole characters, not bytes, so none is split. Neither isDigitsOnly nor the validators
// are applied here; they concern typing alone.
void TextInput::SetText(std::string text) {
  if (limit > 0 && CountCharacters(text) > static_cast<size_t>(limit)) {
    size_t end = 0;
    for (int i = 0; i < limit; ++i) end = After(text, end);
    text.resize(end);
  }
  const size_t end = text.size();
  Change(std::move(text), end);
}

// The caret moves even if the text stays the same, but only a real change is told. Text and caret
// are both set before the call, so a handler finds them in agreement and may set the text itself.
void TextInput::Change(std::string text, size_t caret) {
  _caret = _anchor = caret;
  _caretSince = World::Current().GameTime();
  if (text == _text) return;
  _text = std::move(text);
  onChange.Call(GetObject(), _text);
}

// With `selects` the anchor stays behind, and the selection reaches from there to the new caret.
void TextInput::MoveTo(size_t caret, bool selects) {
  _caret = caret;
  if (!selects) _anchor = caret;
  _caretSince = World::Current().GameTime();
}

void TextInput::SelectAll() {
  _anchor = 0;
  _caret = _text.size();
}

std::string TextInput::Selected() const { return _text.substr(SelectionStart(), SelectionEnd() - SelectionStart()); }

void TextInput::Type(std::string_view typed) {
  const std::string line = HasLines(Inner()) ? std::string(typed) : OnOneLine(typed);
  // Works on a copy without the selected text, so that the limit counts the room this frees: with
  // a limit of 5 and "ll" selected in "hello", two characters fit.
  std::string text = std::string(_text).erase(SelectionStart(), SelectionEnd() - SelectionStart());
  const size_t start = SelectionStart();
  size_t caret = start;
  for (size_t at = 0; at < line.size();) {
    char32_t character = NextCharacter(line, at);
    if (character == '\t') character = ' ';
    // Other control characters are dropped. A line break gets this far only in a field with lines,
    // since OnOneLine has replaced the rest.
    if (character < ' ' && character != '\n') continue;
    if (limit > 0 && CountCharacters(text) >= static_cast<size_t>(limit)) continue;
    if (isDigitsOnly && (character < '0' || character > '9')) continue;
    const auto position = static_cast<int>(LengthInUnits(std::string_view(text).substr(0, caret)));
    // Each validator gets what the one before it made of the character. A 0 drops the character,
    // and the remaining validators aren't asked.
    for (auto& validator : _validators) {
      if (character) character = validator(text, position, character);
    }
    if (!character) continue;
    std::string bytes;
    AppendCharacter(bytes, character);
    text.insert(caret, bytes);
    caret += bytes.size();
  }
  if (caret == start) return;  // nothing went in, so a selection stays
  Change(std::move(text), caret);
}

void TextInput::Press(const std::string& key, bool withShift) {
  _caret = std::min(_caret, _text.size());
  // Without Shift, an arrow key goes to the edge of a selection and not one character on: with
  // "bc" selected in "abcd", Left leads to 1 and Right to 3.
  const bool leavesSelection = HasSelection() && !withShift;
  const size_t before = leavesSelection ? SelectionStart() : Before(_text, _caret);
  const size_t after = leavesSelection ? SelectionEnd() : After(_text, _caret);
  if (key == "Backspace" || key == "Delete") {
    // At either end of the text the range is empty, so Change finds the same text and tells
    // nobody.
    const size_t start = HasSelection() ? SelectionStart() : key == "Delete" ? _caret : before;
    const size_t end = HasSelection() ? SelectionEnd() : key == "Delete" ? after : _caret;
    Change(std::string(_text).erase(start, end - start), start);
  } else if (key == "Left") {
    MoveTo(before, withShift);
  } else if (key == "Right") {
    MoveTo(after, withShift);
  } else if (key == "Home") {
    MoveTo(0, withShift);
  } else if (key == "End") {
    MoveTo(_text.size(), withShift);
  } else if ((key == "Up" || key == "Down") && HasLines(Inner())) {
    const Vec2 beside = Layout().CaretAt(_caret) + Vec2{0, Layout().LineHeight() * (key == "Up" ? -0.5f : 1.5f)};
    MoveTo(std::min(Layout().OffsetAt(beside), _text.size()), withShift);
  } else if (key == "Return" || key == "Keypad Enter") {
    World::Current().Service<Input>().TakeKey(key);  // it presses no button, too
    if (HasLines(Inner())) return Type("\n");
    const bool goesOn = staysOpen && !_text.empty();
    if (!goesOn) SetFocus(false);  // before the handler, which gives it back when the text won't do
    onSubmit.Call(GetObject(), _text);
    if (goesOn && !IsRetired()) SetFocus(true);  // also where the handler has ended it, as for a tapped button
  } else if (key == "Escape") {
    const bool hadText = !_text.empty();  // a field may hand it over as it is left
    SetFocus(false);
    // What was typed isn't lost with the window, which takes another press to close.
    if (hadText || !_text.empty()) World::Current().Service<Input>().TakeKey(key);
  }
}

/// What an input method is putting together for this field.
std::string TextInput::Composed() const { return HasFocus() ? World::Current().Service<Input>().Composed() : ""; }

// A dot stands for a whole character but takes three bytes itself, so the result has other offsets
// than the text.
std::string TextInput::AsPrinted(std::string_view text) const {
  if (!isPassword) return std::string(text);
  std::string dots;
  for (size_t i = CountCharacters(text); i > 0; --i) dots += "•";
  return dots;
}

/// What is being composed stands where it will go in: in place of the selected text.
std::string TextInput::Printed() const {
  std::string text = _text;
  if (!Composed().empty()) text.replace(SelectionStart(), SelectionEnd() - SelectionStart(), Composed());
  return AsPrinted(text);
}

/// The place in the printed text of a place in the text, up to where something is being composed.
size_t TextInput::PrintedAt(size_t offset) const {
  // Prints what comes before the place and takes its length: in a password "ab", offset 1 becomes
  // 3.
  return AsPrinted(std::string_view(_text).substr(0, std::min(offset, _text.size()))).size();
}

// While something is being composed, the caret stands at its end, though _caret itself doesn't
// move until the text is typed.
Vec2 TextInput::PrintedCaret() const {
  if (Composed().empty()) return Layout().CaretAt(PrintedAt(_caret));
  return Layout().CaretAt(PrintedAt(SelectionStart()) + AsPrinted(Composed()).size());
}

// The reference points into the cache, so it holds only until a call that finds another printed
// text.
const TextLayout& TextInput::Layout() const {
  std::string printed = Printed();
  if (!_layout || printed != _laidOut) {
    TextStyle style = (*GetSkin())[State()].text;
    // What the player types is shown as it is, and not read as markup.
    style.markup = false;
    const Rect inner = Inner();
    // The 2 units left free are the width of the caret, which would otherwise be clipped at the
    // end of a full line.
    _layout.emplace(printed, style, HasLines(inner) ? TextBox{inner.width - 2, 0, Overflow::Grow} : TextBox{});
    _laidOut = std::move(printed);
  }
  return *_layout;
}

// The box counts upwards and the canvas downwards, so the top edge is the negated sum: y = -10
// with a height of 40 gives -30, before the padding.
Rect TextInput::Inner() const {
  const Rect box = Box();
  const Borders padding = Padding();
  return {box.x + padding.left, -box.y - box.height + padding.top, box.width - padding.left - padding.right,
          box.height - padding.top - padding.bottom};
}

void TextInput::Late() {
  if (!HasFocus()) return;
  // The caret stays in sight, with as much of the text as there is room for.
  const Vec2 caret = PrintedCaret(), size = Layout().GetSize();
  const Rect inner = Inner();
  const float start = HasLines(inner) ? caret.y : caret.x;
  const float end = HasLines(inner) ? size.y - Layout().LineHeight() : size.x;
  const float room = HasLines(inner) ? inner.height - Layout().LineHeight() : inner.width - 2;
  const float least = std::max(0.0f, start - room);
  // Moves no further than it must. With room for 100, a text of 300 and the caret at 150, a scroll
  // of 0 becomes 50; if the caret then goes to 30, it becomes 30. The inner max keeps the bounds
  // in order where the text is shorter than the room.
  _scroll = std::clamp(_scroll, least, std::max(least, std::min(start, end - room)));
}

void TextInput::Draw(Canvas& canvas) const {
  SpriteWidget::Draw(canvas);
  const Rect inner = Inner();
  const Clipped clipped(canvas, inner);
  const bool hasFocus = HasFocus();
  if (Printed().empty() && !hasFocus) {
    const TextLayout hint(Texts::Get(_hint), Style::GetText("hint"), {inner.width, inner.height, Overflow::Shrink});
    const float above = HasLines(inner) ? 0 : (inner.height - hint.GetSize().y) / 2;
    canvas.Draw(hint, {inner.x, inner.y + above}, {1, 1, 1, Alpha()});
  } else {
    const TextLayout& layout = Layout();
    // A single line without focus is drawn from its beginning, whatever _scroll was left at; one
    // with several lines keeps its place.
    const Vec2 at = HasLines(inner)
                        ? Vec2{inner.x, inner.y - _scroll}
                        : Vec2{inner.x - (hasFocus ? _scroll : 0), inner.y + (inner.height - layout.LineHeight()) / 2};
    // Composed text is printed in place of the selection, so there is nothing left to mark then.
    if (HasSelection() && Composed().empty()) DrawSelection(canvas, at);
    canvas.Draw(layout, at, {1, 1, 1, Alpha()});
    // Counted from the caret's latest move, so it is visible for the first half second after each
    // one.
    const double blink = std::fmod(World::Current().GameTime() - _caretSince, 2 * BLINK_SECONDS);
    if (hasFocus && blink < BLINK_SECONDS) {
      const Vec2 caret = PrintedCaret();
      canvas.Rectangle({at.x + caret.x, at.y + caret.y + 2, 2, layout.LineHeight() - 4},
                       Style::GetColor("brass-light"));
    }
  }
}

void TextInput::DrawSelection(Canvas& canvas, Vec2 at) const {
  const Color color = WithAlpha(Style::GetColor("brass-light"), 0.35f);
  for (const Rect& place : Layout().PlacesOf(PrintedAt(SelectionStart()), PrintedAt(SelectionEnd()))) {
    canvas.Rectangle({at.x + place.x, at.y + place.y, place.width, place.height}, color);
  }
}

void TextInput::OnPress(bool isDown) {
  if (!isDown || !IsEnabled()) return;
  SetFocus(true);
  // A touch would find an offset among the dots and not in the text, so in a password it only
  // gives the focus.
  if (isPassword) return;
  const double now = World::Current().GameTime();
  const size_t place = TouchedAt();
  // Has to be compared before MoveTo changes the caret. After a double click the time is set to
  // -1, so that a third quick press starts afresh and doesn't count as another one.
  const bool isDoubleClick = now - _pressTime < DOUBLE_CLICK_SECONDS && place == _caret;
  _pressTime = isDoubleClick ? -1 : now;
  MoveTo(place, false);
  if (isDoubleClick) SelectWord();
}

// Expects caret and anchor at the same place and widens both ways from there: in "one two", 5
// becomes 4 to 7. Between two characters that belong to no word, nothing is selected.
void TextInput::SelectWord() {
  const auto isWord = [&](size_t at) { return at < _text.size() && IsWordCharacter(NextCharacter(_text, at)); };
  while (_anchor > 0 && isWord(Before(_text, _anchor))) _anchor = Before(_text, _anchor);
  while (isWord(_caret)) _caret = After(_text, _caret);
}

void TextInput::OnDrag(Vec2) {
  // The anchor stays where the press put it, so the selection grows from there.
  if (HasFocus() && !isPassword) MoveTo(TouchedAt(), true);
}

/// The place in the text that the finger is at.
size_t TextInput::TouchedAt() const {
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  if (!touch) return _caret;
  const Vec3 at = GetObject().ToLocal({touch->position.x, touch->position.y, GetObject().WorldPosition().z});
  const Rect inner = Inner();
  // The scroll is added because Draw subtracts it. In a single line the height is ignored, so a
  // finger may slip above or below the field.
  const Vec2 inText =
      HasLines(inner) ? Vec2{at.x - inner.x, -at.y - inner.y + _scroll} : Vec2{at.x - inner.x + _scroll, 0};
  // The layout may hold composed text as well, and so reach past the end of the text itself.
  return std::min(Layout().OffsetAt(inText), _text.size());
}

}  // namespace engine
