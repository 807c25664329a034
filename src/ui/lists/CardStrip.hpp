#pragma once

#include <string>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

/// Cards side by side in a row that is dragged freely. The one in the middle is chosen, and larger than the others,
/// which `Mask` covers where they have one. It is the piece `CardStrip`, whose child is the card that code copies.
///
///     _cards->Show<PanelFormTroopItem>(rows, 0, [](auto& card, const Row& row) { card.SetData(row); });
class CardStrip : public Component, public TouchListener {
  COMPONENT_CLASS(CardStrip);

 public:
  Event<int> onChosen;  ///< another card has come to the middle; also the first one after `Show`

  /// `fill` is that of `FillRows`.
  template <class Card, class Items, class Fill>
  void Show(const Items& items, int chosen, const Fill& fill) {
    FillRows<Card>(Ref<Object>(&_center->GetObject()), _item, items, fill);
    PutInMiddle(static_cast<int>(std::distance(items.begin(), items.end())), chosen);
  }
  /// Brings a card to the middle. Nothing happens when there is none of this number.
  void Choose(int index);
  int Chosen() const { return _chosen; }
  Ref<Object> CardAt(int index) const { return _center->GetObject().Find(std::to_string(index)); }

  void OnScroll(float notches) override { Choose(_chosen + (notches < 0 ? 1 : -1)); }
  bool TakesScrolls() const override { return true; }

 private:
  void Wake() override;
  void Late() override;
  void PutInMiddle(int count, int chosen);
  /// Sizes the cards by their places, and gives the one in the middle; -1 when it is empty there.
  int Arrange();

  float _sideScale = 0.7f;
  Ref<CenterOnChild> _center;
  Ref<Object> _item;
  int _count = 0, _chosen = -1;
};

}  // namespace kx
