/*
 * Shows the gift bags on sale as pages of cards and sells them through the pay manager. The
 * lobby's sale times come first, then the manager's products, and then RefreshPanel filters the
 * bags and fills the list. The handlers and OnFillData turn a card's index into an entry of
 * _gemItemList, so that vector and the list on the screen must change together.
 */
#include "store/gifts/PanelGiftStore.hpp"

#include <algorithm>

#include "events/gifts/PanelEventsGiftStore.hpp"
#include "resources/Localization.hpp"
#include "store/StoreCard.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/gifts/gift_bags.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/UIPageScroll.hpp"

namespace kx {

COMPONENT(PanelGiftStore) {
  Bind<&Self::_scrollView, &Self::_lbl_NoGift, &Self::OnBtnItem, &Self::OnBtnBuyGoods>(type);
}

void PanelGiftStore::Start() {
  using namespace lobby::protocol::shop;
  SocketWorker::AddProtListener<LobbyGiftInfoListRep>(this, &Self::RecvGetLobbyGiftInfos);
  Request<LobbyGiftInfoListReq, LobbyGiftInfoListRep>(this, {}, {.isRepeated = true});
}

void PanelGiftStore::RecvGetLobbyGiftInfos(const lobby::protocol::shop::LobbyGiftInfoListRep::Data& data) {
  _giftInfos = LobbyGiftInfo::ById(data.gifts);
  // The first reply alone asks for the products; a later one just replaces _giftInfos, which the
  // next refresh reads.
  if (!std::exchange(_giftIsReady, true)) RequestProdutcs();
}

/// Until they have come, nothing is sold: most bags are for sale only once.
void PanelGiftStore::RequestProdutcs() {
  _scrollView->GetObject().SetActive(false);
  PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished});
}

void PanelGiftStore::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code == PayCode::Products) {
    RefreshPanel();
    if (!PayManager::IsReady()) Log::Error("{}", ea.ErrorLine());
  } else if (ea.code == PayCode::Success) {
    // The products are asked for again through this window's callback, since a raised buyCount may
    // end the sale of the bag.
    PanelGoodsResultShow::ShowSinglePageGetGoods(ContentsOf(*GiftBagOf(ea.item)), {this, &Self::RequestProdutcs});
  } else {
    ea.ShowError();
    // After other failures the cards stay as they are, ready for another try.
    if (ea.IsOrderRefused()) RequestProdutcs();
  }
}

void PanelGiftStore::RefreshPanel() {
  _gemItemList = GetValidGiftBagProto(_giftInfos);
  _lbl_NoGift->SetActive(_gemItemList.empty());
  _scrollView->GetObject().SetActive(true);
  _scrollView->Init(
      {}, {}, static_cast<int>(_gemItemList.size()), StoreCard::ON_A_PAGE,
      [this](Ref<Object> card, int index) { OnFillData(card, index); }, 0);
  // The exchange leaves -1 behind, so an advertised bag, say 12, opens on the first refresh and
  // not again on those that follow a purchase.
  const auto advertised = std::ranges::find(_gemItemList, std::exchange(_gInitID, -1), &GemItemBean::productId);
  if (advertised != _gemItemList.end()) ShowBag(*advertised);
}

void PanelGiftStore::OnFillData(const Ref<Object>& object, int dataIndex) {
  const GemItemBean& item = _gemItemList[static_cast<size_t>(dataIndex)];
  // Never null here, because GetValidGiftBagProto drops items without a row.
  const path::LobbyGiftbag& bag = *GiftBagOf(item);
  const auto card = object->Get<StoreCard>();
  card->Show(dataIndex, {.name = item.name,
                         .picture = IconBundleManager::Get(IconBundleType::icon_store, item.icon.Get()),
                         .diamonds = bag.diamond > 0 ? std::to_string(bag.diamond) : "",
                         .bonus = ContentsOf(bag).size() > 1 ? Localization::Get("GiftStore_AndMore") : "",
                         .highlight = bag.bonus,
                         .note = Format(Localization::Get("GiftStore_SingleLimit"), bag.limitSingleCount),
                         .price = PayManager::PriceText(item)});
  if (const auto end = EndOfSale(bag, _giftInfos)) card->ShowEnd(*end);
}

void PanelGiftStore::OnBtnItem(Ref<Object> card) { ShowBag(_gemItemList.at(StoreCard::IndexOf(card))); }

void PanelGiftStore::ShowBag(const GemItemBean& item) {
  PanelEventsGiftStore::OpenSingle(_giftInfos, item, {this, &Self::RefreshPanel});
}

void PanelGiftStore::OnBtnBuyGoods(Ref<Object> button) {
  PayManager::Instance()->Pay(_gemItemList.at(StoreCard::IndexOf(button)), 1, {this, &Self::OnPayFinished});
}

}  // namespace kx
