/*
 * Shows one gift bag with its picture, price and contents, and hands it to the opener's callback
 * when the buy button is pressed. Init keeps its own copy of the item and UpdatePanel draws from
 * that copy, so a changed buyCount shows only after another Init.
 */
#include "store/gifts/PanelGiftStoreItemDetail.hpp"

#include "app/GameUtils.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "store/gifts/gift_bags.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(PanelGiftStoreItemDetail) {
  Bind<&Self::_lbl_name, &Self::_lbl_desc, &Self::_lbl_gemNum, &Self::_spr_head, &Self::_btn_buy, &Self::_contents,
       &Self::_content, &Self::OnBtnBuy, &Self::OnClose>(type);
}

void PanelGiftStoreItemDetail::Init(const GemItemBean& item, Callback<const GemItemBean&> callback) {
  _item = item;
  _callback = std::move(callback);
  UpdatePanel();
}

void PanelGiftStoreItemDetail::Frame() { _lbl_gemNum->SetText(std::to_string(GameUtils::GemNum())); }

void PanelGiftStoreItemDetail::UpdatePanel() {
  const path::LobbyGiftbag* bag = GiftBagOf(_item);
  _lbl_name->SetText(_item.name);
  _spr_head->SetTexture(IconBundleManager::Get(IconBundleType::icon_store, _item.icon.Get()));
  // With a limit of 1, a buyCount of 0 shows the price and 1 shows the bag as bought. A bag
  // without a row counts as bought too.
  const bool isLeft = bag && _item.buyCount < bag->limitSingleCount;
  _btn_buy->Find("Label")->Get<Label>()->SetText(isLeft ? PayManager::PriceText(_item)
                                                        : Localization::Get("PayStore_Bought"));
  GameUtils::SetButtonState(_btn_buy, isLeft);
  // The name, picture and disabled button are done by now; the rest needs the row.
  if (!bag) return;
  _lbl_desc->SetText(bag->describetion);
  PanelPart_Reward::Fill(_contents, _content, ContentsOf(*bag));
}

void PanelGiftStoreItemDetail::StopSale() { GameUtils::SetButtonState(_btn_buy, false); }

void PanelGiftStoreItemDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
