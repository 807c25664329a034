/*
 * Measures and places the children of an object as a row or column, a grid of equal cells, or a
 * table sized by bounds. Measure tells what the contents want and Arrange gives them their places.
 * A Stack runs the same GetItems for both, so lengths are settled by one set of rules. Grid and
 * Table can also be laid out directly through Reposition, which then refreshes the scroll area
 * above. A Grid writes the cell sides it worked out into its own fields and remembers them in
 * `_found`, to tell them from sides that were given.
 */
#include "engine/ui/layout.hpp"

#include <algorithm>
#include <numeric>

#include "engine/ui/button.hpp"
#include "engine/ui/scroll_area.hpp"

namespace engine {
namespace {

float& At(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }
float At(const Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }

/// The children in their order, or by name.
std::vector<Object*> ChildrenOf(const Object& parent, bool inactiveToo, bool byName) {
  std::vector<Object*> children;
  parent.EachChild([&](Object& child) {
    if (inactiveToo || child.IsActiveSelf()) children.push_back(&child);
  });
  // A stable sort leaves children of the same name in their own order.
  if (byName)
    std::stable_sort(children.begin(), children.end(), [](Object* a, Object* b) { return a->name < b->name; });
  return children;
}

/// Which part of the free space across a line lies before a widget; none when it fills it.
std::optional<float> PartAcross(const Widget& widget, Place align, int axis) {
  Place place = widget.GetPlace();
  if (place == Place::Auto) place = align;
  if (place == Place::Fill) return {};
  if (place == Place::Auto) {
    // In a column, texts and groups are as wide as it is.
    const bool isGroup = widget.GetObject().Get<Layout>() || widget.Softness(0) > 0;
    const bool isFilling = widget.Greed(1 - axis, false) > 0 || (axis == 1 && isGroup);
    return isFilling ? std::nullopt : std::optional(0.5f);
  }
  // Apart from Auto and Fill, which are dealt with above, a Place is a Pivot shifted by one. Only
  // its part across the line counts, so the axis is the other one.
  return At(PartOf(static_cast<Pivot>(static_cast<int>(place) - 1)), 1 - axis);
}

void RefreshAreaAbove(const Object& contents) {
  if (const auto area = contents.Above<ScrollArea>(true)) area->Refresh();
}

}  // namespace

COMPONENT(Stack) { Bind<&Self::gap, &Self::padding, &Self::spread, &Self::align>(type); }
COMPONENT(Row) { type.Extends<Stack>(); }
COMPONENT(Column) { type.Extends<Stack>(); }

// Settles the lengths in steps: natural lengths first, then what can be spared, then the rest is
// shared out, and the breadths last. Only active children in the flow take part.
std::vector<Stack::Item> Stack::GetItems(Vec2 space) const {
  std::vector<Item> items;
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (widget && widget->IsInFlow() && child.IsActiveSelf()) items.push_back({widget.Get(), 0, 0, 0});
  });
  if (items.empty()) return items;

  // Unlimited space stays as it is, so that the comparisons with Unlimited below still hold.
  const float room = At(space, _axis) - (At(space, _axis) < Unlimited ? gap * static_cast<float>(items.size() - 1) : 0);
  Vec2 own = space;
  At(own, _axis) = room;
  float total = 0;
  for (Item& item : items) total += item.natural = item.length = At(item.widget->Measure(own), _axis);

  if (room < Unlimited) {
    const bool isTooLong = total > room;
    // Those with something to spare go first; only what is still missing falls on the soft ones
    // below. When all of it was spared, room equals total and the shares change nothing.
    if (isTooLong) total -= GiveWay(items, total - room, room);
    std::vector<float> shares(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
      shares[i] = isTooLong ? items[i].length * items[i].widget->Softness(_axis) : items[i].widget->Greed(_axis, true);
    }
    const float sum = std::accumulate(shares.begin(), shares.end(), 0.0f);
    if (sum > 0) {
      for (size_t i = 0; i < items.size(); ++i) {
        // Hands out free space, or takes away when the difference is negative. With a room of 300,
        // lengths of 100 and 80 and greeds of 1 and 3, the free 120 makes them 130 and 170.
        // Nothing gets shorter than 0.
        items[i].length = std::max(0.0f, items[i].length + (room - total) * shares[i] / sum);
      }
    }
  }
  // Measured again with the final length, since the breadth can depend on it: a text in a narrower
  // place may need more lines.
  for (Item& item : items) {
    At(own, _axis) = item.length;
    item.breadth = At(item.widget->Measure(own), 1 - _axis);
  }
  return items;
}

