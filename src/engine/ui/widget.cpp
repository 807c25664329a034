/*
 * Sizes and places a tree of boxes in two steps: Measure finds what a box wants in a given space,
 * then PutInto and SetBox settle its size and position, and ArrangeContents goes on to the
 * children. The outcome is kept in _arranged, by which later runs tell a move made by code from an
 * outdated place. Changed marks boxes stale up the tree and hands the topmost to the screen, for
 * Settle to arrange later.
 */
#include "engine/ui/widget.hpp"

#include "engine/motion/tween.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/screen.hpp"

namespace engine {

std::array<std::pair<std::string_view, Pivot>, 9> NamesOf(Pivot) {
  return {{{"topLeft", Pivot::TopLeft},
           {"top", Pivot::Top},
           {"topRight", Pivot::TopRight},
           {"left", Pivot::Left},
           {"center", Pivot::Center},
           {"right", Pivot::Right},
           {"bottomLeft", Pivot::BottomLeft},
           {"bottom", Pivot::Bottom},
           {"bottomRight", Pivot::BottomRight}}};
}

std::array<std::pair<std::string_view, Place>, 11> NamesOf(Place) {
  return {{{"auto", Place::Auto},
           {"topLeft", Place::TopLeft},
           {"top", Place::Top},
           {"topRight", Place::TopRight},
           {"left", Place::Left},
           {"center", Place::Center},
           {"right", Place::Right},
           {"bottomLeft", Place::BottomLeft},
           {"bottom", Place::Bottom},
           {"bottomRight", Place::BottomRight},
           {"fill", Place::Fill}}};
}

// Counts on the order of Pivot, three to a row from the top: Left is 3 and gives {0, 0.5},
// BottomRight is 8 and gives {1, 0}.
Vec2 PartOf(Pivot pivot) {
  const int index = static_cast<int>(pivot);
  return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

std::optional<float> Extent::In(float space) const {
  if (kind == Units) return value;
  // A share of an unlimited side has no length, so the contents decide there as well.
  if (kind == Share && space < Unlimited) return value * space;
  return {};
}

void ReadValue(Extent& value, std::string_view text) {
  // The sign has to go before the number is read; "50%" becomes a share of 0.5.
  const bool isShare = text.ends_with('%');
  if (isShare) text.remove_suffix(1);
  float number = 0;
  ValueOf<float>::Read(number, text);
  value = isShare ? Extent{Extent::Share, number / 100} : Extent{Extent::Units, number};
}

void ReadValue(Tint& value, std::string_view text) {
  ValueOf<Color>::Read(value.color, text);
  value.isGiven = true;
}

void ReadValue(Rect& value, std::string_view text) {
  std::vector<float> n;
  ValueOf<std::vector<float>>::Read(n, text);
  if (n.size() != 4) throw std::invalid_argument("wants four numbers");
  value = {n[0], n[1], n[2], n[3]};
}

void ReadValue(Borders& value, std::string_view text) {
  std::vector<float> n;
  ValueOf<std::vector<float>>::Read(n, text);
  if (n.size() == 1) n = {n[0], n[0], n[0], n[0]};
  if (n.size() == 2) n = {n[0], n[1], n[0], n[1]};
  if (n.size() != 4) throw std::invalid_argument("wants one, two or four numbers");
  value = {n[0], n[1], n[2], n[3]};
}

COMPONENT(Widget) {
  type.Field("width", &Self::_width);
  type.Field("height", &Self::_height);
  type.Field("least", &Self::_least);
  type.Field("pivot", &Self::_pivot);
  Bind<&Self::depth>(type);
  type.Field("color", &Self::_tint);
  type.Field("alpha", &Self::_alpha);
  type.Field("grow", &Self::_grow);
  type.Field("place", &Self::_place);
  type.Field("offset", &Self::_offset);
  type.Field("free", &Self::_isFree);
  type.Carry(&Self::_size);
  type.Carry(&Self::_arranged);
}

// Both sides turn into fixed units, so later layouts keep them whatever the contents want.
// SetWidth and SetHeight come through here too and thereby fix the other side at its present
// length.
void Widget::SetSize(Vec2 size) {
  _width = {Extent::Units, size.x};
  _height = {Extent::Units, size.y};
  if (size == _size) return;
  _size = size;
  Changed();
}

Rect Widget::Box() const {
  const Vec2 size = Size(), part = PartOf(_pivot);
  // With the pivot in the center, a box of 200 by 100 starts at {-100, -50}.
  return {-part.x * size.x, -part.y * size.y, size.x, size.y};
}

void Widget::SetPivot(Pivot pivot) {
  const Vec2 before = PartOf(_pivot), after = PartOf(pivot), size = Size();
  _pivot = pivot;
  // From TopLeft to Center in a box of 200 by 100 this is {100, -50}. It is counted in the
  // widget's own units, so it is scaled and turned before it is added to the position.
  const Vec2 shift = {(after.x - before.x) * size.x, (after.y - before.y) * size.y};
  Object& object = GetObject();
  const Vec3 turned = object.Rotation() * engine::Scale(object.Scale(), {shift.x, shift.y, 0});
  object.SetPosition(object.Position() + turned);
  // The noted place moves along, or SetBox would take the shift for a move by code and leave the
  // widget there.
  _arranged.place += {turned.x, turned.y};
}

// Alpha is kept apart from the tint, so the alpha of a colour read from a template has no effect
// here.
Color Widget::GetColor() const { return {_tint.color.r, _tint.color.g, _tint.color.b, _alpha}; }

void Widget::SetColor(const Color& color) {
  _tint = {color, true};
  _alpha = color.a;
}

Vec2 Widget::OwnSize(Vec2, bool) const { return {}; }

Borders Widget::PaddingWithLayout() const {
  const auto layout = GetObject().Get<Layout>();
  if (!layout) return Padding();
  const Borders own = Padding(), more = layout->padding;
  return {own.left + more.left, own.top + more.top, own.right + more.right, own.bottom + more.bottom};
}

// Remembers the answers for the last two spaces, since one arrangement may ask about the same
// space repeatedly. The notes hold only until Changed() or Arrange() drops them.
Vec2 Widget::Measure(Vec2 space) const {
  for (int i = 0; i < _measuredCount; ++i) {
    if (_measured[i].space == space) return _measured[i].size;
  }
  const Vec2 size = MeasureAnew(space);
  // Brings the newer note to the front, so that the older one is overwritten.
  if (_measuredCount == 2) std::swap(_measured[0], _measured[1]);
  _measuredCount = std::min(_measuredCount + 1, 2);
  _measured[_measuredCount - 1] = {space, size};
  return size;
}

Vec2 Widget::MeasureAnew(Vec2 space) const {
  const auto width = _width.In(space.x), height = _height.In(space.y);
  // The least holds for whatever isn't given in units.
  const Vec2 least = {IsFixed(0) ? 0 : _least.x, IsFixed(1) ? 0 : _least.y};
  // With both sides known the contents needn't be measured at all.
  if (width && height) return {std::max(*width, least.x), std::max(*height, least.y)};
  const Vec2 inner = {width.value_or(space.x), height.value_or(space.y)};
  const Borders padding = PaddingWithLayout();
  const Vec2 around = {padding.left + padding.right, padding.top + padding.bottom};
  bool hasContents = false;
  // An unlimited side isn't reduced by the padding, because it would then count as a real limit: a
  // child of 50% would want nearly half a million units instead of its natural length.
  Vec2 contents = MeasureContents({std::max(0.f, inner.x - (inner.x < Unlimited ? around.x : 0)),
                                   std::max(0.f, inner.y - (inner.y < Unlimited ? around.y : 0))},
                                  hasContents);
  if (hasContents) contents += around;
  const Vec2 own = OwnSize(inner, hasContents);
  // A given side goes before contents and own size, of which otherwise the larger one counts. The
  // least comes last and can still raise a share.
  return {std::max(width.value_or(std::max(contents.x, own.x)), least.x),
          std::max(height.value_or(std::max(contents.y, own.y)), least.y)};
}

Vec2 Widget::MeasureContents(Vec2 space, bool& hasContents) const {
  if (const auto layout = GetObject().Get<Layout>()) {
    hasContents = true;
    return layout->Measure(space);
  }
  // Without a layout the children lie over each other, so the largest one on each axis decides.
  // Free ones don't count.
  Vec2 most;
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (!widget || !widget->IsInFlow()) return;
    const Vec2 size = widget->Measure(space);
    most = {std::max(most.x, size.x), std::max(most.y, size.y)};
    hasContents = true;
  });
  return most;
}

