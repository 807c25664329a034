#pragma once

#include "app/kx.hpp"

namespace kx {

/// The back key (Escape): closes the topmost popup, or asks whether to leave the game. It lives across scenes.
class GameAndroidManager : public KeptSingleton<GameAndroidManager> {
  COMPONENT_CLASS(GameAndroidManager);

 public:
  /// Also for stores whose program wants the game to end.
  static void ShowQuitBox();
  static void CustomApplicationQuit();

 private:
  void Frame() override;
  bool IsSecondOfTwo();
  void OnBackKey();

  double _lastPress = -1, _lastEnter = -1;  ///< in game time
};

}  // namespace kx
