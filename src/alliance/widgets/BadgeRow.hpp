#pragma once

#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "net/record.hpp"

namespace kx {

/// Badges side by side, of which the one in the middle is chosen. The piece `BadgeRow` has all of it.
class BadgeRow : public Component {
  COMPONENT_CLASS(BadgeRow);

 public:
  /// Those that a new alliance can have.
  void ShowForFounder();
  /// Those that an alliance has or can reach; the ones above its level are locked.
  void Show(int32_t gangLevel, const std::string& current, const List<Text>& extraBadges);

  /// Also while it is still on its way to the middle. Empty when there is none.
  std::string Chosen() const;
  bool IsLocked() const;
  static constexpr int32_t LOCKED_ERROR = 333;  ///< tells the player that it is

 private:
  struct Badge {
    std::string name;
    int32_t lockedUntil = 0;  ///< a level; 0: free
  };

  void Fill(const std::string& current);
  const Badge* Centered() const;
  void OnBadgeToggle(Ref<Object> badge) { _uiCenter->CenterOn(badge); }

  Ref<CenterOnChild> _uiCenter;
  Ref<Object> _badgeItem;
  std::vector<Badge> _badges;
};

}  // namespace kx
