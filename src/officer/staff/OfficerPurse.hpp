#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What the player has to hire officers with. It is the piece `OfficerPurse`, and keeps up with the currencies by
/// itself.
class OfficerPurse : public Component {
  COMPONENT_CLASS(OfficerPurse);

 public:
  /// There is room for one kind of goods, the last.
  void UpdateGold(const Map<int32_t, int32_t>& haveGoodsMap);
  /// Shows the sign of goods; nothing when they aren't known.
  static void ShowGoodsIcon(TextureWidget& icon, int32_t goodsId);

 private:
  void Frame() override;
  void OnAddDiamodClick();

  Ref<Label> _diamond, _money, _gold;
  Ref<TextureWidget> _goodsIcon;
  Ref<Object> _goods;
  std::pair<int32_t, int32_t> _shown = {-1, -1};  ///< diamonds and money
};

}  // namespace kx