/// Takes what is missing from those who can spare it, as far as they can. Gives how much that was.
float Stack::GiveWay(std::vector<Item>& items, float missing, float room) const {
  std::vector<float> spare;
  for (const Item& item : items) spare.push_back(item.widget->Spare(_axis, item.length, room));
  const float sum = std::accumulate(spare.begin(), spare.end(), 0.0f);
  if (sum <= 0) return 0;
  const float given = std::min(sum, missing);
  // Each gives in proportion to what it can spare. If 100 is missing and two items can spare 50
  // and 150, they lose 25 and 75. As no more than the sum is taken, no item gives more than its
  // spare.
  for (size_t i = 0; i < items.size(); ++i) items[i].length -= spare[i] * given / sum;
  return given;
}

Vec2 Stack::Measure(Vec2 space) const {
  Vec2 size;
  const auto items = GetItems(space);
  for (const Item& item : items) {
    At(size, _axis) += std::min(item.natural, item.length);  // free space is for its parent to give
    At(size, 1 - _axis) = std::max(At(size, 1 - _axis), item.breadth);
  }
  if (!items.empty()) At(size, _axis) += gap * static_cast<float>(items.size() - 1);
  return size;
}

void Stack::Arrange(const Rect& inner, Pass pass) {
  const Vec2 space = inner.Size();
  const auto items = GetItems(space);
  float left = At(space, _axis) - gap * (items.empty() ? 0 : static_cast<float>(items.size() - 1));
  for (const Item& item : items) left -= item.length;
  // Centered contents that are too long stick out evenly on both sides: 120 in a space of 100
  // starts at -10. Otherwise they start at 0 and run over the end.
  if (spread != Spread::Center) left = std::max(0.0f, left);

  float at = spread == Spread::Center ? left / 2 : spread == Spread::End ? left : 0;
  // With 60 left over and three items, each gap grows by 30. A single item has no gap to widen,
  // and the check avoids a division by 0.
  const float between =
      gap + (spread == Spread::Between && items.size() > 1 ? left / static_cast<float>(items.size() - 1) : 0);
  for (const Item& item : items) {
    const float across = At(space, 1 - _axis);
    const auto part = PartAcross(*item.widget, align, _axis);
    const float breadth = part ? std::min(item.breadth, across) : across;
    const float before = part ? (across - breadth) * *part : 0;
    // Along y, the first one is at the top.
    const Rect box = _axis == 0
                         ? Rect{inner.x + at, inner.y + before, item.length, breadth}
                         : Rect{inner.x + before, inner.y + inner.height - at - item.length, breadth, item.length};
    // The items may have moved, so their pass is at least Place, even when the stack was called
    // with less.
    item.widget->SetBox(box, std::max(pass, Pass::Place));
    at += item.length + between;
  }
  // Hidden ones are ready to be read and shown.
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (widget && widget->IsInFlow() && !child.IsActiveSelf()) widget->PutInto(inner, pass);
  });
}

// The widget on the same object is told, since other children can change what the stack wants.
void Stack::ChildrenChanged() {
  if (const auto widget = GetObject().Get<Widget>()) widget->Changed();
}

float Stack::Greed(int axis) const {
  float most = 0;
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (widget && widget->IsInFlow()) most = std::max(most, widget->Greed(axis, axis == _axis));
  });
  return most;
}

float Stack::Softness(int axis) const {
  float most = 0;
  GetObject().EachChild([&](Object& child) {
    const auto widget = child.Get<Widget>();
    if (widget && widget->IsInFlow()) most = std::max(most, widget->Softness(axis));
  });
  // Texts beside a button give way before the one on it.
  return GetObject().Get<Button>() ? most * 0.02f : most;
}

COMPONENT(Grid) {
  Bind<&Self::arrangement, &Self::perLine>(type);
  type.Field("fitted", &Self::isFitted);
  Bind<&Self::cellWidth, &Self::cellHeight, &Self::gap, &Self::padding>(type);
  type.Field("sorted", &Self::isSorted);
  type.Carry(&Self::_found);
}

