/*
 * Fills a row of the cup's ranking from one standing. An alliance without a rank keeps its row,
 * but with dashes for its names and figures and without place, flag and cup.
 */
#include "alliance/season/CupRankRow.hpp"

#include "alliance/UIGangFlag.hpp"
#include "alliance/season/PanelTournamentGangScoreRankInfo.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/draw/style.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

COMPONENT(CupRankRow) {
  Bind<&Self::_highlight, &Self::_unjoin, &Self::_place, &Self::_flag, &Self::_cup, &Self::_change, &Self::_name,
       &Self::_leader, &Self::_championCount, &Self::_cityNum, &Self::_cupNum>(type);
}

void CupRankRow::Show(const Standing& standing, int32_t battleId) {
  const bool isRanked = standing.rank >= 1;
  const auto figure = [&](int32_t number) { return isRanked ? std::to_string(number) : "--"; };
  _highlight->SetActive(isRanked && standing.gangId == GameLobbyManager::RoleData.gangId);
  _unjoin->SetActive(!isRanked);
  _place->GetObject().SetActive(isRanked);
  _place->Show(standing.rank, standing.rankChange);

  const bool hasRisen = standing.rankChange == PanelPart_Rank::Risen;
  const bool hasMoved = isRanked && (hasRisen || standing.rankChange == PanelPart_Rank::Fallen);
  // The number is shown without its sign, since the colour tells the direction: a fall by 3 reads
  // "3" in the danger colour. Widening comes first because the lowest 32-bit value has no positive
  // counterpart.
  _change->SetText(hasMoved ? std::to_string(std::abs(int64_t{standing.changeNumber})) : "");
  // Without a move this picks the danger colour too, which doesn't show as the text is empty.
  _change->SetColor(Style::GetColor(hasRisen ? "good" : "danger"));

  _flag->GetObject().SetActive(isRanked);
  if (isRanked) _flag->UpdateView(standing.gangFlagBean, false);
  _name->SetText(isRanked ? standing.name.Verbatim() : "--");
  _leader->SetText(isRanked ? standing.leader.Verbatim() : "--");
  _championCount->SetText(figure(standing.championCount));
  _cityNum->SetText(figure(standing.totalCityCnt));
  _cupNum->SetText(figure(standing.cupNum));

  using Ranks = PanelTournamentGangScoreRankInfo;
  const int32_t level = Ranks::GetLevel(battleId);
  // A battlefield whose level is 0 or less has no cup to show, even for a ranked alliance.
  _cup->GetObject().SetActive(isRanked && level > 0);
  _cup->SetSprite(Ranks::CupOfLevel(level));
}

}  // namespace kx
