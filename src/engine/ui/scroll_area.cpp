/*
 * Scrolls by moving the object that holds the contents and shifting its panel's clip window back
 * by the same amount, so the window seems to stand still. Every way of scrolling ends in Move:
 * drags, the wheel, momentum, springs, the bar and centring. Overshoot measures the way back from
 * beyond the ends, and Restrict goes it, at once or by a spring. Late carries on momentum or a
 * spring in each frame while no finger holds the area. Handlers called from Move may retire the
 * area, so callers check IsRetired before they go on.
 */
#include "engine/ui/scroll_area.hpp"

#include "engine/ui/screen.hpp"

namespace engine {
namespace {

constexpr float UNITS_PER_NOTCH = 90;
constexpr float LONGEST_NATURAL = 320;  // of a list that nobody limits
constexpr float FRICTION = 4;           // of its speed that momentum loses in a second
constexpr float SLOWEST_MOMENTUM = 20;
// At 60 frames a second a spring goes 1 - exp(-12 / 60), about 18 percent of the way that is left,
// in each frame.
constexpr float END_STRENGTH = 12;

// An axis of 0 takes that direction out.
Vec2 Along(Vec2 v, Vec2 axes) { return {v.x * axes.x, v.y * axes.y}; }

}  // namespace

COMPONENT(ScrollArea) {
  Bind<&Self::padding, &Self::axes>(type);
  type.Field("onlyWhenNeeded", &Self::isOnlyWhenNeeded);
  type.Field("wheeled", &Self::isWheeled);
  BindOptional<&Self::bar>(type);
  type.Carry(&Self::_moved);
}

Panel& ScrollArea::GetPanel() const { return *GetObject().Get<Panel>(); }

Vec2 ScrollArea::Measure(Vec2 space) const {
  Vec2 size;
  // Contents may be as long as they like in the directions that scroll; in the others they have to
  // fit the space.
  const Vec2 room = {axes.x > 0 ? Unlimited : space.x, axes.y > 0 ? Unlimited : space.y};
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (!widget || !widget->IsInFlow()) return;
    const Vec2 wanted = widget->Measure(room);
    size = {std::max(size.x, wanted.x), std::max(size.y, wanted.y)};
  });
  return {axes.x > 0 ? std::min(size.x, LONGEST_NATURAL) : size.x,
          axes.y > 0 ? std::min(size.y, LONGEST_NATURAL) : size.y};
}

void ScrollArea::Arrange(const Rect& inner, Pass pass) {
  const Vec2 room = {axes.x > 0 ? Unlimited : inner.width, axes.y > 0 ? Unlimited : inner.height};
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (!widget || !widget->IsInFlow()) return;
    Vec2 size = widget->Measure(room);
    if (axes.x <= 0) size.x = inner.width;
    if (axes.y <= 0) size.y = inner.height;
    // Aligned with the upper edge: contents 500 high in a space from 0 to 300 lie from -200 to
    // 300.
    widget->PutInto({inner.x, inner.y + inner.height - size.y, size.x, size.y}, std::max(pass, Pass::Place),
                    Place::Fill);
  });
  _isBarStale = true;  // its window and what is in it get their sizes after this
}

float ScrollArea::Softness(int axis) const {
  // It shows less before any text becomes smaller.
  return (axis == 0 ? axes.x : axes.y) > 0 ? 100 : 1;
}

std::optional<Rect> ScrollArea::ContentBounds() const {
  // Bounds that are set win over measuring the children.
  if (contents) return contents;
  std::optional<Rect> all;
  GetObject().EachChild([&](Object& child) {
    auto bounds = BoundsOf(child, GetObject(), false);
    if (!bounds) return;
    // The cells of a grid reach beyond what stands in them.
    const auto grid = child.Get<Grid>();
    // Half a gap on each side: with a gap of 10 the bounds grow by 5 all round.
    const float edge = grid ? grid->gap / 2 : 0;
    bounds = Rect{bounds->x - edge, bounds->y - edge, bounds->width + 2 * edge, bounds->height + 2 * edge};
    if (!all) {
      all = bounds;
      return;
    }
    const float right = std::max(all->x + all->width, bounds->x + bounds->width);
    const float top = std::max(all->y + all->height, bounds->y + bounds->height);
    all->x = std::min(all->x, bounds->x);
    all->y = std::min(all->y, bounds->y);
    all->width = right - all->x;
    all->height = top - all->y;
  });
  return all;
}

