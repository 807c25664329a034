#pragma once

#include <optional>
#include <vector>

#include "alliance/season/CupRankRow.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The league's rankings, one for each cup of each season. Pulling the list past its end brings the next page.
class PanelTournamentGangScoreRankInfo : public Component {
  COMPONENT_CLASS(PanelTournamentGangScoreRankInfo);

 public:
  static constexpr int32_t COUNT_PER_PAGE = 50;

  /// The cup that it begins with, right after it was opened. Otherwise it is that of the role's alliance.
  void Init(int32_t battleId) { _battleId = battleId; }

  /// 1 to 3; 0 for a battlefield that is no cup's.
  static int32_t GetLevel(int32_t battleId);
  /// The sprite.
  static const char* CupOfLevel(int32_t level);

 private:
  using Seasons = lobby::protocol::tournament::TournamentGangScoreRankInfoRep::Data;

  void Wake() override;
  void Start() override { RequestRank(); }
  void RequestRank();
  void TakeSeasons(const Seasons& reply);
  void TakePage(int32_t totalPage, const List<CupRankRow::Standing>& rows, const CupRankRow::Standing& myRank);
  void OnDragFinished();

  int32_t CurSeason() const;
  /// Those of the selected season, the highest first, and the one that the alliance played for.
  lobby::protocol::tournament::LeagueMatchHistoryBattleIdsBean SelectedCups() const;
  /// The first one unless `wanted` is among them; -1 when there are none.
  int32_t CupOrFirst(int32_t wanted) const;
  void UpdateTabs();
  void SelectCup(int32_t battleId);
  void OnTabTitleClick(Ref<Object> tab);
  void OnTabCupClick(Ref<Object> tab);
  void OnBtnInfo();
  void OnBtnClose();

  Ref<PanelScrollView> _psv;
  Ref<Object> _lbl_tip, _btn_title, _btn_cup;
  Ref<CupRankRow> _myRankItem;

  ShownList<CupRankRow::Standing> _rows;
  std::optional<Seasons> _seasons;
  int32_t _selectSeason = 0, _battleId = 0;
  int32_t _curPage = 1, _totalPage = 1;  ///< the page to ask for next
  int _asked = 0;                        ///< counts requests: only the reply to the latest is taken
};

}  // namespace kx
