#pragma once

#include "engine/draw/canvas.hpp"
#include "engine/draw/style.hpp"
#include "engine/ui/widget.hpp"

namespace engine {

inline auto NamesOf(FillShape) {
  return std::array{std::pair{std::string_view("whole"), FillShape::Whole},
                    std::pair{std::string_view("horizontal"), FillShape::Horizontal},
                    std::pair{std::string_view("vertical"), FillShape::Vertical},
                    std::pair{std::string_view("radial"), FillShape::Radial}};
}

/// Shows a sprite or an icon of the style, or the skin of a kind of widget. It may also hold others.
class SpriteWidget : public Widget {
  COMPONENT_CLASS(SpriteWidget);

 public:
  const std::string& SpriteName() const { return _name; }
  /// A name that nobody knows shows nothing.
  void SetSprite(std::string name);
  static bool Has(std::string_view name) { return Style::FindSprite(name); }

  std::string atlas;  ///< the collection that the name is from; all names are unique, so it decides nothing

  /// A skin instead, such as "card". Its padding keeps the contents off the edge.
  void SetSkin(std::string name);
  const std::string& SkinName() const { return _skinName; }
  void SetState(SkinState state) { _state = state; }

  FillShape fillShape = FillShape::Whole;
  float fillAmount = 1;
  bool isFillInverted = false;
  bool isGrey = false;

  void Draw(Canvas& canvas) const override;
  bool IsPicture() const override { return !_name.empty() || !_skinName.empty(); }
  void Wear(const TextStyle& text, Vec2 shift) override;

 protected:
  Vec2 OwnSize(Vec2 space, bool hasContents) const override;
  Borders Padding() const override;
  const Skin* GetSkin() const;
  SkinState State() const { return _state; }

 private:
  const Sprite* Picture() const;

  std::string _name, _skinName;
  SkinState _state = SkinState::Normal;
  std::optional<Color> _worn;  // an icon on a button has the colour of its text
  mutable const Sprite* _sprite = nullptr;
  mutable const Skin* _skin = nullptr;
};

/// Shows a picture from outside the style: a head, a map, a photo.
class TextureWidget : public Widget {
  COMPONENT_CLASS(TextureWidget);

 public:
  const TexturePtr& GetTexture() const { return _texture; }
  void SetTexture(TexturePtr texture);

  Rect uv{0, 0, 1, 1};  ///< the part that shows, from the bottom left corner
  /// "Unlit/Transparent Colored" draws it as it is; "QRB/Gray" without colours; "VQ/Icon_Mask" and "VQ/Icon_Mask_Gray"
  /// cut it out by the mask.
  std::string shader = "Unlit/Transparent Colored";
  TexturePtr mask;

  void Draw(Canvas& canvas) const override;
  bool IsPicture() const override { return true; }

 protected:
  Vec2 OwnSize(Vec2 space, bool hasContents) const override;

 private:
  TexturePtr _texture;
};

}  // namespace engine