// The move that would bring the contents back, or zero. In a window from 0 to 300, contents from
// -250 to 250 leave 50 free at the top, so y is 50; contents from 20 to 520 leave 20 free at the
// bottom, so y is -20.
Vec2 ScrollArea::Overshoot() const {
  const auto content = ContentBounds();
  if (!content) return {};
  const Rect window = GetPanel().ClipBox();
  Vec2 back;
  // Short contents stay at the top and at the left.
  const float above = window.y + window.height - content->y - content->height, below = window.y - content->y;
  if (above > 0 || content->height <= window.height)
    back.y = above;
  else if (below < 0)
    back.y = below;
  const float before = window.x - content->x, after = window.x + window.width - content->x - content->width;
  if (before < 0 || content->width <= window.width)
    back.x = before;
  else if (after > 0)
    back.x = after;
  back = Along(back, axes);
  // Less than half a unit counts as there, so rounding starts no new spring.
  return {std::abs(back.x) < 0.5f ? 0 : back.x, std::abs(back.y) < 0.5f ? 0 : back.y};
}

bool ScrollArea::CanMove() const {
  if (!isOnlyWhenNeeded) return true;
  const auto content = ContentBounds();
  const Rect window = GetPanel().ClipBox();
  return content &&
         ((axes.x > 0 && content->width > window.width + 1) || (axes.y > 0 && content->height > window.height + 1));
}

void ScrollArea::Move(Vec2 offset) {
  if (offset == Vec2{}) return;
  Panel& panel = GetPanel();
  GetObject().SetPosition(GetObject().Position() + Vec3{offset.x, offset.y, 0});
  // The clip window is in the moved object's units, so without this it would travel along with the
  // contents.
  panel.clipCenter -= offset;
  // The sum of all moves, which ResetPosition takes back.
  _moved += offset;
  onMove();
  if (!IsRetired()) UpdateBar();
}

void ScrollArea::Press(bool isDown) {
  _isHeld = isDown;
  if (isDown) momentum = {};  // a spring waits, and goes on after a mere tap
}

void ScrollArea::Stop() {
  momentum = {};
  StopSpring();
}

void ScrollArea::Drag() {
  World& world = World::Current();
  const auto* touch = world.Service<Screen>().CurrentTouch();
  // Only the first call in a frame moves it, so two fingers don't scroll it twice as fast.
  if (!touch || _draggedIn == world.FrameCount() || !CanMove()) return;
  _draggedIn = world.FrameCount();
  _isHeld = true;
  StopSpring();
  Vec2 delta = Along(touch->delta, axes);
  // It points back to the contents' proper place, so a delta of the opposite sign leads further
  // out: with 50 to go back, -10 becomes -5.
  const Vec2 past = Overshoot();
  // Beyond the ends it follows only half.
  if (past.x * delta.x < 0) delta.x /= 2;
  if (past.y * delta.y < 0) delta.y /= 2;
  // At least a millisecond, so that a frame without length doesn't divide by zero.
  const float seconds = std::max(world.FrameTime(), 0.001f);
  // Two thirds come from the newest speed, which smooths out uneven frames: from rest, 10 units in
  // 0.02 seconds give 335 instead of 500.
  momentum = Lerp(momentum, delta / seconds, 0.67f);
  Move(delta);
}

void ScrollArea::OnDragEnd() {
  _isHeld = false;
  // Before the test below, because a handler may start a spring of its own, as CenterOn does, and
  // that one must not be replaced.
  onDragFinished();
  // A finger that rested before it let go gave no momentum, which would lead back from beyond the ends.
  if (!IsRetired() && !IsSpringing() && CanMove()) Restrict(false);
}

