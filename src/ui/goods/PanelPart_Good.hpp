#pragma once

#include "engine/ui.hpp"
#include "ui/lists/PanelItem.hpp"

namespace kx {

namespace path {
struct Goods;
}

/// Shows goods as they look everywhere: their icon in a frame that tells the quality, their number and name. The piece
/// `Goods` has all of it; whatever a template leaves out stays away.
///
///     <Goods field="_reward"/>      _reward->SetData(*goods, 5, true);
class PanelPart_Good : public PanelItem {
  COMPONENT_CLASS(PanelPart_Good);

 public:
  /// With less than one there is nothing to see. With `needShowTip` a tap tells more about them.
  void SetData(const path::Goods& good, int num, bool needShowTip);
  using PanelItem::SetData;
  /// The experience of a battle counts for more on some days.
  static int CountOf(const path::Goods& good, int num);
  /// Fills a grid with copies of `item` for these goods and their counts, with tips. Unknown goods are left out.
  static void Fill(const Ref<Grid>& grid, const Ref<Object>& item, const Map<int32_t, int32_t>& goods);

 private:
  void ShowIcon(const path::Goods& good);

  Ref<Object> _rootNode;
  Ref<TextureWidget> _icon;
  Ref<SpriteWidget> _border, _bgSprite, _fragmentSprite, _markSprite;
  Ref<Label> _numLabel, _lblName;
  Vec2 _iconSize;  ///< as the template has it
  bool _big = true;
};

}  // namespace kx
