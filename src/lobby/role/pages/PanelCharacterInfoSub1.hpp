#pragma once

#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// The page about a role's career: all its battles together.
class PanelCharacterInfoSub1 : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelCharacterInfoSub1);

 public:
  /// Takes a `DataInfoBean`; anything else leaves the page as it is.
  void UpdateInfo(const Any& data) override;

 private:
  Ref<Object> _guid, _item;    ///< figures
  Ref<Object> _guid2, _item2;  ///< battles by their rating
  Ref<Label> _win, _lose, _score;
};

}  // namespace kx
