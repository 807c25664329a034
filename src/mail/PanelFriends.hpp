#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// The player's friends, at the right side of the screen. So far nobody has any.
class PanelFriends : public SceneSingleton<PanelFriends> {
  COMPONENT_CLASS(PanelFriends);

 public:
  /// Shows it, or hides it where it is shown. `onHide` is called when the player closes it. Tells whether it is shown.
  static bool Toggle(Callback<> onHide);

 private:
  void OnClose();

  Callback<> _onHide;
};

}  // namespace kx
