// The right of the page of buildings: the chosen centre's build queues, its waiting queue, and the purchase of that.

#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "city/CommonInfoManager.hpp"
#include "city/affairs/buildings/AffarisBuildQueueItem.hpp"
#include "city/affairs/buildings/AffarisBuildWaitItem.hpp"
#include "city/affairs/buildings/PanelInternalAffarisBuild.hpp"
#include "protocol/ls/quick.hpp"
#include "resources/Localization.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {
namespace {

/// Why nothing can be built at a centre; empty where it can.
std::string WhyBlocked(const build_lists::CurrBuildInfo& centre) {
  // The current work is looked at before ruin, so a ruined centre that is being converted is
  // explained by the conversion. The cases are the same as in build_lists::IsBlocked and should
  // change together with it.
  switch (centre.currState.type) {
    case MapObjState::Destroying:
      return Localization::Get("BuildQueue_status_4");
    case MapObjState::RebuildingToCity:
    case MapObjState::RebuildingToDistrict:
      return Localization::Get("BuildQueue_status_5");
    case MapObjState::Pacifying:
      return Localization::Get("BuildQueue_status_7");
    default:
      return MapObjState::Has(centre.state, MapObjState::RUIN) ? Localization::Get("BuildQueue_status_8") : "";
  }
}

// Takes the first gem product whose icon is marked as the queue's. It is looked up afresh at each
// use, so callers must cope with there being none.
std::optional<GemItemBean> FindWaitProduct() {
  for (const GemItemBean& item : PayManager::GetGemItemsByType(ProductType::Gem)) {
    if (CommonInfoManager::GetIsQueueShopItem(item.icon)) return item;
  }
  return {};
}

std::string WaitTitle(const char* key, int64_t free, int32_t places) {
  return Format(Localization::Get(key), Format("{0}/{1}", free, places));
}

// Parts of a second are cut off: 61,900 milliseconds count as 61 seconds.
std::string WaitTimeText(int64_t milliseconds) {
  return Utility::SecondsToTimeLeftString(static_cast<double>(milliseconds / 1000));
}

}  // namespace

// Needs _rightData, and _curSelectCenterBuildingId of the same reply; OnBuildingListRes sets both
// before calling it.
void PanelInternalAffarisBuild::FreshQueues() {
  const auto& centre = _curSelectCenterBuildingId;
  const std::vector<CurrBuildInfo> works = build_lists::ListWorks(*_rightData);
  const std::string obstacle = centre ? WhyBlocked(*centre) : "";
  // Running work goes before the obstacle, and the obstacle before a free place. A centre that is
  // being pacified is itself among the works, so it can fill the first place while the second
  // tells why nothing else can start.
  const auto show = [&](AffarisBuildQueueItem& queue, size_t place) {
    if (place < works.size()) return queue.ShowWork(works[place]);
    if (!obstacle.empty()) return queue.ShowBlocked(obstacle);
    queue.ShowFree(!IsGangCentre());
  };
  const int32_t count = centre ? CommonInfoManager::GetCurBattleHaveQueueNum(centre->weapType) : 0;
  show(*_leftQueueItem, 0);
  // A centre with a single queue shows its second place as unused instead of free or blocked.
  count == 1 ? _rightQueueItem->ShowUnused() : show(*_rightQueueItem, 1);
  // There can be more works than queues: 2 queues and 3 works would give -1, which is shown as 0.
  const int64_t idle = std::max<int64_t>(0, count - std::ssize(works));
  _queueTitle->SetText(Format(Localization::Get("CanBuildNum"), Format("[ffffff]{0}/{1}[-]", idle, count)));
}

void PanelInternalAffarisBuild::OnQuickProgressDiamondRes(const SharedRecord& reply) {
  if (static_cast<const ls::protocol::quick::QuickProgressDiamondRes::Data&>(reply).retCode != 0) Reload();
}

// The waiting queue.

void PanelInternalAffarisBuild::FreshWaitQueue() {
  // News of the products can arrive through OnPayFinished before the first reply about buildings.
  if (!_rightData) return;
  // Milliseconds until the queue ends; 0 or less means that it has run out or was never bought.
  const int64_t left = _rightData->queueEndTime - GameLobbyManager::ServerTime();
  const bool wasActive = std::exchange(_hasWaitQueue, left > 0);
  // The box appears only when the queue turns from inactive to active while a purchase is pending.
  // The order of the tests matters: _needShowBuySuc is cleared only at that turn, so a refresh
  // that still finds no queue leaves it set for the next one.
  if (_hasWaitQueue && !wasActive && std::exchange(_needShowBuySuc, false)) ShowBuySuc(left);
  ShowWaitTitle();
  ShowWaitTime();
  ShowWaitPlaces();
}

