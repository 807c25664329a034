#pragma once

#include <cstdint>

namespace kx {

/// How high panels lie over each other, in lobby and battlefield. Popups have the depths after `DP_POP`, in their
/// order;
/// `_LB` are the depths of texts within their panel. Not every place of this table is taken.
struct PanelDepths {
  // In the world.
  static constexpr int32_t DP_SCENE = 0, DP_SCENE_LB = 50;
  static constexpr int32_t DP_ACTOR_HEAD = 1, DP_BUFF_TEXT = 2, DP_OFFICERSKIL_BOX = 3, DP_ENTER_ICON = 4;

  // Along the edges of the battlefield's screen.
  static constexpr int32_t DP_PICKBOX = 5, DP_BAR_CHARACTOR = 6, DP_BAR_RESOURCE = 7, DP_BAR_XY = 8, DP_BAR_CITY = 9;
  static constexpr int32_t DP_BAR_PICKINFO = 10, DP_BAR_COMMAND = 11, DP_BAR_CHAT = 12, DP_BAR_MENU = 13;
  static constexpr int32_t DP_FRIEND = 14, DP_MAIL = 15, DP_BAR_CITYLIST = 16, DP_MAP_WAITING = 17, DP_BAR_LB = 50;

  // In the lobby.
  static constexpr int32_t DP_LOBBY_GNAG_MENU = 2, DP_LOBBY_GAME_MAIN = 2, DP_LOBBY_CHAT = 3, DP_LOBBY_RETURN_BTN = 5;
  static constexpr int32_t DP_LOBBY_BATTLE_LIST = 7;

  // Over all of these.
  static constexpr int32_t DP_POP = 20, DP_POP_LB = 100, DP_DIALOG_BOX = 30, DP_POPUP_MENU = 59, DP_WAITING = 60;
  static constexpr int32_t DP_MSG_BOX = 61, DP_MARQUEE = 62, DP_MSG_ZONE = 63, DP_DEBUG = 200;
};

}  // namespace kx
