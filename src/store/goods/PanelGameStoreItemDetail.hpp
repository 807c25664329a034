#pragma once

#include <variant>

#include "app/Callback.hpp"
#include "store/goods/offers.hpp"

namespace kx {

class GoodsFacts;
class PanelCountInputBox;

/// One ware in detail, and how many of it the player buys. Whoever opens it asks the lobby, and closes it.
class PanelGameStoreItemDetail : public Component {
  COMPONENT_CLASS(PanelGameStoreItemDetail);

 public:
  /// The callback gets the count.
  void Init(Callback<int32_t> callback, const ShopItemBean& item);
  void Init(Callback<int32_t> callback, const ShelfWare& item);

  void OnChange(int32_t number);
  void OnBuy(int32_t count);
  /// Works out anew what he can afford.
  void OnFocus();
  void OnClose();

 private:
  void Frame() override;
  Currency CurrencyOfWare() const;
  int32_t MostFor(int32_t balance) const;

  Ref<StoreCard> _card;
  Ref<GoodsFacts> _facts;
  Ref<PanelCountInputBox> _panelBox;
  Ref<Label> _lbl_balance, _lbl_total;
  std::vector<Ref<SpriteWidget>> _currencies;
  std::variant<ShopItemBean, ShelfWare> _ware;
  Callback<int32_t> _callback;
  int32_t _balance = 0;
  int64_t _saleEnd = 0;  ///< of a line that is sold for a time
};

}  // namespace kx
