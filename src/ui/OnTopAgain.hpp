#pragma once

#include <vector>

#include "app/kx.hpp"
#include "base/per_world.hpp"

namespace kx {

/// See `OnTopAgain`. `UIManager` tells it.
class TopAgainEvent : public Event<> {
 public:
  /// Whenever popups have come or gone: those that lie below a window now, and the one on top, if any.
  void Update(const std::vector<Ref<Object>>& covered, const Ref<Object>& top);

 private:
  void Tell(const Object& popup) const;

  std::vector<Ref<Object>> _covered;  ///< since they lay on top
};

/// The popup that the listener stands in is on top again, after other windows lay over it in which the player may have
/// bought, sold or used something. Boxes and menus, which don't darken it, don't count. What is hidden isn't told.
///
///     OnTopAgain.Add(this, &Self::RequestStock);
inline auto& OnTopAgain = PerWorld<TopAgainEvent>();

}  // namespace kx
