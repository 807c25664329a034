/*
 * Writes the figures of two configuration tables into the labels of a window, once, in Start. The
 * upper part takes what each cup is worth and what opens the next one; below it, one row is made
 * for each of the ranks 1 to 6. RuleFigure does the formatting and copes with rows that the tables
 * lack, so the lookups pass their pointers on unchecked.
 */
#include "alliance/season/PanelTournamentRule.hpp"

#include <array>

#include "config/battlefield.hpp"
#include "config/rewards.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {
namespace {

/// A figure of a table's row behind a sign; dashes when there is no such row.
template <class Row>
std::string RuleFigure(const char* sign, const Row* row, int32_t Row::*figure) {
  // The member pointer picks the column: for a row whose figure is 3, the sign "x" gives "x3".
  return row ? sign + std::to_string(row->*figure) : "--";
}

}  // namespace

COMPONENT(PanelTournamentRule) { Bind<&Self::_rankRow, &Self::OnBtnClose>(type); }

void PanelTournamentRule::Start() {
  using Cup = path::BattlefieldCup;
  using Prize = path::BattlefieldPrizePoorDistributionl;
  constexpr std::array RANKS = {1, 2, 3, 4, 5, 6};
  const auto& cups = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldCup>();
  const auto& prizes = ResourceLoader::ConfigSets().GetConfig<path::TBattlefieldPrizePoorDistributionl>();
  const Ref<Object> window = &GetObject();

  // The three worths are read from the first row of the table, whichever cup that is. An empty
  // table has no first row to dereference, so null is passed.
  const Cup* worth = cups.begin() == cups.end() ? nullptr : &*cups.begin();
  WriteIn(window, "goldWorth", RuleFigure("= ", worth, &Cup::cupGoldScore));
  WriteIn(window, "silverWorth", RuleFigure("= ", worth, &Cup::cupSilverScore));
  WriteIn(window, "copperWorth", RuleFigure("= ", worth, &Cup::cupCopperScore));
  // What gold needs is counted in silver and stands in gold's own row; likewise silver's row holds
  // its need of copper.
  WriteIn(window, "goldNeeds", RuleFigure("x", cups.Get(GOLD), &Cup::openNeedSilver));
  WriteIn(window, "silverNeeds", RuleFigure("x", cups.Get(SILVER), &Cup::openNeedCopper));

  FillRows(_rankRow->Parent(), _rankRow, RANKS, [&](const Ref<Object>& row, int32_t rank) {
    row->Below<PanelPart_Rank>()->Show(rank);
    // Prizes are keyed by cup and rank together, so a missing pair turns only its own figure into
    // dashes.
    WriteIn(row, "gold", RuleFigure("x", prizes.Get(GOLD, rank), &Prize::cupGoldCnt));
    WriteIn(row, "silver", RuleFigure("x", prizes.Get(SILVER, rank), &Prize::cupSilverCnt));
    WriteIn(row, "copper", RuleFigure("x", prizes.Get(COPPER, rank), &Prize::cupCopperCnt));
  });
}

void PanelTournamentRule::OnBtnClose() { ClosePopup(this); }

}  // namespace kx