// The template's "grow" counts only along the parent's main axis. Otherwise a fixed side takes
// nothing, a share takes free space only across, and a natural side is as greedy as its layout or
// its greediest child.
float Widget::Greed(int axis, bool isMain) const {
  if (isMain && _grow >= 0) return _grow;
  const Extent& extent = axis == 0 ? _width : _height;
  if (extent.kind == Extent::Units) return 0;
  if (extent.kind == Extent::Share) return isMain ? 0 : 1;
  if (const auto layout = GetObject().Get<Layout>()) return layout->Greed(axis);
  float most = 0;
  GetObject().EachChild([&](Object& child) {
    if (const auto widget = child.Get<Widget>()) most = std::max(most, widget->Greed(axis, false));
  });
  return most;
}

float Widget::Softness(int axis) const {
  if (IsFixed(axis)) return 0;
  if (const auto layout = GetObject().Get<Layout>()) return layout->Softness(axis);
  float most = 0;
  GetObject().EachChild([&](Object& child) {
    if (const auto widget = child.Get<Widget>()) most = std::max(most, widget->Softness(axis));
  });
  return most;
}

float Widget::Spare(int axis, float length, float room) const {
  // Who would take the free room can do with half of all.
  return Softness(axis) > 0 && Greed(axis, true) > 0 ? std::max(0.0f, length - room / 2) : 0;
}

