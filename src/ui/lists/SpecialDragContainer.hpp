#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A component on a card of a carousel that shows what the card stands for.
class ISpecialDargItem {
 public:
  virtual ~ISpecialDargItem() = default;
  virtual void UpdateInfo(const Any& data) = 0;
};

/// A carousel: one card in front, the next ones smaller at its sides. A drag, a swipe or the wheel turns it by a card.
/// Its cards are copies of `_item`, each named by the index of what it shows; without an `_item` they are its children,
/// and each shows what has its own number.
class SpecialDragContainer : public Component, public TouchListener {
  COMPONENT_CLASS(SpecialDragContainer);

 public:
  /// The four places of a carousel.
  enum class CardState { Front, Right, Back, Left };

  float _middleAlpha = 0.5f;  ///< of the cards at the sides
  /// The card at the left stays to the right of it, if need be partly behind the one in front. It is counted from the
  /// middle of the carousel.
  std::optional<float> leftEdge;

  Event<> onBeginDrag;        ///< the player begins to turn it
  Event<int> onDragFinished;  ///< a card has come to the front; also after new data

  /// Shows the cards for `data`. With `isResetPos` the one for `startPos` comes to the front.
  void SetData(std::vector<Any> data, bool isResetPos, int startPos);
  /// Turns to a card, one after the other, the shorter way round.
  void LoacationCard(int index);
  /// Something has changed about one of them.
  void UpdateCardInfoByIdx(int idx, Any data);
  /// The same, but left out while the carousel turns.
  void UpdateCurCardInfo(int index, Any data);
  int CurIdx() const { return _curIdx; }
  bool IsTurning() const { return _isTurning; }

  void OnPress(bool isDown) override;
  void OnDrag(Vec2 delta) override;
  void OnScroll(float notches) override { Turn(notches < 0 ? 1 : -1); }
  bool TakesDrags() const override { return IsEnabled(); }
  bool TakesScrolls() const override { return IsEnabled(); }

 private:
  /// How a card looks at a place.
  struct Look {
    Vec3 position;
    float scale = 1, alpha = 1;
  };
  struct Card {
    Ref<Object> go;
    Look from, to;
  };

  void Wake() override;
  void Late() override;
  void PutPages();
  float LeftRadius() const;
  Look LookAt(CardState place) const;
  int IndexAt(CardState place) const;
  bool IsInside(int index) const { return index >= 0 && index < static_cast<int>(_data.size()); }

  /// One card further; `step` is 1 or -1. Nothing happens at an end, or while it turns.
  void Turn(int step);
  Task WalkTo(int index);
  void UpdateCards();
  void Show(float part);
  /// Larger cards lie over smaller ones, at the depths that all of them have together.
  void OrderDepths();
  void Finish();

  float _radius = 230;  ///< how far the side cards are away
  float _middleScale = 0.6f;
  float _middleY = -100;   ///< how high they stand
  float _rotateSpeed = 1;  ///< seconds for a turn
  bool _isCircle = false;  ///< the last one is followed by the first
  Ref<Object> _item, _content;

  std::vector<Ref<Object>> _pages;  ///< its children, when they are the cards
  std::array<Card, 4> _cards;       ///< by their places
  std::vector<Any> _data;
  int _curIdx = 0;
  int _step = 0;  ///< of the latest turn
  bool _isTurning = false, _hasBegun = false;
  Task _walk;
};

}  // namespace kx
