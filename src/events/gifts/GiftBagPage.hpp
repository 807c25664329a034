#pragma once

#include "engine/ui.hpp"
#include "store/gifts/LobbyGiftInfo.hpp"
#include "store/pay/IPayChannel.hpp"

namespace kx {

namespace path {
struct LobbyGiftbag;
}

/// One gift bag: what it holds, until when and how often it is sold, and its price.
class GiftBagPage : public Component {
  COMPONENT_CLASS(GiftBagPage);

 public:
  /// `timing` is null for a bag that ends when its row says.
  void Show(const GemItemBean& item, const path::LobbyGiftbag& bag, const LobbyGiftInfo* timing);
  const GemItemBean& Item() const { return _item; }

 private:
  void ShowEndTime(const path::LobbyGiftbag& bag, const LobbyGiftInfo* timing);

  Ref<TextureWidget> _icon;
  Ref<Label> _name, _time, _desc, _timesLeft, _bargain, _endTime, _price;
  Ref<Object> _gifts, _gift, _buy;
  GemItemBean _item;
};

}  // namespace kx
