/*
 * Fills one row with icon and count for each kind of goods, then hands the rows to `Rise` and
 * destroys the widget once they have risen.
 */
#include "battlefield/overhead/PanelDrop.hpp"

#include "base/format.hpp"
#include "resources/GoodsManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelDrop) {
  Bind<&Self::_go_grid, &Self::_go_item>(type);
  BindOptional<&Self::duration, &Self::interval, &Self::hight, &Self::hightFactor>(type);
}

void PanelDrop::Init(const OrderedMap<int32_t, int32_t>& drops, const Vec3& worldPos) {
  const auto lines = MakeRows(_go_grid, _go_item, drops.Size());
  // Rows and goods are walked in step, so `MakeRows` must give at least as many rows as there are
  // drops.
  for (auto line = lines.begin(); const auto& [id, count] : drops) {
    (*line)->Find("spr_head")->Get<TextureWidget>()->SetTexture(GoodsManager::GetGoodsTexture(id));
    (*line++)->Find("lbl_num")->Get<Label>()->SetText(Format("x{0}", count));
  }
  Rise(lines, worldPos);
}

}  // namespace kx
