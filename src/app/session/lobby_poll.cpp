// The part of the lobby that asks its server for news.

#include "app/session/ConnectErrorCode.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/text.hpp"
#include "engine/device/device.hpp"
#include "pushes/PanelPushMsgBtn.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolReq;
using lobby::protocol::common::RemindKey;

// Seconds between two polls, and between them while no answers come.
constexpr float PERIOD = 5, SILENT_PERIOD = 15;
constexpr int MOST_UNANSWERED = 9;
/// Seconds without notices after the player has closed one.
constexpr double NOTICE_PERIOD = 300;

}  // namespace

void GameLobbyManager::ToggleSyncPool(bool isOn) {
  GameLobbyManager& self = *Instance();
  self._lobbySyncPool.Stop();
  if (isOn) self._lobbySyncPool = self.Run(self.LobbySyncPoolData());
}

Task GameLobbyManager::LobbySyncPoolData() {
  for (_nRetrySynPool = 0; _nRetrySynPool <= MOST_UNANSWERED;) {
    Tell<LobbySynPoolReq>({});
    ++_nRetrySynPool;
    co_await Seconds(_nRetrySynPool > 1 ? SILENT_PERIOD : PERIOD);
  }
  UIManager::ShowConnectionError(ConnectErrorCode::LobbySynPoolErr);
}

void GameLobbyManager::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply) {
  // The lobby tells its news once. An answer that was lost may have told that a battle has begun.
  const bool hasMissedNews = std::exchange(_nRetrySynPool, 0) > 1;
  if (!reply.IsOfSession(SessionId)) return ReLoginForError(ConnectErrorCode::LobbySessionErr);
  if (hasMissedNews || reply.isRefreshRoleActiveBattles > 0) OnBattlesChange();
  if (hasMissedNews || reply.isRefreshRoom > 0) OnRefreashRoom(true);
  TellNotice(reply);
  if (std::exchange(_announcementTime, reply.noticeTime) != reply.noticeTime) OnNewAnnouncement();

  RemindMap = reply.Reminders();
  if (const bool* isOn = RemindMap.Find(RemindKey::BindAccount)) IsShowBindAccount = *isOn;
  if (RemindKey::IsOn(RemindMap, RemindKey::NoNewBattle)) {
    UIManager::ShowErrorMessage(Localization::Get("NotStartNewBattle"));
  }
  if (RemindKey::IsOn(RemindMap, RemindKey::Quit)) {
    UIManager::ShowMessageBox({.title = Localization::Get("WARNING"),
                               .text = Localization::Get(ConnectErrorCode::WaitingTimeOut),
                               .buttons = {Localization::Get("OK")}},
                              [](int) { World::Current().Service<Device>().Quit(); });
  }
  OnRemindMapChange(RemindMap);
}

/// Tells the screens the first notice, up to its '|'.
void GameLobbyManager::TellNotice(const LobbySynPoolRep::Data& reply) {
  std::string notice;
  if (MayShowNotice() && !reply.versionNotcie.IsEmpty()) notice = (*reply.versionNotcie.begin()).second.Get();
  OnVersionNotice(notice.substr(0, notice.find('|')));
}

bool GameLobbyManager::MayShowNotice() { return World::Current().GameTime() - _closeNoticeTime > NOTICE_PERIOD; }

void GameLobbyManager::CloseNotice() {
  _closeNoticeTime = World::Current().GameTime();
  PanelPushMsgBtn::OnNoticeClosed();
  OnVersionNotice("");
}

}  // namespace kx
