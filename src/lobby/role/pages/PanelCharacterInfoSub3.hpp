#pragma once

#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// The page about the policies that a role has used most.
class PanelCharacterInfoSub3 : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelCharacterInfoSub3);

 public:
  /// Takes a `PolicyInfoBean`; anything else leaves the page as it is.
  void UpdateInfo(const Any& data) override;

 private:
  Ref<Label> _learn, _count, _point;
  Ref<Object> _guid, _item, _nothing;
};

}  // namespace kx
