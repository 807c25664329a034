#pragma once

#include "app/kx.hpp"
#include "protocol/lobby/shop.hpp"
#include "store/gifts/LobbyGiftInfo.hpp"
#include "store/pay/PayCode.hpp"

namespace kx {

class UIPageScroll;

/// The store's page of gift bags. Which ones are on sale is told by gift_bags.hpp.
class PanelGiftStore : public Component {
  COMPONENT_CLASS(PanelGiftStore);

 public:
  /// An advert names a bag here before it opens the store, which shows that bag at once if it is on sale.
  static inline auto& _gInitID = PerWorld<int32_t>(-1);

  void OnBtnItem(Ref<Object> card);
  void OnBtnBuyGoods(Ref<Object> button);

 private:
  void Start() override;
  void RecvGetLobbyGiftInfos(const lobby::protocol::shop::LobbyGiftInfoListRep::Data& data);
  void RequestProdutcs();
  void OnPayFinished(const PayFinishedEventArgs& ea);
  void RefreshPanel();
  void OnFillData(const Ref<Object>& card, int dataIndex);
  void ShowBag(const GemItemBean& item);

  Ref<UIPageScroll> _scrollView;
  Ref<Object> _lbl_NoGift;
  LobbyGiftInfos _giftInfos;
  bool _giftIsReady = false;
  std::vector<GemItemBean> _gemItemList;
};

}  // namespace kx