// A side equal to `_found` was worked out earlier and not given, so it is treated as open and
// found anew. The width may come from the space: 300 with 3 per line gives 100. What is still open
// comes from the first child with a widget, hidden ones included, so a hidden template can set the
// size. The gap is taken off the limits and added back to the result.
Vec2 Grid::CellIn(Vec2 space) const {
  Vec2 cell = {cellWidth == _found.x ? 0 : cellWidth, cellHeight == _found.y ? 0 : cellHeight};
  const bool isWide =
      cell.x <= 0 && arrangement == Arrangement::Horizontal && perLine > 0 && !isFitted && space.x < Unlimited;
  if (isWide) cell.x = space.x / static_cast<float>(perLine);
  if (cell.x > 0 && cell.y > 0) return cell;
  Vec2 natural;
  for (Object* child : ChildrenOf(GetObject(), true, false)) {
    const auto widget = child->Get<Widget>();
    if (!widget) continue;
    natural = widget->Measure({cell.x > 0 ? cell.x - gap : Unlimited, cell.y > 0 ? cell.y - gap : Unlimited});
    break;
  }
  return {cell.x > 0 ? cell.x : natural.x + gap, cell.y > 0 ? cell.y : natural.y + gap};
}

int Grid::PerLineIn(Vec2 space, Vec2 cell) const {
  if (!isFitted) return perLine;
  const bool isHorizontal = arrangement == Arrangement::Horizontal;
  const float room = isHorizontal ? space.x : space.y, length = isHorizontal ? cell.x : cell.y;
  // The 0.001 keeps a quotient such as 2.9999 from losing a cell. A line holds at least one cell,
  // however narrow the room; 0 stands for an endless line, when the room or the cell has no usable
  // length.
  return room < Unlimited && length > 0 ? std::max(1, static_cast<int>(room / length + 0.001f)) : 0;
}

Vec2 Grid::Measure(Vec2 space) const {
  const Vec2 cell = CellIn(space);
  const int count = static_cast<int>(ChildrenOf(GetObject(), false, false).size());
  const int wanted = PerLineIn(space, cell);
  // A fitted grid with fewer children than fit asks only for the cells it fills, while a given
  // `perLine` is asked for in full.
  const int along = wanted > 0 ? (isFitted ? std::min(wanted, count) : wanted) : count;
  // Rounds up: 7 children at 3 per line make 3 lines.
  const int lines = along > 0 ? (count + along - 1) / along : 0;
  const bool isHorizontal = arrangement == Arrangement::Horizontal;
  return {cell.x * static_cast<float>(isHorizontal ? along : lines),
          cell.y * static_cast<float>(isHorizontal ? lines : along)};
}

void Grid::Arrange(const Rect& inner, Pass pass) {
  const Vec2 cell = CellIn(inner.Size());
  // Field and `_found` are set together. If they differed, the next CellIn would take the side as
  // given and no longer adapt it.
  if (cellWidth <= 0 || cellWidth == _found.x) cellWidth = _found.x = cell.x;
  if (cellHeight <= 0 || cellHeight == _found.y) cellHeight = _found.y = cell.y;
  if (isFitted) perLine = PerLineIn(inner.Size(), cell);

  const auto put = [&](Object& child, int index) {
    // Cells are placed by their centers, with the first at 0, 0. With 3 per line and cells of 100
    // by 50, index 4 of a horizontal grid lies at 100, -50.
    const int along = perLine > 0 ? index % perLine : index, line = perLine > 0 ? index / perLine : 0;
    const bool isHorizontal = arrangement == Arrangement::Horizontal;
    const Vec2 center = {cell.x * static_cast<float>(isHorizontal ? along : line),
                         -cell.y * static_cast<float>(isHorizontal ? line : along)};
    if (const auto widget = child.Get<Widget>()) {
      widget->PutInto({center.x - (cell.x - gap) / 2, center.y - (cell.y - gap) / 2, cell.x - gap, cell.y - gap}, pass,
                      child.Get<Layout>() ? Place::Fill : Place::Auto);
    } else {
      child.SetPosition({center.x, center.y, child.Position().z});
    }
  };
  int index = 0;
  // The index counts active children only, so hidden ones leave no hole.
  for (Object* child : ChildrenOf(GetObject(), false, isSorted)) put(*child, index++);
  if (pass < Pass::Shape) return;
  for (Object* child : ChildrenOf(GetObject(), true, false)) {
    if (!child->IsActiveSelf()) put(*child, 0);  // a template row gets its size all the same
  }
}

