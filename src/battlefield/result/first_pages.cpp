/*
 * Fills the player's page and the alliance's page, which share the heading and the way a rank is
 * shown. The player's page keeps a pointer to the window's data, because its button and label have
 * to be refreshed when the reward is collected later; the alliance's page reads the data once. A
 * tap on the button goes up to the window, which asks the lobby and then calls
 * RefreshReceiveState. In a teaching battle the page settles it alone and closes the tutorial.
 */
#include "battlefield/result/first_pages.hpp"

#include "alliance/UIGangFlag.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/result/PanelBattlefieldResult_Good.hpp"
#include "battlefield/result/PanelNewBattlefieldResult.hpp"
#include "engine/data/storage.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

/// A medal for the first three, `text` for the others, and neither for who has no place.
static void SetRank(int32_t rank, SpriteWidget& medal, Label& label, const std::string& text) {
  // An empty name means that this rank has no medal. Rank 2 gives a medal and an empty label, rank
  // 14 the text alone.
  const std::string sprite = PanelPart_Rank::MedalOf(rank);
  medal.GetObject().SetActive(!sprite.empty());
  medal.SetSprite(sprite);
  label.SetText(rank >= 1 && sprite.empty() ? text : "");
}

/// It begins anew the next time.
static void CloseTutorial() {
  constexpr int32_t TUTORIAL_IS_OVER = 7;
  // Written on the tap that collects, and also when a teaching battle has brought nothing, since
  // then there is no button to tap.
  GetPreferences().SetInt("Mission_Index", TUTORIAL_IS_OVER);
}

COMPONENT(PanelNewBattlefieldResult_Page1) {
  Bind<&Self::_heading, &Self::_personalRankFirst, &Self::_personalEvaluateSprite, &Self::_personalRankLabel,
       &Self::_personalPointsLabel, &Self::_goodTitleLabel, &Self::_getGerenJifenLabel, &Self::_jifenGangLabel,
       &Self::_jifenGerenRankLabel, &Self::_jifenGerenJifenLabel, &Self::_getGerenMoneyLabel, &Self::_moneyGangLabel,
       &Self::_moneyGerenRankLabel, &Self::_moneyGerenJifenLabel, &Self::_vipRow, &Self::_jifenVipLabel,
       &Self::_moneyVipLabel, &Self::_goodTable, &Self::_goodTemplate, &Self::_noGoods, &Self::_notInRankObj,
       &Self::_receiveBtnObj, &Self::_hasReceivedLabel, &Self::_rankBtn, &Self::OnReceiveBtnClick,
       &Self::OnRankBtnClick>(type);
}

void PanelNewBattlefieldResult_Page1::SetData(const BattleResultData& data, bool hasRankLists) {
  // Has to come before the calls below, which take their figures from _data and not from the
  // parameter.
  _data = &data;
  _heading->SetData(data);
  _personalPointsLabel->SetText(std::to_string(data._personalPoints));
  SetRank(data._personalRank, *_personalRankFirst, *_personalRankLabel, PanelPart_Rank::PlaceOf(data._personalRank));
  _notInRankObj->SetActive(data._personalRank < 1);
  _personalEvaluateSprite->SetSprite(Format("PassStarLevel_{0}", data._personalEvaluate));
  _rankBtn->SetActive(hasRankLists);
  ShowIncomes();
  RefreshGoods();
  RefreshReceiveState();
}

void PanelNewBattlefieldResult_Page1::ShowIncomes() {
  // Serves honour and gold alike. The labels all have the same type, so the compiler does not
  // notice a swap: the order is total, rank, score, alliance, VIP.
  const auto show = [](const BattleResultData::ClientPrivateIncomeBean& income, Label& total, Label& ofRank,
                       Label& ofScore, Label& ofAlliance, Label& ofVip) {
    // Zero and -1 both become "--" here, unlike on the page of incomes. 250 becomes "+250", while
    // the total has no sign.
    const auto share = [](int32_t amount) { return amount > 0 ? Format("+{0}", amount) : "--"; };
    total.SetText(income.totalIncome > 0 ? std::to_string(income.totalIncome) : "--");
    ofRank.SetText(share(income.rankIncome));
    ofScore.SetText(share(income.scoreIncome));
    ofAlliance.SetText(share(income.gangRankAddition));
    ofVip.SetText(share(income.vipAddition));
  };
  show(_data->_privateScoreIncome, *_getGerenJifenLabel, *_jifenGerenRankLabel, *_jifenGerenJifenLabel,
       *_jifenGangLabel, *_jifenVipLabel);
  show(_data->_privateGoldIncome, *_getGerenMoneyLabel, *_moneyGerenRankLabel, *_moneyGerenJifenLabel, *_moneyGangLabel,
       *_moneyVipLabel);
  _vipRow->SetActive(!GameLobbyManager::IsHideVip());
}

