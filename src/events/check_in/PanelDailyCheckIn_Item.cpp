/*
 * Fills one tile of the check-in page. InitItem sets what stays fixed for a day, its goods, number
 * and VIP bonus, and UpdateItem sets what changes with the check-in state. OnClick reads the state
 * that UpdateItem stored last; until then it is CannotSign, so a tap shows the goods.
 */
#include "events/check_in/PanelDailyCheckIn_Item.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/PanelGoodsTip.hpp"

namespace kx {
namespace {

std::string TimesAsMuch(int32_t rate) {
  // The spellings are part of the localization keys, so a rate of 4 looks up
  // "PanelDailyCheckIn_XFore". Rates outside 1 to 10 have no key and appear as plain digits.
  constexpr const char* NAMES[] = {"One", "Two", "Three", "Fore", "Five", "Six", "Seven", "Eight", "Nine", "Ten"};
  if (rate < 1 || rate > std::ssize(NAMES)) return std::to_string(rate);
  return Localization::Get(std::string("PanelDailyCheckIn_X") + NAMES[rate - 1]);
}

}  // namespace

COMPONENT(PanelDailyCheckIn_Item) {
  Bind<&Self::_goods, &Self::_lblDay, &Self::_lblVip, &Self::_objCover, &Self::_go_effect, &Self::OnClick>(type);
}

void PanelDailyCheckIn_Item::InitItem(const path::DailySign& info, Callback<> callBack) {
  _callBack = std::move(callBack);
  _goodsId = info.goodsId;
  if (const auto* goods = GoodsManager::GetGoods(info.goodsId)) _goods->SetData(*goods, info.goodsNum, false);
  _lblDay->SetText(std::to_string(info.id));
  // The label's parent is switched, so the whole badge goes with the text.
  _lblVip->GetObject().Parent()->SetActive(info.vipRate >= 1 && !GameLobbyManager::IsHideVip());
  _lblVip->SetText(fmt::format("[ffffcc]{}{} [-][F1C21E]{}[-]", Localization::Get("FLAG_V"), info.vipLevel,
                               TimesAsMuch(info.vipRate)));
}

void PanelDailyCheckIn_Item::UpdateItem(DailySignState state) {
  _state = state;
  _objCover->SetActive(state == Signed);
  _go_effect->SetActive(state == CanSign);
  GetObject().Get<SpriteWidget>()->SetSprite(state == CanSign ? "bg_gold2" : "bg_gery");
}

void PanelDailyCheckIn_Item::OnClick() {
  if (_state == CanSign) return _callBack();
  if (const auto* goods = GoodsManager::GetGoods(_goodsId))
    PanelGoodsTip::ShowPanel(*goods, GetObject().WorldPosition());
}

}  // namespace kx
