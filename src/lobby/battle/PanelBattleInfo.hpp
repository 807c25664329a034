#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// What a battle is about: the map, how it is won, and the weapons that can be made in it.
class PanelBattleInfo : public Component {
  COMPONENT_CLASS(PanelBattleInfo);

 public:
  void Init(int32_t battleId);

 private:
  /// From which level on the battle's arsenal makes a weapon, as people read it; empty when none does.
  static std::string GetTechLevel(int32_t battleId, int32_t weapon);
  void OnCloseClick();

  Ref<Label> _lbTitle, _lbCondition, _lbPlayerNum, _lbDes;
  Ref<TextureWidget> _spBattleIcon;
  Ref<Object> _item;
};

}  // namespace kx