void PanelNewBattlefieldResult_Page1::RefreshGoods() {
  _goodTitleLabel->SetKey(_data->BattleType() == BattleMemberType::GANG ? "BATTLE_FIELD_RESULT_GANG_GOODS"
                                                                        : "BATTLE_FIELD_RESULT_PERSONAL_GOODS");
  // Each entry's _good is dereferenced, so none of them may be null.
  FillRows<PanelBattlefieldResult_Good>(_goodTable, _goodTemplate, _data->_goods,
                                        [](auto& line, const auto& goods) { line.SetData(*goods._good, goods._num); });
  _noGoods->SetActive(_data->_goods.empty());
}

void PanelNewBattlefieldResult_Page1::RefreshReceiveState() {
  // The window may call this on a reply that arrives before the page has been given its data.
  if (!_data) return;
  // The lobby says whether anything waits. The battle itself only tells what it has brought.
  const bool hasNothing = !_data->_isInLobby && _data->_goods.empty() && _data->_privateScoreIncome.totalIncome <= 0;
  if (hasNothing && GameLobbyManager::IsTeachBattle) CloseTutorial();
  // There are three states: collected shows the label, waiting shows the button, and nothing to
  // collect shows neither. With no goods and no honour, the end of a battle gives the third, but a
  // result from the lobby still offers the button until it is marked as collected.
  _receiveBtnObj->SetActive(!_data->_hasReceived && !hasNothing);
  _hasReceivedLabel->SetActive(_data->_hasReceived);
}

void PanelNewBattlefieldResult_Page1::OnReceiveBtnClick() {
  if (GameLobbyManager::IsTeachBattle) {
    CloseTutorial();
    // No request is sent in a teaching battle, so no reply will refresh the page, and the two
    // objects are switched by hand.
    _receiveBtnObj->SetActive(false);
    _hasReceivedLabel->SetActive(true);
  } else {
    // The button stays as it is until the window hears that the reward was collected.
    GetObject().Above<PanelNewBattlefieldResult>()->CollectReward();
  }
  // Reports the tap, in a teaching battle too, without waiting for the lobby's answer.
  Monitor::GetBattleResultRewards(_data->_battlefieldId, _data->_result, _data->_duration);
}

void PanelNewBattlefieldResult_Page1::OnRankBtnClick() { PanelWarNews::Open(); }

COMPONENT(PanelNewBattlefieldResult_Page1_Gang) {
  Bind<&Self::_heading, &Self::_whiteFlag, &Self::_gangInfoObj, &Self::_gangCupObj, &Self::_myGangFlag,
       &Self::_gangRankFirst, &Self::_gangCupSprite, &Self::_gangNameLabel, &Self::_gangRankLabel,
       &Self::_gangScoreLabel, &Self::_gangZhanJiLabel, &Self::_gangCupLabel>(type);
}

void PanelNewBattlefieldResult_Page1_Gang::SetData(const BattleResultData& data) {
  const auto& alliance = data.selfVPointDetail;
  // Filled before the check below, since the heading is shown to a player without an alliance too.
  _heading->SetData(data);
  _whiteFlag->SetActive(!alliance.IsValid());
  _gangInfoObj->SetActive(alliance.IsValid());
  if (!alliance.IsValid()) return;

  _myGangFlag->UpdateView(alliance.flag, false);
  _gangNameLabel->SetText(alliance.name);
  // Rank 5 of 40 alliances reads "5/40"; when the number of alliances is not known, the place
  // stands alone.
  SetRank(alliance.rank, *_gangRankFirst, *_gangRankLabel,
          data._gangRankSize >= 1 ? Format("{0}/{1}", alliance.rank, data._gangRankSize)
                                  : PanelPart_Rank::PlaceOf(alliance.rank));
  // Must follow SetRank, which leaves the label empty for such a rank.
  if (alliance.rank < 1) _gangRankLabel->SetText("--");
  _gangScoreLabel->SetText(std::to_string(alliance.score));
  const int32_t honour = data._gangScoreIncome.totalIncome;
  // Only -1 means that honour does not apply; an honour of 0 is shown as "0".
  _gangZhanJiLabel->SetText(honour == -1 ? "--" : std::to_string(honour));
  SetGangCup(data);
}

/// Only the best kind is shown.
void PanelNewBattlefieldResult_Page1_Gang::SetGangCup(const BattleResultData& data) {
  // The order is the order of worth, since the search stops at the first kind with at least one
  // cup. With no gold, 2 silver and 5 copper, the silver cup is shown with a 2.
  const std::pair<const char*, int32_t> cups[] = {
      {"cup_first", data._goldCup}, {"cup_second", data._silverCup}, {"cup_third", data._copperCup}};
  const auto* best = std::ranges::find_if(cups, [](const auto& cup) { return cup.second >= 1; });
  _gangCupObj->SetActive(best != std::end(cups));
  if (best == std::end(cups)) return;
  _gangCupSprite->SetSprite(best->first);
  _gangCupLabel->SetText(std::to_string(best->second));
}

}  // namespace kx
