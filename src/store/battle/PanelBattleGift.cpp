/*
 * Shows a gift pack in a battle, sells it for money or diamonds, and hands out its prizes by
 * level. Init asks for the store's products first and for the pack's state after them; the state
 * arrives through GiftPackStates, whose event leads to UpdatePanel. Buying and collecting change
 * nothing here themselves: they ask for the state again, and the window follows the answer.
 */
#include "store/battle/PanelBattleGift.hpp"

#include "app/GameUtils.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "battlefield/session/once_in_battle.hpp"
#include "events/rewards.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/battle/PanelDailyRewardEntry.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

using namespace ls::protocol::bubble;

/// What a pack that costs money is sold as. None for other packs, and where the store doesn't have it.
std::optional<GemItemBean> ProductOfPack(const path::BattlefieldGiftpackage& pack) {
  std::optional<GemItemBean> product;
  for (const GemItemBean& item : PayManager::GetGemItemsByType(ProductType::Battle_gift)) {
    // A pack with `dollar` 0 gets no product even if an item bears its id. Among several matches
    // the last one counts.
    if (pack.dollar > 0 && item.productId == pack.id) product = item;
  }
  return product;
}

int32_t GetItemIdByGiftId(int32_t giftId) {
  const auto items = PayManager::GetGemItemsByType(ProductType::Battle_gift);
  // Goes by the id alone, without a look at the price, and gives -1 when no item matches.
  const auto found = std::ranges::find(items, giftId, &GemItemBean::productId);
  return found == items.end() ? -1 : found->itemId;
}

}  // namespace

COMPONENT(PanelBattleGift) {
  Bind<&Self::_title, &Self::_content, &Self::_price, &Self::_partBuy, &Self::_diamond, &Self::_payNote,
       &Self::_scrollView, &Self::OnBtnBuy, &Self::OnBtnGet, &Self::OnBtnClose>(type);
}

void PanelBattleGift::Init(int32_t giftId) {
  if (const auto* pack = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldGiftpackage>().Get(giftId))
    _pack = *pack;
  _title->SetText(_pack.name);
  _content->SetText(_pack.content);
  _data.Bind(_scrollView, [this](const Ref<Object>& line, const auto& prize) { OnFillData(line, prize); });
  // Has to be in place before the state is asked for, as the answer reaches this window only
  // through the event.
  GiftPackStates::OfScene().OnChange.Add(this, &Self::OnPackChange);
  PayManager::Instance()->RequestProducts({this, &Self::OnProducts});
}

void PanelBattleGift::OnProducts(const PayFinishedEventArgs& ea) {
  // The state is asked for once the products are there, because UpdatePanel takes the price of a
  // money pack from them. A Success needs no action here, and other codes are shown as errors.
  if (ea.code == PayCode::Products) return RequestGiftPackageRecieveList();
  if (ea.code != PayCode::Success) ea.ShowError();
}

void PanelBattleGift::RequestGiftPackageRecieveList() {
  GiftPackStates::OfScene().RequestGiftPackageRecieveList(_pack.id);
}

void PanelBattleGift::OnPackChange(int32_t giftId) {
  // The states are shared by the scene, so the event also brings packs that this window doesn't
  // show.
  if (giftId == _pack.id) UpdatePanel();
}

void PanelBattleGift::UpdatePanel() {
  const auto product = ProductOfPack(_pack);
  // Find can't give null here: UpdatePanel runs only from the event for this pack, which comes
  // after its state has been stored. OnFillData relies on the same.
  _partBuy->SetActive(!GiftPackStates::OfScene().Find(_pack.id)->bought);
  _diamond->SetActive(_pack.dollar < 1);
  _payNote->SetActive(product.has_value());
  // With `dollar` 0 and `diamond` 300 it reads 300. With `dollar` 5 it is the product's own price
  // text, or nothing if the store has no such product.
  _price->SetText(_pack.dollar < 1 ? std::to_string(_pack.diamond) : product ? PayManager::PriceText(*product) : "");
  // The prizes of a pack are loaded once; later states only redraw the lines, whose buttons depend
  // on them.
  if (!_data.Items().IsEmpty()) return _data.Refresh();
  const auto prizes = PanelDailyRewardEntry::GetBattlefieldGiftpackageInfoList(_pack.id);
  _data.Show({prizes.begin(), prizes.end()});
}

