/*
 * Shows one cup's ranking page by page, with tabs for the season and the cup. Start asks for the
 * first page; its reply also brings the seasons, from which the tabs are built. Choosing a tab
 * goes through SelectCup, which empties the list and asks again from page 1, while a pull at the
 * end of the list asks for the page in _curPage. Replies pass through one handler, which drops
 * those that a later request has overtaken.
 */
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"

#include <ranges>

#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::tournament;

COMPONENT(PanelTournamentGangScoreRankInfo) {
  Bind<&Self::_psv, &Self::_lbl_tip, &Self::_btn_title, &Self::_btn_cup, &Self::_myRankItem, &Self::OnTabTitleClick,
       &Self::OnTabCupClick, &Self::OnBtnInfo, &Self::OnBtnClose>(type);
}

int32_t PanelTournamentGangScoreRankInfo::GetLevel(int32_t battleId) {
  const auto* cup = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldCup>().Get(battleId);
  return cup ? cup->needGangMatchLevel : 0;
}

// Levels outside 1 to 3 are pulled to the nearest end, so the 0 that GetLevel gives for an unknown
// battlefield yields "cup_third" and the index stays within the array.
const char* PanelTournamentGangScoreRankInfo::CupOfLevel(int32_t level) {
  constexpr const char* CUPS[] = {"cup_third", "cup_second", "cup_first"};
  return CUPS[std::clamp(level, 1, 3) - 1];
}

void PanelTournamentGangScoreRankInfo::Wake() {
  // Captures the panel and not the id, so that a row is filled with the cup chosen at that moment.
  _rows.Bind(_psv, [this](const Ref<Object>& row, const CupRankRow::Standing& standing) {
    row->Get<CupRankRow>()->Show(standing, _battleId);
  });
  _psv->DragPanel()->onDragFinished.Add(this, &Self::OnDragFinished);
}

// The list.

void PanelTournamentGangScoreRankInfo::RequestRank() {
  // The lambda keeps the number of its own request. If request 1 is still open when a tab click
  // sends request 2, _asked is 2, and reply 1 is dropped instead of mixing its rows into the new
  // list.
  const auto take = [this, asked = ++_asked]<class Reply>(const Reply& reply) {
    if (asked != _asked) return;
    // Only the reply for the running season has the lists of cups. They are taken before the page,
    // because TakeSeasons may change _battleId, which TakePage uses for the own row.
    if constexpr (std::same_as<Reply, Seasons>) TakeSeasons(reply);
    TakePage(reply.totalPage, reply.tournamentGangScoreRankInfoList, reply.myRank);
  };
  // The test for _seasons has to come first: CurSeason reads the reply, which does not exist
  // before the first answer.
  if (!_seasons || _selectSeason == CurSeason()) {
    Request<TournamentGangScoreRankInfoReq, TournamentGangScoreRankInfoRep>(
        this, {.battleId = _battleId, .page = _curPage, .count = COUNT_PER_PAGE}, {.isRepeated = true})
        .Then(take);
  } else {
    Request<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(
        this, {.battleId = _battleId, .seasonId = _selectSeason, .page = _curPage, .count = COUNT_PER_PAGE},
        {.isRepeated = true})
        .Then(take);
  }
}

/// The tabs come of the first reply, and stay.
void PanelTournamentGangScoreRankInfo::TakeSeasons(const Seasons& reply) {
  if (_seasons) return;
  _seasons = reply;
  _selectSeason = CurSeason();
  // CupOrFirst looks among the cups of _selectSeason, so the season has to be set before this
  // line.
  if (!reply.curBattleIds.Contains(_battleId)) _battleId = CupOrFirst(reply.myBattleId);
  UpdateTabs();
}

void PanelTournamentGangScoreRankInfo::TakePage(int32_t totalPage, const List<CupRankRow::Standing>& rows,
                                                const CupRankRow::Standing& myRank) {
  // Page 1 replaces the list and later pages are appended. The counter moves only when a page
  // arrives, so after a failed request the next pull asks for the same page. With 3 pages it ends
  // at 4, which OnDragFinished takes as the end.
  if (_curPage++ == 1) {
    _totalPage = totalPage;
    _rows.Show(rows);
    _myRankItem->GetObject().SetActive(true);
    _myRankItem->Show(myRank, _battleId);
  } else {
    List<CupRankRow::Standing> all = _rows.Items().Copy();
    all.Append(rows.begin(), rows.end());
    _rows.Update(all);
  }
  _lbl_tip->SetActive(_rows.Items().IsEmpty());
}

