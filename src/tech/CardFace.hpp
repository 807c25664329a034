#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct Goods;
}

/// The picture of a card in the frame of its quality, with its level on a flag. A locked one is grey.
///
///     <CardFace field="_face"/>      _face->Show(goods, state.GetShowLevel());
class CardFace : public Component {
  COMPONENT_CLASS(CardFace);

 public:
  /// Locked below level 1.
  void Show(const path::Goods& goods, int32_t level);
  void Show(TexturePtr picture, int32_t quality, int32_t level);
  /// Says "new" in place of the level, until it is shown again.
  void MarkNew();

 private:
  Ref<TextureWidget> _icon;
  Ref<SpriteWidget> _qualityFlag;
  Ref<Label> _level;
  Ref<Object> _lock, _newMark;
};

/// Writes the name of goods in the colour of their quality.
void ShowQualityName(Label& label, const path::Goods& goods);
/// "I" to "MMMCMXCIX", for the phases of cards; nothing for 0. Only the last four digits count.
std::string toRoman(int32_t num);

}  // namespace kx
