/*
 * Fills the window of one officer and carries a purchase through to its end. InitData stores the
 * officer's row, his hired state and the goods, and UpdateView draws the window from those fields;
 * ShowCommander is a separate path that never sets them. A purchase goes through a request or
 * through PayManager, and success in an open window ends in ResetOfficerInfo, which swaps the body
 * for the success view until OnCloseBuySucess swaps it back. Meanwhile _isUntold remembers that a
 * battle's server still has to hear of the purchase, and Gone sends that message if nothing else
 * has.
 */
#include "officer/staff/PanelOfficerDetail.hpp"

#include "app/GameUtils.hpp"
#include "base/text.hpp"
#include "battlefield/session/once_in_battle.hpp"
#include "config/officer_rules.hpp"
#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/commanders/CommanderSheet.hpp"
#include "officer/officer_looks.hpp"
#include "officer/staff/OfficerPurse.hpp"
#include "protocol/ls/officer.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/pay/PayManager.hpp"
#include "ui/OnTopAgain.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

/// A price that the player can't pay is red. The button still works, and the server tells what is missing.
void SetButtonState(Object& button, int32_t price, int32_t held) {
  // A negative price means that this way of paying isn't offered, so the button is hidden, and 0
  // is shown as free. At a price of 300, a player who holds 120 sees red and one who holds exactly
  // 300 sees the plain number.
  const std::string text = price == 0 ? Localization::Get("LobbyOfficerRecruit_Free") : ToText(price);
  button.SetActive(price >= 0);
  button.Find("Label")->Get<Label>()->SetText(held < price ? Format("[ff5a48]{0}[-]", text) : text);
}

}  // namespace

COMPONENT(PanelOfficerDetail) {
  Bind<&Self::_title2, &Self::_name, &Self::_title, &Self::_des, &Self::_level, &Self::_exp, &Self::_curLevel,
       &Self::_nextLevel, &Self::_finishName, &Self::_icon, &Self::_finishImg, &Self::_goodsIcon, &Self::_process,
       &Self::_body, &Self::_staff, &Self::_experience, &Self::_levelArrow, &Self::_officerRoot, &Self::_officerItem,
       &Self::_foot, &Self::_tip, &Self::_buyButtons, &Self::_payNote, &Self::_finish, &Self::_btBuy1, &Self::_btBuy2,
       &Self::_btBuy3, &Self::_btBuy4, &Self::_purse, &Self::_sheet>(type);
  Bind<&Self::OnDiamondBuyClick, &Self::OnGoldClick, &Self::OnGoodsClick, &Self::OnUSDClick, &Self::OnCloseBuySucess,
       &Self::OnClose>(type);
}

int32_t PanelOfficerDetail::GetMaxLevel(int32_t expType) {
  return TopLevelOf(ResourceLoader::ConfigSets().GetConfig<path::TOfficerLevelNew>(), expType);
}

void PanelOfficerDetail::Wake() { OnTopAgain.Add(this, &Self::AskAnew); }

// Showing.

void PanelOfficerDetail::InitData(const Map<int32_t, int32_t>& haveGoodMap, const std::optional<GemItemBean>& gem,
                                  const path::OfficerInfoNew& officerInfo, const std::optional<OfficerInfo>& info,
                                  Callback<> callback) {
  _haveGoodsMap = haveGoodMap;
  _gemBean = gem;
  // Only the address is kept, so the row must outlive the window: pass a row of the loaded tables,
  // not a local copy. _isBought isn't reset here, so a refill that doesn't know of the purchase
  // yet keeps the buy buttons hidden.
  _officerInfo = &officerInfo;
  _info = info;
  _callback = std::move(callback);
  UpdateView();
}

void PanelOfficerDetail::ShowCommander(const OfficerData& officer) {
  _title2->SetKey("OFFICER_COMMANDER");
  _name->SetText(OfficerTitle(*officer.officer, officer.officerDetail.enhance_level));
  _des->SetText(officer.officer->description);
  _icon->SetTexture(OfficerPortrait(*officer.officer));
  // _officerInfo stays null on this path, so UpdateView and the buying methods, which dereference
  // it, mustn't run in a window that has only shown a commander.
  _title->GetObject().SetActive(false);
  _staff->SetActive(false);
  _foot->SetActive(false);
  _sheet->GetObject().SetActive(true);
  _sheet->Show(officer);
}

