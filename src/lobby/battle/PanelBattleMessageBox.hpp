#pragma once

#include "app/Callback.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/ui.hpp"

namespace kx {

namespace path {
struct BattlefieldLegacy;
}

/// Shows how long the role has waited for its battle, and lets it leave the queue.
class PanelBattleMessageBox : public Component {
  COMPONENT_CLASS(PanelBattleMessageBox);

 public:
  /// Opens it with the words for this kind of battle.
  static Ref<PanelBattleMessageBox> AskToLeaveQueue(GameLobbyManager::BattleCopy battle,
                                                    const path::BattlefieldLegacy& battlefield, Callback<> onLeft);
  /// `callback` is called when the queue was left.
  void Init(GameLobbyManager::BattleCopy battle, const std::string& context, const std::string& title,
            const std::string& btnName, Callback<> callback);
  void OnClose();

 private:
  void OnConfirm();
  void ShowUsualWait();
  void ShowTime();
  void OnBattlesChange();
  void OnLeft();
  void OnRefused(int32_t code);

  Ref<Label> _leftTimeLabel, _myTimeLabel, _context, _title, _cancelBtnName;
  Callback<> _callback;
  GameLobbyManager::BattleCopy _battle = std::make_shared<GameLobbyManager::BattleCopy::element_type>();
};

}  // namespace kx
