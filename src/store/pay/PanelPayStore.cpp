/*
 * Shows the diamond products as cards and carries a purchase from the tap to the display of its
 * credit. Filling the page takes two replies in turn: the products from the pay manager, whose
 * arrival sends the second request, then the boon data, which the month card and the queues need
 * for their state. A credit or a refused order starts this round again, with the list hidden until
 * both have come. All along, _lastError holds the step reached, and Gone reports it.
 */
#include "store/pay/PanelPayStore.hpp"

#include <algorithm>

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "config/kinds.hpp"
#include "config/store.hpp"
#include "mail/PanelMessages.hpp"
#include "protocol/ls/eventList.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/pay/PayManager.hpp"
#include "store/wallet.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {
namespace {

bool IsOrderPlace(const GemItemBean& item) { return item.itemId == PanelPayStore::EXECUTE_EXTRA_QUEUE_ID; }

// Compares wares, not item ids. The order place is ruled out first, so that it never counts as the
// month card even if the two share a ware.
bool IsMonthCard(const GemItemBean& item, const PanelPayStore::Boons& boons) {
  return !IsOrderPlace(item) && item.waresId.Get() == boons.monthCardItemId.Get();
}

/// Some products bring diamonds and what they are named after.
bool BringsItself(const GemItemBean& item) {
  return IsOrderPlace(item) || CommonInfoManager::GetIsQueueShopItem(item.icon);
}

void MarkBought(StoreOffer& offer) {
  offer.price = Localization::Get("PayStore_Bought");
  offer.canBuy = false;
}

void DescribeMonthCard(StoreOffer& offer, const PanelPayStore::Boons& boons) {
  constexpr int32_t FOR_SALE = 3, DAYS = 30;
  offer.bonus.clear();
  // Any state but 3 closes the sale. For states 1 and 2 the price set here is replaced below by
  // the days left, while canBuy stays false: state 1 with 12 days left shows the 12 days and can't
  // be bought.
  if (boons.monthCardState != FOR_SALE) MarkBought(offer);
  if (GameLobbyManager::IsCheckServer) return;
  offer.diamonds.clear();  // what counts is what comes each day
  offer.highlight = Format(Localization::Get("PayStore_PerDay"), boons.monthCardBoonPerDay,
                           "x" + UtilityTools::CountOf(DAYS, "Unit_Day"));
  if (boons.monthCardState == 1 || boons.monthCardState == 2) {
    offer.price = Format(Localization::Get("PayStore_TimeLeft"),
                         UtilityTools::CountOf(boons.monthCardBoonRemainDays, "Unit_Day"));
  }
}

void DescribeQueue(StoreOffer& offer, const PanelPayStore::Boons& boons) {
  // Both times are in milliseconds. With 90500 left the card shows 90 seconds, and it stays closed
  // through the last fraction of a second, when it shows 0.
  const int64_t left = boons.waitQueueEndTime - GameLobbyManager::ServerTime();
  offer.canBuy = left <= 0;
  if (offer.canBuy) return;
  offer.price = Format(Localization::Get("PayStore_TimeLeft"),
                       Utility::SecondsToTimeLeftString(static_cast<double>(left / 1000), true));
}

}  // namespace

COMPONENT(PanelPayStore) { Bind<&Self::_scrollView, &Self::_lbl_tip_noProduct, &Self::OnBuyGoods>(type); }

StoreOffer PanelPayStore::OfferOf(const GemItemBean& item, const Boons& boons) {
  StoreOffer offer{.name = item.name,
                   .picture = IconBundleManager::Get(IconBundleType::icon_store, item.icon.Get()),
                   .diamonds = std::to_string(item.gem),
                   .price = PayManager::PriceText(item)};
  if (item.isHot) offer.mark = Localization::Get("GameStore_Hot");
  if (item.isDiscount) offer.mark += (item.isHot ? " · " : "") + Localization::Get("GameStore_Discount");
  // With 60 diamonds and 90 in all, the bonus is "+30" and the highlight "+50%". The percentage
  // needs a base, so an item with no diamonds of its own gets none. A first gift replaces the
  // percentage by its own text.
  if (const int32_t bonus = item.Diamonds() - item.gem; bonus != 0) {
    offer.bonus = Format("+{0}", bonus);
    if (item.gem > 0) offer.highlight = Format("+{0:0%}", static_cast<float>(bonus) / static_cast<float>(item.gem));
    if (item.firstGiftGem != 0) offer.highlight = Localization::Get("PayStore_FirstGift");
  }

  // From here on the order counts, as later lines overwrite earlier ones: the name replaces the
  // percentage or first gift text, and the month card then clears the bonus and sets a highlight
  // of its own.
  if (BringsItself(item)) offer.highlight = "+" + item.name.Get();
  if (IsOrderPlace(item) && item.buyCount > 0) MarkBought(offer);
  if (IsMonthCard(item, boons)) DescribeMonthCard(offer, boons);
  if (CommonInfoManager::GetIsQueueShopItem(item.icon)) DescribeQueue(offer, boons);
  return offer;
}

void PanelPayStore::Start() {
  SocketWorker::AddProtListener<lobby::protocol::pay::GetDailyBoonUIRep>(this, &Self::OnGetDailyBoonUIRep);
  RequestProdutcs();
}

