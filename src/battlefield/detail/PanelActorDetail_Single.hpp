#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelActorDetail_BaseArmyInfo;

/// Describes a weapon by the tables alone, for the screens that make weapons and form troops.
///
///     OpenPopup<PanelActorDetail_Single>()->Init(weaponId, true);
class PanelActorDetail_Single : public Component {
  COMPONENT_CLASS(PanelActorDetail_Single);

 public:
  /// The time that it tells is that of making the weapon with `weaponProduct`, otherwise that of forming its troop.
  void Init(int32_t weaponId, bool weaponProduct);

 private:
  void OnClose();

  Ref<Label> _actorNameLabel, _actorDesc, _lblTroopName;
  Ref<TextureWidget> _actorIcon;
  Ref<PanelActorDetail_BaseArmyInfo> _page;
};

}  // namespace kx
