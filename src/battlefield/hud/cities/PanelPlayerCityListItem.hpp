#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

using ls::protocol::army::PlayerCityListItem;

/// A city that a transport can start from or go to.
class PanelPlayerCityListItem : public Component {
  COMPONENT_CLASS(PanelPlayerCityListItem);

 public:
  void SetData(const PlayerCityListItem& city);
  void OnItemSelected(bool isSelected) { _spSelected->SetActive(isSelected); }
  const PlayerCityListItem& Item() const { return _item; }

 private:
  Ref<Label> _lbName, _lbRoleName;
  Ref<Object> _spSelected, _spCapital, _objIcon, _objIconGang, _objIconMiracle;
  PlayerCityListItem _item;
};

}  // namespace kx
