#pragma once

#include "app/kx.hpp"

namespace kx {

/// Pages of the game on the web, which the home screen and the options menu lead to.
struct LobbyLinks {
  static void OpenForum();
  static void OpenTwitter();
  /// Also claims the reward for the visit, while there is one. `on` is whoever was pressed.
  static void OpenSocialPage(Component& on);

  /// A button that promises the reward: with a price beside its icon.
  static void ShowFaceBookLike(const Ref<Object>& button, bool isShow);
  static bool HasReward();
};

}  // namespace kx
