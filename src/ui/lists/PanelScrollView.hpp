#pragma once

#include <functional>
#include <vector>

#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Fills a row, a cell or a page with what it shows from now on.
using FillDataHandler = std::function<void(Ref<Object> item, int dataIndex)>;
using FillDataStateHandler = std::function<void(Ref<Object> item, int dataIndex, const Any& state)>;

/// A list that may be of any length: only what the player sees of it exists. What leaves the view at one end comes back
/// at the other and is filled anew. It stands above a scroll area with a grid, such as a `List`:
///
///     <List class="PanelScrollView" field="_list"><ListRow>…</ListRow></List>
///
///     _list->Init({}, _mails.size(), [this](Ref<Object> row, int index) { Fill(row, _mails[index]); }, true);
///
/// `ShownList` keeps the records, too. A button in a row asks for its place by `RowOf`.
class PanelScrollView : public Component {
  COMPONENT_CLASS(PanelScrollView);

 public:
  int excessCount = 2;  ///< lines beyond the visible ones; at least 1

  /// Shows `dataCount` items made from `item`. An empty `item` or `OnFillData` leaves the one before. With `resetPos`
  /// the list goes back to its start; without, it stays where it is as far as the new length allows.
  void Init(const Ref<Object>& item, int dataCount, FillDataHandler OnFillData, bool resetPos);
  /// Calls `OnFillDataState` with `state`, after a handler that was given before.
  void Init(const Ref<Object>& item, int dataCount, FillDataStateHandler OnFillDataState, Any state, bool resetPos);
  /// For a view of another size than it has now.
  void Init(const Ref<Object>& item, int dataCount, Vec2 clipSize, FillDataHandler OnFillData, bool resetPos);

  /// Scrolls to a line: an item's index divided by those in a line.
  void MoveToItem(int index);
  void ResetPosition();
  /// Whether it is pulled past its end by a line: when the player lets go then, he wants to see more.
  bool MatchRefresh() const;

  /// What exists of the list: objects, and the index of what each one shows.
  struct Item {
    Ref<Object> go;
    int index = 0;
  };
  const std::vector<Item>& MapIndex() const { return _items; }
  /// The object that shows this; none while it is out of view.
  Ref<Object> Find(int dataIndex) const;
  /// Fills again what shows this, or all that exists.
  void Refresh(int dataIndex) const;
  void Refresh() const;
  /// The first index that exists.
  int HeadIndex() const;

  Ref<ScrollArea> DragPanel() const;
  Ref<Panel> ClipPanel() const;
  Ref<Grid> GetGrid() const;
  int PerLine() const { return std::max(1, GetGrid()->perLine); }
  bool IsVisible(const Object& item) const;

 private:
  void Late() override;

  bool IsVertical() const;
  int LineCount(Vec2 clipSize) const;
  /// Of a line, and of the whole list, along the way that it scrolls.
  float LineLength() const;
  float Length() const;
  /// How far the view is from the start of the list.
  float Offset() const;
  void SetOffset(float offset);

  void UpdateScrollView();
  void UpdateItem(Item& item);
  void Fill(const Item& item) const;

  FillDataHandler _OnFillData;
  FillDataStateHandler _OnFillDataState;
  Any _state;
  mutable Ref<ScrollArea> _mDrag;
  mutable Ref<Grid> _mGrid;

  Ref<Object> _item;
  std::vector<Item> _items;
  Ref<Object> _tailItem;  ///< the latest one that went from the head to the tail
  int _lineCount = 0;     ///< how many lines exist
  int _dataCount = 0;
  Vec2 _view;  ///< the size of the view that all this is for
};

}  // namespace kx
