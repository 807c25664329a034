/*
 * Shows a long list with only enough rows to cover the view and a few lines more. `Init` makes the
 * rows, sets the scroll range and fills them; afterwards each movement, and `Late` once a frame,
 * looks for rows that have left the view. Such a row jumps by whole windows, a window being all
 * lines of rows together, and is filled for its new index. `_items` records which index each row
 * shows, and lookups and refreshes rely on it.
 */
#include "ui/lists/PanelScrollView.hpp"

#include "ui/lists/FillRows.hpp"
#include "ui/time/UtilityTools.hpp"

namespace kx {

COMPONENT(PanelScrollView) { Bind<&Self::excessCount>(type); }

Ref<ScrollArea> PanelScrollView::DragPanel() const {
  if (!_mDrag) _mDrag = GetObject().Below<ScrollArea>(true);
  return _mDrag;
}

Ref<Panel> PanelScrollView::ClipPanel() const { return DragPanel()->GetObject().Get<Panel>(); }

Ref<Grid> PanelScrollView::GetGrid() const {
  if (!_mGrid) _mGrid = DragPanel()->GetObject().Below<Grid>(true);
  return _mGrid;
}

bool PanelScrollView::IsVertical() const {
  // A grid that fills lines sideways and breaks them after `perLine` cells grows downwards, and so
  // does one that stacks cells without a break. The other two combinations grow sideways.
  return (GetGrid()->arrangement == Grid::Arrangement::Horizontal) == (GetGrid()->perLine > 0);
}

int PanelScrollView::LineCount(Vec2 clipSize) const {
  const float view = IsVertical() ? clipSize.y : clipSize.x;
  // A view of 450 with lines of 100 needs 5 lines, and at least one spare makes 6, so that a row
  // can move while others still cover the view.
  return static_cast<int>(std::ceil(view / LineLength())) + std::max(1, excessCount);
}

float PanelScrollView::LineLength() const {
  // At least 1, as `LineCount` and `UpdateItem` divide by lengths that come from it.
  return std::max(1.0f, IsVertical() ? GetGrid()->cellHeight : GetGrid()->cellWidth);
}

float PanelScrollView::Length() const {
  // A line that is partly filled counts in full: 10 records at 3 a line take 4 lines.
  const int lines = (_dataCount + PerLine() - 1) / PerLine();
  return static_cast<float>(lines) * LineLength();
}

// The window moves over the list as the list moves below it.
float PanelScrollView::Offset() const { return IsVertical() ? -ClipPanel()->clipCenter.y : ClipPanel()->clipCenter.x; }

void PanelScrollView::SetOffset(float offset) {
  const Vec2 view = ClipPanel()->clipSize;
  const float most = std::max(0.0f, Length() - (IsVertical() ? view.y : view.x));
  // Kept within the list: with a length of 1000 and a view of 400, an offset of 900 becomes 600. A
  // list shorter than the view stays at 0.
  const float way = std::clamp(offset, 0.0f, most) - Offset();
  DragPanel()->Move(IsVertical() ? Vec2{0, way} : Vec2{-way, 0});
}

void PanelScrollView::Init(const Ref<Object>& item, int dataCount, FillDataHandler OnFillData, bool resetPos) {
  Init(item, dataCount, ClipPanel()->clipSize, std::move(OnFillData), resetPos);
}

void PanelScrollView::Init(const Ref<Object>& item, int dataCount, FillDataStateHandler OnFillDataState, Any state,
                           bool resetPos) {
  _OnFillDataState = std::move(OnFillDataState);
  _state = std::move(state);
  // The empty handler leaves an earlier plain one in place; `Fill` calls each of the two that is
  // set.
  Init(item, dataCount, FillDataHandler(), resetPos);
}

void PanelScrollView::Init(const Ref<Object>& item, int dataCount, Vec2 clipSize, FillDataHandler OnFillData,
                           bool resetPos) {
  // Template and handler are kept from earlier calls when none is given, which lets `Late` lay out
  // the same list again.
  if (item) _item = item;
  if (!_item) _item = GetGrid()->GetObject().Child(0);
  if (OnFillData) _OnFillData = std::move(OnFillData);
  _dataCount = std::max(0, dataCount);
  _lineCount = LineCount(clipSize);
  const Ref<ScrollArea> area = DragPanel();
  area->onMove.Remove(this, &PanelScrollView::UpdateScrollView);  // nothing moves before all is there

  Object& container = GetGrid()->GetObject();
  // A short list gets no more rows than it has records.
  const int count = std::min(_lineCount * PerLine(), _dataCount);
  UtilityTools::CreateListViewItem(&container, _item, count);

  _view = ClipPanel()->clipSize;
  const Grid& grid = *GetGrid();
  const Vec3 first = area->GetObject().ToLocal(container.WorldPosition());
  const float across = static_cast<float>(PerLine()) * (IsVertical() ? grid.cellWidth : grid.cellHeight);
  const Vec2 size = IsVertical() ? Vec2{across, Length()} : Vec2{Length(), across};
  // The container's origin is the centre of the first cell, and y grows upwards. With that centre
  // at 0, cells of 100 and a length of 1000, the range goes from -950 up to 50.
  area->contents = Rect{first.x - grid.cellWidth / 2, first.y + grid.cellHeight / 2 - size.y, size.x, size.y};

  area->Stop();
  // Even when the position is kept it is clamped anew, as the list may have become shorter.
  SetOffset(resetPos ? 0 : Offset());
  area->UpdateBar();

  _items.clear();
  for (int i = 0; i < count; ++i) _items.push_back({container.Child(i), i});
  // Filling starts only when all rows are entered, so a handler can already find the others.
  for (size_t i = 0; i < _items.size(); ++i) Fill(_items[i]);
  area->onMove.Add(this, &PanelScrollView::UpdateScrollView);
}

void PanelScrollView::Fill(const Item& item) const {
  const auto [go, index] = item;  // the handler may change the list
  NumberRow(go, static_cast<size_t>(index));
  if (_OnFillData) _OnFillData(go, index);
  if (_OnFillDataState) _OnFillDataState(go, index, _state);
}

void PanelScrollView::Late() {
  if (_view == Vec2{}) return;  // nobody has filled it
  // The number of rows depends on the size of the view, so a change of size builds them anew at
  // the same offset.
  if (_view != ClipPanel()->clipSize) Init(nullptr, _dataCount, FillDataHandler(), false);
  UpdateScrollView();
}

void PanelScrollView::UpdateScrollView() {
  // The size is tested on every round because filling a row may replace `_items` or retire this
  // list.
  for (size_t i = 0; i < _items.size() && !IsRetired(); ++i) {
    if (_items[i].go && _items[i].go->IsActiveSelf()) UpdateItem(_items[i]);
  }
}

void PanelScrollView::UpdateItem(Item& item) {
  if (IsVisible(*item.go)) return;
  const Panel& panel = *ClipPanel();
  const Vec3 at = panel.GetObject().ToLocal(item.go->WorldPosition());
  const bool isVertical = IsVertical();
  // The length of one window: 6 lines of 100 make 600.
  const float length = static_cast<float>(_lineCount) * LineLength();
  const float past = isVertical ? at.y - panel.clipCenter.y : panel.clipCenter.x - at.x;  // towards the head

  // As many windows further as bring it back into the view, within the data.
  const int count = _lineCount * PerLine();
  // In a window of 600, a row 350 from the middle goes 1 window further and one at 950 goes 2. Up
  // to 300 it stays.
  int windows = static_cast<int>(std::ceil((std::abs(past) - length / 2) / length));
  if (windows <= 0) return;
  // Limited to whole windows that the data still has: with 6 rows and 10 records, the row of index
  // 2 can become 8, but that of index 4 stays, as 10 doesn't exist. Towards the head, an index
  // below 6 can't go back.
  windows =
      past > 0 ? std::min(windows, (_dataCount - 1 - item.index) / count) : -std::min(windows, item.index / count);
  if (windows == 0) return;

  const float way = length * static_cast<float>(windows);
  item.go->SetPosition(item.go->Position() + (isVertical ? Vec3{0, -way, 0} : Vec3{way, 0, 0}));
  // `count` is a multiple of the cells in a line, so the row keeps its place across the line.
  item.index += windows * count;
  // Only a move towards the end makes a row the tail, by which `MatchRefresh` judges.
  if (windows > 0) _tailItem = item.go;
  // This comes last: the handler may rebuild `_items`, and `item` refers into it.
  Fill(item);
}

bool PanelScrollView::IsVisible(const Object& item) const {
  const Panel& panel = *ClipPanel();
  const Vec3 at = panel.GetObject().ToLocal(item.WorldPosition());
  // Half the view and half a cell: with a view of 400 and cells of 100, a centre up to 250 away
  // still counts, as the cell touches the edge.
  const Vec2 most = (panel.clipSize + Vec2{GetGrid()->cellWidth, GetGrid()->cellHeight}) / 2;
  return std::abs(at.x - panel.clipCenter.x) <= most.x && std::abs(at.y - panel.clipCenter.y) <= most.y;
}

void PanelScrollView::MoveToItem(int index) { SetOffset(static_cast<float>(index) * LineLength()); }

void PanelScrollView::ResetPosition() {
  // Stopped first, so that a movement under way doesn't carry the list off again.
  DragPanel()->Stop();
  SetOffset(0);
}

bool PanelScrollView::MatchRefresh() const {
  // There must be at least as many records as a full window of rows, and one row must have moved
  // towards the end.
  if (_dataCount < _lineCount * PerLine() || !_tailItem) return false;
  const Panel& panel = *ClipPanel();
  const Vec3 at = panel.GetObject().ToLocal(_tailItem->WorldPosition());
  // True once the tail row's centre is more than one and a half cells inside the far edge, which
  // leaves room for a whole cell behind it.
  return IsVertical() ? at.y > panel.clipCenter.y - panel.clipSize.y / 2 + 1.5f * GetGrid()->cellHeight
                      : at.x < panel.clipCenter.x + panel.clipSize.x / 2 - 1.5f * GetGrid()->cellWidth;
}

Ref<Object> PanelScrollView::Find(int dataIndex) const {
  for (const auto& [go, index] : _items) {
    if (index == dataIndex) return go;
  }
  return {};
}

void PanelScrollView::Refresh(int dataIndex) const {
  // A record that no row holds now needs nothing; it is filled when a row comes to it.
  if (const auto go = Find(dataIndex)) Fill({go, dataIndex});
}

void PanelScrollView::Refresh() const {
  for (size_t i = 0; i < _items.size(); ++i) Fill(_items[i]);
}

int PanelScrollView::HeadIndex() const {
  // Rows that were moved on no longer stand in the order of their indices, so the smallest is
  // searched for. An empty list gives 0.
  int head = _items.empty() ? 0 : _items[0].index;
  for (const Item& item : _items) head = std::min(head, item.index);
  return head;
}

}  // namespace kx
