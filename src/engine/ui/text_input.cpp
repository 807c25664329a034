#include "engine/ui/text_input.hpp"

#include "base/utf.hpp"
#include "engine/input/input.hpp"
#include "engine/ui/screen.hpp"
#include "engine/ui/texts.hpp"

namespace engine {
namespace {

constexpr double BLINK_SECONDS = 0.5;

size_t CountCharacters(std::string_view text) {
  size_t count = 0;
  for (size_t at = 0; at < text.size(); ++count) NextCharacter(text, at);
  return count;
}

size_t Before(std::string_view text, size_t at) {
  while (at > 0 && (text[--at] & 0xC0) == 0x80) {
  }
  return at;
}

size_t After(std::string_view text, size_t at) {
  if (at < text.size()) NextCharacter(text, at);
  return at;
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
}

TextInput::TextInput() { SetSkin("input"); }

Vec2 TextInput::OwnSize(Vec2 space, bool hasContents) const {
  constexpr float USUAL = 200;
  return {std::min(USUAL, space.x), SpriteWidget::OwnSize(space, hasContents).y};
}

bool TextInput::HasFocus() const { return World::Current().Service<Screen>().Focus() == this; }

void TextInput::SetFocus(bool hasFocus) {
  Screen& screen = World::Current().Service<Screen>();
  if (hasFocus != HasFocus()) screen.SetFocus(hasFocus ? Ref<TextInput>(this) : nullptr);
}

void TextInput::NoticeFocus(bool hasFocus) {
  SetSkin(hasFocus ? "input.focus" : "input");
  _isAllSelected = false;
  _caretSince = World::Current().GameTime();
  onFocus.Call(GetObject(), hasFocus);
}

void TextInput::SetText(std::string text) {
  if (limit > 0 && CountCharacters(text) > static_cast<size_t>(limit)) {
    size_t end = 0;
    for (int i = 0; i < limit; ++i) end = After(text, end);
    text.resize(end);
  }
  const size_t end = text.size();
  Change(std::move(text), end);
}

void TextInput::Change(std::string text, size_t caret) {
  _caret = caret;
  _isAllSelected = false;
  _caretSince = World::Current().GameTime();
  if (text == _text) return;
  _text = std::move(text);
  onChange.Call(GetObject(), _text);
}

void TextInput::Type(std::string_view typed) {
  std::string text = _isAllSelected ? "" : _text;
  size_t caret = std::min(_caret, text.size());
  for (size_t at = 0; at < typed.size();) {
    char32_t character = NextCharacter(typed, at);
    if (character < ' ' && (character != '\n' || !HasLines(Inner()))) continue;
    if (limit > 0 && CountCharacters(text) >= static_cast<size_t>(limit)) continue;
    if (isDigitsOnly && (character < '0' || character > '9')) continue;
    const auto position = static_cast<int>(LengthInUnits(std::string_view(text).substr(0, caret)));
    for (auto& validator : _validators) {
      if (character) character = validator(text, position, character);
    }
    if (!character) continue;
    std::string bytes;
    AppendCharacter(bytes, character);
    text.insert(caret, bytes);
    caret += bytes.size();
  }
  if (text.empty()) return;  // nothing went in, so a selection stays
  Change(std::move(text), caret);
}

void TextInput::Press(const std::string& key) {
  _caret = std::min(_caret, _text.size());
  const size_t before = _isAllSelected ? 0 : Before(_text, _caret);
  const size_t after = _isAllSelected ? _text.size() : After(_text, _caret);
  if (_isAllSelected && (key == "Backspace" || key == "Delete")) {
    Change("", 0);
  } else if (key == "Backspace") {
    Change(std::string(_text).erase(before, _caret - before), before);
  } else if (key == "Delete") {
    Change(std::string(_text).erase(_caret, after - _caret), _caret);
  } else if (key == "Left") {
    Change(_text, before);
  } else if (key == "Right") {
    Change(_text, after);
  } else if (key == "Home") {
    Change(_text, 0);
  } else if (key == "End") {
    Change(_text, _text.size());
  } else if ((key == "Up" || key == "Down") && HasLines(Inner())) {
    const Vec2 beside = Layout().CaretAt(_caret) + Vec2{0, Layout().LineHeight() * (key == "Up" ? -0.5f : 1.5f)};
    Change(_text, std::min(Layout().OffsetAt(beside), _text.size()));
  } else if (key == "Return" || key == "Keypad Enter") {
    if (HasLines(Inner())) return Type("\n");
    onSubmit.Call(GetObject(), _text);
    if (!IsRetired()) SetFocus(false);
  } else if (key == "Escape") {
    SetFocus(false);
    // What was typed isn't lost with the window, which takes another press to close.
    if (!_text.empty()) World::Current().Service<Input>().TakeKey(key);
  }
}

std::string TextInput::Printed() const {
  std::string text = _text;
  if (HasFocus()) text.insert(std::min(_caret, text.size()), World::Current().Service<Input>().Composed());
  if (!isPassword) return text;
  std::string dots;
  for (size_t i = CountCharacters(text); i > 0; --i) dots += "•";
  return dots;
}

size_t TextInput::PrintedCaret() const {
  const size_t caret = std::min(_caret, _text.size());
  if (!isPassword) return caret;
  return CountCharacters(std::string_view(_text).substr(0, caret)) * std::string_view("•").size();
}

const TextLayout& TextInput::Layout() const {
  std::string printed = Printed();
  if (!_layout || printed != _laidOut) {
    TextStyle style = (*GetSkin())[State()].text;
    style.markup = false;
    const Rect inner = Inner();
    _layout.emplace(printed, style, HasLines(inner) ? TextBox{inner.width - 2, 0, Overflow::Grow} : TextBox{});
    _laidOut = std::move(printed);
  }
  return *_layout;
}

Rect TextInput::Inner() const {
  const Rect box = Box();
  const Borders padding = Padding();
  return {box.x + padding.left, -box.y - box.height + padding.top, box.width - padding.left - padding.right,
          box.height - padding.top - padding.bottom};
}

void TextInput::Late() {
  if (!HasFocus()) return;
  // The caret stays in sight.
  const Vec2 caret = Layout().CaretAt(PrintedCaret());
  const Rect inner = Inner();
  const float start = HasLines(inner) ? caret.y : caret.x;
  const float room = HasLines(inner) ? inner.height - Layout().LineHeight() : inner.width - 2;
  _scroll = std::clamp(_scroll, std::max(0.0f, start - room), std::max(0.0f, start));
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
    const Vec2 at = HasLines(inner)
                        ? Vec2{inner.x, inner.y - _scroll}
                        : Vec2{inner.x - (hasFocus ? _scroll : 0), inner.y + (inner.height - layout.LineHeight()) / 2};
    if (_isAllSelected) {
      canvas.Rectangle({at.x, at.y, layout.GetSize().x, layout.GetSize().y},
                       WithAlpha(Style::GetColor("brass-light"), 0.35f));
    }
    canvas.Draw(layout, at, {1, 1, 1, Alpha()});
    const double blink = std::fmod(World::Current().GameTime() - _caretSince, 2 * BLINK_SECONDS);
    if (hasFocus && blink < BLINK_SECONDS) {
      const Vec2 caret = layout.CaretAt(PrintedCaret());
      canvas.Rectangle({at.x + caret.x, at.y + caret.y + 2, 2, layout.LineHeight() - 4},
                       Style::GetColor("brass-light"));
    }
  }
}

void TextInput::OnPress(bool isDown) {
  if (!isDown || !IsEnabled()) return;
  SetFocus(true);
  OnDrag({});
}

void TextInput::OnDrag(Vec2) {
  const auto* touch = World::Current().Service<Screen>().CurrentTouch();
  if (!touch || !HasFocus() || isPassword) return;
  const Vec3 at = GetObject().ToLocal({touch->position.x, touch->position.y, GetObject().WorldPosition().z});
  const Rect inner = Inner();
  const Vec2 inText =
      HasLines(inner) ? Vec2{at.x - inner.x, -at.y - inner.y + _scroll} : Vec2{at.x - inner.x + _scroll, 0};
  Change(_text, std::min(Layout().OffsetAt(inText), _text.size()));
}

}  // namespace engine
