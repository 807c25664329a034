#pragma once

#include "ui/lists/SpecialDragContainer.hpp"

namespace kx {

/// The page about how a role stands in the present battle.
class PanelCharacterInfoSub0 : public Component, public ISpecialDargItem {
  COMPONENT_CLASS(PanelCharacterInfoSub0);

 public:
  /// Takes a `RoleInfoBean`; anything else stands for figures that the battle didn't tell.
  void UpdateInfo(const Any& data) override;

 private:
  Ref<Label> _level, _kills, _exp, _score, _rank;
};

}  // namespace kx
