/*
 * Fills the page that tells how the battle is won, with stage prizes and logs beside it or the
 * race of alliances. Start subscribes first, then uses the conditions that GameManager holds or
 * asks for them, and UpdatePanel chooses by the kind of battle. Prizes are drawn from
 * GameManager's stage data and redrawn when it is synchronised. The logs of the player, the enemy
 * and an opened alliance share one list, so a reply is checked against what is open before it is
 * shown.
 */
#include "battlefield/news/PanelWarNewsSituation.hpp"

#include "alliance/UIGangFlag.hpp"
#include "app/GameUtils.hpp"
#include "app/Utility.hpp"
#include "battlefield/logs/LogManager.hpp"
#include "battlefield/news/PanelWarNews.hpp"
#include "battlefield/session/GameManager.hpp"
#include "config/battlefield.hpp"
#include "engine/draw/color.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/boxes/PanelGoodsResultShow.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "ui/Request.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"
#include "ui/widgets/TabStrip.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {
namespace {

using namespace ls::protocol::battlearrange;
using namespace ls::protocol::prizepool;

Ref<Label> LabelIn(const Ref<Object>& row, std::string_view name) { return row->FindDeep(name)->Get<Label>(); }

void FillLogLine(const Ref<Object>& row, const std::string& line) {
  // A plus sign anywhere in the finished text makes the line a gain with a green ground; without
  // one it is red. The ground keeps its own alpha.
  const bool isGain = line.find('+') != std::string::npos;
  LabelIn(row, "lbl_log")->SetText(line);
  const auto ground = row->FindDeep("spr_bg")->Get<Widget>();
  ground->SetColor(Rgb(isGain ? 0x84AE73 : 0xD8837A, ground->Alpha()));
}

/// "13,200|24,20". What the table of goods lacks is left out.
std::vector<ShowInfo> RewardsOf(const path::BattlefieldCampStagePrize& prize) {
  std::vector<ShowInfo> rewards;
  for (const auto& item : ParseRows(prize.rewardGoods.Stored(), "|", ",")) {
    // An entry that hasn't exactly two fields is skipped as well, and the size is checked before
    // the fields are read.
    if (item.size() == 2 && GoodsManager::GetGoods(item[0])) rewards.push_back({item[0], item[1]});
  }
  return rewards;
}

// A stage that is missing from the map counts as not collected, like one with a count of 0. The
// stage data must have arrived already; UpdatePanel_StagePrize sees to that before it draws cards.
bool IsStageCollected(int32_t stage) {
  const int32_t* count = GameManager::Instance()->CheckStageData()->gainedStagePrizes.Find(stage);
  return count && *count > 0;
}

}  // namespace

COMPONENT(PanelWarNewsSituation) {
  Bind<&Self::_lbl_needWinPoint, &Self::_lbl_battlefieldTime, &Self::_rules, &Self::_item, &Self::_personal,
       &Self::_scrollview_stagePrize, &Self::_scrollview_log, &Self::_scrollview_rank, &Self::_myRank, &Self::_noLog,
       &Self::_noStage, &Self::_noGang, &Self::_myBadge, &Self::OnBtnGet, &Self::OnBtnLog, &Self::OnBtnBack>(type);
}

void PanelWarNewsSituation::Start() {
  const auto manager = GameManager::Instance();
  _curList_log.Bind(_scrollview_log, FillLogLine);
  _gangs.Bind(_scrollview_rank, [this](const Ref<Object>& row, const Gang& gang) { FillGang(row, gang); });
  SocketWorker::AddProtListener<LogicGangRankRep>(this, &Self::OnLogicGangRankRep);
  manager->OnSynBattlefieldVcData.Add(this, &Self::UpdatePanel);
  manager->OnSynCheckStageData.Add(this, &Self::UpdatePanel_StagePrize);
  _personal->onSelect.Add(this, &Self::OnTabClick);
  // The handlers above must be in place by now, since UpdatePanel selects a tab and sends a
  // request that they answer. Without conditions the page waits for OnSynBattlefieldVcData,
  // because UpdatePanel_LeftSide reads them unchecked.
  if (manager->BattlefieldVcData) return UpdatePanel();
  Request<BattlefiledVictoryConditionsReq, BattlefiledVictoryConditionsRes>(this, {}, {.isRepeated = true});
}

void PanelWarNewsSituation::UpdatePanel() {
  UpdatePanel_LeftSide();
  if (GameLobbyManager::IsInPersonalBattle()) {
    _personal->GetObject().SetActive(true);
    _personal->Select(StagePrizes);
  } else {
    _scrollview_rank->GetObject().SetActive(true);
    Request<LogicGangRankReq, LogicGangRankRep>(this, {}, {.isRepeated = true});
  }
}

// What wins.