void Widget::PutInto(const Rect& slot, Pass pass, Place usual) {
  const Rect kept = slot;  // it may be this widget's own, which SetBox forgets
  _arranged.usual = usual;
  const Vec2 space = slot.Size(), wanted = Measure(space);
  Place place = _place == Place::Auto ? usual : _place;
  // A group without a frame of its own spreads over all there is.
  if (place == Place::Auto) place = GetObject().Get<Layout>() && !IsPicture() ? Place::Fill : Place::Center;
  Vec2 size = {std::min(wanted.x, space.x), std::min(wanted.y, space.y)};
  // A fixed side stays, however little room there is.
  if (_width.kind == Extent::Units) size.x = wanted.x;
  if (_height.kind == Extent::Units) size.y = wanted.y;
  Vec2 part = {0.5f, 0.5f};
  // Only natural sides are stretched. Fixed ones and shares keep their length and stand in the
  // middle, as part is still one half.
  if (place == Place::Fill) {
    if (_width.kind == Extent::Natural) size.x = space.x;
    if (_height.kind == Extent::Natural) size.y = space.y;
  } else {
    // Place has Auto in front of the nine names it shares with Pivot, hence one less. Auto and
    // Fill can't get here: the first was replaced above, the second took the other branch.
    part = PartOf(static_cast<Pivot>(static_cast<int>(place) - 1));
  }
  // A widget 100 wide at the right of a slot 400 wide gets the part 1 and so starts 300 from the
  // slot's left edge.
  SetBox({slot.x + (space.x - size.x) * part.x + _offset.x, slot.y + (space.y - size.y) * part.y + _offset.y, size.x,
          size.y},
         pass);
  // Set after SetBox, which clears it. Settle and Arrange put the widget into this slot again.
  _arranged.slot = kept;
}

void Widget::FitScreen(Pass pass) {
  const Vec2 screen = {World::Current().Service<Screen>().Width(), Screen::HEIGHT};
  const Vec2 wanted = Measure(screen);
  // The slot still holds the room of the previous fit, so this has to be read before PutInto
  // replaces it. At the first fit it is empty and gives 1.
  const float excessBefore = std::max(1.0f, _arranged.slot.height / screen.y);
  const float excess = std::max({1.0f, wanted.x / screen.x, wanted.y / screen.y});
  const Vec2 room = screen * excess;
  PutInto({-room.x / 2, -room.y / 2, room.x, room.y}, pass, Place::Center);
  // The scale is multiplied rather than set, which keeps what others made of it. An excess of 1.25
  // shrinks the panel to 0.8; when it later fits again, the factor 1.25 undoes that.
  GetObject().SetScale(GetObject().Scale() * (excessBefore / excess));
}

