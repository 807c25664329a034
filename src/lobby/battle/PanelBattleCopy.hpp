#pragma once

#include "app/Callback.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The running copies of a battlefield, to join one of them: alone, or with all players of a room.
class PanelBattleCopy : public Component {
  COMPONENT_CLASS(PanelBattleCopy);

 public:
  /// `roomId` is 0 for a player alone. `callback` is called when a room has chosen.
  void Init(int32_t battleId, int64_t roomId, Callback<> callback = {});

 private:
  using LobbyBattlecopyBean = GameLobbyManager::LobbyBattlecopyBean;

  void Fill(const List<LobbyBattlecopyBean>& copies);
  void OnLoginBattleClick(Ref<Object> button);
  void OnSearchBtnClick();
  void OnCloseBtnClick();

  Ref<Object> _item, _empty;
  Ref<TextInput> _input;
  List<LobbyBattlecopyBean> _copies;
  int32_t _battleId = 0;
  int64_t _roomId = 0;
  Callback<> _callback;
};

}  // namespace kx