void ScrollArea::Scroll(float notches) {
  Stop();
  // A sideways list goes to the right as the wheel turns towards the player.
  Move(axes.y > 0 ? Vec2{0, -notches * UNITS_PER_NOTCH} : Vec2{notches * UNITS_PER_NOTCH, 0});
  if (!IsRetired()) Restrict(true);
}

void ScrollArea::ResetPosition() {
  Stop();
  _isHeld = false;
  Move(-_moved);
}

bool ScrollArea::Restrict(bool isAtOnce) {
  const Vec2 back = Overshoot();
  if (back == Vec2{}) return false;
  // Otherwise the speed would carry the contents out again.
  momentum = {};
  if (isAtOnce) {
    Move(back);
  } else {
    SpringTo(GetObject().Position() + Vec3{back.x, back.y, 0}, END_STRENGTH);
  }
  return true;
}

// Takes the place of a spring that is under way, along with its callback, which then isn't called.
void ScrollArea::SpringTo(Vec3 target, float strength, std::function<void()> done) {
  momentum = {};
  _target = target;
  _strength = strength;
  _arrived = std::move(done);
}

void ScrollArea::Start() { UpdateBar(); }

void ScrollArea::Late() {
  // Cleared before the call, since Refresh sets it again while a finger holds the area.
  if (std::exchange(_isBarStale, false)) Refresh();
  if (_isHeld) {
    // One frame without a drag is allowed: after a drag in frame 10 the momentum lasts through
    // frame 11 and is gone in 12.
    if (_draggedIn + 1 < World::Current().FrameCount()) momentum = {};  // the finger rests
    return;
  }
  const float seconds = World::Current().FrameTime();
  if (IsSpringing()) {
    const Vec3 way = _target - GetObject().Position();
    const bool isThere = Vec2{way.x, way.y}.Length() < 0.5f;
    // The exponential makes the speed independent of the frame rate: two short frames go as far as
    // one of their joint length. The last step covers the whole rest, so it ends exactly on the
    // target.
    const float part = isThere ? 1 : 1 - std::exp(-_strength * seconds);
    if (isThere) StopSpring();
    Move(Vec2{way.x, way.y} * part);
    if (!isThere || IsRetired()) return;
    // Taken out before it is called, so the callback may start another spring without losing the
    // new one.
    if (const auto arrived = std::exchange(_arrived, nullptr)) arrived();
    return;
  }
  if (momentum == Vec2{}) return;
  const Vec2 step = momentum * seconds;
  // At 60 frames a second about 94 percent of the speed is left after each frame.
  momentum = momentum * std::exp(-FRICTION * seconds);
  if (momentum.Length() < SLOWEST_MOMENTUM) momentum = {};
  Move(step);
  if (!IsRetired()) Restrict(false);
}

void ScrollArea::UpdateBar() {
  if (!bar) return;
  const auto content = ContentBounds();
  const Rect window = GetPanel().ClipBox();
  const bool isVertical = axes.y > 0;
  const float whole = content ? (isVertical ? content->height : content->width) : 0,
              seen = isVertical ? window.height : window.width;
  const float start = !content     ? 0
                      : isVertical ? content->y + content->height - window.y - window.height
                                   : window.x - content->x;
  const bool isLonger = whole > seen + 1;
  // With a window from 0 to 300 and contents from -100 to 400, start is 100 of the 200 that don't
  // fit: the value is 0.5 and the part 300 / 500 = 0.6.
  bar->Show(isLonger ? start / (whole - seen) : 0, isLonger ? seen / whole : 1);
}

void ScrollArea::Refresh() {
  _isBarStale = _isHeld;  // once more when the finger has let go
  // Contents that have shrunk may leave a scrolled list beyond its end. A finger or a spring takes
  // care of that itself, so neither is disturbed.
  if (_moved.y != 0 && !contents && !_isHeld && !IsSpringing()) Restrict(true);
  UpdateBar();
}

