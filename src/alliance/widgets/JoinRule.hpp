#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Sets who may join an alliance: at once or by approval, and from which honour on. The piece `JoinRule` has all of it.
class JoinRule : public Component {
  COMPONENT_CLASS(JoinRule);

 public:
  static constexpr int32_t OPEN = 1, BY_APPROVAL = 2;

  void Show(int32_t rule, int32_t level);
  int32_t Rule() const { return _selectedIndex; }
  /// A battle score level.
  int32_t Level() const { return curLevel; }

 private:
  void Wake() override { Show(_selectedIndex, curLevel); }
  void ValueLeft1Click() { Show(OPEN, curLevel); }
  void ValueRight1Click() { Show(BY_APPROVAL, curLevel); }
  void ValueLeft2Click();
  void ValueRight2Click();

  Ref<Label> _value1, _value2;
  Ref<SpriteWidget> _icon;
  int32_t _selectedIndex = OPEN, curLevel = 0;
};

/// Shows a battle score level; without an icon as the least that is asked for, "≥Raider".
void ShowHonourLevel(const Ref<SpriteWidget>& icon, const Ref<Label>& name, int32_t level);

}  // namespace kx
