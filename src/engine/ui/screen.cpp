/*
 * Turns the object tree into a flat list of what is drawn and touched, and leads input to it.
 * Collect makes one sheet for each panel, sorted by depth; drawing walks the sheets from back to
 * front, and Find walks them from front to back. In Stage::Input new touches are matched with
 * their areas, in Stage::Events the listeners hear of them, and in Stage::Draw the layout is
 * settled, the sheets are collected, and what shows is noted in _sight before it is drawn. A later
 * press counts as too soon if _sight doesn't know its target yet. Sheets hold raw pointers, so
 * they are collected anew before each use that may follow a change of the tree.
 */
#include "engine/ui/screen.hpp"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "engine/draw/window.hpp"
#include "engine/input/input.hpp"
#include "engine/program/program.hpp"
#include "engine/ui/meaning.hpp"
#include "engine/ui/panel.hpp"
#include "engine/ui/text_input.hpp"
#include "engine/ui/touch_area.hpp"
#include "engine/ui/widget.hpp"

namespace engine {
namespace {

constexpr float FARTHEST = 50000;  // whoever is moved further away in z is neither seen nor touched
constexpr float STILL_A_TAP = 10;  // units that a finger may slip and still click

bool IsOutOfSight(const Object& object) { return std::abs(object.Position().z) > FARTHEST; }

// Goes down each branch only as far as the first placed widget, which then does the fitting
// itself.
void FitPanels(Object& object) {
  if (const auto panel = object.Get<Widget>(); panel && panel->WasPlaced()) return panel->FitScreen(Pass::Shape);
  object.EachChild(FitPanels);
}

Rect ToCanvas(const Rect& box) { return {box.x, -box.y - box.height, box.width, box.height}; }

/// Where the screen shows a box of this object.
Rect OnScreen(const Object& object, const Rect& box) {
  // The minimum and the absolute difference keep the size positive when a negative scale swaps the
  // two corners.
  const Vec3 a = object.ToWorld({box.x, box.y, 0}), b = object.ToWorld({box.x + box.width, box.y + box.height, 0});
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
}

}  // namespace

Screen::Screen(World& world) : _world(world), _input(world.Service<Input>()), _display(world.Service<Display>()) {
  if (Window* window = _display.window) SetSize(window->GetCanvas().Width(), window->GetCanvas().Height());
  world.On(Stage::Input, [this] {
    FitWindow();
    FindTouched();
  });
  world.On(Stage::Events, [this] {
    HandleTouches();
    HandleHover();
    HandleWheel();
    HandleTyping();
  });
  world.On(Stage::Draw, [this] {
    // The order matters: settling changes the boxes that Collect and Remember go by, and both
    // Remember and DrawCollected read the sheets that Collect has just made.
    Settle();
    Collect();
    Remember();
    Window* window = _display.window;
    if (!window) return;
    if (window->IsSeen()) {
      window->GetCanvas().DrawOnDemand({});
      return DrawCollected(window->GetCanvas());
    }
    // An unseen window is drawn only when asked. The tree may have changed by then, so this
    // settles and collects once more instead of using the sheets from above.
    window->GetCanvas().DrawOnDemand([this, window] {
      Settle();
      Draw(window->GetCanvas());
    });
  });
}

Screen::~Screen() = default;

void Screen::SetSize(int width, int height) {
  _width = width;
  _height = height;
}

/// Follows a window that has got another shape, with all panels there are.
void Screen::FitWindow() {
  Window* window = _display.window;
  if (!window || !window->TakeShape()) return;
  SetSize(window->GetCanvas().Width(), window->GetCanvas().Height());
  for (auto& root : _world.Roots()) Guard("layout", [&] { FitPanels(*root); });
}

Vec2 Screen::ToUnits(Vec2 pixels) const {
  // With 1280 x 720 pixels a unit is 0.9375 pixels: pixel 640, 360 is the middle 0, 0, and y 720
  // becomes 360 * 768 / 720 = 384, the upper edge.
  return {(pixels.x - static_cast<float>(_width) / 2) * UnitsPerPixel(),
          (pixels.y - static_cast<float>(_height) / 2) * UnitsPerPixel()};
}

Vec2 Screen::ToPixels(Vec2 units) const {
  return {units.x / UnitsPerPixel() + static_cast<float>(_width) / 2,
          units.y / UnitsPerPixel() + static_cast<float>(_height) / 2};
}

void Screen::Add(Panel& panel) { _panels.push_back(&panel); }

void Screen::SettleLater(Widget& widget) {
  // Each widget waits in the list once, however often it asks.
  if (std::find(_unsettled.begin(), _unsettled.end(), &widget) == _unsettled.end()) _unsettled.push_back(&widget);
}

void Screen::Settle() {
  // The list is emptied first, so a widget that asks again while others settle lands in a new list
  // and waits for the next call. One that has been destroyed meanwhile is an empty Ref.
  for (auto& widget : std::exchange(_unsettled, {})) {
    if (widget) Guard("layout", [&] { widget->Settle(); });
  }
}

// What there is to see and to touch.

void Screen::Collect() {
  // Rebuilds everything from the panels: it climbs from each active one to its root and walks
  // every such root once, so trees without a panel cost nothing.
  _sheets.clear();
  std::erase_if(_panels, [](auto& panel) { return !panel; });
  std::vector<const Object*> roots;
  for (auto& panel : _panels) {
    const Object* root = &panel->GetObject();
    if (!root->IsActive()) continue;
    while (const auto parent = root->Parent()) root = parent.Get();
    if (std::find(roots.begin(), roots.end(), root) == roots.end()) roots.push_back(root);
  }
  for (const Object* root : roots) Collect(*root, -1, 0);
  _order.resize(_sheets.size());
  std::iota(_order.begin(), _order.end(), 0);
  // Stable, so that equal depths keep the order of the tree and the later one lies on top: depths
  // 5, 0, 5 give the order 1, 0, 2. The sheets themselves stay in place, because the index in
  // above refers to them.
  std::stable_sort(_order.begin(), _order.end(),
                   [&](int a, int b) { return _sheets[a].panel->depth < _sheets[b].panel->depth; });
  for (Sheet& sheet : _sheets) {
    std::stable_sort(sheet.entries.begin(), sheet.entries.end(), [](auto& a, auto& b) { return a.depth < b.depth; });
  }
}

void Screen::Collect(const Object& object, int sheet, size_t meaning) {
  // Drops the whole branch, not just this object.
  if (!object.IsActiveSelf() || IsOutOfSight(object)) return;
  Panel* panel = nullptr;
  Entry entry{0, &object, nullptr, nullptr, 0};
  // The components are read before anything is added, so their order on the object doesn't matter
  // between kinds; of several widgets the last one counts. A Meaning holds for this object and
  // those below it, and siblings don't get it, since the value is passed by copy.
  object.EachComponent([&](Component& component) {
    if (typeid(component) == typeid(Meaning))
      meaning = Meaning::Join(meaning, static_cast<Meaning&>(component).Whole());
    else if (auto* widget = dynamic_cast<Widget*>(&component))
      entry.widget = widget;
    else if (auto* area = dynamic_cast<TouchArea*>(&component))
      entry.area = area;
    else if (auto* found = dynamic_cast<Panel*>(&component))
      panel = found;
  });
  if (panel) {
    // Opacity multiplies down the tree: 0.5 within 0.5 gives 0.25. A disabled panel gets 0, which
    // hides the panels nested in it too.
    const float alpha = panel->IsEnabled() ? panel->alpha * (sheet >= 0 ? _sheets[sheet].alpha : 1) : 0;
    // Growing the vector may move the sheets, so the recursion hands on an index and no pointer.
    _sheets.push_back({panel, sheet, alpha, {}});
    sheet = static_cast<int>(_sheets.size()) - 1;
  }
  // A disabled widget takes the touch area of its object with it, while an area without a widget
  // still counts, at depth 0.
  const bool isThere = !entry.widget || entry.widget->IsEnabled();
  if (entry.area && !entry.area->IsEnabled()) entry.area = nullptr;
  if (sheet >= 0 && isThere && (entry.widget || entry.area)) {
    if (entry.widget) entry.depth = entry.widget->depth;
    entry.meaning = meaning;
    _sheets[sheet].entries.push_back(entry);
  }
  object.EachChild([&](Object& child) { Collect(child, sheet, meaning); });
}

/// None where a clipping panel leaves nothing of it.
std::optional<Rect> Screen::ShownPart(const Sheet& sheet, Rect box) const {
  // Cuts the box by this panel and then by those above it: a box from 0 to 100 in a window from 40
  // to 200 leaves 40 to 100. Boxes that merely share an edge leave nothing.
  const Panel& panel = *sheet.panel;
  if (panel.clipping != Clipping::None) {
    const Rect clip = OnScreen(panel.GetObject(), panel.ClipBox());
    const float left = std::max(box.x, clip.x), bottom = std::max(box.y, clip.y);
    const float right = std::min(box.x + box.width, clip.x + clip.width);
    const float top = std::min(box.y + box.height, clip.y + clip.height);
    if (right <= left || top <= bottom) return {};
    box = {left, bottom, right - left, top - bottom};
  }
  return sheet.above >= 0 ? ShownPart(_sheets[sheet.above], box) : box;
}

void Screen::Remember() {
  _sight.Begin(_world.GameTime());
  // From front to back, as Find searches. Veils are left out, which is why presses are checked
  // against Find with isBelowVeils set.
  for (const int index : _order | std::views::reverse) {
    const Sheet& sheet = _sheets[index];
    if (sheet.alpha <= 0) continue;
    for (const Entry& entry : sheet.entries | std::views::reverse) {
      if (!entry.area || entry.area->isVeil) continue;
      const auto shown = ShownPart(sheet, OnScreen(*entry.object, entry.area->Box()));
      if (shown) _sight.Add({entry.area, entry.meaning}, *shown);
    }
  }
}

// Drawing.

Affine Screen::MatrixOf(const Object& object) const {
  // From local units to pixels with y going down. At 720 pixels the scale is 0.9375, so a place at
  // y 384 lands at 360 - 360 = 0, the top row.
  const float scale = 1 / UnitsPerPixel();
  const Vec3& place = object.WorldPosition();
  const Vec3& size = object.WorldScale();
  const Vec2 at = {place.x * scale + static_cast<float>(_width) / 2, static_cast<float>(_height) / 2 - place.y * scale};
  if (object.WorldRotation() == Quaternion()) return {size.x * scale, 0, 0, size.y * scale, at.x, at.y};
  const Vec3 right = object.WorldRotation() * Vec3{size.x * scale, 0, 0},
             up = object.WorldRotation() * Vec3{0, size.y * scale, 0};
  // The second axis of the canvas points down, so it is the reverse of up: both parts change sign,
  // and the flip of y turns the second one back, which leaves -up.x and up.y.
  return {right.x, -right.y, -up.x, up.y, at.x, at.y};
}

int Screen::PushClips(Canvas& canvas, const Sheet& sheet) const {
  // The outermost clip goes first. The count returned tells the caller how many to pop.
  int count = sheet.above >= 0 ? PushClips(canvas, _sheets[sheet.above]) : 0;
  const Panel& panel = *sheet.panel;
  if (panel.clipping == Clipping::None) return count;
  // It fades out outside of its window, so that what is within stays clear.
  const Vec2 soft = panel.clipping == Clipping::Soft ? panel.softness : Vec2{};
  const Rect box = ToCanvas(panel.ClipBox());
  // The clip box is in the panel's own units, so the panel's matrix has to be set before the push.
  canvas.SetTransform(MatrixOf(panel.GetObject()));
  canvas.PushClip({box.x - soft.x, box.y - soft.y, box.width + 2 * soft.x, box.height + 2 * soft.y}, soft);
  return count + 1;
}

void Screen::DrawSheet(Canvas& canvas, const Sheet& sheet) {
  // Nothing may return between here and the pops below, or the clips of this sheet would also cut
  // the next one.
  if (sheet.alpha <= 0) return;
  const int clips = PushClips(canvas, sheet);
  canvas.SetOpacity(sheet.alpha);
  for (const Entry& entry : sheet.entries) {
    if (!entry.widget) continue;
    const Affine matrix = MatrixOf(*entry.object);
    const Vec2 shift = entry.widget->Shift();
    // The shift is in the widget's own units, so it turns and scales along with it.
    canvas.SetTransform(shift == Vec2{} ? matrix : matrix * Affine::Move(shift.x, shift.y));
    Guard({typeid(*entry.widget), "Draw"}, [&] { entry.widget->Draw(canvas); });
  }
  for (int i = 0; i < clips; ++i) canvas.PopClip();
}

void Screen::Draw(Canvas& canvas) {
  Collect();
  DrawCollected(canvas);
}

// Needs sheets that are still fresh, from a Collect with no change of the tree since.
void Screen::DrawCollected(Canvas& canvas) {
  canvas.SetTransform({});
  canvas.SetOpacity(1);
  canvas.Clear({0, 0, 0, 1});
  OnDrawWorld(canvas);
  for (const int index : _order) DrawSheet(canvas, _sheets[index]);
  // The sheets leave their last matrix and opacity behind, so both are reset for whoever draws
  // next.
  canvas.SetTransform({});
  canvas.SetOpacity(1);
}

// Touches.

bool Screen::IsClipped(const Sheet& sheet, Vec2 units) const {
  const Panel& panel = *sheet.panel;
  if (panel.clipping != Clipping::None) {
    // Taking the panel's own z puts the point into its plane before it is turned into local units.
    const Vec3 at = panel.GetObject().ToLocal({units.x, units.y, panel.GetObject().WorldPosition().z});
    if (!panel.ClipBox().Contains({at.x, at.y})) return true;
  }
  return sheet.above >= 0 && IsClipped(_sheets[sheet.above], units);
}

Sight::Target Screen::Find(Vec2 units, bool isBelowVeils) {
  // A handler may just have opened or destroyed something, so the sheets of the last picture can't
  // be relied on here.
  Collect();
  for (auto index = _order.rbegin(); index != _order.rend(); ++index) {
    const Sheet& sheet = _sheets[*index];
    if (sheet.alpha <= 0 || IsClipped(sheet, units)) continue;
    for (auto entry = sheet.entries.rbegin(); entry != sheet.entries.rend(); ++entry) {
      if (!entry->area || (isBelowVeils && entry->area->isVeil)) continue;
      const Vec3 at = entry->object->ToLocal({units.x, units.y, entry->object->WorldPosition().z});
      if (entry->area->Box().Contains({at.x, at.y})) return {entry->area, entry->meaning};
    }
  }
  return {};
}

Ref<TouchArea> Screen::At(Vec2 units) { return Find(units).area; }
bool Screen::IsKnown(Vec2 units) { return _sight.Knows(Find(units, true), units, _world.GameTime()); }
bool Screen::IsKnown(const Object& window) { return _sight.Knows(window, _world.GameTime()); }

void Screen::FindTouched() {
  const double now = _world.GameTime();
  for (Touch& touch : _input.Touches()) {
    // Nothing sets this back: after the first touch with an id other than 0, HandleHover does no
    // more.
    _hasFingers |= touch.id != 0;
    if (!touch.wentDown) continue;
    const Vec2 place = ToUnits(touch.start);
    // Two searches, because a veil may take the touch although _sight knows only what lies below
    // it.
    const Sight::Target target = Find(place), seen = Find(place, true);
    const auto& area = target.area;
    touch.isOnWidget = static_cast<bool>(area);
    touch.isTooSoon = !_sight.Knows(seen, place, now);
    _sight.NotePress(seen, place, now, !touch.isTooSoon);
    // An id may come again. Without this a touch that hits no area would carry on with the press
    // before it.
    _presses.erase(touch.id);
    // A press on the focused field keeps the focus and one elsewhere drops it, but a press that
    // came too soon changes nothing.
    if (_focus && !touch.isTooSoon) SetFocus(area && &area->GetObject() == &_focus->GetObject() ? _focus : nullptr);
    if (area) _presses[touch.id] = {target, FindTaker(&area->GetObject(), &TouchListener::TakesDrags), touch.isTooSoon};
  }
  if (_input.Wheel() == 0) return;
  const auto area = At(ToUnits(_input.Pointer()));
  _scrolled = area ? FindTaker(&area->GetObject(), &TouchListener::TakesScrolls) : nullptr;
  // The wheel is taken out of the input only when somebody wants it; otherwise it stays there for
  // others.
  if (_scrolled) _wheel = _input.TakeWheel();  // so it makes no pinch
}

// Climbs from the object itself to the root and returns the nearest taker, so a button within a
// list hands its drags to the list. For drags a handler in onDrag counts as well as a listener.
Ref<Object> Screen::FindTaker(Ref<Object> from, bool (TouchListener::*takes)() const) {
  for (Object* object = from.Get(); object; object = object->Parent().Get()) {
    for (auto& listener : object->GetAll<TouchListener>()) {
      if ((listener.Get()->*takes)()) return object;
    }
    const auto area = object->Get<TouchArea>();
    if (takes == &TouchListener::TakesDrags && area && !area->onDrag.IsEmpty()) return object;
  }
  return {};
}

template <class Call>
void Screen::Tell(const Ref<Object>& object, const Call& call) {
  if (!object) return;
  for (auto& listener : object->GetAll<TouchListener>()) {
    // Tested again for each one, since a listener called before it may have destroyed it.
    if (listener) Guard(typeid(*listener), [&] { call(*listener); });
  }
}

void Screen::HandleTouches() {
  const auto touches = _input.Touches();  // handlers may lead to new ones
  for (const Touch& touch : touches) Handle(touch);
  _isHandling = false;
}

// Follows one touch through a frame, in the order press, drag, release, so a tap that begins and
// ends within one frame still gets both calls of OnPress. Touches that hit no area have no entry
// and are ignored.
void Screen::Handle(const Touch& touch) {
  const auto found = _presses.find(touch.id);
  if (found == _presses.end()) return;
  Press& press = found->second;
  const Ref<TouchArea>& area = press.target.area;
  const Ref<Object> object = area ? Ref<Object>(&area->GetObject()) : nullptr;
  const float scale = UnitsPerPixel();
  _current = {touch.id, ToUnits(touch.position), touch.movement * scale, (touch.position - touch.start) * scale,
              object,   press.isTooSoon};
  _isHandling = true;
  const auto signal = [&](Signal TouchArea::*which, std::any value) {
    if (area && !press.isTooSoon) (area.Get()->*which).Call(area->GetObject(), std::move(value));
  };

  const auto tellPress = [&](bool isDown) {
    if (!press.isTooSoon) Tell(object, [&](TouchListener& listener) { listener.OnPress(isDown); });
    // The taker of drags hears of the press too, so that a list knows of the finger on its button.
    // If it is the pressed object itself, it has been told above already, except when the press
    // was too soon: then this is its only call.
    if (press.dragged != object || press.isTooSoon)
      Tell(press.dragged, [&](TouchListener& listener) { listener.OnPress(isDown); });
    signal(&TouchArea::onPress, isDown);
  };
  if (touch.wentDown) tellPress(true);
  if (touch.movement != Vec2{}) {
    // A finger that slips 6 units and then 6 more the same way starts to drag at 12, and the first
    // delta is 12 rather than 6.
    if (!press.isDragging && _current.total.Length() > STILL_A_TAP) {
      press.isDragging = true;
      _current.delta = _current.total;  // nothing of the way is lost
    }
    if (press.isDragging) {
      Tell(press.dragged, [&](TouchListener& listener) { listener.OnDrag(_current.delta); });
      if (press.dragged) {
        if (const auto area = press.dragged->Get<TouchArea>()) area->onDrag.Call(*press.dragged, _current.delta);
      }
    }
  }
  if (!touch.wasReleased) return;
  tellPress(false);
  // Once dragged, a touch doesn't click any more, even if it comes back to its start. A click also
  // needs the object to be active still and to have the meaning it had when the finger went down,
  // so a button that has changed its purpose in between isn't pressed by mistake.
  if (press.isDragging) {
    Tell(press.dragged, [](TouchListener& listener) { listener.OnDragEnd(); });
    signal(&TouchArea::onDragEnd, {});
  } else if (object && object->IsActive() && !press.isTooSoon && Meaning::Of(*object) == press.target.meaning &&
             !(press.wasClicked && IsCovered(press))) {
    // Marked before the handlers run: other fingers on the same area now have to pass IsCovered
    // when they are lifted.
    for (auto& [id, other] : _presses) other.wasClicked |= other.target.area == area;
    Tell(object, [](TouchListener& listener) { listener.OnClick(); });
    signal(&TouchArea::onClick, {});
  }
  // Last, since press and area refer into this entry.
  _presses.erase(touch.id);
}

/// The second of two fingers on a button doesn't press it through what the first one has brought, such as a mask.
bool Screen::IsCovered(const Press& press) {
  // What the first click has brought gets its place only by settling, and before that At could
  // miss it.
  Settle();
  return At(_current.position) != press.target.area;
}

void Screen::HandleHover() {
  // A mouse that rests stays where it is, whatever comes and goes below it.
  if (_hasFingers || _input.Pointer() == _mouse) return;
  _mouse = _input.Pointer();
  const auto over = At(ToUnits(_mouse));
  if (over == _hovered) return;
  const auto tell = [&](Ref<TouchArea> area, bool isOver) {
    if (area) Tell(Ref<Object>(&area->GetObject()), [&](TouchListener& listener) { listener.OnHover(isOver); });
  };
  // Replaced before anybody is told, so the handlers already find the new state.
  const auto before = std::exchange(_hovered, over);
  tell(before, false);
  tell(over, true);
}

void Screen::HandleWheel() {
  if (_wheel == 0) return;
  Tell(_scrolled, [&](TouchListener& listener) { listener.OnScroll(_wheel); });
  _wheel = 0;
}

// Typing.

/// A field that has the focus already takes what is being composed for it.
void Screen::SetFocus(Ref<TextInput> input) {
  // Setting the same field again still matters while text is being composed: it is typed into the
  // field, and the input method starts afresh.
  if (input == _focus && _input.Composed().empty()) return;
  const std::string composed = _input.TakeComposed();
  if (_focus && _focus->IsEnabled()) _focus->Type(composed);
  if (input != _focus) {
    // The focus has moved before the notices go out, so a handler that asks for it gets the new
    // field. From here on _focus is read instead of input, because a handler may have moved it
    // again.
    const auto before = std::exchange(_focus, input);
    if (before) before->NoticeFocus(false);
    if (_focus) _focus->NoticeFocus(true);
  }
  Window* window = _display.window;
  if (!window) return;
  if (!_focus) return window->StopTextInput();
  // The input method's list covers no line of the field.
  const Rect box = _focus->Box();
  const Vec3 corner = _focus->GetObject().ToWorld({box.x, box.y + box.height, 0});
  const Vec2 at = ToPixels({corner.x, corner.y});
  // The window counts from the top: a corner at pixel 700 of 720 is passed as 20.
  window->StartTextInput(
      {at.x, static_cast<float>(_height) - at.y, box.width / UnitsPerPixel(), box.height / UnitsPerPixel()});
}

/// Goes round the fields that a finger could reach, in the order of the tree.
void Screen::MoveFocus(int step) {
  auto fields = _world.All<TextInput>();
  std::erase_if(fields, [&](auto& field) {
    const Vec2 middle = field->Box().Center();
    const Vec3 place = field->GetObject().ToWorld({middle.x, middle.y, 0});
    const auto area = At({place.x, place.y});
    // The focused field stays in the list even when it is out of reach, because the step is
    // counted from it.
    return field != _focus && (!field->IsEnabled() || !area || &area->GetObject() != &field->GetObject());
  });
  const auto count = std::ssize(fields), index = std::ranges::find(fields, _focus) - fields.begin();
  // Adding count keeps the remainder positive: from index 0 of 3 a step of -1 gives 2. Without a
  // focused field in the list, index equals count and the first one is chosen.
  if (count > 0) SetFocus(fields[index == count ? 0 : (index + step + count) % count]);
}

void Screen::Type(const Stroke& stroke) {
  // Tab comes before the test for a focus, so it also works when no field has one yet.
  if (stroke.key == "Tab") return MoveFocus(stroke.withShift ? -1 : 1);
  if (!_focus || !_focus->IsRunning()) return;
  if (!stroke.text.empty()) return _focus->Type(stroke.text);
  if (!stroke.withCtrl) return _focus->Press(stroke.key, stroke.withShift);
  Window* window = _display.window;
  if (stroke.key == "A") {
    _focus->SelectAll();
  } else if (stroke.key == "V" && window) {
    _focus->Type(window->GetClipboard());
  } else if (stroke.key == "C" || stroke.key == "X") {
    // A password doesn't get to the clipboard, and an empty selection leaves what is there.
    if (!window || _focus->isPassword || _focus->Selected().empty()) return;
    window->SetClipboard(_focus->Selected());
    if (stroke.key == "X") _focus->Press("Delete");
  } else {
    _focus->Press(stroke.key, stroke.withShift);
  }
}

void Screen::HandleTyping() {
  // Checked before the strokes are handled, so that none goes to a field that is hidden.
  if (_focus && !_focus->GetObject().IsActive()) SetFocus({});
  // A field that has gone with its panel leaves the input method on.
  if (!_focus && _display.window) _display.window->StopTextInput();
  const auto strokes = _input.Typed();
  for (const Stroke& stroke : strokes) Guard("typing", [&] { Type(stroke); });
}

}  // namespace engine
