/*
 * Keeps a row of cards sized by their distance from the middle of the window and reports which one
 * is chosen. `Show` fills the row and centres a card at once; from then on `Late` sizes the cards
 * each frame and calls `onChosen` when another has arrived. `Choose` only starts the movement, and
 * the choice follows from it.
 */
#include "ui/lists/CardStrip.hpp"

#include "ui/lists/CenterAtOnce.hpp"

namespace kx {

COMPONENT(CardStrip) { Bind<&Self::_sideScale, &Self::_center>(type); }

void CardStrip::Wake() { _item = _center->GetObject().Child(0); }

void CardStrip::PutInMiddle(int count, int chosen) {
  _count = count;
  _chosen = -1;
  if (count == 0) return;
  World::Current().Service<Screen>().Settle();
  // A number outside of the row falls back to the first card.
  chosen = chosen < 0 || chosen >= count ? 0 : chosen;
  CenterAtOnce(_center, static_cast<size_t>(count), static_cast<size_t>(chosen));
  Arrange();
  _chosen = chosen;
  onChosen(chosen);
}

void CardStrip::Choose(int index) {
  if (index >= 0 && index < _count && index != _chosen) _center->CenterOn(CardAt(index));
}

int CardStrip::Arrange() {
  constexpr float NEAR = 50, FADING = 100;  ///< units from the middle
  const Object& window = _center->GetObject().Above<ScrollArea>()->GetObject();
  const float middle = window.Get<Panel>()->ClipBox().Center().x;
  int nearest = -1;
  // Runs backwards, so that the lower index wins if two cards are near.
  for (int i = _count - 1; i >= 0; --i) {
    const Ref<Object> card = CardAt(i);
    const float distance = std::abs(window.ToLocal(card->WorldPosition()).x - middle);
    const bool isNear = distance <= NEAR;
    // With a side scale of 0.7, a card 25 units away gets 0.925 and one at 50 gets 0.85; beyond
    // that it drops to 0.7.
    const float scale = isNear ? Lerp(1.0f, _sideScale, distance / FADING) : _sideScale;
    card->SetScale({scale, scale, 1});
    if (const auto mask = card->Find("Mask")) mask->SetActive(!isNear);
    if (isNear) nearest = i;
  }
  return nearest;
}

/// On its way to a card that was tapped, it passes others without choosing them.
void CardStrip::Late() {
  if (_count == 0) return;
  int now = Arrange();
  if (_center->GetObject().Above<ScrollArea>()->IsSpringing()) now = static_cast<int>(*RowOf(_center->Centered()));
  // An empty middle keeps the last choice. Otherwise the exchange stores the new one before the
  // event, which thus comes once for each change.
  if (now < 0 || std::exchange(_chosen, now) == now) return;
  onChosen(now);
}

}  // namespace kx
