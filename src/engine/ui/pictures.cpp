/*
 * Shows single pictures as widgets: a sprite or a skin found by name in the style, or a texture
 * handed over from outside. OwnSize tells the layout how large the picture is, and Draw gathers
 * colour and effects into a Look for the canvas. The sprite and the skin are looked up on first
 * use and kept, so each setter has to drop the pointer that its old name led to.
 */
#include "engine/ui/pictures.hpp"

namespace engine {
namespace {

/// In the canvas's direction.
Rect Target(const Widget& widget) {
  // Boxes have y going up and the canvas has it going down, so the top edge becomes the origin: y
  // 10 with height 20 gives -30.
  const Rect box = widget.Box();
  return {box.x, -box.y - box.height, box.width, box.height};
}

}  // namespace

COMPONENT(SpriteWidget) {
  type.Extends<Widget>();
  type.Field("sprite", &Self::_name);
  type.Field("skin", &Self::_skinName);
  Bind<&Self::atlas, &Self::fillShape>(type);
  type.Field("fill", &Self::fillAmount);
  type.Field("fillInverted", &Self::isFillInverted);
  type.Field("grey", &Self::isGrey);
  type.Carry(&Self::_worn);
}

void SpriteWidget::SetSprite(std::string name) {
  if (name == _name) return;
  _name = std::move(name);
  _sprite = nullptr;
  if (IsNatural()) Changed();
}

void SpriteWidget::SetSkin(std::string name) {
  if (name == _skinName) return;
  _skinName = std::move(name);
  _skin = nullptr;
  if (IsNatural()) Changed();
}

const Skin* SpriteWidget::GetSkin() const {
  if (!_skin && !_skinName.empty()) _skin = &Style::GetSkin(_skinName);
  return _skin;
}

const Sprite* SpriteWidget::Picture() const {
  if (!_name.empty()) {
    // A name wins over the skin, even one that isn't found. Null is not kept as an answer, so the
    // search is then repeated at the next call.
    if (!_sprite) _sprite = Style::FindSprite(_name);
    return _sprite;
  }
  const Skin* skin = GetSkin();
  return skin ? (*skin)[_state].sprite : nullptr;
}

Vec2 SpriteWidget::OwnSize(Vec2, bool hasContents) const {
  const Skin* skin = GetSkin();
  const Vec2 least = skin ? Vec2{skin->size.x, skin->size.y} : Vec2{};
  const Sprite* picture = Picture();
  if (!picture || hasContents) return least;
  return {least.x > 0 ? least.x : picture->GetSize().x, least.y > 0 ? least.y : picture->GetSize().y};
}

Borders SpriteWidget::Padding() const {
  const Skin* skin = GetSkin();
  return skin ? skin->padding : Borders{};
}

void SpriteWidget::Wear(const TextStyle& text, Vec2 shift) {
  Widget::Wear(text, shift);
  _worn = text.color;
}

void SpriteWidget::Draw(Canvas& canvas) const {
  const Sprite* picture = Picture();
  if (!picture) return;
  Look look;
  look.tint = GetColor();
  // The worn colour stands in only while the widget has no tint of its own, and it still fades
  // with the widget's alpha.
  if (_worn && !IsTinted()) look.tint = {_worn->r, _worn->g, _worn->b, _worn->a * Alpha()};
  look.grey = isGrey;
  look.fill = {fillShape, fillAmount, isFillInverted};
  canvas.Draw(*picture, Target(*this), look);
}

COMPONENT(TextureWidget) {
  type.Extends<Widget>();
  Bind<&Self::uv, &Self::shader>(type);
  type.Carry(&Self::mask);
  type.Carry(&Self::_texture);
}

void TextureWidget::SetTexture(TexturePtr texture) {
  _texture = std::move(texture);
  if (IsNatural()) Changed();
}

Vec2 TextureWidget::OwnSize(Vec2, bool) const {
  return _texture ? Vec2{static_cast<float>(_texture->Width()), static_cast<float>(_texture->Height())} : Vec2{};
}

void TextureWidget::Draw(Canvas& canvas) const {
  if (!_texture) return;
  Look look;
  look.tint = GetColor();
  look.grey = shader == "QRB/Gray" || shader == "VQ/Icon_Mask_Gray";
  if (shader.starts_with("VQ/Icon_Mask")) look.mask = mask;
  const auto width = static_cast<float>(_texture->Width()), height = static_cast<float>(_texture->Height());
  // uv counts from the bottom and the source from the top: with height 100, uv.y 0.25 and
  // uv.height 0.5 the source starts at 25.
  const Rect source = {uv.x * width, (1 - uv.y - uv.height) * height, uv.width * width, uv.height * height};
  canvas.Picture(_texture, Target(*this), source, look);
}

}  // namespace engine