void PanelPayStore::Gone() {
  if (!_lastError) return;
  // A step that never finished leaves its text behind, so closing the panel while it still waits
  // for products is reported as a failure with that text as the reason.
  if (_lastError->empty()) return Monitor::ChargeOpenStoreSuccess();
  Log::Error("{}", *_lastError);
  Monitor::ChargeOpenStoreFail(*_lastError);
}

/// Until they have come, nothing is sold: the bonus of a first purchase, for one, is given only once.
void PanelPayStore::RequestProdutcs() {
  _lastError = "Waiting request products...";
  _areProductsKnown = false;
  _scrollView->GetObject().SetActive(false);
  PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished});
}

void PanelPayStore::RefreshPanel() {
  using namespace lobby::protocol::pay;
  _lastError = "Waiting GetDailyBoonUIRep...";
  Request<GetDailyBoonUIReq, GetDailyBoonUIRep>(this, {}, {.isRepeated = true});
}

void PanelPayStore::OnGetDailyBoonUIRep(const Boons& data) {
  _data = data;
  // Boon data may come while the products are being asked for again. It is kept but not drawn,
  // since the cards would show items and prices that are about to change.
  if (_areProductsKnown) UpdatePanel();
}

void PanelPayStore::UpdatePanel() {
  _lastError = "Filling UI data...";
  _scrollView->GetObject().SetActive(true);
  _lbl_tip_noProduct->SetActive(!PayManager::IsReady());
  _gemItemList = PayManager::GetGemItemsByType(ProductType::Gem);
  // The items come in the order of their ids, and the stable sort keeps that order among equal
  // priorities. An item without a row in the table goes to the end.
  std::ranges::stable_sort(_gemItemList, {}, [](const GemItemBean& item) {
    const auto* row = ResourceLoader::ConfigSets().GetConfig<path::TPayPrototype>().Get(item.itemId);
    return row ? row->pri : INT32_MAX;
  });
  // Reads the members when a card is filled, not when the list is set up. The index given to the
  // card is the one that OnBuyGoods looks up in _gemItemList, so the two must stay in step.
  const auto fill = [this](Ref<Object> card, int index) {
    card->Get<StoreCard>()->Show(index, OfferOf(_gemItemList[static_cast<size_t>(index)], _data));
  };
  _scrollView->Init({}, {}, static_cast<int>(_gemItemList.size()), StoreCard::ON_A_PAGE, fill, 0);
  // Only a full page counts as success. With fewer items the text set above remains, and Gone
  // reports it.
  if (_gemItemList.size() >= StoreCard::ON_A_PAGE) _lastError = "";
}

void PanelPayStore::OnBuyGoods(Ref<Object> button) {
  // Taken before paying because ShowCredit sets a total instead of adding to the balance. With 100
  // before and 60 bought it shows 160, even if the lobby's own update has already arrived.
  _gemsBefore = GameUtils::GemNum();
  PayManager::Instance()->Pay(_gemItemList.at(StoreCard::IndexOf(button)), 1, {this, &Self::OnPayFinished});
}

void PanelPayStore::OnPayFinished(const PayFinishedEventArgs& ea) {
  if (ea.code == PayCode::Success) return ShowCredit(ea.item);
  if (ea.code != PayCode::Products) {
    _lastError = ea.ErrorLine();
    ea.ShowError();
    // A refusal can mean that the offer has changed, so the cards are fetched anew. After other
    // failures they stay as they are.
    if (ea.IsOrderRefused()) RequestProdutcs();
    return;
  }
  _areProductsKnown = true;
  RefreshPanel();
  if (PayManager::IsReady()) return;
  // Has to follow RefreshPanel, which overwrites _lastError. This is the case where products were
  // answered but none is left to sell.
  _lastError = ea.ErrorLine();
  Log::Error("{}", *_lastError);
}

void PanelPayStore::ShowCredit(const GemItemBean& item) {
  Currency::Diamonds().SetBalance(_gemsBefore + item.Diamonds());
  _OnGemNumChanged();
  if (IsMonthCard(item, _data) && !GameLobbyManager::IsCheckServer) {
    const auto showMail = [this](int) {
      RequestProdutcs();
      GameUtils::SynPlayerGem(true);
      PanelMessages::Open()->SelectTab(PanelMessages::Tab::Mail);
    };
    UIManager::ShowMessageBox({.title = Localization::Get("PayStore_Tip_Title"),
                               .text = Localization::Get("PayStore_Tip_MailMonthCard"),
                               .buttons = {Localization::Get("MsgBox_OK")}},
                              {this, showMail});
    // The month card shows no goods page. Its products are asked for again only from the box's
    // callback.
    return;
  }
  const std::string more = BringsItself(item) ? Format(Localization::Get("PayStore_AndMore"), item.name.Get()) : "";
  PanelGoodsResultShow::ShowSinglePageGetGoods({{Good::DIAMONDS, item.Diamonds(), InfoType::Goods, more}},
                                               {this, &Self::RequestProdutcs});
  // Only a battle under way needs word of the additional order place.
  if (IsOrderPlace(item) && !GameLobbyManager::IsCheckServer && GameUtils::IsInBattle()) {
    Tell<ls::protocol::eventList::LogicSycBuyArmyEventReq>({.roleId = PlayerManager::Instance()->MainPlayer()._id});
  }
}

}  // namespace kx
