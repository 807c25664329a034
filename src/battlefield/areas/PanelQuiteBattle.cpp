/*
 * Handles the ways out of a battle, with the boxes and messages taken from leaving.hpp. Giving up
 * runs from the question through Leave to the server, whose answer comes back to
 * OnQuitBattlefieldRes. _isOpenSelectArea decides whether this window shows that answer: opening
 * the area window sets it, and Leave clears it.
 */
#include "battlefield/areas/PanelQuiteBattle.hpp"

#include "battlefield/areas/PanelSelectArea.hpp"
#include "battlefield/areas/leaving.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

COMPONENT(PanelQuiteBattle) {
  Bind<&Self::OnLeaveBattle, &Self::OnSelectArea, &Self::OnReConnent, &Self::OnClose>(type);
}

void PanelQuiteBattle::Wake() {
  SocketWorker::AddProtListener<ls::protocol::battlefield::QuitBattlefieldRes>(this, &Self::OnQuitBattlefieldRes);
}

void PanelQuiteBattle::OnLeaveBattle() { AskToLeaveBattle("QUIT_BATTLE_TITLE2", {this, &Self::OnIntoBattleConfirm}); }

void PanelQuiteBattle::OnIntoBattleConfirm(int btIndex) {
  if (btIndex == 0) Leave();
  // In a teaching battle the window closes on either answer; otherwise it stays to show the reply.
  if (GameLobbyManager::IsTeachBattle) OnClose();
}

void PanelQuiteBattle::OnLeaveBattle2(Object& window) {
  const auto onAnswer = [&window](int btIndex) {
    // Without an open window the component is added to the borrowing one, so that something
    // listens for the server's reply.
    if (btIndex == 0) (Instance() ? Instance() : window.Add<PanelQuiteBattle>())->Leave();
  };
  AskToLeaveBattle("QUIT_BATTLE_TITLE2", {&window, onAnswer});
}

void PanelQuiteBattle::Leave() {
  SendLeaveBattle();
  _isOpenSelectArea = false;
}

void PanelQuiteBattle::OnQuitBattlefieldRes(const ls::protocol::battlefield::QuitBattlefieldRes::Data& reply) {
  if (!_isOpenSelectArea && !GameLobbyManager::IsTeachBattle) ShowLeaveReply(reply, "SURRENDER_ALERTTITLE");
}

void PanelQuiteBattle::OnSelectArea() {
  _isOpenSelectArea = true;
  OpenPopup<PanelSelectArea>({.panel = "panelSelectArea"});
}

void PanelQuiteBattle::OnReConnent() { AskToReconnect(); }

void PanelQuiteBattle::OnForceClose() {
  if (!Instance()) return;
  if (const auto box = UIManager::Instance()->panelMessageBox) UIManager::RemovePopupPanel(box);
  Instance()->OnClose();
}

void PanelQuiteBattle::OnClose() { ClosePopup(this); }

}  // namespace kx