/// Moves it along with the place that it has been given, and the way that it slides.
void Widget::Follow(Vec2 place) {
  const Vec2 way = place - _arranged.place;
  const Vec3 step = {way.x, way.y, 0};
  GetObject().SetPosition(GetObject().Position() + step);
  // A running slide would otherwise carry the widget back to where its old place was.
  if (const auto slide = GetObject().Get<TweenPosition>()) {
    slide->from += step;
    slide->to += step;
  }
}

void Widget::SetBox(const Rect& box, Pass pass) {
  Object& object = GetObject();
  const auto layout = object.Get<Layout>();
  const auto panel = object.Get<Panel>();
  // Has to be compared before _size is overwritten. If the size is the same and nothing is stale,
  // the contents are left alone in every pass but Whole. Below this widget, Place counts as
  // Changes.
  const bool isSame = box.Size() == _size && !_arranged.isStale;
  _size = box.Size();
  _arranged.slot = {};  // or it would go back to where it waited while it was hidden

  // First, since the contents may tell the origin.
  if (!isSame || pass == Pass::Whole) ArrangeContents(pass >= Pass::Shape ? pass : Pass::Changes);

  const Vec2 part = PartOf(_pivot);
  Vec2 place = {box.x + part.x * box.width, box.y + part.y * box.height};
  // The layout's origin replaces the pivot. It is counted down from the top edge, while y goes up,
  // hence the subtraction.
  if (const auto origin = layout ? layout->Origin() : std::nullopt)
    place = {box.x + origin->x, box.y + box.height - origin->y};
  Vec2 scrolled;
  if (panel && panel->clipping != Clipping::None) {
    panel->clipSize = _size;
    // A scrolled panel stands shifted against its clip center. This is taken off before comparing
    // places and added again when the object is put down, so scrolling doesn't count as a move by
    // code.
    scrolled = -panel->clipCenter;
  }
  const Vec3& now = object.Position();
  const Vec2 there = Vec2{now.x, now.y} - scrolled;
  // For another screen shape, a placed widget moves by as much as its place did. In a Changes
  // pass, one that stands 0.01 or more from its noted place was moved by code and stays. In all
  // other cases it goes to its place and keeps its z.
  if (pass == Pass::Shape && _arranged.isPlaced) {
    Follow(place);
  } else if (pass != Pass::Changes || !_arranged.isPlaced || (there - _arranged.place).Length() < 0.01f) {
    object.SetPosition({place.x + scrolled.x, place.y + scrolled.y, now.z});
  }
  // Noted only now, since the comparison and Follow above need the previous place.
  _arranged.place = place;
  _arranged.isPlaced = true;
}

void Widget::ArrangeContents(Pass pass) {
  _arranged.isStale = false;
  // Box() goes by the current size, so SetBox sets that before it comes here.
  const Rect box = Box();
  const Borders padding = PaddingWithLayout();
  const Rect inner = {box.x + padding.left, box.y + padding.bottom,
                      std::max(0.f, box.width - padding.left - padding.right),
                      std::max(0.f, box.height - padding.top - padding.bottom)};
  // Noted for NoticePresence, which asks for a new arrangement only if this has changed since.
  GetObject().EachChild([&](Object& child) {
    if (const auto widget = child.Get<Widget>()) widget->_arranged.wasPresent = child.IsActiveSelf();
  });
  const auto layout = GetObject().Get<Layout>();
  // A layout that isn't live keeps its arrangement through the lighter passes.
  if (layout && (layout->IsLive() || pass >= Pass::Shape)) layout->Arrange(inner, pass);
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    // The layout has already placed the children in its flow. The free ones remain, and they get
    // the whole box, without regard to padding.
    if (!widget || (layout && widget->IsInFlow())) return;
    // Who was added by code since stands where code put him.
    if (pass == Pass::Whole || widget->_arranged.isPlaced) widget->PutInto(widget->IsInFlow() ? inner : box, pass);
  });
}

