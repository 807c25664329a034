#pragma once

#include "app/Callback.hpp"
#include "battlefield/command/PickInfo.hpp"

namespace kx {

namespace path {
struct RecommendTroops;
}

/// Warns a newcomer who sends too few against a garrison. So far it has no window, and lets every order pass.
class panelCannotWin : public Component {
 public:
  /// Compares `pis` with those around `actor`. Calls `sureFunc` when the player goes ahead or needs no warning, and
  /// `closeFunc` when he turns back.
  static Ref<panelCannotWin> AutoOpenUI(const Picks& /*pis*/, const Ref<Actor>& /*actor*/,
                                        const path::RecommendTroops& /*info*/, Callback<> /*closeFunc*/,
                                        Callback<> sureFunc) {
    sureFunc();
    return {};
  }
};

}  // namespace kx
