#pragma once

#include <memory>

#include "engine/draw/text.hpp"
#include "engine/ui/widget.hpp"

namespace engine {

inline auto NamesOf(Overflow) {
  return std::array{
      std::pair{std::string_view("free"), Overflow::Free}, std::pair{std::string_view("wrap"), Overflow::Wrap},
      std::pair{std::string_view("grow"), Overflow::Grow}, std::pair{std::string_view("shrink"), Overflow::Shrink}};
}

/// What a text style says, or a word of its own.
enum class Choice { AsStyle, No, Yes };

inline auto NamesOf(Choice) {
  return std::array{std::pair{std::string_view("false"), Choice::No}, std::pair{std::string_view("true"), Choice::Yes}};
}

/// A text. "[RRGGBB]" opens a colour in it and "[-]" returns to the one before. The pivot also aligns its lines.
/// What players wrote is given to it `Verbatim`.
class Label : public Widget {
  COMPONENT_CLASS(Label);

 public:
  Label();

  std::string Text() const;
  void SetText(std::string text);
  /// A key of the texts, followed when the language changes.
  void SetKey(std::string key);
  const std::string& Key() const { return _key; }

  /// A kind of text of the style, such as "title". None takes that of the button around it, or "text".
  void SetStyle(std::string name);
  const std::string& StyleName() const { return _styleName; }
  float FontSize() const { return Look().size; }
  void SetFontSize(float size);
  bool IsBold() const { return Look().bold; }
  void SetBold(bool bold);
  const std::string& FontName() const { return Look().font; }

  Overflow GetOverflow() const { return _overflow; }
  void SetOverflow(Overflow overflow);

  /// What is printed now, also right after the text was set.
  Vec2 PrintedSize() const;
  /// Whether its text spills over, or is much smaller than meant.
  bool IsCramped() const;
  /// Of a text in this label's style, in lines of at most `width`.
  Vec2 SizeOf(std::string_view text, float width = 0) const;

  Vec2 Size() const override;
  Color GetColor() const override;
  void SetColor(const Color& color) override;
  void Draw(Canvas& canvas) const override;
  bool IsPicture() const override { return true; }
  float Softness(int axis) const override;
  float Spare(int axis, float length, float room) const override;
  void Wear(const TextStyle& text, Vec2 shift) override;

 protected:
  Vec2 OwnSize(Vec2 space, bool hasContents) const override;

 private:
  using Printed = std::shared_ptr<const TextLayout>;

  const TextStyle& Look() const;
  void Rewrite();
  void FollowLanguage() const;
  /// The text as it stands in a box; a side of 0 has no limit.
  const TextLayout& Print(Vec2 box) const;
  TextLayout Lay(Vec2 box, Overflow overflow) const;

  mutable std::string _text;
  std::string _key, _styleName;
  float _fontSize = 0, _outline = -1;
  Choice _bold = Choice::AsStyle;
  Overflow _overflow = Overflow::Shrink;
  const TextStyle* _worn = nullptr;

  mutable int _version = -1;  // of the texts
  mutable std::optional<TextStyle> _look;
  mutable Printed _whole;  // without any limit
  mutable Printed _fitted;
  mutable Vec2 _fittedTo;
};

}  // namespace engine