void PanelOfficerDetail::ShowCommander(const ls::protocol::officer::OfficerDetail& detail) {
  LobbyOfficerDetail known{.officerId = detail.officerId.instance,
                           .prototypeId = detail.prototypeId,
                           .rank = detail.rank,
                           .enhance_level = detail.enhance_level,
                           .power = detail.power,
                           .army_addition_land = detail.army_addition_land,
                           .army_addition_sea = detail.army_addition_sea,
                           .army_addition_air = detail.army_addition_air,
                           .skills = detail.skills};
  for (const auto& [position, piece] : detail.equips) known.equips.Add(position, {OfficerData::Worn, piece});
  const auto officer = GameLobbyOfficerManager::GetSingleOfficerData(known);
  // Without data for him there is nothing to draw, so the window closes instead of staying empty.
  officer ? ShowCommander(*officer) : OnClose();
}

void PanelOfficerDetail::UpdateView() {
  _purse->UpdateGold(_haveGoodsMap);
  _title2->SetKey(_info ? "Officer_Title4" : "Officer_Title5");
  _name->SetText(_officerInfo->name);
  _title->SetText(_officerInfo->title);
  _des->SetText(_officerInfo->dec);
  _icon->SetTexture(OfficerPortrait(*_officerInfo));
  _tip->SetActive(_info.has_value());
  ShowBuyButtons();
  ShowExperience();

  // Before he is hired, his first level is compared with the highest one.
  const int32_t maxLevel = GetMaxLevel(_officerInfo->expType), level = _info ? _info->level : 1;
  // With a highest level of 10, an officer not yet hired compares 1 with 10, one hired at level 4
  // compares 4 with 5, and one at level 10 gets 10 for both. In that last case the current level
  // and the arrow are hidden and only "Lv.10 Max" remains.
  const int32_t nextLevel = _info && level < maxLevel ? level + 1 : maxLevel;
  const bool isAtTop = _info && level >= maxLevel;
  _curLevel->GetObject().SetActive(!isAtTop);
  _levelArrow->SetActive(!isAtTop);
  _curLevel->SetText(Format("Lv.{0}", level));
  _nextLevel->SetText(Format("Lv.{0}", nextLevel) + (nextLevel == maxLevel ? " Max" : ""));
  ShowProperties(level, nextLevel, maxLevel);
}

void PanelOfficerDetail::ShowExperience() {
  _experience->SetActive(_info.has_value());
  if (!_info) return;
  const auto& levels = ResourceLoader::ConfigSets().GetConfig<path::TOfficerLevelNew>();
  const path::OfficerLevelNew* level = levels.Get(_officerInfo->expType, _info->level);
  const std::optional<float> share = ExperienceShare(*_officerInfo, *_info);
  _level->SetText(ToText(_info->level));
  // No share means the highest level, shown as a full bar and "Max". A level without a row in the
  // table gives a share of 0 instead, so the bar is empty and the text below is left blank.
  _process->SetValue(share.value_or(1));
  _exp->SetText(!share ? "Max" : level ? Format("{0}/{1}", _info->exp, level->exp) : "");
}

void PanelOfficerDetail::ShowProperties(int32_t level, int32_t nextLevel, int32_t maxLevel) {
  const std::vector<std::string> ids = Split(_officerInfo->propertyType.Get(), ",");
  const std::vector<std::string> names = Split(_officerInfo->propertyName.Get(), ",");
  // The two comma-separated lists are parallel: the third id belongs to the third name. If their
  // lengths differ, no pairing can be relied on, so the rows are left as they were.
  if (ids.size() != names.size()) return Log::Error("OfficerInfoNew has error data {}", _officerInfo->id);
  size_t index = 0;
  FillRows<PanelOfficerDetailItem>(_officerRoot, _officerItem, ids, [&](auto& group, const std::string& id) {
    // The callback receives only the id, so index walks through the names beside it; this needs
    // the rows to be filled in the order of ids. An id that isn't a number becomes 0.
    group.InitData(names[index++], ParseOr(id, 0), level, nextLevel, maxLevel);
  });
}

void PanelOfficerDetail::ShowBuyButtons() {
  const path::OfficerInfoNew& row = *_officerInfo;
  // Goods count as a price only if both the kind and the amount are at least 1. Otherwise the
  // goods button gets −1 below and disappears.
  const bool isForSale = !_info && !_isBought, takesGoods = row.exchangeGoodsId >= 1 && row.exchangeGoodsNum >= 1;
  _buyButtons->SetActive(isForSale);
  _payNote->SetActive(isForSale && row.dollar >= 1);
  SetButtonState(*_btBuy1, row.diamond, GameUtils::GemNum());
  SetButtonState(*_btBuy2, row.gold, GameLobbyManager::RoleData.money);
  // What the player can spend in real money isn't known here, so the largest integer stands for it
  // and this price never turns red. The next line then replaces the bare number with the product's
  // own price text, or with nothing if there is no product.
  SetButtonState(*_btBuy3, row.dollar, INT32_MAX);
  if (row.dollar >= 1) _btBuy3->Find("Label")->Get<Label>()->SetText(_gemBean ? PayManager::PriceText(*_gemBean) : "");
  const int32_t* held = _haveGoodsMap.Find(row.exchangeGoodsId);
  SetButtonState(*_btBuy4, takesGoods ? row.exchangeGoodsNum : -1, held ? *held : 0);
  if (takesGoods) OfficerPurse::ShowGoodsIcon(*_goodsIcon, row.exchangeGoodsId);
}

