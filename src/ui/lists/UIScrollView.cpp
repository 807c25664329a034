/*
 * Shows a long list with a limited number of row objects. _dataList holds all the data, _itemList
 * the rows for one unbroken run of its indices, and _cachedObjList hidden rows to be used again.
 * Init comes first, since the other methods need the scroll area it finds. Append, Insert and
 * Update change the data and make rows until the limit is reached; after that, movement of the
 * area calls Recycle, which carries rows from one end to the other. Heights grow upwards, so a
 * row's top is greater than its bottom.
 */
#include "ui/lists/UIScrollView.hpp"

#include <algorithm>

#include "engine/ui/meaning.hpp"

namespace kx {

COMPONENT(UIScrollView) { type.Field("rowGap", &Self::gap); }

// A second call replaces the callbacks and measures again, but finds the area, hides the template
// and listens to onMove only once.
void UIScrollView::Init(FillData onFillData, ComesBefore sortFunc) {
  _onFillData = std::move(onFillData);
  _sortFunc = std::move(sortFunc);
  if (!_area) {
    _area = GetObject().Below<ScrollArea>(true);
    _itemTemplate = _area->GetObject().Child(0);
    _itemTemplate->SetActive(false);
    // Without a widget of its own, so that no layout moves the rows.
    _container = Object::Create("Rows", &_area->GetObject());
    _area->onMove.Add(this, &UIScrollView::Recycle);
  }
  const Rect window = Window();
  // At least 1, since the next line divides by it. A window 600 high with rows of 50 gives 12 + 6
  // = 18 rows.
  _minHeight = std::max(1.0f, _itemTemplate->Get<Widget>()->Measure({window.width, Unlimited}).y);
  _maxShowItem = static_cast<int>(std::ceil(window.height / _minHeight)) + 6;
}

UIScrollView::Item UIScrollView::Take() {
  Item item;
  if (_cachedObjList.empty()) {
    item.go = Object::Copy(_itemTemplate, _container);
  } else {
    item.go = _cachedObjList.back();
    _cachedObjList.pop_back();
  }
  item.go->SetActive(true);
  // A reused object gets a new number too, so the number changes whenever the row is taken for
  // other data.
  StandFor(*item.go, ++_taken);
  return item;
}

void UIScrollView::Spare(const Item& item) {
  item.go->SetActive(false);
  _cachedObjList.push_back(item.go);
}

// The callback must fill the row before it is measured, because the height depends on the
// contents.
void UIScrollView::Fill(Item& item, int dataIndex) const {
  item.dataIndex = dataIndex;
  item.data = _dataList.at(static_cast<size_t>(dataIndex));
  _onFillData(item.data, item.go);
  item.height = item.go->Get<Widget>()->Measure({Window().width, Unlimited}).y;
}

void UIScrollView::Place(Item& item, float top) const {
  const Rect window = Window();
  item.top = top;
  item.go->Get<Widget>()->PutInto({window.x, item.Bottom(), window.width, item.height}, Pass::Place,
                                  engine::Place::Fill);
}

// Under a last row that ends at 300, a gap of 8 puts the new top at 292. The first row of all
// starts at the window's upper edge.
void UIScrollView::PutLast(Item item, int dataIndex) {
  const float top = _itemList.empty() ? Window().y + Window().height : _itemList.back().Bottom() - gap;
  Item& last = _itemList.emplace_back(std::move(item));
  Fill(last, dataIndex);
  Place(last, top);
}

// The bottom is fixed by the row below, and the top follows only once Fill knows the height: above
// a top of 500, with gap 8 and height 40, the row reaches from 508 to 548.
void UIScrollView::PutFirst(Item item, int dataIndex) {
  if (_itemList.empty()) return PutLast(std::move(item), dataIndex);
  const float bottom = _itemList.front().top + gap;
  Item& first = _itemList.emplace_front(std::move(item));
  Fill(first, dataIndex);
  Place(first, bottom + first.height);
}

void UIScrollView::Append(Any data, bool scrollToBottom) {
  _dataList.push_back(std::move(data));
  if (!IsFull()) PutLast(Take(), LastIndex());
  TellLength();
  if (scrollToBottom) ScrollToBottom();
}

void UIScrollView::Insert(Any data) {
  _dataList.insert(_dataList.begin(), std::move(data));
  // The data have moved on by one, and each row must still point to its own.
  for (Item& item : _itemList) ++item.dataIndex;
  if (!IsFull()) PutFirst(Take(), 0);
  TellLength();
}

void UIScrollView::Update(std::vector<Any> list, const std::function<bool(const Any&, const Any&)>& isSame) {
  // The highest one that is seen and stays holds its place, and the others stand around it.
  const auto placeOf = [&](const Item& item) {
    return std::ranges::find_if(list, [&](const Any& data) { return isSame(data, item.data); }) - list.begin();
  };
  float top = Window().y + Window().height;
  const auto stays = [&](const Item& item) { return item.Bottom() < top && placeOf(item) < std::ssize(list); };
  int held = 0;
  // At the top, or when no row stays, the list is built from index 0 at the window's upper edge.
  if (const auto item = std::ranges::find_if(_itemList, stays); !IsAtTop() && item != _itemList.end()) {
    held = static_cast<int>(placeOf(*item));
    top = item->top;
  }
  // Only now, because placeOf still searched the list above.
  _dataList = std::move(list);
  std::deque<Item> former = std::exchange(_itemList, {});
  const auto take = [&](int index) {
    const Any& data = _dataList[static_cast<size_t>(index)];
    const auto same = std::ranges::find_if(former, [&](const Item& item) { return isSame(data, item.data); });
    if (same == former.end()) return Take();
    Item item = std::move(*same);
    // A row that is found leaves the former ones, so that two equal data can't claim the same
    // object.
    former.erase(same);
    return item;
  };
  for (int next = held; next <= LastIndex() && !IsFull(); ++next) {
    PutLast(take(next), next);
    // PutLast put the held row at the window's edge. It must be back at its old top before the
    // next row is hung below it.
    if (next == held) Place(_itemList.back(), top);
  }
  for (int next = held - 1; next >= 0 && !IsFull(); --next) PutFirst(take(next), next);
  for (const Item& item : former) Spare(item);
  // The way down may have used up all rows: with 18 of them and row 5 held, 5 to 22 exist and
  // nothing above. This brings some up where they are needed.
  Recycle();
  TellLength();
  _area->Restrict(true);
}

void UIScrollView::Clear() {
  _dataList.clear();
  for (const Item& item : _itemList) Spare(item);
  _itemList.clear();
  _area->ResetPosition();
  TellLength();
}

void UIScrollView::Recycle() {
  if (_itemList.empty()) return;
  const float middle = Window().Center().y;
  // Worked out anew for each row, as heights differ. If the rows span 1000 in a window of 600, one
  // moves when its centre is more than 500 from the middle.
  const auto half = [&] { return std::max(_itemList.front().top - _itemList.back().Bottom(), Window().height) / 2; };
  const int first = _itemList.front().dataIndex;
  while (_itemList.front().Center() > middle + half() && _itemList.back().dataIndex < LastIndex()) {
    MoveFirstToEnd(_itemList.back().dataIndex + 1);
  }
  // Only if nothing went down, so that one call doesn't carry rows to and fro.
  if (_itemList.front().dataIndex == first) {
    while (_itemList.back().Center() < middle - half() && _itemList.front().dataIndex > 0) {
      const int next = _itemList.front().dataIndex - 1;
      Item item = std::move(_itemList.back());
      _itemList.pop_back();
      StandFor(*item.go, ++_taken);
      PutFirst(std::move(item), next);
    }
  }
  if (_itemList.front().dataIndex != first) TellLength();
}

void UIScrollView::MoveFirstToEnd(int dataIndex) {
  Item item = std::move(_itemList.front());
  _itemList.pop_front();
  StandFor(*item.go, ++_taken);
  PutLast(std::move(item), dataIndex);
}

void UIScrollView::TellLength() const {
  if (_itemList.empty()) {
    _area->contents = Window();
    return;
  }
  // Rows that don't exist count as high as the others are on average.
  const Item &first = _itemList.front(), &last = _itemList.back();
  // Ten rows from 500 down to 0 make 50 each. If they are 4 to 13 of 20, the list reaches from 500
  // + 4 * 50 = 700 to 0 - 6 * 50 = -300.
  const float usual = (first.top - last.Bottom()) / static_cast<float>(_itemList.size());
  const float top = first.top + usual * static_cast<float>(first.dataIndex);
  const float bottom = last.Bottom() - usual * static_cast<float>(LastIndex() - last.dataIndex);
  _area->contents = Rect{Window().x, bottom, Window().width, top - bottom};
  _area->UpdateBar();
}

void UIScrollView::ScrollToBottom() {
  if (_itemList.empty()) return;
  const int count = static_cast<int>(_itemList.size());
  // Skips what would only pass by: with 18 rows ending at index 20 and a last index of 99, it
  // starts at 82 and moves each row once.
  for (int next = std::max(_itemList.back().dataIndex + 1, LastIndex() + 1 - count); next <= LastIndex(); ++next) {
    MoveFirstToEnd(next);
  }
  TellLength();
  _area->Move({0, Window().y - _itemList.back().Bottom()});
  _area->Restrict(true);  // a short list stands at the top
}

// Up to one smallest row may still be hidden below the window.
bool UIScrollView::IsAtBottom() const {
  return _itemList.empty() ||
         (_itemList.back().dataIndex == LastIndex() && _itemList.back().Bottom() > Window().y - _minHeight);
}

bool UIScrollView::IsAtTop() const {
  return _itemList.empty() || _itemList.front().top <= Window().y + Window().height;
}

bool UIScrollView::NeedPreviousData() const {
  return _itemList.empty() ||
         (_itemList.front().dataIndex == 0 && _itemList.front().top < Window().y + Window().height + _minHeight);
}

}  // namespace kx