/// Its waiting queue is the alliance's, and isn't sold here.
bool PanelInternalAffarisBuild::IsGangCentre() const { return _centre && ActorKinds::IsMyGangId(_centre->owner); }

// A negative maximum counts as no places.
int32_t PanelInternalAffarisBuild::WaitPlaces() const { return std::max(0, _rightData->queueMax); }

// Capped by the places, so the free number can't go below 0: with 3 places and 5 waiting, 3 are
// used and 0 are free.
int32_t PanelInternalAffarisBuild::UsedWaitPlaces() const {
  return std::min(WaitPlaces(), static_cast<int32_t>(_rightData->waitQueue.Size()));
}

void PanelInternalAffarisBuild::ShowWaitTitle() {
  const int32_t places = WaitPlaces(), free = places - UsedWaitPlaces();
  if (IsGangCentre()) {
    // While the alliance has no queue the free number is forced to 0, but the total is still
    // shown, followed by the note that it is locked.
    const bool isOpen = _rightData->gangIsHasQueue == 1;
    _waitTitle->SetText(WaitTitle("CanUseWaitingQueueNumGang", isOpen ? free : 0, places) +
                        (isOpen ? "" : Localization::Get("WaitingQueue_Status_Unlock")));
  } else if (_hasWaitQueue) {
    _waitTitle->SetText(WaitTitle("CanUseWaitingQueueNum", free, places));
  } else {
    ShowWaitOffer();
  }
}

void PanelInternalAffarisBuild::ShowWaitTime() {
  const bool isTimed = _hasWaitQueue && !IsGangCentre();
  _waitTimeLabel->GetObject().SetActive(isTimed && !GameLobbyManager::IsCheckServer);
  if (!isTimed) return;
  // At the end of the time the page reloads, so the places and the offer to buy follow the
  // server's answer and not the local clock alone.
  Countdown::Until(_waitTimeLabel, _rightData->queueEndTime, {this, &Self::Reload}, [](int64_t milliseconds) {
    return Format(Localization::Get("WaitingQueue_Status_Time"), WaitTimeText(milliseconds));
  });
}

void PanelInternalAffarisBuild::ShowWaitPlaces() {
  using Place = AffarisBuildWaitItem::UIType;
  const auto used = static_cast<size_t>(UsedWaitPlaces());
  // Entries that still wait keep the places visible after the bought time has ended; otherwise
  // they would vanish behind the offer to buy.
  const bool hasPlaces = _hasWaitQueue || IsGangCentre() || used > 0;
  _buyWaitObj->SetActive(!hasPlaces && FindWaitProduct());

  // Depends on the player's own queue alone, so empty places at an alliance's centre show as
  // OverTime when he has none.
  const Place empty = _hasWaitQueue ? Place::Free : Place::OverTime;
  // Zero rows are asked for when the offer takes the place of the queue.
  const auto rows = MakeRows(_waitItem->Parent(), _waitItem, hasPlaces ? static_cast<size_t>(WaitPlaces()) : 0);
  for (size_t i = 0; i < rows.size(); ++i) {
    rows[i]->Get<AffarisBuildWaitItem>()->SetData(
        i < used ? Place::Common : empty, _centre.value_or(MapObjId()), static_cast<int32_t>(i),
        i < used ? _rightData->waitQueue[i] : ls::protocol::globallist::WaitQueueBean());
  }
  ArrangeRows(_waitItem->Parent());
}

void PanelInternalAffarisBuild::OnDelWait(const ls::protocol::globallist::BuildDelQueueRep::Data& reply) {
  // The reply can arrive after the page was closed or before there is a record to put its queue
  // into.
  if (!IsRunning() || !_rightData) return;
  // The new queue is shown at once with the old stocks; the request at the end then brings the
  // stocks up to date.
  _rightData->waitQueue = reply.waitQueue;
  FreshWaitQueue();
  OrderItems();
  RequestBuildings();  // for the stocks, which have got its price back
}

// Buying it.

