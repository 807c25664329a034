#include "ui/widgets/PanelPart_Rank.hpp"

namespace kx {

COMPONENT(PanelPart_Rank) {
  Bind<&Self::_medal, &Self::_number>(type);
  BindOptional<&Self::_change>(type);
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
  if (isKnown) _change->SetSprite(Changes[change + 1]);
}

}  // namespace kx
