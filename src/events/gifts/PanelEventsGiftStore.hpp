#pragma once

#include <vector>

#include "store/gifts/LobbyGiftInfo.hpp"
#include "store/pay/IPayChannel.hpp"
#include "ui/lists/UIPageScroll.hpp"

namespace kx {

class PanelGiftStoreItemDetail;

/// Gift bags that are sold for money, one on a page with all that it holds: a group of them as a page of the events
/// window, or a single one as a window over the store.
///
///     PanelEventsGiftStore::OpenSingle(_giftInfos, item, {this, &Self::RefreshPanel});
class PanelEventsGiftStore : public Component {
  COMPONENT_CLASS(PanelEventsGiftStore);

 public:
  static void OpenSingle(const LobbyGiftInfos& giftinfos, const GemItemBean& item, Callback<> onGemNumChanged);
  /// `OnGemNumChanged` follows each refresh of a single bag.
  void Init(const LobbyGiftInfos& giftinfos, std::vector<GemItemBean> gemItemList, Callback<> OnGemNumChanged,
            bool singleDetail);
  /// `func` gets `tabName` when the group has no bag left.
  void SetCloseTabFunc(Callback<const std::string&> func, std::string tabName);

  /// Seconds from now to the end of the minute that a table names; negative when it has passed.
  static int64_t GetTimeLeftByConf(const std::string& timeStr);

 private:
  void Start() override { RequestProdutcs(); }
  void RequestProdutcs();
  void OnPayFinished(const PayFinishedEventArgs& ea);
  void RefreshPanel();
  void UpdatePanel();
  void OnBtnItem(Ref<Object> page);
  void OnBtnBuyGoods(Ref<Object> button);
  void Buy(const GemItemBean& item);
  void OnBtnClose();

  Ref<UIPageScroll> _scrollView;
  Ref<Object> _lbl_tip_noProduct;
  LobbyGiftInfos _giftInfos;
  std::vector<GemItemBean> _gemItemList;
  bool _singleDetail = false;
  Callback<> _OnGemNumChanged;
  std::string _tabName;
  Callback<const std::string&> _OnCloseTabeFunc;
  Ref<PanelGiftStoreItemDetail> _panelGiftStoreItemDetail;
  int32_t _detailedItem = 0;  ///< what that window shows
};

}  // namespace kx
