#pragma once

#include <algorithm>
#include <vector>

#include "protocol/common.hpp"

namespace kx {

/// The troops of a list, and which of them are selected.
template <class Bean>
class TroopChoice {
 public:
  /// Nothing is selected afterwards.
  void Set(const List<Bean>& troops) {
    _troops = troops;
    _isSelected.assign(troops.Size(), false);
  }
  /// Those that were selected still are.
  void Update(const List<Bean>& troops) {
    const List<Bean> selected = Selected();
    Set(troops);
    for (size_t i = 0; i < troops.Size(); ++i)
      _isSelected[i] = std::ranges::count(selected, troops[i].id, &Bean::id) > 0;
  }
  const List<Bean>& All() const { return _troops; }

  bool IsSelected(size_t index) const { return _isSelected[index]; }
  bool AreAllSelected() const { return !_troops.IsEmpty() && std::ranges::count(_isSelected, false) == 0; }
  void Flip(size_t index) { _isSelected[index].flip(); }
  void SelectAll(bool isSelected) { _isSelected.assign(_troops.Size(), isSelected); }

  /// In the order of the list.
  List<Bean> Selected() const {
    List<Bean> selected;
    for (size_t i = 0; i < _troops.Size(); ++i) {
      if (_isSelected[i]) selected.Add(_troops[i]);
    }
    return selected;
  }

 private:
  List<Bean> _troops;
  std::vector<bool> _isSelected;
};

template <class Bean>
List<MapObjId> IdsOfTroops(const List<Bean>& troops) {
  List<MapObjId> ids;
  for (const Bean& troop : troops) ids.Add(troop.id);
  return ids;
}

struct Supplies {
  int32_t food = 0, bullet = 0, fuel = 0;
};

/// What these troops lack to be fully supplied.
template <class Bean>
Supplies NeedsOfTroops(const List<Bean>& troops) {
  Supplies needs;
  for (const Bean& troop : troops) {
    needs.food += troop.maxfood - troop.food;
    needs.bullet += troop.maxbullet - troop.bullet;
    needs.fuel += troop.maxfuel - troop.fuel;
  }
  return needs;
}

}  // namespace kx
