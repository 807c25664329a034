/*
 * Keeps the lobby's lines for sale and the windows opened on them; a refresh closes those windows
 * and fetches the lines anew.
 */
#pragma once

#include "store/goods/offers.hpp"

namespace kx {

class PanelGameStoreBuyBox;
class PanelGameStoreItemDetail;
class UIPageScroll;

/// The store's page of goods for diamonds and gold.
class PanelGoodsStore : public Component {
  COMPONENT_CLASS(PanelGoodsStore);

 public:
  void OnBuyGoods(Ref<Object> button);
  void OnInfo(Ref<Object> card);

 private:
  void Start() override;
  void BeginNextDay();
  void Gone() override;
  void RefreshPanel(bool isMasked);
  void OnLobbyShopListRep(const lobby::protocol::shop::LobbyShopListRep::Data& reply);
  void CallBack_BuyGoods(const ShopItemBean& line, int32_t num);

  Ref<UIPageScroll> _scrollView;
  Ref<Object> _nothing;
  // Sorted by pri; the index of a card is a place in here.
  std::vector<ShopItemBean> _lines;
  Ref<PanelGameStoreItemDetail> _panelGameStoreItemDetail;
  // Opened by OnBuyGoods, while OnInfo opens the other one.
  Ref<PanelGameStoreBuyBox> _buyBox;
};

}  // namespace kx
