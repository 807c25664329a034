/*
 * Sells gold for diamonds in steps whose price comes from a table. `_data` holds the lobby's last
 * answer and steers the rest: while it is empty, RefreshUI and OnClickExchange do nothing. A
 * success counts it up here without asking again, and a failure empties it and asks anew.
 */
#include "store/PanelExchangeGold.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "config/store.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/StoreCard.hpp"
#include "store/wallet.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/time/server_day.hpp"

namespace kx {

using namespace lobby::protocol::login;

COMPONENT(PanelExchangeGold) {
  Bind<&Self::_objExchangeRoot, &Self::_objWarningRoot, &Self::_records, &Self::_objRecordTemplate, &Self::_vipHints,
       &Self::_lblExchangedTimes, &Self::_lblCostNum, &Self::_lblGetNum, &Self::_lblWarningTimes,
       &Self::OnClickExchange, &Self::OnClickVip, &Self::OnClickClose>(type);
}

void PanelExchangeGold::Start() {
  for (const auto& hint : _vipHints) hint->SetActive(!GameLobbyManager::IsHideVip());
  OnTopAgain.Add(this, &Self::RequestAllowance);  // a higher VIP level brings more of them
  RequestAllowance();
}

/// Under the mask: an exchange meanwhile would have another price than the answer tells.
void PanelExchangeGold::RequestAllowance() {
  Request<LobbySelectGoldReq, LobbySelectGoldRes>(this, {}, {.isRepeated = true}).Then(&Self::OnRecvExchangeData);
}

void PanelExchangeGold::OnRecvExchangeData(const Allowance& reply) {
  _data = reply;
  RefreshUI();
  CancelCalls(&Self::RequestAllowance);
  // The earlier call is cancelled first, since answers also come after OnTopAgain or a failure,
  // and each would leave a timer of its own. The one that stays asks again when the server's day
  // changes.
  CallLater(&Self::RequestAllowance, SecondsToNextDay());
}

void PanelExchangeGold::RefreshUI() {
  if (!_data) return;
  // `num` counts the exchanges already made. With 3 of 10 made, 7 are left and row 4 of the table
  // prices the next; with 10 of 10 the warning takes the place of the offer.
  const int32_t left = _data->maxNum - _data->num;
  _objExchangeRoot->SetActive(left > 0);
  _objWarningRoot->SetActive(left <= 0);
  (left > 0 ? _lblExchangedTimes : _lblWarningTimes)->SetText(Format("{0} / {1}", LeftText(left), _data->maxNum));
  if (left <= 0) return;
  const auto* next = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGold>().Get(_data->num + 1);
  if (!next) return Log::Error("Can't find conf in LobbyGold with id: {}", _data->num + 1);
  _lblCostNum->SetText(std::to_string(next->diamond));
  _lblGetNum->SetText(std::to_string(next->gold));
}

void PanelExchangeGold::OnClickExchange() {
  if (!_data) return;
  Request<LobbyBuyGoldReq, LobbyBuyGoldRes>(this, {}).Then(&Self::OnRecvExchangeResult).Else([this](int32_t) {
    _data.reset();  // it may have gone through, and then the next one has another price
    _objExchangeRoot->SetActive(false);
    RequestAllowance();
  });
}

void PanelExchangeGold::OnRecvExchangeResult(const Exchanged& reply) {
  if (_data) {
    // Counted before RefreshUI below, which would otherwise show the price of the exchange just
    // made.
    ++_data->num;
    Currency::Gold().SetBalance(reply.gold);
    Currency::Diamonds().SetBalance(reply.diamond);
  }
  if (!_OnExchangeSucc) Log::Warning("need call back to refresh mainUI");
  _OnExchangeSucc(reply.diamond, reply.gold);
  RefreshUI();
  AddRecord(reply);
  GameUtils::SynPlayerGem(false);
  // The price of one gold in diamonds: 50 diamonds for 10000 gold give 0.005. The lower bound of 1
  // keeps a `buyGold` of 0 from dividing by zero.
  Monitor::Purchase("BuyGold", reply.buyGold, static_cast<double>(reply.useDiamond) / std::max(reply.buyGold, 1));
}

void PanelExchangeGold::AddRecord(const Exchanged& reply) {
  constexpr float RECORD_SECONDS = 1.5f;
  // `buyGold` already contains the rate, so it is divided out for the text: 3000 at rate 3 reads
  // 1000 x3. A rate below 1 counts as 1.
  const int32_t rate = std::max(reply.rate, 1);
  std::string text = Format("{0} {1}", Localization::Get("PanelExchangeGold_GetGoldNum"), reply.buyGold / rate);
  if (rate > 1) text = Format("{0}  [ff0000]x{1}[-]", text, rate);
  const auto record = Object::Copy(_objRecordTemplate, _records);
  record->SetActive(true);
  record->Below<Label>()->SetText(text);
  record->DestroyAfter(RECORD_SECONDS);
}

void PanelExchangeGold::OnClickVip() {
  if (GameLobbyManager::IsHideVip()) return;
  CharacterInfoManger::ShowOwnRole("Vip");
}

void PanelExchangeGold::OnClickClose() { ClosePopup(this); }

}  // namespace kx