std::vector<PanelWarNewsSituation::Rule> PanelWarNewsSituation::ParseRules(const std::string& vPointRule) {
  std::vector<Rule> rules;
  for (const std::string& rule : SplitFilled(vPointRule, "*")) {
    // "Raid#5*Hold*Win#20" gives Raid with 5 and Win with 20, while Hold is logged. The points
    // stay text, as they are only displayed.
    if (const auto parts = Split(rule, "#"); parts.size() == 2) {
      rules.push_back({parts[0], parts[1]});
    } else {
      Log::Error("panelSituation :{}", rule);
    }
  }
  return rules;
}

void PanelWarNewsSituation::UpdatePanel_LeftSide() {
  const auto& conditions = *GameManager::Instance()->BattlefieldVcData;
  _lbl_needWinPoint->SetText(std::to_string(conditions.needWinPoint));
  // The time comes in milliseconds: 5400000 is passed on as 5400.0 seconds.
  _lbl_battlefieldTime->SetText(Utility::SecondsToTimeLeftString(conditions.battlefileTime / 1000.0, false));
  const auto& battlefields = ResourceLoader::ConfigSets()._configBattles.battlefieldMap;
  const auto* battlefield = battlefields.Find(GameLobbyManager::CurrentBattlefield());
  // A battlefield that the configuration doesn't know gets no rules.
  FillRows(_rules, _item, ParseRules(battlefield ? battlefield->vPointRule.Get() : ""),
           [](const Ref<Object>& row, const Rule& rule) {
             LabelIn(row, "lbl_ruleName")->SetText(rule.name);
             LabelIn(row, "lbl_ruleNum")->SetText(rule.points);
           });
}

// Logs.

void PanelWarNewsSituation::OnTabClick(int tab) {
  // This has to be set before UpdatePanel_StagePrize is called, which does nothing while the view
  // is inactive.
  _scrollview_stagePrize->GetObject().SetActive(tab == StagePrizes &&
                                                !GameManager::Instance()->StagePrizeMap.IsEmpty());
  _noStage->SetActive(tab == StagePrizes && GameManager::Instance()->StagePrizeMap.IsEmpty());
  _scrollview_log->GetObject().SetActive(false);
  _noLog->SetActive(false);
  if (tab == StagePrizes) return UpdatePanel_StagePrize();
  // An empty optional means not fetched yet, whereas a fetched log without entries is kept and not
  // asked for again. If no reply comes, the next click asks anew. The reference is to a member, so
  // the callback can still write through it after this method has returned.
  std::optional<Logs>& kept = tab == MyLog ? _list_myLog : _list_enemyLog;
  if (kept) return ShowLog(*kept);
  Request<PersonalBattlefieldLogReq, PersonalBattlefieldLogRes>(this, {.owner = tab == MyLog}, {.isRepeated = true})
      .Then([this, tab, &kept](const PersonalBattlefieldLogRes::Data& reply) {
        kept = reply.logs;
        // The player may have changed tabs while waiting. The log is kept then, but not drawn over
        // the other tab.
        if (_personal->Selected() == tab) ShowLog(*kept);
      });
}

void PanelWarNewsSituation::ShowLog(const Logs& logs) {
  const auto lines = LogManager::GetVectoryPointLog(logs);
  _scrollview_log->GetObject().SetActive(true);
  World::Current().Service<Screen>().Settle();
  _curList_log.Show({lines.begin(), lines.end()});
  // Decided by the lines that LogManager made, not by the raw logs.
  _noLog->SetActive(_curList_log.Items().IsEmpty());
}

// Stages.

void PanelWarNewsSituation::UpdatePanel_StagePrize() {
  const auto manager = GameManager::Instance();
  // Synchronised data can also arrive while a log is open; the cards are then left until their tab
  // is selected again.
  if (!_scrollview_stagePrize->GetObject().IsActiveSelf()) return;
  // The answer leads back here through OnSynCheckStageData.
  if (!manager->CheckStageData()) return manager->RequestSingleBattleCheckCampStagePrize();
  // Only the first pass builds the cards and picks the starting page. Later ones refresh them in
  // place.
  if (!std::exchange(_isFirst, false)) return _scrollview_stagePrize->Refresh();
  const auto count = static_cast<int>(manager->StagePrizeMap.Size());
  // Starts at the first stage that isn't collected. Pages count from 0 and stages from 1, so with
  // stages 1 and 2 of 5 collected, page 2 shows stage 3. With all 5 collected, 5 % 5 leads back to
  // page 0. The remainder needs a count above 0, and OnTabClick activates the view only if there
  // are stages.
  int page = 0;
  while (page < count && IsStageCollected(page + 1)) ++page;
  World::Current().Service<Screen>().Settle();
  _scrollview_stagePrize->Init(
      {}, {}, count, 1, [this](Ref<Object> card, int index) { OnFillData_StagePrize(card, index); }, page % count);
}

