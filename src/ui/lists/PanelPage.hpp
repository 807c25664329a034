#pragma once

#include <vector>

#include "ui/lists/PanelItem.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// A page with a fixed number of places, each a PanelItem of its template. Those without anything to show are hidden.
class PanelPage : public PanelItem {
  COMPONENT_CLASS(PanelPage);

 public:
  int Capacity() const { return static_cast<int>(_items.size()); }

  using PanelItem::SetData;
  /// Fills its places by the data from `startIdx` on.
  void SetData(int startIdx, int count, const FillDataHandler& onFillData);

 private:
  std::vector<Ref<PanelItem>> _items;
};

}  // namespace kx