COMPONENT(ScrollBar) { BindOptional<&Self::thumb, &Self::area>(type); }

void ScrollBar::Show(float value, float part) {
  _value = std::clamp(value, 0.0f, 1.0f);
  _part = std::clamp(part, 0.0f, 1.0f);
  const auto track = GetObject().Get<Widget>();
  if (!thumb || !track) return;
  thumb->GetObject().SetActive(_part < 1);
  const Rect box = track->Box();
  const bool isVertical = box.height > box.width;
  // The thumb stays at least 24 long to be caught: on a track of 200 a part of 0.05 would give 10.
  // The value then spreads over the 176 that are left.
  const float length = isVertical ? box.height : box.width, size = std::max(24.0f, length * _part),
              at = (length - size) * _value;
  thumb->SetSize(isVertical ? Vec2{box.width, size} : Vec2{size, box.height});
  // A vertical bar counts from the top, a horizontal one from the left; the position is that of
  // the thumb's middle.
  thumb->GetObject().SetPosition(isVertical ? Vec3{box.Center().x, box.y + box.height - at - size / 2, 0}
                                            : Vec3{box.x + at + size / 2, box.Center().y, 0});
}

void ScrollBar::OnDrag(Vec2 delta) {
  const auto track = GetObject().Get<Widget>();
  if (!area || !track || _part >= 1) return;
  area->Stop();
  const Rect box = track->Box();
  const Rect window = area->GetObject().Get<Panel>()->ClipBox();
  // Turns the way of the thumb into that of the contents, which go the other way: with a window of
  // 300, a part of 0.5 and a track of 200, one unit down moves them 3 units up.
  area->Move(box.height > box.width ? Vec2{0, -delta.y * window.height / _part / box.height}
                                    : Vec2{-delta.x * window.width / _part / box.width, 0});
  if (area) area->Restrict(true);
}

COMPONENT(CenterOnChild) { Bind<&Self::strength>(type); }

void CenterOnChild::Start() {
  if (const auto area = GetArea()) area->onDragFinished.Add(this, &CenterOnChild::Release);
  Recenter();
}

// Picks the active child that is nearest to where the momentum leads. Contents that go up at 100
// units a second look 15 units below the middle. Of two equally near the first one wins.
void CenterOnChild::Recenter() {
  const auto area = GetArea();
  if (!area) return;
  const Rect window = area->GetObject().Get<Panel>()->ClipBox();
  // Where it would come to rest by itself.
  const Vec2 rest = window.Center() - area->momentum * 0.15f;
  Ref<Object> nearest;
  float least = 0;
  for (auto& child : GetObject().Children()) {
    if (!child->IsActive()) continue;
    const Vec3 at = area->GetObject().ToLocal(child->WorldPosition());
    const float distance = (Vec2{at.x, at.y} - rest).Length();
    if (nearest && distance >= least) continue;
    nearest = child;
    least = distance;
  }
  if (nearest) CenterOn(nearest);
}

void CenterOnChild::CenterOn(Ref<Object> child) {
  const auto area = GetArea();
  if (!area) return;
  _centered = child;
  _isMoving = true;
  Object& moved = area->GetObject();
  const Vec3 at = moved.ToLocal(child->WorldPosition());
  // Only the directions that scroll count, so a child that stands off to the side doesn't pull the
  // list sideways.
  const Vec2 way = Along(moved.Get<Panel>()->ClipBox().Center() - Vec2{at.x, at.y}, area->axes);
  // The spring belongs to the area and may outlast this component, so the callback holds a Ref and
  // tests it.
  const Ref<CenterOnChild> self = this;
  area->SpringTo(moved.Position() + Vec3{way.x, way.y, 0}, strength, [self] {
    if (!self) return;
    self->_isMoving = false;
    self->onFinished(self->_centered);
  });
}

}  // namespace engine
