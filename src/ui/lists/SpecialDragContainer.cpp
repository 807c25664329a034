/*
 * Keeps four cards in an array ordered by place (front, right, back, left) and turns them by
 * rotating that array. `SetData` puts the cards in place at once. `Turn` moves `_curIdx`, rotates,
 * lets `UpdateCards` give each card its target look and record, and glides with `Show` until
 * `Finish` reports the card in front. `_isTurning` locks out further turns meanwhile.
 * `LoacationCard` runs a task that repeats `Turn` and waits for that lock to clear each time.
 */
#include "ui/lists/SpecialDragContainer.hpp"

#include <algorithm>

#include "app/device/AudioManager.hpp"
#include "engine/motion/motions.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(SpecialDragContainer) {
  Bind<&Self::_middleAlpha, &Self::_radius, &Self::_middleScale, &Self::_middleY, &Self::_rotateSpeed,
       &Self::_isCircle>(type);
  // Both may be left out: `Wake` then takes the children as cards, and its own object as the
  // parent of copies.
  BindOptional<&Self::_item, &Self::_content>(type);
}

void SpecialDragContainer::Wake() {
  if (!_content) _content = &GetObject();
  // All at once, so that they are there when the panels of a popup get their depths.
  if (_item) {
    for (Card& card : _cards) card.go = Object::Copy(_item, _content);
    _item->SetActive(false);
  } else {
    for (auto& child : GetObject().Children()) {
      // Only children that are active now become cards, and at most four, one for each place.
      if (child->IsActiveSelf() && _pages.size() < _cards.size()) _pages.push_back(child);
    }
    PutPages();
  }
  // `Show` sets the alpha through this panel without a check, so each card must have one.
  for (const Card& card : _cards) {
    if (card.go) card.go->GetOrAdd<Panel>();
  }
}

// Puts page i at place (i - `_curIdx`) modulo 4: with page 1 in front, page 0 gives -1, which
// becomes 3, the left. Clearing the cards first also drops their former looks. Copies of `_item`
// stay where they are.
void SpecialDragContainer::PutPages() {
  if (!_pages.empty()) _cards = {};
  for (size_t i = 0; i < _pages.size(); ++i) {
    const int place = (static_cast<int>(i) - _curIdx) % 4;
    _cards[static_cast<size_t>(place < 0 ? place + 4 : place)].go = _pages[i];
  }
}

float SpecialDragContainer::LeftRadius() const {
  const auto card = _item ? _item->Get<Widget>() : nullptr;
  if (!leftEdge || !card) return _radius;
  // The smaller radius wins. With an edge at -250 and a card 200 wide at scale 0.6, half of it
  // takes 60, so its middle stands at -190 instead of -230.
  return std::min(_radius, -*leftEdge - card->Width() * _middleScale / 2);
}

SpecialDragContainer::Look SpecialDragContainer::LookAt(CardState place) const {
  switch (place) {
    case CardState::Front:
      return {};
    case CardState::Right:
      return {{_radius, _middleY, 0}, _middleScale, _middleAlpha};
    case CardState::Left:
      return {{-LeftRadius(), _middleY, 0}, _middleScale, _middleAlpha};
    default:
      // Scale and alpha are 0 here, so a card at the back can't be seen and may take another
      // record unnoticed.
      return {{0, 2 * _middleY, 0}, 0, 0};
  }
}

// After a step forward the card at the back was at the left before, which is now two behind
// `_curIdx`; after a step back it is two ahead. So its content doesn't change while it shrinks
// away.
int SpecialDragContainer::IndexAt(CardState place) const {
  // The card that goes to the back keeps what it shows.
  const int index = _curIdx + (place == CardState::Front   ? 0
                               : place == CardState::Right ? 1
                               : place == CardState::Left  ? -1
                               : _step > 0                 ? -2
                                                           : 2);
  const int count = static_cast<int>(_data.size());
  // The remainder of a negative number is negative, hence the second one: -1 of 5 records gives 4.
  // Without a circle the result may lie outside the data, and callers check it with `IsInside`.
  return _isCircle && count > 0 ? (index % count + count) % count : index;
}

void SpecialDragContainer::SetData(std::vector<Any> data, bool isResetPos, int startPos) {
  if (!IsEnabled()) return;
  _data = std::move(data);
  // `startPos` also counts without `isResetPos` when the current index no longer exists: at index
  // 7 with 5 new records, a `startPos` of 2 is taken, and one of 9 leads to 0.
  if (isResetPos || !IsInside(_curIdx)) _curIdx = IsInside(startPos) ? startPos : 0;
  PutPages();
  // A glide or walk under way belongs to the old data. `_isTurning` is cleared by hand, since
  // `Turn` refuses every step while it is set.
  StopMotions(&GetObject());
  _walk.Stop();
  _isTurning = false;
  _step = 0;
  UpdateCards();
  Show(1);
  if (!_data.empty()) onDragFinished(_curIdx);
}

/// The left edge moves with the shape of the window.
void SpecialDragContainer::Late() {
  Card& left = _cards[static_cast<size_t>(CardState::Left)];
  const Look look = LookAt(CardState::Left);
  // During a turn the looks are left alone; the first call after it corrects the left card.
  if (_isTurning || _data.empty() || left.to.position == look.position) return;
  left.to = look;
  Show(1);
}

