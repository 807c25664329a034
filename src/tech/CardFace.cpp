/*
 * Draws a card from its picture, quality and level, and offers two helpers for the texts around
 * it. The `Show` that takes goods looks up their picture and passes on to the other, which hides
 * the new mark, so `MarkNew` has to come after it.
 */
#include "tech/CardFace.hpp"

#include "config/goods.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(CardFace) { Bind<&Self::_icon, &Self::_qualityFlag, &Self::_level, &Self::_lock, &Self::_newMark>(type); }

void CardFace::Show(const path::Goods& goods, int32_t level) {
  Show(IconBundleManager::Get(goods), goods.quality, level);
}

void CardFace::Show(TexturePtr picture, int32_t quality, int32_t level) {
  const bool isLocked = level < 1;
  // Raises 0 and less to 1, the lowest number used in the sprite names.
  quality = std::max(1, quality);
  GetObject().Get<SpriteWidget>()->SetSprite(Format("quality_{0}_s", isLocked ? 1 : quality));
  _icon->SetTexture(std::move(picture));
  _icon->shader = isLocked ? "QRB/Gray" : "Unlit/Transparent Colored";
  _lock->SetActive(isLocked);
  _newMark->SetActive(false);
  _qualityFlag->GetObject().SetActive(!isLocked);
  _qualityFlag->SetSprite(Format("flag_quality_{0}", quality));
  _level->SetText(std::to_string(level));
}

void CardFace::MarkNew() {
  _qualityFlag->GetObject().SetActive(false);
  _newMark->SetActive(true);
}

void ShowQualityName(Label& label, const path::Goods& goods) {
  label.SetText(goods.name);
  label.SetColor(UIManager::GetQualityColorRGB(goods.quality));
}

std::string toRoman(int32_t num) {
  static constexpr std::pair<int32_t, const char*> NUMERALS[] = {
      {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
      {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
  std::string roman;
  // Limits the loop below: 12345 becomes 2345. A negative number stays negative, matches no
  // numeral and gives an empty text.
  num %= 10'000;
  for (const auto& [value, letters] : NUMERALS) {
    // The pairs such as 900 stand in the falling table, so taking the largest is enough: 1994
    // gives M, CM, XC, IV.
    for (; num >= value; num -= value) roman += letters;
  }
  return roman;
}

}  // namespace kx
