/*
 * Lists the point cards with the number held, and lets the player use one or buy one. The server's
 * answers drive the display: `Start` draws the cards without a stock, listens for
 * `CheckPolicyItemRep` and asks for the stock, and `OnRecvPolicyInfo` redraws cards and points.
 * Using and buying send the same kind of request, so their answer refreshes the popup in the same
 * way.
 */
#include "tech/policies/PanelPolicyCardUse.hpp"

#include "analytics/Monitor.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/store.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/VipBonus.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/goods/PanelPart_Good.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using ls::protocol::policy::CheckPolicyItemRep;
using ls::protocol::policy::CheckPolicyItemReq;

// The button's row serves as the index in `POINT_CARDS`, so the slots must stand in the order of
// that array.
int32_t CardOfButton(const Ref<Object>& button) { return Good::POINT_CARDS.at(RowOf(button).value()); }

}  // namespace

COMPONENT(PanelPolicyCardUse) {
  Bind<&Self::_item, &Self::_vipBonus, &Self::_sliderOwnCard, &Self::_lblOwnCard, &Self::OnClickPurchaseBtn,
       &Self::OnClickUseBtn, &Self::OnClickCloseBtn>(type);
}

void PanelPolicyCardUse::Open() { OpenPopup<PanelPolicyCardUse>({.isDimming = false}); }

void PanelPolicyCardUse::Start() {
  ShowCards(nullptr);
  _sliderOwnCard->SetValue(0);
  _lblOwnCard->SetText("0 / 0");
  SocketWorker::AddProtListener<CheckPolicyItemRep>(this, &Self::OnRecvPolicyInfo);
  OnTopAgain.Add(this, &Self::RequestStock);  // cards from the store go before diamonds
  RequestStock();
}

void PanelPolicyCardUse::RequestStock() {
  // Names no card, unlike `TryRequest`. A failure takes the buttons away, as the counts can't be
  // relied on.
  Request<CheckPolicyItemReq, CheckPolicyItemRep>(this, {.diamond = false}).Else([this](int32_t) {
    ShowCards(nullptr);
  });
}

void PanelPolicyCardUse::OnRecvPolicyInfo(const Stock& stock) {
  ShowCards(&stock);
  ShowPoints(stock);
}

/// Without buttons while the stock isn't known.
void PanelPolicyCardUse::ShowCards(const Stock* stock) {
  FillRows(_item->Parent(), _item, Good::POINT_CARDS, [&](const Ref<Object>& slot, int32_t goodsId) {
    const path::Goods* card = GoodsManager::GetTGoods().Get(goodsId);
    // A card without a goods row is hidden but keeps its slot, so that the rows after it still
    // match `POINT_CARDS`.
    slot->SetActive(card != nullptr);
    if (!card) return Log::Error("Cannot find goods config {}", goodsId);
    const int32_t* held = stock ? stock->goodsMap.Find(goodsId) : nullptr;
    const int32_t count = held ? *held : 0;
    slot->Below<PanelPart_Good>()->SetData(*card, 1, false);
    slot->FindDeep("lblName")->Get<Label>()->SetText(UIManager::GetQualityColor(card->quality) + card->name.Get() +
                                                     "[-]");
    slot->FindDeep("lblDesc")->Get<Label>()->SetText(card->explain);
    slot->FindDeep("lblNum")->Get<Label>()->SetText(std::to_string(count));
    // At most one of the two buttons shows: a known count of 0 offers the purchase, 1 or more the
    // use. Without a stock the count is 0 and neither appears.
    slot->FindDeep("purchase")->SetActive(stock && count < 1);
    slot->FindDeep("use")->SetActive(count >= 1);
  });
}

void PanelPolicyCardUse::ShowPoints(const Stock& stock) {
  // The bonus isn't added to the maximum here; above 0 it only changes the colour of that number
  // and goes to `_vipBonus`.
  const int32_t bonus = GameLobbyManager::IsHideVip() ? 0 : VipPrivileges().policyPlusNum;
  // Points above the maximum get a colour of their own: 12 of 10 without a bonus reads
  // "[00ccff]12[-] / 10".
  const std::string points = Format(stock.policyNum > stock.maxPolicyNum ? "[00ccff]{0}[-]" : "{0}", stock.policyNum);
  _lblOwnCard->SetText(Format(bonus > 0 ? "{0} / [66CC00]{1}[-]" : "{0} / {1}", points, stock.maxPolicyNum));
  _sliderOwnCard->SetValue(ShareOf(stock.policyNum, stock.maxPolicyNum));
  _vipBonus->Show(bonus);
}

void PanelPolicyCardUse::TryRequest(Deal deal, bool isBought) {
  Request<CheckPolicyItemReq, CheckPolicyItemRep>(this, {.diamond = isBought, .goodsId = deal.goodsId})
      .Then([deal](const Stock&) {
        // A bought card counts as used at once, so a purchase reports both. `OnClickUseBtn` leaves
        // the price at 0, which skips the first report.
        if (deal.price > 0) Monitor::Purchase(deal.goodsId, 1, deal.price);
        Monitor::Use(deal.goodsId, 1);
      })
      .Else([this](int32_t) { RequestStock(); });
}

void PanelPolicyCardUse::OnClickPurchaseBtn(Ref<Object> button) {
  const int32_t goodsId = CardOfButton(button);
  const auto* ware = ResourceLoader::ConfigSets().GetConfig<path::TLobbyShop>().Get(goodsId);
  if (!ware) return Log::Error("Can't find goods config in LobbyShop {}", goodsId);
  const Deal deal{goodsId, ware->originalPrice};
  // The callback holds a copy of the deal, so the price reported later is the one shown in the
  // box.
  UIManager::ShowDiamondCostBox(Localization::Get("PanelPolicyCardUse_PurchaseDoubleConfirm"), deal.price,
                                {this, [this, deal] { TryRequest(deal, true); }});
}

void PanelPolicyCardUse::OnClickUseBtn(Ref<Object> button) { TryRequest({CardOfButton(button)}, false); }

void PanelPolicyCardUse::OnClickCloseBtn() { ClosePopup(this); }

}  // namespace kx
