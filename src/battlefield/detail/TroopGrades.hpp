#pragma once

#include "app/kx.hpp"
#include "battlefield/actors/ActorKinds.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The six letters that tell what a weapon is good at.
class TroopGrades : public Component {
  COMPONENT_CLASS(TroopGrades);

 public:
  void RefreshTroopAbilityStatePart(const WeaponInfoBean& weapon);

 private:
  std::vector<Ref<Label>> _abilityLabels;
};

}  // namespace kx
