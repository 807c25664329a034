#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "app/kx.hpp"
#include "base/any.hpp"
#include "engine/ui.hpp"

namespace kx {

/// A column of rows of any height, for streams such as a chat: new ones come in below, older ones above. Only what the
/// player sees of it exists. It stands at or above a scroll area, whose first child is the template of all rows:
///
///     <Stream class="UIScrollView" field="_messages"><Bubble text=" "/></Stream>
class UIScrollView : public Component {
  COMPONENT_CLASS(UIScrollView);

 public:
  using FillData = std::function<void(const Any& data, Ref<Object> row)>;
  using ComesBefore = std::function<bool(const Any& a, const Any& b)>;

  float gap = 8;  ///< between two rows

  /// Before the first data. `sortFunc` orders the lists that are appended.
  void Init(FillData onFillData, ComesBefore sortFunc = {});

  /// Adds one below. It is shown when the player comes there, or at once with `scrollToBottom`.
  void Append(Any data, bool scrollToBottom);
  template <class List>
  void AppendList(const List& list, bool scrollToBottom) {
    std::vector<Any> data(list.begin(), list.end());
    if (_sortFunc) std::stable_sort(data.begin(), data.end(), _sortFunc);
    for (Any& datum : data) Append(std::move(datum), scrollToBottom);
  }
  /// Adds one above. What the player sees stays where it is.
  void Insert(Any data);
  template <class List>
  void InsertList(const List& list) {
    for (size_t i = list.size(); i-- > 0;) Insert(list[i]);
  }
  /// Shows these in place of the former ones. Those that `isSame` finds again keep their rows, and what the player sees
  /// stays where it is; only at the top he sees what comes in there.
  template <class T, class IsSame>
  void Update(const List<T>& list, const IsSame& isSame) {
    Update(std::vector<Any>(list.begin(), list.end()),
           [&](const Any& a, const Any& b) { return isSame(a.As<T>(), b.As<T>()); });
  }
  void Clear();

  void ScrollToBottom();
  bool IsAtBottom() const;
  bool IsAtTop() const;
  /// Whether the player sees the first of all, or nearly: the time to ask for older ones.
  bool NeedPreviousData() const;

  /// A row that exists.
  struct Item {
    Ref<Object> go;
    Any data;
    int dataIndex = 0;
    float top = 0, height = 0;

    float Bottom() const { return top - height; }
    float Center() const { return top - height / 2; }
  };
  /// From top to bottom.
  std::deque<Item>& Items() { return _itemList; }
  std::vector<Any>& DataList() { return _dataList; }
  /// How many rows there are at most.
  int MaxShowItem() const { return _maxShowItem; }

 private:
  void Update(std::vector<Any> list, const std::function<bool(const Any&, const Any&)>& isSame);
  Item Take();
  /// Keeps a row that isn't needed now.
  void Spare(const Item& item);
  /// Puts a row above or below all others and shows it there.
  void PutFirst(Item item, int dataIndex);
  void PutLast(Item item, int dataIndex);
  void MoveFirstToEnd(int dataIndex);
  void Fill(Item& item, int dataIndex) const;
  void Place(Item& item, float top) const;
  /// Moves rows that left the view at one end to the other.
  void Recycle();
  /// Tells the scroll area how far the whole list reaches.
  void TellLength() const;

  int LastIndex() const { return static_cast<int>(_dataList.size()) - 1; }
  bool IsFull() const { return static_cast<int>(_itemList.size()) >= _maxShowItem; }
  /// What is seen, as the rows see it.
  Rect Window() const { return _area->GetObject().Get<Panel>()->ClipBox(); }

  Ref<ScrollArea> _area;
  Ref<Object> _container, _itemTemplate;
  FillData _onFillData;
  ComesBefore _sortFunc;
  std::vector<Any> _dataList;
  std::deque<Item> _itemList;
  std::vector<Ref<Object>> _cachedObjList;  ///< hidden, to be used again
  size_t _taken = 0;                        ///< rows for other data than before
  float _minHeight = 0;                     ///< of a row without contents
  int _maxShowItem = 0;
};

}  // namespace kx
