#pragma once

#include "app/kx.hpp"
#include "store/StoreCard.hpp"
#include "store/pay/PayCode.hpp"

namespace kx {

class UIPageScroll;

/// The store's page of diamonds for money, with the month card and the places in queues.
class PanelPayStore : public Component {
  COMPONENT_CLASS(PanelPayStore);

 public:
  static constexpr int32_t EXECUTE_EXTRA_QUEUE_ID = 9;  ///< the item that is one more place for orders
  using Boons = lobby::protocol::pay::GetDailyBoonUIRep::Data;

  /// The callback follows each purchase.
  void Init(Callback<> OnGemNumChanged) { _OnGemNumChanged = std::move(OnGemNumChanged); }
  static StoreOffer OfferOf(const GemItemBean& item, const Boons& boons);

  void OnBuyGoods(Ref<Object> button);

 private:
  void Start() override;
  void Gone() override;
  void RequestProdutcs();
  void RefreshPanel();
  void OnGetDailyBoonUIRep(const Boons& data);
  void UpdatePanel();
  void OnPayFinished(const PayFinishedEventArgs& ea);
  void ShowCredit(const GemItemBean& item);

  Ref<UIPageScroll> _scrollView;
  Ref<Object> _lbl_tip_noProduct;
  Boons _data;
  bool _areProductsKnown = false;  ///< since they were last asked for
  std::vector<GemItemBean> _gemItemList;
  Callback<> _OnGemNumChanged;
  int64_t _gemsBefore = 0;                ///< the purchase under way
  std::optional<std::string> _lastError;  ///< how far it has come, for analytics; empty: all the way; none: never shown
};

}  // namespace kx