void PanelInternalAffarisBuild::RequestProdutcs() {
  // Products and payments report to the same handler, which tells them apart by the code.
  PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished});
}

// Reached only without an active queue, hence the fixed 0 for free places. Without a product the
// title stands alone, and ShowWaitPlaces hides the offer by the same test.
void PanelInternalAffarisBuild::ShowWaitOffer() {
  const std::string title = WaitTitle("CanUseWaitingQueueNum", 0, _rightData->queueMax);
  const auto product = FindWaitProduct();
  if (!product) return _waitTitle->SetText(title);
  const int32_t original = CommonInfoManager::GetQueueYuanjia();
  // The price is rounded first, so 4.99 against an original 5 is no sale, while 4.99 against 10
  // is.
  const bool isOnSale = std::nearbyint(product->price) < original;
  _waitTitle->SetText(title +
                      Localization::Get(isOnSale ? "WaitingQueue_Status_Unlock" : "WaitingQueue_Status_OutTime"));
  _waitShopItemNameLabel->SetText(product->name);
  _saleWaitObj->SetActive(isOnSale);
  const ProductInfo* priced = PayManager::ProductOf(*product);
  _yuanJiaWaitPriceLabel->SetText(Format(Localization::Get("WaitingQueue_BuyOriginalNum"),
                                         Format("{0} {1}", priced ? priced->localCurrencyCode : "", original)));
  _waitPriceLabel->SetText(Format(Localization::Get("WaitingQueue_BuyOnSaleNum"), PayManager::PriceText(*product)));
}

void PanelInternalAffarisBuild::BuyItem() {
  const auto product = FindWaitProduct();
  if (!product) return;
  // Takes the product by value, because the player answers the question after this function has
  // returned.
  const auto buy = [this, product] {
    // Set before paying, so that a failure reported during the call can still clear it in
    // OnPayFinished.
    _needShowBuySuc = true;
    PayManager::Instance()->Pay(*product, 1, {this, &Self::OnPayFinished});
  };
  UIManager::Confirm({.title = Localization::Get("InternalAffairs_BuyQueueTitle"),
                      .text = Localization::Get("InternalAffairs_BuyQueueDesc") + PayManager::OfferNote(*product),
                      .buttons = {Localization::Get("InternalAffairs_BuyQueueBtn1"),
                                  Localization::Get("InternalAffairs_BuyQueueBtn2")}},
                     {this, buy});
}

void PanelInternalAffarisBuild::OnPayFinished(const PayFinishedEventArgs& ea) {
  // New product data can turn a page without an offer into one with it, so the waiting queue is
  // drawn again even if the store isn't ready.
  if (ea.code == PayCode::Products) {
    if (!PayManager::IsReady()) Log::Error("{}", ea.ErrorLine());
    return FreshWaitQueue();
  }
  // The flag stays set on success: payment alone doesn't prove that the queue has arrived, and
  // FreshWaitQueue shows the box once it has.
  if (ea.code == PayCode::Success) return;
  // Cleared even when the page is closed, or a queue gained later in another way would be
  // announced as this purchase.
  _needShowBuySuc = false;
  if (IsRunning()) ea.ShowError();
}

/// The battle's server learns of the purchase when it is asked for the player's currencies.
void PanelInternalAffarisBuild::OnLobbySynPoolRep(const SharedRecord& reply) {
  using namespace lobby::protocol::common;
  const auto& news = static_cast<const LobbySynPoolRep::Data&>(reply);
  if (RemindKey::IsOn(news.remindMap, RemindKey::QueueBought)) GameUtils::SynPlayerGem(false);
}

void PanelInternalAffarisBuild::OnRecvBuyWaitQueue(const SharedRecord&) {
  // Without a purchase pending here, the notice causes no reload.
  if (_needShowBuySuc) Reload();
}

/// A new VIP level is told after it.
void PanelInternalAffarisBuild::ShowBuySuc(int64_t millisecondsLeft) {
  // The answer uses nothing of the page, so it also works after the page has closed.
  UIManager::ShowMessageBox(
      {.title = Localization::Get("WaitingQueue_BuySuccessTitle"),
       .text = Format(Localization::Get("WaitingQueue_BuySuccessDesc"), WaitTimeText(millisecondsLeft)),
       .buttons = {Localization::Get("WaitingQueue_BuySuccessAgree")}},
      {nullptr, [](int) { GameUtils::SynPlayerGem(true); }});
}

}  // namespace kx
