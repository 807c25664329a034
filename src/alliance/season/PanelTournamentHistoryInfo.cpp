/*
 * Lists past tournaments, one row each, from a single request made in Start. The filler is bound
 * first, then the reply's list is shown, or the tip when it is empty. Filling a row needs nothing
 * but the entry itself, so OnFillData is static.
 */
#include "alliance/season/PanelTournamentHistoryInfo.hpp"

#include "alliance/UIGangFlag.hpp"
#include "base/clock.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::tournament;

COMPONENT(PanelTournamentHistoryInfo) { Bind<&Self::_scrollview, &Self::_lbl_tip, &Self::OnBtnClose>(type); }

void PanelTournamentHistoryInfo::Start() {
  _tournaments.Bind(_scrollview, OnFillData);
  Request<TournamentHistoryInfoReq, TournamentHistoryInfoRep>(this, {}, {.isRepeated = true})
      .Then([this](const TournamentHistoryInfoRep::Data& reply) {
        // The negated id as key puts higher ids first: 7 becomes -7, which sorts before -6. It is
        // widened to 64 bits before the sign changes.
        _tournaments.Show(reply.tournamentHistoryInfoList,
                          [](const Tournament& each) { return -int64_t{each.tournamentId}; });
        _lbl_tip->SetActive(reply.tournamentHistoryInfoList.IsEmpty());
      });
}

void PanelTournamentHistoryInfo::OnFillData(const Ref<Object>& row, const Tournament& tournament) {
  constexpr Color COLOR_1{254 / 255.f, 134 / 255.f, 15 / 255.f, 1}, COLOR_2to6{102 / 255.f, 0, 102 / 255.f, 1};
  constexpr int32_t LAST_HONOURED = 6;
  WriteIn(row, "lbl_tournamentId", std::to_string(tournament.tournamentId));
  WriteIn(row, "lbl_time", FormatDate(FromUnixMilliseconds(tournament.time), Localization::Get("DAY_OF_A_YEAR")));

  // A negative gangId marks a season without a winner; 0 still counts as one. Name and leader then
  // show dashes, and the flag is hidden and not updated.
  const bool hasWinner = tournament.gangId >= 0;
  WriteIn(row, "lbl_gangName", hasWinner ? tournament.name.Verbatim() : "--");
  WriteIn(row, "lbl_leader", hasWinner ? tournament.leader.Verbatim() : "--");
  const auto flag = row->FindDeep("gangFlag");
  flag->SetActive(hasWinner);
  if (hasWinner) flag->Get<UIGangFlag>()->UpdateView(tournament.gangFlagBean, false);

  const int32_t rank = tournament.myRank;
  WriteIn(row, "lbl_myRank", rank >= 1 ? std::to_string(rank) : "--");
  // The disc has one colour for rank 1 and another for 2 to 6. Rank 7 shows its number without a
  // disc, and a rank below 1 shows dashes.
  const auto disc = row->FindDeep("spr_myRankBg");
  disc->SetActive(rank >= 1 && rank <= LAST_HONOURED);
  disc->Get<SpriteWidget>()->SetColor(rank == 1 ? COLOR_1 : COLOR_2to6);
}

void PanelTournamentHistoryInfo::OnBtnClose() { ClosePopup(this); }

}  // namespace kx
