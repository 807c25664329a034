#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/OfficerData.hpp"

namespace kx {

/// The part of the officer's window for commanders: rank, power, additions to his troop, skills and equipment.
class CommanderSheet : public Component {
  COMPONENT_CLASS(CommanderSheet);

 public:
  void Show(const OfficerData& officer);

 private:
  void Wake() override;
  void OnOfficersChange();
  void ShowAbilities();
  void ShowEquipment();
  void OnEquipmentClick(Ref<Object> slot);

  Ref<Label> _rankName, _power;
  Ref<SpriteWidget> _rankIcon, _service;
  Ref<Object> _abilities, _ability, _gains, _gain, _slots, _slot;
  OfficerData _officer;
};

}  // namespace kx
