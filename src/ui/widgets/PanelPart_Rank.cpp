/*
 * Shows a place as a medal or a number, and beside it, where the piece has a `_change` sprite, how
 * the place has moved. `Show` builds on `ShowNumber` and then lets the medal take the number's
 * place.
 */
#include "ui/widgets/PanelPart_Rank.hpp"

#include "base/format.hpp"
#include "base/numbers.hpp"
#include "resources/Localization.hpp"

namespace kx {

COMPONENT(PanelPart_Rank) {
  Bind<&Self::_medal, &Self::_number>(type);
  BindOptional<&Self::_change>(type);
}

std::string PanelPart_Rank::MedalOf(int rank) {
  constexpr const char* MEDALS[] = {"rank_first", "rank_second", "rank_third"};
  // Ranks such as 0 or 4 give an empty name, which `Show` takes as the sign to keep the number.
  return rank >= 1 && rank <= std::ssize(MEDALS) ? MEDALS[rank - 1] : "";
}

std::string PanelPart_Rank::PlaceOf(int rank) {
  return Format(Localization::Get(Format("PLACE_{0}", OrdinalSuffix(rank))), rank);
}

void PanelPart_Rank::ShowNumber(int number) {
  _medal->GetObject().SetActive(false);
  _number->GetObject().SetActive(true);
  _number->SetText(number < 1 ? "--" : std::to_string(number));
}

void PanelPart_Rank::Show(int rank, int32_t change) {
  ShowNumber(rank);
  const std::string medal = MedalOf(rank);
  _medal->GetObject().SetActive(!medal.empty());
  _medal->SetSprite(medal);
  _number->GetObject().SetActive(medal.empty());
  if (!_change) return;
  static constexpr const char* Changes[] = {"arrow_down", "rank_no_change", "arrow_up", "rank_new"};
  const bool isKnown = change >= Fallen && change <= New;
  _change->GetObject().SetActive(isKnown);
  // Values start at -1, so `Fallen` picks entry 0 and `New` entry 3; `isKnown` keeps the index
  // inside the array.
  if (isKnown) _change->SetSprite(Changes[change + 1]);
}

}  // namespace kx
