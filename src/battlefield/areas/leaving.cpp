/*
 * Holds the steps of leaving a battle that several windows share: asking, sending and showing the
 * reply. They don't call each other. The window that asks sends the request on answer 0, hears the
 * reply through its own listener and passes it to ShowLeaveReply.
 */
#include "battlefield/areas/leaving.hpp"

#include "analytics/Monitor.hpp"
#include "app/Utility.hpp"
#include "app/scenes/Game.hpp"
#include "app/scenes/Logo.hpp"
#include "battlefield/session/GameManager.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {

void AskToLeaveBattle(std::string_view title, Callback<int> onAnswer) {
  UIManager::ShowMessageBox({.title = Localization::Get(title),
                             .text = Localization::Get("QUIT_BATTLE_MESSAGE"),
                             .buttons = {Localization::Get("MESSAGEBOX_YES"), Localization::Get("MESSAGEBOX_NO")}},
                            std::move(onAnswer));
}

void SendLeaveBattle() {
  using namespace ls::protocol::battlefield;
  // Belongs to UIManager, so the request isn't tied to the window that asked. The handler is empty
  // because the windows listen for the reply themselves.
  Request<QuitBattlefieldReq, QuitBattlefieldRes>(UIManager::Instance().Get(), {.quitType = 0})
      .Always([](const QuitBattlefieldRes::Data&) {});
}

void ShowLeaveReply(const ls::protocol::battlefield::QuitBattlefieldRes::Data& reply, std::string_view waitTitle) {
  const auto show = [](std::string_view title, const std::string& text, Callback<int> onClose) {
    UIManager::ShowMessageBox(
        {.title = Localization::Get(title), .text = text, .buttons = {Localization::Get("MESSAGEBOX_YES")}}, onClose);
  };
  // Tested before the code: a reply with 90 seconds to wait shows the wait, whatever retCode says.
  if (reply.needTime >= 1) {
    show(waitTitle, Format(Localization::Get("QUIT_BATTLE_WAIT"), Utility::SecondsToTimeLeftString(reply.needTime)),
         {});
  } else if (reply.retCode != 0) {
    ErrCodeManager::ShowServerError(reply.retCode);
  } else {
    // The lobby waits until the box is answered, while the two reports below go out at once.
    show("GANG_TIPS", Localization::Get("QUIT_BATTLE_SUCCESS"), [](int) { Game::ReturnLobby(); });
    Monitor::QuitBattle(GameLobbyManager::IsInGangBattle() ? "GANG" : "ROLE");
    Monitor::Surrendered(BattleRunningSeconds());
  }
}

void AskToReconnect() {
  UIManager::Confirm({.title = Localization::Get("WARNING"),
                      .text = Localization::Get("CONNECTING_AGAIN_CONFIRM"),
                      .buttons = {Localization::Get("CONNECTING_AGAIN"), Localization::Get("MESSAGEBOX_NO")},
                      .showClose = true},
                     [] { Logo::Reload(); });
}

int32_t BattleRunningSeconds() {
  const auto manager = GameManager::Instance();
  // 0 stands for an unknown start, with no manager or no time set. Without that case the whole
  // server clock would be reported as running time.
  const int64_t start = manager ? manager->RankData().startTime : 0;
  // Both times are in milliseconds, and the rest is cut off: a difference of 90500 gives 90.
  return start == 0 ? 0 : static_cast<int32_t>((GameLobbyManager::ServerTime() - start) / 1000);
}

}  // namespace kx
