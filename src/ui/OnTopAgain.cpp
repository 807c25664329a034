/*
 * Remembers which popups were covered and tells the listeners in one of them when it is on top
 * again. `Update` must hear of the covering first: a popup that it never got as covered comes on
 * top without a word.
 */
#include "ui/OnTopAgain.hpp"

#include <algorithm>

namespace kx {

void TopAgainEvent::Update(const std::vector<Ref<Object>>& covered, const Ref<Object>& top) {
  // Must be asked before the next step strikes the top one from the list, along with popups that
  // no longer exist.
  const bool wasCovered = std::ranges::count(_covered, top) > 0;
  std::erase_if(_covered, [&](const Ref<Object>& popup) { return !popup || popup == top; });
  for (const auto& popup : covered) {
    if (std::ranges::count(_covered, popup) == 0) _covered.push_back(popup);
  }
  // Comes last, when the list is up to date, as a listener may open or close popups itself.
  if (top && wasCovered) Tell(*top);
}

void TopAgainEvent::Tell(const Object& popup) const {
  const auto list = _list;
  if (!list) return;
  for (const Listener& listener : *list) {
    const auto* const part = dynamic_cast<Component*>(listener.Target());
    if (!part || !part->IsRunning() || !part->GetObject().IsBelow(popup)) continue;
    Guard(Origin(typeid(*part)), [&] { listener(); });
  }
}

}  // namespace kx