// Buying.

void PanelOfficerDetail::OnDiamondBuyClick() { OnBuyClick(path::OfficerBuyType::Diamonds); }
void PanelOfficerDetail::OnGoldClick() { OnBuyClick(path::OfficerBuyType::Gold); }
void PanelOfficerDetail::OnGoodsClick() { OnBuyClick(path::OfficerBuyType::Goods); }

void PanelOfficerDetail::OnBuyClick(path::OfficerBuyType type) {
  using namespace lobby::protocol::officer;
  Request<LobbyBuyOfficerReq, LobbyBuyOfficerRep>(this,
                                                  {.buyType = static_cast<int32_t>(type), .oid = _officerInfo->id})
      .Always([this, type](const LobbyBuyOfficerRep::Data& reply) {
        if (reply.retCode != 0) {
          _callback();
          UIManager::ShowMessageBox({.title = Localization::Get("GANG_TIPS"),
                                     .text = Localization::GetErrMsg(reply.retCode),
                                     .buttons = {Localization::Get("MESSAGEBOX_YES")}});
          return;
        }
        int32_t* held = _haveGoodsMap.Find(_officerInfo->exchangeGoodsId);
        // The goods are deducted here without waiting for fresh data, and before ResetOfficerInfo,
        // whose UpdateView redraws the purse from this map. Holding 5 at a cost of 3 leaves 2, and
        // the result can't fall below 0.
        if (held && type == path::OfficerBuyType::Goods) *held = std::max(0, *held - _officerInfo->exchangeGoodsNum);
        ResetOfficerInfo();
      })
      .Else([this](int32_t code) {
        if (code != NO_ANSWER) return;
        // Without an answer the outcome is unknown, so it is treated as a possible purchase. The
        // flag must be set before the window closes, because Gone reads it.
        _isUntold = true;  // he may serve already
        OnClose();
      });
}

void PanelOfficerDetail::OnUSDClick() {
  if (!_gemBean) return;
  const auto onFinished = [panel = Ref<Self>(this)](const PayFinishedEventArgs& ea) { OnPayFinished(panel, ea); };
  PayManager::Instance()->Pay(*_gemBean, 1, {nullptr, onFinished});
}

// Static, since the window may be closed before the payment is finished.
void PanelOfficerDetail::OnPayFinished(const Ref<PanelOfficerDetail>& panel, const PayFinishedEventArgs& ea) {
  // This code is neither a success nor a failure of the payment, so it passes without a message.
  if (ea.code == PayCode::Products) return;
  if (ea.code != PayCode::Success) return UIManager::ShowErrorMessage(ea.Text(), false);
  // An open window shows the success view and takes care of telling the battle's server later. If
  // it is gone, the two lines below do the necessary part without it: they refresh the gems and
  // send the message.
  if (panel) return panel->ResetOfficerInfo();
  GameUtils::SynPlayerGem(true);
  OnceInBattle([] { Tell<ls::protocol::role::LogicSycOfficerReq>({}); });
}

void PanelOfficerDetail::ResetOfficerInfo() {
  GameUtils::SynPlayerGem(true);  // from the lobby: a battle's server doesn't know the role's gold
  // Must come before UpdateView, since ShowBuyButtons reads _isBought to hide the buttons.
  _isBought = _isUntold = true;
  UpdateView();
  _body->SetActive(false);
  _finish->SetActive(true);
  _finishImg->SetTexture(OfficerPortrait(*_officerInfo));
  _finishName->SetText(_officerInfo->name);
}

// `PanelOfficer` receives the answer, and fills this window again.
void PanelOfficerDetail::OnCloseBuySucess() {
  using namespace ls::protocol::role;
  _finish->SetActive(false);
  _body->SetActive(true);
  // In a battle the request below does the telling, so the flag is cleared first and Gone won't
  // send the same message again. In the lobby there is no battle's server to tell, and the
  // callback is enough.
  _isUntold = false;
  if (!GameUtils::IsInBattle()) return _callback();
  Request<LogicSycOfficerReq, LogicSycOfficerRep>(this, {}).Always([](const LogicSycOfficerRep::Data&) {});
}

void PanelOfficerDetail::Gone() {
  if (_isUntold && SocketWorker::Instance() && GameUtils::IsInBattle())
    Tell<ls::protocol::role::LogicSycOfficerReq>({});
}

void PanelOfficerDetail::OnClose() {
  _callback();
  ClosePopup(this);
}

}  // namespace kx
