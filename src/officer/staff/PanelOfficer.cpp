/*
 * Joins the officer table with the list of hired officers and fills a card for each row that is to
 * be listed. The lobby's reply brings the exchange goods, and outside a battle the hired officers
 * too; in a battle these come from a second request. Replies, payments and ended countdowns all
 * lead to UpdateView, which also refills the detail window. Cards wait until the hired officers
 * are known.
 */
#include "officer/staff/PanelOfficer.hpp"

#include "app/GameUtils.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "officer/officer_looks.hpp"
#include "officer/staff/OfficerPurse.hpp"
#include "officer/staff/PanelOfficerDetail.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/PanelGameStore.hpp"
#include "store/gifts/PanelGiftStore.hpp"
#include "store/gifts/gift_bags.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

using lobby::protocol::officer::LobbyOfficerReq;
using ls::protocol::role::LogicOfficerReq;

COMPONENT(PanelOfficer) {
  Bind<&Self::_grid, &Self::_item, &Self::_tex_ad, &Self::_empty, &Self::_purse, &Self::OnItemClick, &Self::OnBtnAd>(
      type);
}

void PanelOfficer::Wake() {
  SocketWorker::AddProtListener<LobbyOfficerRep>(this, &Self::OnLobbyOfficerRep);
  OnTopAgain.Add(this, &Self::RequestLobbyOffice);  // he may have bought what officers are exchanged for
}

void PanelOfficer::Shown() {
  _tex_ad->SetActive(GetShowAdd());
  Request<LobbyOfficerReq, LobbyOfficerRep>(this, {}, {.isRepeated = true});
  if (!GameUtils::IsInBattle()) return;
  // Hidden takes these two off again, so they don't pile up when the panel is shown repeatedly.
  SocketWorker::AddProtListener<LogicOfficerRep>(this, &Self::OnLogicOfficerRep);
  SocketWorker::AddProtListener<LogicSycOfficerRep>(this, &Self::OnLogicSycOfficerRep);
  Request<LogicOfficerReq, LogicOfficerRep>(this, {}, {.isRepeated = true});
}

void PanelOfficer::Start() { PayManager::Instance()->RequestProducts({this, &Self::OnPayFinished}); }

void PanelOfficer::Hidden() {
  // Done without asking whether there is a battle, so the listeners also go if it ended while the
  // panel was open.
  SocketWorker::RemoveProtListener<LogicOfficerRep>(this, &Self::OnLogicOfficerRep);
  SocketWorker::RemoveProtListener<LogicSycOfficerRep>(this, &Self::OnLogicSycOfficerRep);
}

