/*
 * Shows a player in exile what the battle has earned him and how long he may stay, and lets him
 * begin anew or give up. Wake subscribes to the reward reply and asks for it, and each reply has
 * Fresh rewrite the labels, the goods and the countdown. _isLiuWang is set by the presence of
 * panelBattleRebirthBtn or by time left in a reply; it picks the title and lets the window close
 * once that button is gone. The button keeps a countdown of its own through the same helper.
 */
#include "battlefield/areas/panelBattleRebirth.hpp"

#include "app/Utility.hpp"
#include "battlefield/areas/PanelQuiteBattle.hpp"
#include "battlefield/areas/PanelSelectArea.hpp"
#include "battlefield/result/PanelBattlefieldResult_Good.hpp"
#include "battlefield/situation/goods_order.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {
namespace {

// Zero and less become dashes without the sign: 5 with "+" gives "+5", and 0 gives "--".
std::string NumberOrDashes(int64_t number, const char* sign = "") {
  return number >= 1 ? sign + std::to_string(number) : "--";
}

/// Counts down in the text of `key`; empties the label where nobody waits to remove the player.
void ShowExileTime(const Ref<Label>& label, const char* key, int64_t milliseconds) {
  // Stops an earlier countdown first, as that could write into the label again after it has been
  // emptied.
  Countdown::Stop(label);
  if (milliseconds <= 0) return label->SetText("");
  // Start takes seconds but the callback gets milliseconds, so both sides divide by 1000: 90500
  // starts at 90 seconds.
  Countdown::Start(label, static_cast<double>(milliseconds / 1000), {}, [key](int64_t left) {
    return Format(Localization::Get(key), Utility::SecondsToTimeLeftString(static_cast<double>(left / 1000)));
  });
}

}  // namespace

COMPONENT(panelBattleRebirth) {
  Bind<&Self::_titleLabel, &Self::_timeDetailLabel, &Self::_gangRankLabel, &Self::_gerenRankLabel,
       &Self::_gerenJiFenLabel, &Self::_getGerenJifenLabel, &Self::_jifenGangLabel, &Self::_jifenGerenRankLabel,
       &Self::_jifenGerenJifenLabel, &Self::_getGerenMoneyLabel, &Self::_moneyGangLabel, &Self::_moneyGerenRankLabel,
       &Self::_moneyGerenJifenLabel, &Self::_personalEvaluateSprite, &Self::_goodTable, &Self::_goodTemplate,
       &Self::_noGoods>(type);
  Bind<&Self::OnRebirthClick, &Self::OnTouXiangClick, &Self::OnDesc1Clicked, &Self::OnDesc2Clicked, &Self::OnCloseView>(
      type);
}

void panelBattleRebirth::Open() { OpenPopup("panelBattleRebirth", false); }

void panelBattleRebirth::OpenBelow() {
  UIManager::AddPopupPanel(UIManager::Instance()->_anchorCenter, "Panels", "panelBattleRebirth", false, false);
}

void panelBattleRebirth::Wake() {
  // Known before any reply has come, since it only asks whether the button exists.
  _isLiuWang = static_cast<bool>(panelBattleRebirthBtn::Instance());
  SocketWorker::AddProtListener<Exile>(this, &Self::Fresh);
  Request<ls::protocol::battlefield::BattlefieldSurrenderRewardInfoReq, Exile>(this, {},
                                                                               {.isMasked = false, .isRepeated = true});
}

/// His troops may take a city meanwhile, which ends the exile.
void panelBattleRebirth::Frame() {
  // The first test keeps a window open that was opened without the button, as long as no reply
  // brings time left.
  if (_isLiuWang && !panelBattleRebirthBtn::Instance()) OnCloseView();
}

