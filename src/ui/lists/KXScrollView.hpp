#pragma once

#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// A long list that asks for the contents of its rows by an event. Its owner listens once, and later only says how many
/// rows there are.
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