void Widget::MakeNatural() {
  _width = _height = {};
  // Changed() has to come before Measure, as it drops the remembered sizes that would otherwise
  // answer.
  Changed();
  _size = Measure({Unlimited, Unlimited});
}

void Widget::Arrange() {
  const auto forget = [](const auto& self, Object& object) -> void {
    if (const auto widget = object.Get<Widget>()) widget->_measuredCount = 0;
    object.EachChild([&](Object& child) { self(self, child); });
  };
  // Sizes remembered anywhere below may be outdated, and a single one would be passed up into
  // every measure above it.
  forget(forget, GetObject());
  // First its own size is found anew in the slot it had; then the contents are arranged within
  // that.
  if (_arranged.isPlaced && _arranged.slot.width > 0) {
    _arranged.isStale = true;
    PutInto(_arranged.slot, Pass::Changes, _arranged.usual);
  }
  ArrangeContents(Pass::Whole);
}

void Widget::Changed() {
  _measuredCount = 0;
  _arranged.isStale = true;
  Widget* top = this;
  // Up to the first one whose own size doesn't depend on it.
  while (top->_arranged.isPlaced && !top->_isFree) {
    const auto parent = top->GetObject().Parent();
    const auto above = parent ? parent->Get<Widget>() : Ref<Widget>();
    if (!above) break;
    const auto layout = parent->Get<Layout>();
    // A parent whose layout isn't live is neither marked nor arranged again.
    if (layout && !layout->IsLive()) break;
    top = above.Get();
    top->_measuredCount = 0;
    top->_arranged.isStale = true;
    // This one is still marked, since its contents move, but its own size can't change and nothing
    // above needs to know.
    if (top->_width.kind == Extent::Units && top->_height.kind == Extent::Units) break;
  }
  // One that was never placed is arranged when it first gets its place.
  if (top->_arranged.isPlaced) World::Current().Service<Screen>().SettleLater(*top);
}

void Widget::Settle() {
  // Several changes before settling thus cost one arrangement.
  if (!_arranged.isStale) return;
  // Without a slot, as after SetBox was called directly, its own box stays and only the contents
  // are arranged.
  if (_arranged.slot.width > 0) {
    PutInto(_arranged.slot, Pass::Changes, _arranged.usual);
  } else {
    ArrangeContents(Pass::Changes);
  }
}

void Widget::NoticePresence() {
  // Compares the object's own switch, so nothing happens when it is as the last arrangement found
  // it.
  if (!_arranged.isPlaced || _arranged.wasPresent == GetObject().IsActiveSelf()) return;
  const auto parent = GetObject().Parent();
  if (!parent || !parent->Get<Layout>()) return;  // nobody takes its place
  _arranged.wasPresent = GetObject().IsActiveSelf();
  Changed();
}

std::optional<Rect> BoundsOf(const Object& root, const Object& space, bool inactiveToo) {
  // Starts inside out, so that the first corner sets both ends; if low is still above high at the
  // end, no picture was found.
  Vec2 low{Unlimited, Unlimited}, high{-Unlimited, -Unlimited};
  const auto include = [&](const auto& self, const Object& object) -> void {
    // Leaves out everything below an inactive object as well.
    if (!inactiveToo && !object.IsActive()) return;
    const auto widget = object.Get<Widget>();
    if (widget && widget->IsPicture()) {
      const Rect box = widget->Box();
      // All four corners are needed, because a turned box can have its extremes at any of them.
      for (const Vec2 corner : {Vec2{box.x, box.y}, Vec2{box.x + box.width, box.y}, Vec2{box.x, box.y + box.height},
                                Vec2{box.x + box.width, box.y + box.height}}) {
        const Vec3 at = space.ToLocal(object.ToWorld({corner.x, corner.y, 0}));
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
      }
    }
    object.EachChild([&](Object& child) { self(self, child); });
  };
  include(include, root);
  if (low.x > high.x) return {};
  return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
