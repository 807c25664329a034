#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Shows what the player has for hiring officers. It is the piece `OfficerPurse`, and follows the currencies by itself.
class OfficerPurse : public Component {
  COMPONENT_CLASS(OfficerPurse);

 public:
  /// Only the last kind of goods is shown.
  void UpdateGold(const Map<int32_t, int32_t>& haveGoodsMap);
  /// Shows the icon of goods; nothing for unknown ones.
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