void PanelTournamentGangScoreRankInfo::OnDragFinished() {
  if (_curPage > _totalPage || UIManager::IsWaiting() || !_psv->MatchRefresh()) return;
  _psv->DragPanel()->Stop();
  RequestRank();
}

// The tabs.

int32_t PanelTournamentGangScoreRankInfo::CurSeason() const {
  // The running season follows the past ones: with 4 in the history it is number 5.
  return static_cast<int32_t>(_seasons->historyBattleIds.Size()) + 1;
}

LeagueMatchHistoryBattleIdsBean PanelTournamentGangScoreRankInfo::SelectedCups() const {
  LeagueMatchHistoryBattleIdsBean cups;
  if (_selectSeason == CurSeason()) {
    cups = {_seasons->curBattleIds, _seasons->myBattleId};
  } else if (const auto* past = _seasons->historyBattleIds.Find(_selectSeason)) {
    // A season that the history lacks leaves the bean as constructed.
    cups = *past;
  }
  // Sorting works on a copy, so that the order in the stored reply is not changed.
  cups.battleIds = cups.battleIds.Copy();
  std::ranges::sort(cups.battleIds, std::greater());
  return cups;
}

int32_t PanelTournamentGangScoreRankInfo::CupOrFirst(int32_t wanted) const {
  const List<int32_t> ids = SelectedCups().battleIds;
  return ids.Contains(wanted) ? wanted : ids.IsEmpty() ? -1 : ids.First();
}

void PanelTournamentGangScoreRankInfo::UpdateTabs() {
  // The end of iota is exclusive, hence the + 1. In season 5 the tabs read 5, 4, 3, 2, 1, and
  // OnTabTitleClick relies on this order.
  const auto newestFirst = std::views::iota(1, CurSeason() + 1) | std::views::reverse;
  FillRows(_btn_title->Parent(), _btn_title, newestFirst, [&](const Ref<Object>& tab, int32_t season) {
    tab->Below<Label>()->SetText(Format(Localization::Get("panelTournamentGangScoreRankInfo_Season"), season));
    tab->Get<Button>()->SetSkin(season == _selectSeason ? "tab.side.on" : "tab.side");
  });
  FillRows(_btn_cup->Parent(), _btn_cup, SelectedCups().battleIds, [&](const Ref<Object>& tab, int32_t id) {
    const int32_t level = std::clamp(GetLevel(id), 1, 3);
    tab->Below<Label>()->SetText(Localization::Get("panelTournamentGangScoreRankInfo_Level" + std::to_string(level)));
    tab->Find("Cup")->Get<SpriteWidget>()->SetSprite(CupOfLevel(level));
    tab->Get<Button>()->SetSkin(id == _battleId ? "tab.on" : "tab");
  });
}

// Clears what belongs to the former cup before asking, so that its rows and own rank do not stand
// under the new tab while the reply is on its way.
void PanelTournamentGangScoreRankInfo::SelectCup(int32_t battleId) {
  _battleId = battleId;
  _curPage = _totalPage = 1;
  _rows.Show({});
  _myRankItem->GetObject().SetActive(false);
  _lbl_tip->SetActive(false);
  UpdateTabs();
  RequestRank();
}

void PanelTournamentGangScoreRankInfo::OnTabTitleClick(Ref<Object> tab) {
  // Turns the row back into a season: in season 5, row 0 is 5 and row 2 is 3.
  const int32_t season = CurSeason() - static_cast<int32_t>(RowOf(tab).value());
  // A click on the season already shown does nothing. The exchange stores the new season first, so
  // SelectedCups already gives that season's cups.
  if (std::exchange(_selectSeason, season) != season) SelectCup(CupOrFirst(SelectedCups().myBattleId));
}

void PanelTournamentGangScoreRankInfo::OnTabCupClick(Ref<Object> tab) {
  // The row is a valid index because UpdateTabs filled the tabs from the same sorted list.
  SelectCup(SelectedCups().battleIds[RowOf(tab).value()]);
}

void PanelTournamentGangScoreRankInfo::OnBtnInfo() { UIManager::ShowInfo("panelTournamentGangScoreRankInfo_Info"); }
void PanelTournamentGangScoreRankInfo::OnBtnClose() { ClosePopup(this); }

}  // namespace kx
