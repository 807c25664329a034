/*
 * Turns the figures of a result into text for the page of incomes and the page of statistics. The
 * income page hands each of its three lines the matching part of the data, and the lines share
 * IncomeText and BonusText, so that an amount that does not apply looks the same in all of them.
 * The statistics page writes its single figures directly, then fills two lists through ShowHeld:
 * buildings into lines that exist already, resources into rows made to fit.
 */
#include "battlefield/result/figure_pages.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/format.hpp"
#include "config/goods.hpp"
#include "resources/GoodsManager.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

// Differs from zero: an income of 0 is shown as "0", one of -1 as "--".
constexpr int32_t DOES_NOT_APPLY = -1;

std::string IncomeText(int32_t amount) { return amount == DOES_NOT_APPLY ? "--" : std::to_string(amount); }

// Only the amount decides; the percentage is not looked at when the amount does not apply. 120
// with 15 percent gives "120(15%)".
std::string BonusText(int32_t amount, int32_t percent) {
  return amount == DOES_NOT_APPLY ? "--" : Format("{0}({1}%)", amount, percent);
}

// Finds its labels by name, so the lines of both lists need children called "TotalValue" and
// "Value".
void ShowHeld(const Ref<Object>& line, const BattleResultData::RecordInfo& held) {
  line->Find("TotalValue")->Get<Label>()->SetText(std::to_string(held._total));
  line->Find("Value")->Get<Label>()->SetText(std::to_string(held._curr));
}

}  // namespace

COMPONENT(PanelNewBattlefieldResult_PersonalIncome) {
  Bind<&Self::_rank, &Self::_score, &Self::_total, &Self::_vip, &Self::_gangRank>(type);
}

void PanelNewBattlefieldResult_PersonalIncome::SetData(const BattleResultData::ClientPrivateIncomeBean& income) {
  _rank->SetText(IncomeText(income.rankIncome));
  _score->SetText(std::to_string(income.scoreIncome));
  _total->SetText(std::to_string(income.totalIncome));
  // Blank and not "--" while VIP is hidden, to go with the title that the page empties under the
  // same condition.
  _vip->SetText(GameLobbyManager::IsHideVip() ? "" : BonusText(income.vipAddition, income.vipPercent));
  _gangRank->SetText(BonusText(income.gangRankAddition, income.gangRankPercent));
}

COMPONENT(PanelNewBattlefieldResult_GangIncome) { Bind<&Self::_rank, &Self::_cityAddition, &Self::_cityNum>(type); }

void PanelNewBattlefieldResult_GangIncome::SetData(const BattleResultData::ClientGangIncomeBean& income) {
  _rank->SetText(IncomeText(income.rankIncome));
  _cityAddition->SetText(BonusText(income.cityNumAddition, income.cityNumPercent));
  _cityNum->SetText(IncomeText(income.cityNum));
}

COMPONENT(PanelNewBattlefieldResult_Page2) {
  Bind<&Self::_personalGoldIncome2, &Self::_personalScoreIncome2, &Self::_gangScoreIncome, &Self::_vipTitle>(type);
}

void PanelNewBattlefieldResult_Page2::SetData(const BattleResultData& data) {
  _personalGoldIncome2->SetData(data._privateGoldIncome);
  _personalScoreIncome2->SetData(data._privateScoreIncome);
  _gangScoreIncome->SetData(data._gangScoreIncome);
  if (GameLobbyManager::IsHideVip()) _vipTitle->SetText("");  // its column keeps its room
}

COMPONENT(PanelNewBattlefieldResult_Page5) {
  Bind<&Self::_killCountLabel, &Self::_lostCountLabel, &Self::_produceCountLabel, &Self::_kingArmyCountLabel,
       &Self::_levelLabel, &Self::_armyCountLabel, &Self::_leaderLabel, &Self::_rankLabel, &Self::_builds,
       &Self::_resources, &Self::_go_item_personalInfo, &Self::_noResources>(type);
}

void PanelNewBattlefieldResult_Page5::SetData(const BattleResultData& data) {
  _killCountLabel->SetText(std::to_string(data._killCount));
  _lostCountLabel->SetText(std::to_string(data._lostCount));
  _produceCountLabel->SetText(std::to_string(data._produceCount));
  _kingArmyCountLabel->SetText(std::to_string(data._kingArmyCount));
  _levelLabel->SetText(std::to_string(data._level));
  _armyCountLabel->SetText(Format("{0}/{1}", data._armyCount, data._maxArmyCount));
  _leaderLabel->SetText(Format("{0}/{1}", data._leaderPoint, data._maxLeaderPoint));
  // -1 stands for no rank and gets a localized text in place of a number.
  _rankLabel->SetText(data._personalRank == -1 ? Localization::Get("Rank_wu") : std::to_string(data._personalRank));
  RefreshBuildData(data);
  RefreshPersonalData(data);
}

void PanelNewBattlefieldResult_Page5::RefreshBuildData(const BattleResultData& data) {
  size_t line = 0;
  // Lines and buildings are matched by position alone, so the children of _builds must be in the
  // order of data._builds and at least as many.
  for (const auto& [kind, held] : data._builds) ShowHeld(_builds->Child(line++), held);
}

void PanelNewBattlefieldResult_Page5::RefreshPersonalData(const BattleResultData& data) {
  std::vector<std::pair<const path::Goods*, BattleResultData::RecordInfo>> known;
  for (const auto& [id, held] : data._resources) {
    // Goods that the configuration does not know are dropped, as there is no name or picture to
    // show for them: of three ids with one unknown, two rows remain.
    if (const path::Goods* goods = GoodsManager::GetGoods(id)) known.emplace_back(goods, held);
  }
  FillRows(_resources, _go_item_personalInfo, known, [](const Ref<Object>& line, const auto& resource) {
    line->Find("Picture")->Get<TextureWidget>()->SetTexture(IconBundleManager::Get(*resource.first));
    line->Find("Label")->Get<Label>()->SetText(resource.first->name);
    ShowHeld(line, resource.second);
  });
  // Asks the filtered list, so the note also appears when there were resources but none of them is
  // known.
  _noResources->SetActive(known.empty());
}

}  // namespace kx
