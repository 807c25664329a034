/*
 * Lets the player choose a count and shows the total for it. Typing and the step buttons change
 * the text of the field, which leads to OnChange, where the count is limited and the total
 * written. SetWare only dresses the window and leaves the count alone.
 */
#include "store/boxes/PanelGameStoreBuyBox.hpp"

#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "store/boxes/count_input.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelGameStoreBuyBox) {
  Bind<&Self::_lbl_balance, &Self::_lbl_total, &Self::_input, &Self::_ware, &Self::_none, &Self::_currencies,
       &Self::OnLess, &Self::OnAdd, &Self::OnMax, &Self::OnBuy, &Self::OnClose>(type);
}

void PanelGameStoreBuyBox::Init(Callback<int32_t> callback, int32_t GemNum, int32_t price, int32_t itemCount) {
  _callback = std::move(callback);
  _price = price;
  _itemCount = std::max(itemCount, 0);
  _none->SetActive(_itemCount == 0);
  _lbl_balance->SetText(std::to_string(GemNum));
  _input->onChange.Set(this, &Self::OnChange);
  _input->ClearValidators();
  _input->AddValidator(ValidateCount);
  Write(1);
  // Called directly too, because a field that already holds "1" reports no change and the total
  // would stay old.
  OnChange();
}

void PanelGameStoreBuyBox::SetWare(int32_t goodsId, const std::string& currency) {
  for (const auto& sprite : _currencies) sprite->SetSprite(currency);
  const auto* goods = GoodsManager::GetGoods(goodsId);
  _ware->SetActive(goods != nullptr);
  if (goods) _ware->Get<PanelPart_Good>()->SetData(*goods, 1, false);
}

void PanelGameStoreBuyBox::OnChange() {
  const auto typed = CountIn(*_input);
  if (!typed) return;
  // The upper bound is applied last, so that an _itemCount of 0 wins: a typed 5 becomes 0, which
  // OnBuy refuses.
  const int64_t count = std::min<int64_t>(std::max<int64_t>(*typed, 1), _itemCount);
  Write(count);
  // The count has 64 bits, so 100000 pieces at 50000 give 5000000000 without overflow.
  _lbl_total->SetText(std::to_string(count * _price));
}

void PanelGameStoreBuyBox::OnLess() {
  if (const auto count = CountIn(*_input); count && *count > 1) Write(*count - 1);
}

void PanelGameStoreBuyBox::OnAdd() {
  if (const auto count = CountIn(*_input); count && *count < _itemCount) Write(*count + 1);
}

void PanelGameStoreBuyBox::OnBuy() {
  const auto count = CountIn(*_input);
  if (!count || *count == 0) return;
  _callback(static_cast<int32_t>(*count));
  OnClose();
}

void PanelGameStoreBuyBox::OnClose() { ClosePopup(this); }

}  // namespace kx
