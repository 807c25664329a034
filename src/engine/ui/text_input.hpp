#pragma once

#include "engine/draw/text.hpp"
#include "engine/ui/pictures.hpp"
#include "engine/ui/touch_area.hpp"

namespace engine {

/// A field to type in.
class TextInput : public SpriteWidget, public TouchListener {
  COMPONENT_CLASS(TextInput);

 public:
  TextInput();

  /// Looks at one character before it goes in: the text so far, its place there in UTF-16 units, the character. Gives
  /// the one to put in, or 0 for none.
  using Validator = std::function<char32_t(const std::string& text, int position, char32_t character)>;

  const std::string& Text() const { return _text; }
  /// No validator looks at it, but the limit holds.
  void SetText(std::string text);
  void SetHintKey(std::string key) { _hint = std::move(key); }

  int limit = 0;  ///< characters; 0 for any number
  bool isDigitsOnly = false;
  bool isPassword = false;
  Signal onChange;         ///< brings the text
  Signal onSubmit;         ///< Enter; brings the text
  bool staysOpen = false;  ///< Enter leaves the focus here unless the field is empty: for lines that follow each other
  Signal onFocus;          ///< brings whether it has it

  /// All of them are asked, in their order.
  void AddValidator(Validator validator) { _validators.push_back(std::move(validator)); }
  void ClearValidators() { _validators.clear(); }

  bool HasFocus() const;
  void SetFocus(bool hasFocus);
  /// What is typed next takes the place of the selected text.
  void SelectAll();
  std::string Selected() const;

  // From the screen.
  void Type(std::string_view text);
  void Press(const std::string& key, bool withShift = false);
  void NoticeFocus(bool hasFocus);

  void Draw(Canvas& canvas) const override;
  bool IsPicture() const override { return true; }
  void OnPress(bool isDown) override;
  void OnDrag(Vec2 delta) override;
  bool TakesDrags() const override { return IsEnabled(); }
  float Softness(int axis) const override { return IsFixed(axis) ? 0 : 1; }

 protected:
  Vec2 OwnSize(Vec2 space, bool hasContents) const override;

 private:
  void Late() override;
  std::string Composed() const;
  std::string AsPrinted(std::string_view text) const;
  std::string Printed() const;
  size_t PrintedAt(size_t offset) const;
  Vec2 PrintedCaret() const;
  const TextLayout& Layout() const;
  Rect Inner() const;
  void Change(std::string text, size_t caret);
  void MoveTo(size_t caret, bool selects);
  void SelectWord();
  size_t TouchedAt() const;
  size_t SelectionStart() const { return std::min({_caret, _anchor, _text.size()}); }
  size_t SelectionEnd() const { return std::min(std::max(_caret, _anchor), _text.size()); }
  bool HasSelection() const { return SelectionStart() != SelectionEnd(); }
  void DrawSelection(Canvas& canvas, Vec2 at) const;

  std::string _text, _hint;
  std::vector<Validator> _validators;
  size_t _caret = 0;   // bytes
  size_t _anchor = 0;  // the other end of the selection; at the caret when there is none
  double _pressTime = -1;
  float _scroll = 0;
  double _caretSince = 0;
  mutable std::optional<TextLayout> _layout;
  mutable std::string _laidOut;
};

}  // namespace engine