void PanelBattleGift::OnFillData(const Ref<Object>& line, const path::BattlefieldGiftpackageInfo& prize) const {
  const GiftPackStates::State& state = *GiftPackStates::OfScene().Find(_pack.id);
  const bool isReceived = state.recieveList.Contains(prize.level);
  // A prize of level 10 is reached at level 10 or 12, but not at 9. Its button works only if the
  // pack is also bought and the prize not yet collected.
  const bool isReached = PlayerManager::Instance()->MainPlayer()._level >= prize.level;
  line->Find("lbl_level")->Get<Label>()->SetText(fmt::format("Lv.{}:", prize.level));
  FillRows<PanelPart_Reward>(line->Find("grid"), line->Find("grid/item"), ParseRewards(prize.prize),
                             [](PanelPart_Reward& slot, const ShowInfo& info) {
                               slot.Show(info);
                               WriteIn(&slot.GetObject(), "lbl_num", fmt::format("x{}", info.num));
                             });
  const auto button = line->Find("btn_get");
  GameUtils::SetButtonState(button, state.bought && isReached && !isReceived);
  // A collected prize loses the button's background and keeps the text that says so.
  button->Get<SpriteWidget>()->SetEnabled(!isReceived);
  button->Below<Label>()->SetText(Localization::Get(isReceived ? "PanelBattleGift_HaveGet" : "PanelBattleGift_Get"));
}

void PanelBattleGift::OnBtnBuy() {
  const auto product = ProductOfPack(_pack);
  if (!product) {
    return UIManager::ShowDiamondCostBox(Localization::Get("PanelBattleGift_BuyTip"), _pack.diamond,
                                         {this, &Self::BuyWithDiamonds});
  }
  // The callback has no owner and carries the pack's id by value, since a payment can end after
  // this window has closed; OnPayFinished therefore uses nothing of the window.
  PayManager::Instance()->Pay(
      *product, 1, {nullptr, [giftId = _pack.id](const PayFinishedEventArgs& ea) { OnPayFinished(giftId, ea); }});
}

void PanelBattleGift::OnPayFinished(int32_t giftId, const PayFinishedEventArgs& ea) {
  if (ea.code != PayCode::Success) return ea.ShowError();
  UIManager::ShowErrorMessage(Localization::Get("PanelBattleGift_BuySuccess"), true);
  OnceInBattle([giftId] {
    // The server is told of the purchase before it is asked for the state, so that the answer can
    // already contain it.
    Tell<RefreshGiftReq>({GetItemIdByGiftId(giftId)});
    GiftPackStates::OfScene().RequestGiftPackageRecieveList(giftId);
  });
}

void PanelBattleGift::BuyWithDiamonds() {
  constexpr int32_t WITH_DIAMONDS = 2;
  // Asks for the state after a failure as well: the purchase may have gone through although no
  // good answer came.
  Request<GiftPackageBuyReq, GiftPackageBuyRep>(this, {_pack.id, WITH_DIAMONDS})
      .Then([this](const GiftPackageBuyRep::Data&) { RequestGiftPackageRecieveList(); })
      .Else([this](int32_t) { RequestGiftPackageRecieveList(); });
}

void PanelBattleGift::OnBtnGet(Ref<Object> button) {
  // The tapped button leads to the prize of its line, and the level tells the server which prize
  // of the pack is meant.
  Request<GiftRecieveReq, GiftRecieveRep>(this, {_pack.id, _data.Of(button).level})
      .Then([this](const GiftRecieveRep::Data&) {
        UIManager::ShowErrorMessage(Localization::Get("PanelBattleGift_HaveGetTip"), true);
        RequestGiftPackageRecieveList();
      })
      .Else([this](int32_t) { RequestGiftPackageRecieveList(); });
}

void PanelBattleGift::OnBtnClose() { ClosePopup(this); }

}  // namespace kx
