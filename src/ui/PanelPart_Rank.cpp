/*
 * Shows a rank: a medal for the first three, a number for the rest, "--" for anything below 1.
 * Templates with a `_change` widget also show how the rank has moved.
 */
#include "ui/PanelPart_Rank.hpp"

namespace kx {

COMPONENT(PanelPart_Rank) {
  type.Field("_medal", &Self::_medal);
  type.Field("_number", &Self::_number);
  type.Optional("_change", &Self::_change);
}

void PanelPart_Rank::Show(int rank, int32_t change) {
  static constexpr const char* Medals[] = {"rank_first", "rank_second", "rank_third"};
  const bool hasMedal = rank >= 1 && rank <= 3;
  _medal->GetObject().SetActive(hasMedal);
  _number->GetObject().SetActive(!hasMedal);
  if (hasMedal) {
    _medal->SetSprite(Medals[rank - 1]);
  } else {
    _number->SetText(rank < 1 ? "--" : std::to_string(rank));
  }
  if (!_change) return;
  static constexpr const char* Changes[] = {"arrow_down", "rank_no_change", "arrow_up", "rank_new"};
  const bool isKnown = change >= Fallen && change <= New;
  _change->GetObject().SetActive(isKnown);
  // The table starts at −1, so `Fallen` must be −1 and `New` 2: a change of 0 takes entry 1,
  // "rank_no_change". Values outside that range hide the sign instead of reading past the table.
  if (isKnown) _change->SetSprite(Changes[change + 1]);
}

}  // namespace kx
