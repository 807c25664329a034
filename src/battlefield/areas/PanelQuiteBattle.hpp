#pragma once

#include "app/kx.hpp"
#include "protocol/ls/battlefield.hpp"

namespace kx {

/// The window with the ways out of a battle: giving up, choosing an area, connecting anew. Other windows borrow it for
/// the first of these.
class PanelQuiteBattle : public SceneSingleton<PanelQuiteBattle> {
  COMPONENT_CLASS(PanelQuiteBattle);

 public:
  /// Asks whether the player gives up, on behalf of another window, and sees to the answer while that is open.
  static void OnLeaveBattle2(Object& window);
  /// Closes the window with its box, if it is open.
  static void OnForceClose();

 private:
  void Wake() override;
  void OnLeaveBattle();
  void OnIntoBattleConfirm(int btIndex);
  void Leave();
  void OnQuitBattlefieldRes(const ls::protocol::battlefield::QuitBattlefieldRes::Data& reply);
  void OnSelectArea();
  void OnReConnent();
  void OnClose();

  bool _isOpenSelectArea = false;  ///< that window answers for itself
};

}  // namespace kx