void PanelWarNewsSituation::OnFillData_StagePrize(const Ref<Object>& card, int index) {
  const auto manager = GameManager::Instance();
  // The map is keyed by stage from 1, so its keys must run to its size without a gap.
  const auto& prize = manager->StagePrizeMap.At(index + 1);
  LabelIn(card, "lbl_stage")->SetText(std::to_string(prize.stage));
  LabelIn(card, "lbl_stage_max")->SetText(Format("/{0}", manager->StagePrizeMap.Size()));
  LabelIn(card, "lbl_desc")->SetText(prize.desc);
  LabelIn(card, "lbl_vPoint")->SetText(std::to_string(prize.needVPoint));
  PanelPart_Reward::Fill(card->FindDeep("grid"), card->FindDeep("item"), RewardsOf(prize));

  // With serverCurStage at 3, stages 1 to 3 are open and 4 is locked.
  const bool isLocked = manager->CheckStageData()->serverCurStage < prize.stage;
  const bool isCollected = IsStageCollected(prize.stage);
  card->Get<SpriteWidget>()->SetSkin(isLocked ? "card" : "card.on");
  const auto button = card->FindDeep("btn_get");
  // OnBtnGet reads this back with any_cast, which throws unless the stored type is exactly
  // int32_t.
  button->data = prize.stage;
  GameUtils::SetButtonState(button, !isLocked && !isCollected);
  LabelIn(button, "Label")
      ->SetKey(isLocked      ? "GANG_TECH_TREE_LABEL_UNLOCK"
               : isCollected ? "MISSION_CHEST_HAS_PICKED"
                             : "BTN_GET_REWARD");
}

// The rewards on show come from the local prize table, as the reply isn't read. The stage data is
// asked for anew after a failure too, so that the cards follow the server's state.
void PanelWarNewsSituation::OnBtnGet(Ref<Object> button) {
  const auto stage = std::any_cast<int32_t>(button->data);
  const auto askAnew = [] { GameManager::Instance()->RequestSingleBattleCheckCampStagePrize(); };
  Request<SingleBattleGainCampStagePrizeReq, SingleBattleGainCampStagePrizeRep>(this, {stage})
      .Then([stage, askAnew](const SingleBattleGainCampStagePrizeRep::Data&) {
        PanelGoodsResultShow::ShowSinglePageGetGoods(RewardsOf(GameManager::Instance()->StagePrizeMap.At(stage)),
                                                     askAnew);
      })
      .Else([askAnew](int32_t) { askAnew(); });
}

// Alliances.

void PanelWarNewsSituation::OnLogicGangRankRep(const LogicGangRankRep::Data& ranks) {
  // PanelWarNewsRank asks with the same message, so a list can come while the ranking is hidden,
  // for instance behind an alliance's log. It is dropped then.
  if (!_scrollview_rank->GetObject().IsActive()) return;
  _gangs.Show(ranks.gangRankInfoList, [](const Gang& gang) { return gang.rank; });
  _noGang->SetActive(ranks.gangRankInfoList.IsEmpty());
}

void PanelWarNewsSituation::FillGang(const Ref<Object>& row, const Gang& gang) const {
  const int32_t need = GameManager::Instance()->BattlefieldVcData->needWinPoint;
  const auto line = RowOf(row);
  // A list row shows its position, so index 2 reads 3. The line above an opened log is no list row
  // and falls back on the server's rank.
  row->Below<PanelPart_Rank>()->Show(line ? static_cast<int>(*line) + 1 : gang.rank);
  LabelIn(row, "lbl_gangName")->SetText(gang.name.Verbatim());
  LabelIn(row, "lbl_progress")->SetText(Format("{0}/{1}", gang.flag, need));
  const auto bar = row->Below<Slider>();
  bar->SetValue(ShareOf(gang.flag, need));
  // Must follow SetValue, since the colour is taken from the bar's value.
  PanelWarNews::SetProgressColor(bar, false);
}

void PanelWarNewsSituation::OnBtnLog(Ref<Object> button) {
  const Gang& gang = _gangs.Of(button);
  ShowGangLog(true);
  FillGang(_myRank, gang);
  // Overrides what FillGang has just set: here the place is a number even where the ranking would
  // show a medal.
  WriteIn(_myRank, "Number", std::to_string(gang.rank))->GetObject().SetActive(true);
  _myRank->FindDeep("Medal")->SetActive(false);
  _myBadge->UpdateView(gang.gangFlagBean, false);
  Request<GangBattlefieldLogReq, GangBattlefieldLogRes>(this, {gang.gangId}, {.isRepeated = true})
      .Then([this, asked = _openedGang = gang.gangId](const GangBattlefieldLogRes::Data& reply) {
        if (asked == _openedGang) ShowLog(reply.logs);
      });
}

void PanelWarNewsSituation::OnBtnBack() {
  _openedGang = 0;
  ShowGangLog(false);
  _scrollview_log->GetObject().SetActive(false);
  _noLog->SetActive(false);
}

void PanelWarNewsSituation::ShowGangLog(bool isShown) {
  _scrollview_rank->GetObject().SetActive(!isShown);
  _myRank->SetActive(isShown);
  // The host's callback flips the tabs and isn't told isShown, so opening and closing must
  // alternate. Two openings in a row would bring the tabs back.
  _OnSetTabs();
}

}  // namespace kx