void SpecialDragContainer::UpdateCards() {
  for (size_t place = 0; place < _cards.size(); ++place) {
    Card& card = _cards[place];
    if (!card.go) continue;
    const auto state = static_cast<CardState>(place);
    const int index = IndexAt(state);
    // `Turn` has rotated the cards already, so `to` still holds the look of the place that this
    // card comes from.
    card.from = card.to;
    card.to = LookAt(state);
    const bool hasData = IsInside(index) && !_data[static_cast<size_t>(index)].IsEmpty();
    // An empty record hides its card, except in a list of fewer than four, where the card is shown
    // without being filled.
    card.go->SetActive(hasData || (IsInside(index) && _data.size() < _cards.size()));
    if (!hasData) continue;
    // `UpdateCardInfoByIdx` finds the card by this name.
    card.go->name = std::to_string(index);
    if (const auto item = card.go->Get<ISpecialDargItem>()) item->UpdateInfo(_data[static_cast<size_t>(index)]);
  }
}

void SpecialDragContainer::Show(float part) {
  const float eased = Ease(Curve::QuartInOut, part);
  for (const auto& [go, from, to] : _cards) {
    if (!go) continue;
    go->SetPosition(Lerp(from.position, to.position, eased));
    // The scale follows the plain part, while position and alpha follow the eased one.
    const float scale = Lerp(from.scale, to.scale, part);
    go->SetScale({scale, scale, 1});
    go->Get<Panel>()->alpha = Lerp(from.alpha, to.alpha, eased);
  }
  OrderDepths();
}

// Hands the depths that the panels have already to the cards from the smallest to the largest.
// Equal depths are pushed apart, so 3, 3, 5 become 3, 4, 5; once they differ, further calls only
// deal them out anew and they don't grow.
void SpecialDragContainer::OrderDepths() {
  auto cards = _cards;
  const auto scale = [](const Card& card) { return card.go ? card.go->Scale().x : 0; };
  std::stable_sort(cards.begin(), cards.end(), [&](auto& a, auto& b) { return scale(a) < scale(b); });
  std::vector<Ref<Panel>> panels;
  std::vector<int> depths;
  for (const Card& card : cards) {
    if (!card.go) continue;
    for (auto& panel : card.go->AllBelow<Panel>(true)) {
      panels.push_back(panel);
      depths.push_back(panel->depth);
    }
  }
  std::sort(depths.begin(), depths.end());
  for (size_t i = 0; i < panels.size(); ++i) {
    if (i > 0) depths[i] = std::max(depths[i], depths[i - 1] + 1);
    panels[i]->depth = depths[i];
  }
}

void SpecialDragContainer::UpdateCardInfoByIdx(int idx, Any data) {
  if (!IsInside(idx)) return;
  // Stored even if no card shows it now; `UpdateCards` brings it when its turn comes.
  _data[static_cast<size_t>(idx)] = std::move(data);
  for (const Card& card : _cards) {
    if (!card.go || card.go->name != std::to_string(idx)) continue;
    if (const auto item = card.go->Get<ISpecialDargItem>()) item->UpdateInfo(_data[static_cast<size_t>(idx)]);
    return;
  }
}

void SpecialDragContainer::UpdateCurCardInfo(int index, Any data) {
  // During a turn the new record isn't stored either.
  if (!_isTurning) UpdateCardInfoByIdx(index, std::move(data));
}

void SpecialDragContainer::OnPress(bool isDown) {
  if (!isDown) _hasBegun = false;
}

void SpecialDragContainer::OnDrag(Vec2 delta) {
  if (std::abs(delta.x) > std::abs(delta.y)) Turn(delta.x > 0 ? -1 : 1);
}

void SpecialDragContainer::Turn(int step) {
  const int count = static_cast<int>(_data.size());
  int next = _curIdx + step;
  // `step` is at least -1, so adding `count` once is enough: from 0 back among 5 gives 4.
  if (_isCircle && count > 0) next = (next + count) % count;
  if (_isTurning || !IsInside(next)) return;
  _isTurning = true;
  _curIdx = next;
  _step = step;
  AudioManager::Play("menu_flip");
  // Told once until `OnPress` reports the release, however many cards one drag turns.
  if (!std::exchange(_hasBegun, true)) onBeginDrag();

  // The card at the right comes to the front, or the one at the left.
  std::rotate(_cards.begin(), _cards.begin() + (step > 0 ? 1 : 3), _cards.end());
  UpdateCards();
  Glide(&GetObject(), 0, 1, [this](float part) { Show(part); },
        {.seconds = _rotateSpeed, .done = [this] { Finish(); }});
}

void SpecialDragContainer::Finish() {
  // Cleared before the event, so that a handler can start the next turn.
  _isTurning = false;
  onDragFinished(_curIdx);
}

void SpecialDragContainer::LoacationCard(int index) {
  if (_isTurning) return;
  _walk.Stop();
  _walk = Run(WalkTo(index));
}

Task SpecialDragContainer::WalkTo(int index) {
  while (index != _curIdx && IsInside(index)) {
    const int count = static_cast<int>(_data.size());
    // Among 6 records, from 1 to 5 is 4 forward and 2 backward, so it goes back. If both ways are
    // equal, the order of the indices decides. All this is worked out again after each turn.
    const int forward = (index - _curIdx + count) % count, backward = count - forward;
    const bool isBack = !_isCircle ? index < _curIdx : backward < forward || (backward == forward && index < _curIdx);
    Turn(isBack ? -1 : 1);
    co_await Until([this] { return !_isTurning; });
  }
}

}  // namespace kx
