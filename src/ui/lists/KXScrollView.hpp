#pragma once

#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// A long list whose owner listens for the rows to fill. He adds himself once, and later only tells how many there are.
class KXScrollView : public PanelScrollView {
  COMPONENT_CLASS(KXScrollView);

 public:
  /// Brings a row and the index of what it shows from now on.
  Event<Ref<Object>, int> setItemVariableData;

  /// Shows a new list from its start.
  void UpdateList(int length) {
    Init(
        nullptr, length, [this](Ref<Object> row, int index) { setItemVariableData(row, index); }, true);
  }
  void SetPanelActivate(bool isActive) { GetObject().SetActive(isActive); }
};

}  // namespace kx
