#pragma once

#include <algorithm>
#include <functional>
#include <numeric>
#include <utility>
#include <vector>

#include "ui/lists/FillRows.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// Records and the list that shows them: the heart of most windows.
///
///     ShownList<LobbyMail> _mails;
///
///     _mails.Bind(_list, [](const Ref<Object>& row, const LobbyMail& mail) { … });        // once
///     _mails.Show(reply.mailList, [](const LobbyMail& mail) { return -mail.sendTime; });  // the newest first
///     void OnDelete(Ref<Object> sender) { Delete(_mails.Of(sender).id); }                 // a button in a row
///     _mails.Remove([&](const LobbyMail& mail) { return mail.id == reply.id; });          // the list stays put
template <class T>
class ShownList {
 public:
  using Fill = std::function<void(const Ref<Object>& row, const T& item)>;

  void Bind(const Ref<PanelScrollView>& list, Fill fill) {
    _list = list;
    _fill = std::move(fill);
  }

  /// Shows these from the start of the list, in their order.
  void Show(List<T> items) {
    _items = items.Copy();
    Refill(true);
  }
  /// The same, sorted: smaller keys come first. A key may have several parts, as a tuple.
  template <class Key>
  void Show(List<T> items, const Key& key) {
    _items = Sorted(items, key);
    Refill(true);
  }

  /// What the row shows in which something stands. Throws outside of rows.
  T& Of(const Ref<Object>& inside) { return _items[RowOf(inside).value()]; }
  /// The first that passes the test, or null. Change it and `Refresh`.
  template <class Test>
  T* Find(const Test& test) {
    T* found = std::find_if(_items.begin(), _items.end(), test);
    return found == _items.end() ? nullptr : found;
  }
  const List<T>& Items() const { return _items; }

  /// After a change: fills what is seen again.
  void Refresh() const { _list->Refresh(); }
  /// Shows these in place of the former ones, and stays where it is.
  void Update(const List<T>& items) {
    _items = items.Copy();
    Refill(false);
  }
  template <class Key>
  void Update(const List<T>& items, const Key& key) {
    _items = Sorted(items, key);
    Refill(false);
  }
  /// The same for what comes while the player reads: those that are shown keep their order, and new ones stand below.
  /// `identity` tells them apart.
  template <class Identity>
  void UpdateBelow(const List<T>& items, const Identity& identity) {
    Update(items, [&](const T& item) {
      return std::ranges::find(_items, std::invoke(identity, item), identity) - _items.begin();
    });
  }
  void Add(T item) {
    _items.Add(std::move(item));
    Refill(false);
  }
  template <class Test>
  void Remove(const Test& test) {
    if (_items.RemoveIf(test) > 0) Refill(false);
  }

 private:
  template <class Key>
  static List<T> Sorted(const List<T>& items, const Key& key) {
    using KeyValue = std::decay_t<std::invoke_result_t<Key, const T&>>;
    std::vector<std::pair<KeyValue, const T*>> order;
    for (const T& item : items) order.emplace_back(key(item), &item);
    std::stable_sort(order.begin(), order.end(), [](auto& a, auto& b) { return a.first < b.first; });
    List<T> sorted;
    for (auto& [value, item] : order) sorted.Add(*item);
    return sorted;
  }

  void Refill(bool resetPos) {
    const auto fill = [this](Ref<Object> row, int index) {
      const T& item = _items[static_cast<size_t>(index)];
      StandFor(*row, IdentityOf(item));
      _fill(row, item);
    };
    _list->Init(nullptr, static_cast<int>(_items.size()), fill, resetPos);
  }

  Ref<PanelScrollView> _list;
  Fill _fill;
  List<T> _items;
};

}  // namespace kx
