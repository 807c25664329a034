#pragma once

#include "app/kx.hpp"

namespace kx {

/// Pages of the game on the web, which the home screen and the options menu lead to.
struct LobbyLinks {
  static void OpenForum();
  static void OpenTwitter();
  /// Also claims the reward for the visit, while there is one. `on` runs the task that opens the page.
  static void OpenSocialPage(Component& on);
  /// Without the reward, which stays to be claimed.
  static void OpenSocialPage();

  /// Shows or hides the reward on a button that leads to the page.
  static void ShowFaceBookLike(const Ref<Object>& button, bool isShow);
  static bool HasReward();
};

}  // namespace kx
