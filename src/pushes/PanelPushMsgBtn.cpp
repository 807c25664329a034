/*
 * Drives the two marks on the button that opens the message centre. A sync from the lobby sets all
 * four flags together, while mail events and a push list change one of them in between.
 * UpdateRedPoint turns the flags into what is seen. The time of the last closed notice is static,
 * so it holds back the mark of every such button.
 */
#include "pushes/PanelPushMsgBtn.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/ui.hpp"
#include "mail/MailManager.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::common::RemindKey;
using lobby::protocol::push::LobbyPushInfoRep;

/// Seconds without a mark for fresh notices, after the player has seen one.
constexpr double NOTICE_PEACE = 20;

}  // namespace

COMPONENT(PanelPushMsgBtn) {
  Bind<&Self::_numObj, &Self::_newMessageRed, &Self::OnClick, &Self::OnMessageNoticeClick>(type);
}

void PanelPushMsgBtn::Wake() {
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<LobbyPushInfoRep>(this, &Self::OnPushInfoRes);
  MailManager::OnMailRedPoint.Add(this, &Self::OnMailRedPointChanged);
}

void PanelPushMsgBtn::OnLobbySynPoolRep(const LobbySynPoolRep::Data& reply) {
  // A sync that belongs to another session would bring the wrong flags.
  if (!reply.IsOfSession(GameLobbyManager::SessionId)) return;
  _mailRedPoint = RemindKey::IsOn(reply.remindMap, RemindKey::Mail);
  _battleHistoryRedPoint = RemindKey::IsOn(reply.remindMap, RemindKey::BattleHistory);
  _pushMsgRedPoint = reply.totalPushNum > 0;
  _showNewMessageRed = reply.pushMessage;
  UpdateRedPoint();

  // The tabs of the message centre read these, and in a battle nobody else sets them.
  GameLobbyManager::RemindMap.Set(RemindKey::Mail, _mailRedPoint);
  GameLobbyManager::RemindMap.Set(RemindKey::BattleHistory, _battleHistoryRedPoint);
  GameLobbyManager::RemindMap.Set(RemindKey::Push, _pushMsgRedPoint);
}

void PanelPushMsgBtn::OnPushInfoRes(const LobbyPushInfoRep::Data&) {
  // Once a list of pushes has come, their part of the red point goes out. The next sync may set it
  // again.
  if (std::exchange(_pushMsgRedPoint, false)) UpdateRedPoint();
}

void PanelPushMsgBtn::UpdateRedPoint() {
  _numObj->SetActive(_battleHistoryRedPoint || _mailRedPoint || _pushMsgRedPoint);
  // With a notice closed at game time 100, the mark stays away up to 120. No timer brings it back;
  // that takes the next call of this method. The initial -300 keeps a new world from starting with
  // such a pause.
  const bool isPeace = World::Current().GameTime() - _closeNoticeTime <= NOTICE_PEACE;
  _newMessageRed->SetActive(_showNewMessageRed && !isPeace);
}

void PanelPushMsgBtn::SetPushMsgCount(int num) {
  // Works on the same object as UpdateRedPoint, whose next call decides anew whether it is seen.
  _numObj->SetActive(num != 0);
  if (const auto label = _numObj->Below<Label>()) label->SetText(std::to_string(num));
}

Ref<PanelMessages> PanelPushMsgBtn::OpenMessages() {
  GameLobbyManager::CloseNotice();
  // Hides the mark only. _showNewMessageRed stays as the lobby last set it.
  _newMessageRed->SetActive(false);
  return PanelMessages::Open();
}

}  // namespace kx