void Grid::Reposition() {
  const auto widget = GetObject().Get<Widget>();
  const Vec2 size = widget ? widget->Size() : Vec2{cellWidth * static_cast<float>(std::max(1, perLine)), cellHeight};
  // Has to be read before Arrange, which may change the cell size and with it the origin.
  const Vec2 middle = *Origin();
  Arrange({0, 0, size.x, size.y}, Pass::Place);
  // It stands in the middle of its first cell, which has another size when the widget got one since.
  if (const Vec2 way = *Origin() - middle; widget && widget->WasPlaced() && way != Vec2{}) {
    // Keeps the top left corner where it was. If the cell width goes from 0 to 100, the center of
    // the first cell moves 50 to the right, and the object with it.
    GetObject().SetPosition(GetObject().Position() + Vec3{way.x, -way.y, 0});
  }
  RefreshAreaAbove(GetObject());
}

float Grid::Greed(int axis) const {
  // Lines that fill the width make it want all of it.
  return axis == 0 && arrangement == Arrangement::Horizontal && (isFitted || (perLine > 0 && (cellWidth == _found.x)));
}

COMPONENT(Table) {
  Bind<&Self::perLine, &Self::space>(type);
  type.Field("sorted", &Self::isSorted);
}

// Finds the widest child of each column and the highest of each line, then walks through the cells
// and moves the children only if it is for real. Gives the total size either way.
Vec2 Table::Run(bool isForReal) const {
  const auto children = ChildrenOf(GetObject(), false, isSorted);
  std::vector<Rect> bounds;
  // At least one column, even without children, because the count is used as a divisor below.
  std::vector<float> widths(perLine > 0 ? perLine : std::max<size_t>(1, children.size()));
  // May be one line more than needed, as with 4 children in 2 columns; it stays at 0 and adds
  // nothing to the total.
  std::vector<float> heights(children.size() / widths.size() + 1);
  for (size_t i = 0; i < children.size(); ++i) {
    const Vec3 place = children[i]->Position();
    Rect box = BoundsOf(*children[i], GetObject()).value_or(Rect{place.x, place.y, 0, 0});
    // Makes the bounds relative to the child's own place, so they still hold after it is moved.
    box.x -= place.x;
    box.y -= place.y;
    bounds.push_back(box);
    float& width = widths[i % widths.size()];
    float& height = heights[i / widths.size()];
    width = std::max(width, box.width + space.x * 2);
    height = std::max(height, box.height + space.y * 2);
  }
  const float total = std::accumulate(widths.begin(), widths.end(), 0.0f);
  Vec2 at;
  for (size_t i = 0; i < children.size(); ++i) {
    if (isForReal) {
      const Rect& box = bounds[i];
      // Sets the left edge of the bounds at `space.x` into the cell and the top edge at `space.y`
      // below its top, wherever the child's own place lies within them.
      children[i]->SetPosition(
          {at.x + space.x - box.x, at.y - space.y - box.height - box.y, children[i]->Position().z});
    }
    at.x += widths[i % widths.size()];
    if ((i + 1) % widths.size() == 0) at = {0, at.y - heights[i / widths.size()]};
  }
  return {total, std::accumulate(heights.begin(), heights.end(), 0.0f)};
}

Vec2 Table::Measure(Vec2) const {
  // What it holds has its natural size.
  for (Object* child : ChildrenOf(GetObject(), true, false)) {
    // Widgets without a place get their natural size first, since Run goes by bounds.
    if (const auto widget = child->Get<Widget>(); widget && !widget->WasPlaced()) {
      const Vec2 size = widget->Measure({Unlimited, Unlimited});
      widget->SetBox({0, 0, size.x, size.y}, Pass::Place);
    }
  }
  return Run(false);
}

// The box is ignored: columns and lines follow from the contents alone.
void Table::Arrange(const Rect&, Pass) { Run(true); }

void Table::Reposition() {
  Run(true);
  RefreshAreaAbove(GetObject());
}

}  // namespace engine
