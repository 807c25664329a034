/*
 * Asks whether to leave a battle's queue, and sends the request if the player confirms.
 * AskToLeaveQueue opens the box and picks the texts, and Init stores the copy and subscribes to
 * two events: one renews the time waited, the other closes the box once the copy is no longer in
 * the queue. A successful request runs the caller's callback through OnLeft, while a refusal
 * fetches the role's copies anew and closes the box without it.
 */
#include "lobby/battle/PanelBattleMessageBox.hpp"

#include "analytics/Monitor.hpp"
#include "app/Utility.hpp"
#include "base/format.hpp"
#include "config/battlefield.hpp"
#include "lobby/battle/PanelGameLobbyReturnBtn.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::battle;

COMPONENT(PanelBattleMessageBox) {
  Bind<&Self::_leftTimeLabel, &Self::_myTimeLabel, &Self::_context, &Self::_title, &Self::_cancelBtnName,
       &Self::OnConfirm, &Self::OnClose>(type);
}

Ref<PanelBattleMessageBox> PanelBattleMessageBox::AskToLeaveQueue(GameLobbyManager::BattleCopy battle,
                                                                  const path::BattlefieldLegacy& battlefield,
                                                                  Callback<> onLeft) {
  // Any type other than a personal battle gets the wording for alliances.
  const bool isGang = battlefield.memberType != PanelGameLobbyReturnBtn::RoleBattle;
  const auto box = OpenPopup<PanelBattleMessageBox>({.isDimming = false});
  const std::string text = Localization::Get(isGang ? "LOBBY_QUITE_GANG_QUEUE_MESSAGE" : "LOBBY_QUITE_QUEUE_MESSAGE");
  box->Init(std::move(battle), Format(text, battlefield.name.Get()),
            Localization::Get(isGang ? "BTN_QUIT_GANG_BATTLE_QUEUE" : "BTN_QUIT_BATTLE_QUEUE"),
            Localization::Get(isGang ? "BTN_CANCEL_GANG_BATTLE" : "BTN_QUIT_BATTLE"), std::move(onLeft));
  return box;
}

void PanelBattleMessageBox::Init(GameLobbyManager::BattleCopy battle, const std::string& context,
                                 const std::string& title, const std::string& btnName, Callback<> callback) {
  // Must be set before the two Show calls, which read it at once. The copy must not be null.
  _battle = std::move(battle);
  _callback = std::move(callback);
  _context->SetText(context);
  _title->SetText(title);
  _cancelBtnName->SetText(btnName);
  ShowUsualWait();
  ShowTime();
  PanelGameLobbyReturnBtn::OnTimePassed.Add(this, &Self::ShowTime);
  PanelGameLobbyReturnBtn::OnChange.Add(this, &Self::OnBattlesChange);
}

/// The battle has been found, or another member of the room has left the queue for all.
void PanelBattleMessageBox::OnBattlesChange() {
  using Cards = PanelGameLobbyReturnBtn;
  // Compares the copies themselves and not their battle ids, so a different copy of the same
  // battlefield closes the box too.
  const bool isOnCard = GameLobbyManager::GetBattleState(Cards::RoleBattle) == _battle ||
                        GameLobbyManager::GetBattleState(Cards::GangBattle) == _battle;
  if (!isOnCard || _battle->state != GameLobbyManager::LobbyBattlecopyBean::InQueue) return OnClose();
  ShowUsualWait();
}

/// The lobby tells it with its first list since the role joined the queue.
void PanelBattleMessageBox::ShowUsualWait() {
  const int64_t expected = _battle->averageQueueTime;
  _leftTimeLabel->SetText(
      Utility::SecondsToTimeLeftString(expected > 0 ? expected : -1));  // -1 tells that nobody knows
}

void PanelBattleMessageBox::ShowTime() {
  // Reads the time from the copy on each event and counts nothing itself.
  _myTimeLabel->SetText(Utility::SecondsToTimeLeftString(_battle->inQueueTime));
}

void PanelBattleMessageBox::OnConfirm() {
  // A copy with a room is cancelled by the room's id, which takes all its members out of the
  // queue. Without a room, the battlefield's id names the role's own place in it.
  if (_battle->roomId > 0) {
    Request<LobbyRoomCancelQueueReq>(this, {.roomId = _battle->roomId}).Then(&Self::OnLeft).Else(&Self::OnRefused);
  } else {
    Request<LobbyRoleCancelQueueReq>(this, {.battlefieldPrototypeId = _battle->battleId})
        .Then(&Self::OnLeft)
        .Else(&Self::OnRefused);
  }
}

void PanelBattleMessageBox::OnLeft() {
  Monitor::CancelStartGangBattle(_battle->battleId);
  // Closing may destroy the box and its members, so the callback is copied first and called last,
  // from the local copy.
  const auto callback = _callback;
  OnClose();
  callback();
}

/// The battle may just have been found.
void PanelBattleMessageBox::OnRefused(int32_t) {
  GameLobbyManager::RequestDoingBattleCopy();
  OnClose();
}

void PanelBattleMessageBox::OnClose() { ClosePopup(this); }

}  // namespace kx
