#include "engine/ui/sight.hpp"

#include <algorithm>
#include <ranges>

namespace engine {

constexpr double REACTION = 0.2;       // longer feels dead: players lose taps that they meant
constexpr double DOUBLE_CLICK = 0.45;  // the second click is on its way before its hand could be stopped
constexpr double HAMMERING = 0.3;      // between the presses of who doesn't look
constexpr float SAME_PLACE = 20;       // units

/// Where pictures are few, a press may have come long before the frame that hears of it.
template <class Pictures>
static double EarliestPress(const Pictures& pictures, double now) {
  return pictures.empty() ? now : pictures.back().time;
}

void Sight::Begin(double now) {
  // The oldest one that is kept still tells what there was to see at the first of two quick clicks.
  Picture next;
  while (_pictures.size() > 1 && now - _pictures[1].time > DOUBLE_CLICK) {
    next = std::move(_pictures.front());
    _pictures.pop_front();
  }
  next.time = now;
  next.spots.clear();
  _pictures.push_back(std::move(next));
}

bool Sight::Press::IsFollowed(Vec2 next, double now, double pause) const {
  return now - time <= pause && (next - place).Length() <= SAME_PLACE;
}

void Sight::NotePress(const Target& target, Vec2 place, double now, bool isKnown) {
  const bool isHammering = _latest.IsFollowed(place, EarliestPress(_pictures, now), HAMMERING);
  if (!isHammering) _hammered = target.area;
  _isSpent = isHammering && (_isSpent || !isKnown || _hammered != target.area);
  _latest = {place, now, target.area, target.area && target.area->isExit};
  if (isKnown) _counted = _latest;
}

/// In all pictures since then, with the one that the player had before him at that moment.
template <class Test>
bool Sight::HasBeenSo(double since, const Test& test) const {
  for (const Picture& picture : _pictures | std::views::reverse) {
    if (!test(picture)) return false;
    if (picture.time < since) break;  // one of that moment itself already shows what a press has done
  }
  return true;
}

bool Sight::Picture::Shows(const Target& target, Vec2 place, bool isGlassClear) const {
  const auto isThere = [&](const Spot& spot) { return !(isGlassClear && spot.isGlass) && spot.box.Contains(place); };
  const auto spot = std::ranges::find_if(spots, isThere);
  if (spot == spots.end()) return !target.area;
  return spot->target.area && spot->target.area == target.area && spot->target.meaning == target.meaning;
}

bool Sight::Picture::Holds(const Target& target, Vec2 place) const {
  return std::ranges::any_of(spots, [&](const Spot& spot) {
    return spot.target.area == target.area && spot.target.meaning == target.meaning && spot.box.Contains(place);
  });
}

bool Sight::Picture::Shows(const Object& window) const {
  return std::ranges::any_of(spots, [&](const Spot& spot) {
    const Ref<TouchArea>& area = spot.target.area;
    return area && area->GetObject().IsBelow(window);
  });
}

bool Sight::Knows(const Target& target, Vec2 place, double now) const {
  if (target.area && target.area->isGlass) return false;  // he means what lies below, and can't have it yet
  const double pressed = EarliestPress(_pictures, now);
  const bool isHammering = _latest.IsFollowed(place, pressed, HAMMERING);
  if (_isSpent && isHammering) return false;
  // Who presses the same button again may be impatient, and hasn't seen yet what his former press has done.
  const bool isSameButton = target.area && target.area == _counted.area;
  const bool isElsewhere = !isSameButton && (place - _counted.place).Length() > SAME_PLACE;
  const auto isShown = [&](const Picture& picture) { return picture.Shows(target, place, isElsewhere); };
  if (!HasBeenSo(now - REACTION, isShown)) return false;
  if (!_counted.IsFollowed(place, pressed, DOUBLE_CLICK) || HasBeenSo(_counted.time, isShown)) return true;
  // Who closes one window after the other finds the next one's X where the last one's was.
  return !isHammering && _counted.isExit && target.area && target.area->isExit &&
         HasBeenSo(_counted.time, [&](const Picture& picture) { return picture.Holds(target, place); });
}

bool Sight::Knows(const Object& window, double now) const {
  const auto isThere = [](const Ref<TouchArea>& area) { return area->IsRunning() && !area->isVeil; };
  if (std::ranges::none_of(window.AllBelow<TouchArea>(), isThere)) return true;
  return HasBeenSo(now - REACTION, [&](const Picture& picture) { return picture.Shows(window); });
}

}  // namespace engine
