#pragma once

#include "engine/ui.hpp"
#include "ui/lists/PanelItem.hpp"

// Cards for what an update of the battle has changed. An id that the tables lack leaves a card as it is.
namespace kx {

/// An effect on the alliance.
class PanelBattleUpdate_Effect : public Component {
  COMPONENT_CLASS(PanelBattleUpdate_Effect);

 public:
  void SetData(int32_t effectId, bool isNew);

 private:
  Ref<TextureWidget> _icon;
  Ref<Object> _newFlag;
  Ref<Label> _nameLabel;
};

/// A weapon that has become stronger or weaker. It takes a `PBEquipUpdate`.
class PanelBattleUpdate_Equip : public PanelItem {
  COMPONENT_CLASS(PanelBattleUpdate_Equip);

 public:
  void SetData(const Any& data) override;

 private:
  Ref<TextureWidget> _icon;
  Ref<SpriteWidget> _arrow;
};

/// A policy with its price. It takes a `PBPolicyUpdate`.
class PanelBattleUpdate_Policy : public PanelItem {
  COMPONENT_CLASS(PanelBattleUpdate_Policy);

 public:
  void SetData(const Any& data) override;

 private:
  Ref<TextureWidget> _icon;
  Ref<Object> _newFlag;
  Ref<Label> _pointLabel;
};

}  // namespace kx