void panelBattleRebirth::Fresh(const Exile::Data& exile) {
  _gangRankLabel->SetText(Format(Localization::Get("panelSituation_battlegoalrank2"), NumberOrDashes(exile.gangRank)));
  _gerenRankLabel->SetText(Format(Localization::Get("panelSituation_battlegoalrank1"), NumberOrDashes(exile.roleRank)));
  _gerenJiFenLabel->SetText(Format(Localization::Get("panelSituation_battlegoalmyscore"), exile.roleScore));

  // Widening the first term makes the whole sum run in 64 bits. Parts of 30, 0 and 20 show as 50
  // here and as "+30", "--" and "+20" in their own labels.
  _getGerenJifenLabel->SetText(
      NumberOrDashes(int64_t(exile.roleScoreBattleRecord) + exile.gangRankBattleRecord + exile.roleRankBattleRecord));
  _jifenGangLabel->SetText(NumberOrDashes(exile.gangRankBattleRecord, "+"));
  _jifenGerenRankLabel->SetText(NumberOrDashes(exile.roleRankBattleRecord, "+"));
  _jifenGerenJifenLabel->SetText(NumberOrDashes(exile.roleScoreBattleRecord, "+"));
  _getGerenMoneyLabel->SetText(NumberOrDashes(int64_t(exile.roleScoreGold) + exile.gangRankGold + exile.roleRankGold));
  _moneyGangLabel->SetText(NumberOrDashes(exile.gangRankGold, "+"));
  _moneyGerenRankLabel->SetText(NumberOrDashes(exile.roleRankGold, "+"));
  _moneyGerenJifenLabel->SetText(NumberOrDashes(exile.roleScoreGold, "+"));
  RefreshGoods(exile.rewardMap);

  _timeDetailLabel->GetObject().SetActive(exile.kickLaveTime > 0);
  // Also called with no time left, because it then stops the countdown of an earlier reply.
  ShowExileTime(_timeDetailLabel, "Rebirth_Content", exile.kickLaveTime);
  // Only ever sets the flag, so a reply without time left doesn't undo what Wake found. It has to
  // stand before the title, which depends on it.
  if (exile.kickLaveTime > 0) _isLiuWang = true;
  _titleLabel->SetKey(_isLiuWang ? "Rebirth_Title" : "Rebirth_Title3");
  // The grade is part of the sprite's name: 3 gives "PassStarLevel_3".
  _personalEvaluateSprite->SetSprite(Format("PassStarLevel_{0}", exile.assess));
  _personalEvaluateSprite->GetObject().SetActive(true);
}

void panelBattleRebirth::RefreshGoods(const Map<int32_t, int32_t>& rewards) {
  // The order of this list is the order of the rows, and an empty list shows the note instead.
  const std::vector<int32_t> goods = BestGoodsFirst(rewards);
  _noGoods->SetActive(goods.empty());
  FillRows<PanelBattlefieldResult_Good>(_goodTable, _goodTemplate, goods,
                                        [&](PanelBattlefieldResult_Good& line, int32_t id) {
                                          line.SetData(*GoodsManager::GetGoods(id), rewards.At(id));
                                        });
}

void panelBattleRebirth::OnRebirthClick() {
  OpenPopup<PanelSelectArea>({.panel = "panelSelectArea"});
  OnCloseView();
}

// Unlike OnRebirthClick this leaves the window open, because the window owns the question and may
// carry the PanelQuiteBattle component that hears the reply.
void panelBattleRebirth::OnTouXiangClick() { PanelQuiteBattle::OnLeaveBattle2(GetObject()); }
void panelBattleRebirth::OnDesc1Clicked() { NewbieBattlefieldManager::OnHelp(SituationInfoType::Rebirth); }
void panelBattleRebirth::OnDesc2Clicked() { NewbieBattlefieldManager::OnHelp(SituationInfoType::RebirthReward); }
void panelBattleRebirth::OnCloseView() { ClosePopup(this); }

COMPONENT(panelBattleRebirthBtn) { Bind<&Self::_timeLabel, &Self::OnOpenView>(type); }

void panelBattleRebirthBtn::Wake() {
  // The button sends no request here. Replies to the one that panelBattleRebirth sends keep its
  // time current as well.
  SocketWorker::AddProtListener<ls::protocol::battlefield::BattlefieldSurrenderRewardInfoRep>(this, &Self::Fresh);
  OnOpenView();
}

void panelBattleRebirthBtn::Fresh(const ls::protocol::battlefield::BattlefieldSurrenderRewardInfoRep::Data& exile) {
  // With no time left the text is emptied, but the label itself stays active, unlike the one in
  // the window.
  ShowExileTime(_timeLabel, "Rebirth_Tips1", exile.kickLaveTime);
}

}  // namespace kx