void PanelOfficer::RequestLobbyOffice() {
  Request<LobbyOfficerReq, LobbyOfficerRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelOfficer::OnLobbyOfficerRep(const LobbyOfficerRep::Data& reply) {
  _goods = reply.havaGoodsMap.Copy();
  // In a battle the lobby's list is ignored, or a late reply would replace the one from the
  // battle's server.
  if (!GameUtils::IsInBattle()) _owned = reply.officerList;
  UpdateView();
}

void PanelOfficer::OnLogicOfficerRep(const LogicOfficerRep::Data& reply) {
  _owned = reply.officerList;
  UpdateView();
}

void PanelOfficer::OnLogicSycOfficerRep(const LogicSycOfficerRep::Data&) {
  // The notice's own content isn't used; it only prompts a request for the whole list.
  Request<LogicOfficerReq, LogicOfficerRep>(this, {}, {.isMasked = false, .isRepeated = true});
}

void PanelOfficer::OnPayFinished(const PayFinishedEventArgs& ea) {
  // Products counts as well as Success, because the cards take their price texts from PayManager.
  if (ea.code == PayCode::Success || ea.code == PayCode::Products) UpdateView();
}

void PanelOfficer::UpdateView() {
  _purse->UpdateGold(_goods);
  _tex_ad->SetActive(GetShowAdd());
  // The purse and the advertisement don't need the hired officers, but everything below does:
  // GetOfficerInfoById reads _owned without a check.
  if (!_owned) return;
  _listed.clear();
  // The order in _listed is the order of the cards, by which OnItemClick finds the row.
  for (const path::OfficerInfoNew& row : ResourceLoader::ConfigSets().GetConfig<path::TOfficerInfoNew>()) {
    if (IsOfficerListed(row, GetOfficerInfoById(row.id).has_value())) _listed.push_back(&row);
  }
  FillRows<PanelOfficerItem>(_grid, _item, _listed, [this](PanelOfficerItem& card, const path::OfficerInfoNew* row) {
    // In the next frame, since the time may be over already while the cards are being filled.
    card.Show(*row, GetOfficerInfoById(row->id).has_value(), {this, [this] { CallLater(&Self::UpdateView, 0); }});
  });
  _empty->SetActive(_listed.empty());
  if (_officerDetail) FillDetail();
}

// May be called only once _owned is set. The result is a copy, so it outlives a replaced list.
std::optional<OfficerInfo> PanelOfficer::GetOfficerInfoById(int32_t id) const {
  const auto found = std::ranges::find(*_owned, id, &OfficerInfo::id);
  return found == _owned->end() ? std::nullopt : std::optional(*found);
}

void PanelOfficer::OnItemClick(Ref<Object> card) {
  // Keeps the table row rather than the index, so the window stays with its officer when _listed
  // is rebuilt.
  _detailed = _listed[RowOf(card).value()];
  _officerDetail = OpenPopup<PanelOfficerDetail>();
  FillDetail();
}

void PanelOfficer::FillDetail() {
  // The callback asks the lobby again, and the reply comes back here through UpdateView with the
  // new goods.
  _officerDetail->InitData(_goods, OfferOfOfficer(*_detailed).product, *_detailed, GetOfficerInfoById(_detailed->id),
                           {this, &Self::RequestLobbyOffice});
}

bool PanelOfficer::GetShowAdd() {
  const auto info = PlayerManager::GetOfficerAddInfo();
  const auto product = info ? GetGemItemBeanByLobbyGiftbagId(info->_id) : std::nullopt;
  const path::LobbyGiftbag* bag = product ? GiftBagOf(*product) : nullptr;
  // A bag implies a product, so the product can be read here. With a limit of 1, the advertisement
  // shows at 0 bought and disappears at 1.
  return bag && GameUtils::IsGiftBagBetweenLimiteTime(*bag) && product->buyCount < bag->limitSingleCount;
}

void PanelOfficer::OnBtnAd() {
  // Set before the store opens. Without an offer the id stays as it was, and the store opens all
  // the same.
  if (const auto info = PlayerManager::GetOfficerAddInfo()) PanelGiftStore::_gInitID = info->_id;
  UIManager::ShowPayStore(StoreTab::panelGiftStore, false);
}

COMPONENT(PanelOfficerItem) {
  Bind<&Self::_img, &Self::_goodsIcon, &Self::_name, &Self::_title, &Self::_usdPrice, &Self::_origPrice,
       &Self::_diamondPrice, &Self::_goldPrice, &Self::_goodsPrice, &Self::_timeLeft, &Self::_timeCaption,
       &Self::_price, &Self::_purchased, &Self::_or, &Self::_former, &Self::_time>(type);
}

void PanelOfficerItem::Show(const path::OfficerInfoNew& row, bool isOwned, const Callback<>& onChange) {
  _img->SetTexture(OfficerPortrait(row));
  _name->SetText(row.name);
  _title->SetText(row.title);
  _title->SetColor(Style::GetColor(isOwned ? "brass-light" : "text-dim"));
  _price->SetActive(!isOwned);
  _purchased->SetActive(isOwned);
  // Hidden first, since a hired officer returns early and BeginCountDown shows it only when time
  // is left.
  _time->SetActive(false);
  if (isOwned) return;
  ShowPrice(row);
  BeginCountDown(row, onChange);
}

// Shows one price in currency, which is money before diamonds before gold, and beside it the one in goods.
void PanelOfficerItem::ShowPrice(const path::OfficerInfoNew& row) {
  // Switches the label's parent, so that whatever stands there beside the number goes with it, and
  // passes the condition on for the sum of prices below.
  const auto show = [](Label& label, bool isShown, const std::string& text) {
    label.GetObject().Parent()->SetActive(isShown);
    label.SetText(text);
    return isShown;
  };
  const auto [product, former] = OfferOfOfficer(row);
  // A currency that isn't used must be negative, not 0, to let the next one through. With dollar
  // -1, diamond 50 and gold 200, only the 50 diamonds show; with dollar and diamond both -1, the
  // 200 gold do. With dollar 0, none of the three shows. Each show call has to run, even after a
  // price was found, to hide the others.
  bool hasPrice = show(*_usdPrice, row.dollar > 0, product ? PayManager::PriceText(*product) : "");
  hasPrice |= show(*_diamondPrice, row.diamond >= 1 && row.dollar < 0, ToText(row.diamond));
  hasPrice |= show(*_goldPrice, row.gold >= 1 && row.diamond < 0 && row.dollar < 0, ToText(row.gold));
  const bool takesGoods = row.exchangeGoodsId >= 1 && row.exchangeGoodsNum >= 1;
  if (show(*_goodsPrice, takesGoods, ToText(row.exchangeGoodsNum)))
    OfficerPurse::ShowGoodsIcon(*_goodsIcon, row.exchangeGoodsId);
  // Stands between two prices, so it needs both.
  _or->SetActive(hasPrice && takesGoods);
  // The offer may have no former product, or PayManager may not know it; the old price is hidden
  // in either case.
  const ProductInfo* formerPrice = former ? PayManager::ProductOf(*former) : nullptr;
  _former->SetActive(formerPrice);
  if (formerPrice) _origPrice->SetText(formerPrice->localPrice);
}

// Counts down to the end of the discount if there is one, otherwise to the end of the sale.
void PanelOfficerItem::BeginCountDown(const path::OfficerInfoNew& row, const Callback<>& onChange) {
  // With 5000 ms of discount and 90000 ms of sale left, it counts down the 5000. The callback then
  // has the cards filled again, and the next countdown runs to the end of the sale.
  const int64_t discount = GetDiscountLeftTime(row), left = discount > 0 ? discount : GetEndLeftTime(row);
  // Without a running limit the time stays hidden, and onChange is never called.
  if (left <= 0) return;
  _time->SetActive(true);
  _timeCaption->SetKey(discount > 0 ? "OFFICER_DISCOUNT_ENDS" : "OFFICER_SALE_ENDS");
  // Takes a moment in server time, not a duration. The text is in whole seconds, rounded down:
  // 5999 ms show as 5.
  Countdown::Until(_timeLeft, GameLobbyManager::ServerTime() + left, onChange,
                   [](int64_t milliseconds) { return UtilityTools::SetTimeText(milliseconds / 1000); });
}

}  // namespace kx
