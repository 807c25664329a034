/*
 * Fills a list with the standings of one battlefield in one season, asked for once in Init. The
 * row filler is bound before the request goes out, so it is in place when the reply shows its
 * rows. An empty reply turns on the "none" object instead.
 */
#include "alliance/season/PanelTournamentFinalsRank.hpp"

#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

using namespace lobby::protocol::tournament;

COMPONENT(PanelTournamentFinalsRank) { Bind<&Self::_scrollview, &Self::_none, &Self::OnBtnClose>(type); }

void PanelTournamentFinalsRank::Init(int32_t season, int32_t battleId) {
  // The standing comes by value, so overwriting its rankChange leaves the listed entry untouched.
  _rows.Bind(_scrollview, [battleId](const Ref<Object>& row, CupRankRow::Standing standing) {
    standing.rankChange = PanelPart_Rank::Unknown;  // nothing moves any more
    row->Get<CupRankRow>()->Show(standing, battleId);
  });
  Request<LobbyLeagueMatchHistoryRankReq, LobbyLeagueMatchHistoryRankRep>(
      this, {.battleId = battleId, .seasonId = season, .count = PanelTournamentGangScoreRankInfo::COUNT_PER_PAGE},
      {.isRepeated = true})
      .Then([this](const LobbyLeagueMatchHistoryRankRep::Data& reply) {
        // The rank serves as the key of each row.
        _rows.Show(reply.tournamentGangScoreRankInfoList, [](const CupRankRow::Standing& each) { return each.rank; });
        _none->SetActive(_rows.Items().IsEmpty());
      });
}

void PanelTournamentFinalsRank::OnBtnClose() { ClosePopup(this); }

}  // namespace kx
