#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"

namespace kx {

/// Shows a red point while there is something new behind a button, by the names of `RemindKey`:
///
///     <Tile icon="mail" click="OnMail" class="RedPoint" keys="Mail,BattleHistory"><Badge field="_point"/></Tile>
class RedPoint : public Component {
  COMPONENT_CLASS(RedPoint);

 public:
  std::vector<std::string> keys;

  static bool IsOn(int32_t remindKey);
  /// Until the lobby tells otherwise.
  static void Set(int32_t remindKey, bool isOn);

 private:
  void Shown() override;
  void Frame() override;

  Ref<Object> _point;
  std::vector<int32_t> _ids;
};

}  // namespace kx
