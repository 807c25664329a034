#pragma once

#include "app/kx.hpp"
#include "protocol/client.hpp"

namespace kx {

/// Takes the map's notices of buffs on objects. There is nothing to show for them: the objects' own records tell it.
class BattleBuffManager : public Component {
  COMPONENT_CLASS(BattleBuffManager);

 private:
  void Start() override;
  void OnNotifyBuffActive(const client::protocol::NotifyBuffActive::Data&) {}
};

}  // namespace kx
