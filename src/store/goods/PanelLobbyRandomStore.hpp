#pragma once

#include "store/goods/offers.hpp"

namespace kx {

class PanelGameStoreItemDetail;
class UIPageScroll;

/// The store's page of goods that the lobby draws anew every few hours. They get dearer with each unit that the role
/// buys: see config/random_price.hpp.
class PanelLobbyRandomStore : public Component {
  COMPONENT_CLASS(PanelLobbyRandomStore);

 public:
  void OnInfo(Ref<Object> inside);

 private:
  static constexpr int MOST_TRIES = 3;

  void Start() override { RefreshPanel(true); }
  void Gone() override;
  void RefreshPanel(bool isMasked);
  void OnLobbyRandomShopListRep(const lobby::protocol::shop::LobbyRandomShopListRep::Data& reply);
  void ShowWares(const List<lobby::protocol::shop::RandomShopCommodityBean>& commodities);
  void OnTimeOver();
  void CallBack_BuyGoods(const ShelfWare& ware, int32_t num);

  Ref<UIPageScroll> _scrollView;
  Ref<Object> _nothing;
  Ref<Label> _time;
  std::vector<ShelfWare> _wares;
  int _tryRefreshTime = 0;  ///< requests for the list since it came last, or since the last purchase
  Ref<PanelGameStoreItemDetail> _panelGameStoreItemDetail;
};

}  // namespace kx
