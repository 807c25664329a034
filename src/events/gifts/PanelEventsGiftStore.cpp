/*
 * Shows gift bags page by page and sells them. Start requests the products, and their arrival
 * leads through OnPayFinished and RefreshPanel to UpdatePanel, which fills the pages. A successful
 * payment shows the goods and then requests the products again, so the same path brings the list
 * up to date. Init must have set the list before a refresh, because the bags in it tell which
 * group to look up.
 */
#include "events/gifts/PanelEventsGiftStore.hpp"

#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "events/gifts/GiftBagPage.hpp"
#include "lobby/PanelGameLobby.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/gifts/PanelGiftStoreItemDetail.hpp"
#include "store/gifts/gift_bags.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelEventsGiftStore) {
  Bind<&Self::_scrollView, &Self::_lbl_tip_noProduct, &Self::OnBtnItem, &Self::OnBtnBuyGoods>(type);
}

void PanelEventsGiftStore::OpenSingle(const LobbyGiftInfos& giftinfos, const GemItemBean& item,
                                      Callback<> onGemNumChanged) {
  const auto window = OpenPopup("panelEventsGiftPopup", false);
  const auto store = window->Below<PanelEventsGiftStore>();
  store->Init(giftinfos, {item}, std::move(onGemNumChanged), true);
  // The close button is tied up here and not in the component's bindings, as it belongs to the
  // popup; as a page of the events window the store gets no such handler.
  GameUtils::AddClick(window, "Close", store.Get(), &Self::OnBtnClose);
}

void PanelEventsGiftStore::Init(const LobbyGiftInfos& giftinfos, std::vector<GemItemBean> gemItemList,
                                Callback<> OnGemNumChanged, bool singleDetail) {
  _giftInfos = giftinfos;
  _gemItemList = std::move(gemItemList);
  _OnGemNumChanged = std::move(OnGemNumChanged);
  _singleDetail = singleDetail;
}

void PanelEventsGiftStore::SetCloseTabFunc(Callback<const std::string&> func, std::string tabName) {
  _OnCloseTabeFunc = std::move(func);
  _tabName = std::move(tabName);
}

int64_t PanelEventsGiftStore::GetTimeLeftByConf(const std::string& timeStr) {
  Date end(ParseDate(timeStr));
  // An end of 12:30 counts through 12:30:59, so at 12:30:00 there are 59 seconds left. The
  // division drops fractions, so the result turns negative one full second after the end.
  end.second = 59;
  return (end.Ticks() - FromUnixMilliseconds(GameLobbyManager::ServerTime())) / TICKS_PER_SECOND;
}

/// Until they have come, nothing is sold: most bags are for sale only once.
void PanelEventsGiftStore::RequestProdutcs() {
  _scrollView->GetObject().SetActive(false);
  if (_panelGiftStoreItemDetail) _panelGiftStoreItemDetail->StopSale();
  PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished});
}

// Product lists and payments both report here, and the code tells them apart. A refused order also
// requests the products again, while other errors are just shown.
void PanelEventsGiftStore::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code == PayCode::Products) return RefreshPanel();
  if (ea.code != PayCode::Success) {
    ea.ShowError();
    if (ea.IsOrderRefused()) RequestProdutcs();
    return;
  }
  _OnGemNumChanged();  // the store behind drops it at once
  // The new request waits for the callback of the result window, so the pages stay as they are
  // until then.
  PanelGoodsResultShow::ShowSinglePageGetGoods(ContentsOf(*GiftBagOf(ea.item)), {this, &Self::RequestProdutcs});
}

void PanelEventsGiftStore::RefreshPanel() {
  if (_gemItemList.empty()) return;
  if (_singleDetail) {
    const auto fresh = PayManager::MapGemItemBean().find(_gemItemList.front().itemId);
    // If the item is no longer on offer, the former copy stays, so the window still has a page to
    // show.
    if (fresh != PayManager::MapGemItemBean().end()) _gemItemList = {fresh->second};
    _OnGemNumChanged();
    return UpdatePanel();
  }
  const auto groups = GetGiftBagProtoMap(_giftInfos);
  // The first of the old bags names the group, so _gemItemList may be replaced only after this
  // lookup.
  const auto group = groups.find(GiftBagOf(_gemItemList.front())->type);
  if (group == groups.end()) {
    // The detail window is closed first, since the callback that follows closes the tab this store
    // belongs to.
    ClosePopup(_panelGiftStoreItemDetail);
    return _OnCloseTabeFunc(_tabName);
  }
  _gemItemList = group->second;
  UpdatePanel();
}

void PanelEventsGiftStore::UpdatePanel() {
  _lbl_tip_noProduct->SetActive(!PayManager::IsReady());
  _scrollView->GetObject().SetActive(true);
  // The page gets its item by index from the member list at the time it is filled, so the list
  // must be replaced before the scroll view is set up.
  const auto fill = [this](Ref<Object> page, int index) {
    const GemItemBean& item = _gemItemList.at(static_cast<size_t>(index));
    page->Get<GiftBagPage>()->Show(item, *GiftBagOf(item), _giftInfos.Find(item.productId));
  };
  _scrollView->Init({}, {}, static_cast<int>(_gemItemList.size()), 1, fill, 0);

  if (!_panelGiftStoreItemDetail) return;
  // The list may have been replaced since the detail window opened, so its bag is found again by
  // id. If it is gone the window closes; otherwise Init gives it the fresh item after the StopSale
  // of the request.
  const auto detailed = std::ranges::find(_gemItemList, _detailedItem, &GemItemBean::itemId);
  if (detailed == _gemItemList.end()) return ClosePopup(_panelGiftStoreItemDetail);
  _panelGiftStoreItemDetail->Init(*detailed, {this, &Self::Buy});
}

void PanelEventsGiftStore::OnBtnItem(Ref<Object> page) {
  const GemItemBean& item = page->Above<GiftBagPage>()->Item();
  _detailedItem = item.itemId;
  _panelGiftStoreItemDetail = OpenPopup<PanelGiftStoreItemDetail>();
  _panelGiftStoreItemDetail->Init(item, {this, &Self::Buy});
}

void PanelEventsGiftStore::OnBtnBuyGoods(Ref<Object> button) { Buy(button->Above<GiftBagPage>()->Item()); }

void PanelEventsGiftStore::Buy(const GemItemBean& item) {
  PayManager::Instance()->Pay(item, 1, {this, &Self::OnPayFinished});
}

void PanelEventsGiftStore::OnBtnClose() {
  PanelGameLobby::UpdateRoleInfo();
  ClosePopup(this);
}

}  // namespace kx
