/*
 * Prints a text within its widget's box. Setters that can alter the size drop the cached layouts
 * and the resolved style and report a change; the next reader builds them again. Look resolves the
 * style and Print makes the layouts, and the label's own size and its drawing both come from
 * Print, so they agree. Print keeps two layouts: one without limits, and one fitted to the last
 * box that was too small. A language change is noticed late, when the text is read or printed.
 */
#include "engine/ui/label.hpp"

#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/ui/texts.hpp"

namespace engine {
namespace {

// Takes the column of the pivot: its remainder by 3 has to follow the order of Align.
Align AlignOf(Pivot pivot) { return static_cast<Align>(static_cast<int>(pivot) % 3); }

}  // namespace

COMPONENT(Label) {
  type.Extends<Widget>();
  type.Field("literal", &Self::_text);
  type.Field("text", &Self::_key);
  type.Field("style", &Self::_styleName);
  type.Field("fontSize", &Self::_fontSize);
  type.Field("bold", &Self::_bold);
  type.Field("outline", &Self::_outline);
  type.Field("overflow", &Self::_overflow);
  type.Carry(&Self::_worn);
  type.Carry(&Self::_version);
  type.Carry(&Self::_look);
  type.Carry(&Self::_whole);
  type.Carry(&Self::_fitted);
  type.Carry(&Self::_fittedTo);
}

Label::Label() : Widget(Pivot::Left) {}

// Const, since reading is what brings the new text in. It drops the layouts but keeps the look,
// which doesn't depend on the text.
void Label::FollowLanguage() const {
  if (_key.empty() || _version == Texts::Version()) return;
  _version = Texts::Version();
  std::string text = Texts::Get(_key);
  if (text == _text) return;
  _text = std::move(text);
  _whole = _fitted = nullptr;
}

std::string Label::Text() const {
  FollowLanguage();
  return _text;
}

void Label::SetText(std::string text) {
  // Comes first, even for an equal text: a key left in place would bring its own text back at the
  // next language change.
  _key.clear();
  if (text == _text) return;
  _text = std::move(text);
  Rewrite();
}

void Label::SetKey(std::string key) {
  if (key == _key) return;
  _key = std::move(key);
  // Makes FollowLanguage fetch the text of the new key although the language is the same.
  _version = -1;
  Rewrite();
}

void Label::Rewrite() {
  _whole = _fitted = nullptr;
  _look.reset();
  Changed();
}

void Label::SetStyle(std::string name) {
  if (name == _styleName) return;
  _styleName = std::move(name);
  Rewrite();
}

void Label::SetFontSize(float size) {
  if (size == _fontSize) return;
  _fontSize = size;
  Rewrite();
}

void Label::SetBold(bool bold) {
  const Choice choice = bold ? Choice::Yes : Choice::No;
  if (choice == _bold) return;
  _bold = choice;
  Rewrite();
}

void Label::SetOverflow(Overflow overflow) {
  if (overflow == _overflow) return;
  _overflow = overflow;
  Rewrite();
}

void Label::Wear(const TextStyle& text, Vec2 shift) {
  Widget::Wear(text, shift);
  const bool isSame = _worn && *_worn == text;
  // Only the pointer is kept and Look reads through it later, so the style has to live on. It is
  // remembered even while a style name hides it.
  _worn = &text;
  if (isSame || !_styleName.empty()) return;
  const bool isSameSize = _look && _look->font == text.font && _look->size == text.size && _look->bold == text.bold;
  _look.reset();
  _whole = _fitted = nullptr;
  // A new colour alone needs new layouts, but no new arrangement.
  if (!isSameSize) Changed();
}

const TextStyle& Label::Look() const {
  if (_look) return *_look;
  // The label's own style name goes before the worn style, and that before "text". Its own size,
  // weight, outline and tint are then laid over this copy, which stays until something resets it.
  _look = !_styleName.empty() ? Style::GetText(_styleName) : _worn ? *_worn : Style::GetText("text");
  if (_fontSize > 0) _look->size = _fontSize;
  if (_bold != Choice::AsStyle) _look->bold = _bold == Choice::Yes;
  if (_outline >= 0) _look->outline = _outline;
  if (IsTinted()) _look->color = WithAlpha(Widget::GetColor(), _look->color.a);
  return *_look;
}

Color Label::GetColor() const { return WithAlpha(Look().color, Alpha()); }

void Label::SetColor(const Color& color) {
  const Color before = GetColor();
  Widget::SetColor(color);
  // Alpha is left out of the comparison because Draw applies it, so a fade keeps its layouts.
  if (WithAlpha(before, color.a) == color) return;  // only fades
  _look.reset();
  _whole = _fitted = nullptr;
}

TextLayout Label::Lay(Vec2 box, Overflow overflow) const {
  return TextLayout(_text, Look(), {box.x, box.y, overflow, AlignOf(GetPivot())});
}

const TextLayout& Label::Print(Vec2 box) const {
  FollowLanguage();
  if (!_whole) _whole = std::make_shared<TextLayout>(Lay({}, Overflow::Free));
  const Vec2 whole = _whole->GetSize();
  // The 0.01 absorbs rounding, so that a box measured from this very text doesn't cause a refit.
  const bool isFitting = (box.x <= 0 || whole.x <= box.x + 0.01f) && (box.y <= 0 || whole.y <= box.y + 0.01f);
  if (isFitting || _overflow == Overflow::Free) return *_whole;
  if (!_fitted || _fittedTo != box) {
    _fitted = std::make_shared<TextLayout>(Lay(box, _overflow));
    _fittedTo = box;
  }
  return *_fitted;
}

// With 100 of space, a shrinking text 120 wide asks for the height of one line; at 150, which is
// beyond 130, it asks for 1.6 times that.
Vec2 Label::OwnSize(Vec2 space, bool) const {
  const Vec2 whole = Print({}).GetSize();
  // Print has filled `_whole` by now, so it can be read directly.
  const float height = std::max(whole.y, _whole->LineHeight());
  if (whole.x <= space.x || _overflow == Overflow::Free) return {whole.x, height};
  // A line that is too long gets smaller letters, or two lines of them; a paragraph takes as many as it needs.
  if (_overflow == Overflow::Shrink) return {space.x, whole.x > space.x * 1.3f ? height * 1.6f : height};
  return {space.x, Print({space.x, 0}).GetSize().y};
}

float Label::Softness(int axis) const { return _overflow == Overflow::Free || IsFixed(axis) ? 0 : 1; }

// A shrinking label 32 high, whose full line is 20, can spare 12.
float Label::Spare(int axis, float length, float room) const {
  if (axis == 0 || _overflow != Overflow::Shrink || IsFixed(axis)) return Widget::Spare(axis, length, room);
  return std::max(0.0f, length - Print({}).LineHeight());  // it can do without its second line
}

Vec2 Label::Size() const {
  // Until it is arranged again, it is as large as its new text.
  if (IsNatural() && (!WasPlaced() || IsStale())) return PrintedSize();
  return Widget::Size();
}

Vec2 Label::PrintedSize() const {
  Vec2 box = Widget::Size();
  if (_overflow == Overflow::Grow) box.y = 0;
  // Nobody has given the new text its box yet; paragraphs keep their width.
  if (IsNatural() && (!WasPlaced() || (IsStale() && _overflow != Overflow::Grow))) box = {};
  return Print(box).GetSize();
}

bool Label::IsCramped() const {
  constexpr float STILL_READABLE = 0.68f, HAIR = 2;
  const Vec2 box = Widget::Size();
  const TextLayout& print = Print({box.x, _overflow == Overflow::Grow ? 0 : box.y});
  // Print comes first here too, as it fills `_whole`. Lines meant to be 20 high count as cramped
  // below 13.6.
  return print.IsCut() || print.LineHeight() < _whole->LineHeight() * STILL_READABLE ||
         print.GetSize().x > box.x + HAIR || print.GetSize().y > box.y + HAIR;
}

// Lays the text out anew each time and leaves the cached layouts alone.
Vec2 Label::SizeOf(std::string_view text, float width) const {
  return TextLayout(text, Look(), {width, 0, width > 0 ? Overflow::Grow : Overflow::Free}).GetSize();
}

void Label::Draw(Canvas& canvas) const {
  const Rect box = Box();
  const TextLayout& print = Print({box.width, _overflow == Overflow::Grow ? 0 : box.height});
  const Vec2 part = PartOf(GetPivot());
  // A layout with a width limit has its lines in place already.
  const float x = &print == _whole.get() ? (box.width - print.GetSize().x) * part.x : 0;
  // The box counts y upwards and the canvas downwards, hence the signs below. In a box 40 high, a
  // print of 20 with its pivot halfway starts 10 below the top.
  const float y = (box.height - print.GetSize().y) * (1 - part.y);
  canvas.Draw(print, {box.x + x, -box.y - box.height + y}, {1, 1, 1, Alpha()});
}

}  // namespace engine
