/*
 * Enters a battle copy after a random pause, or at once when the player confirms. `SetData` keeps
 * the copy and starts `AutoEnter`, which ends in the same `Enter` as the button. The counts of
 * policies and officers come from the lobby's reply, and serve the labels, the question before
 * entering and the monitor.
 */
#include "lobby/battle/PanelEnterBattleSummary.hpp"

#include "analytics/Monitor.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/format.hpp"
#include "base/random.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelEnterBattleSummary) {
  Bind<&Self::_policyNumLb, &Self::_officerNumLb, &Self::OnConfirm, &Self::OnCancel>(type);
}

void PanelEnterBattleSummary::Wake() {
  SocketWorker::AddProtListener<LobbyPolicyAndOfficerCntRep>(this, &Self::OnLobbyPolicyAndOfficerCntRep);
}

void PanelEnterBattleSummary::OnLobbyPolicyAndOfficerCntRep(const LobbyPolicyAndOfficerCntRep::Data& reply) {
  _counts = reply;
  _policyNumLb->SetText(Format("{0}/{1}", reply.curPolicyCnt, reply.maxPolicyCnt));
  _officerNumLb->SetText(Format("{0}/{1}", reply.curOfficerCnt, reply.maxOfficerCnt));
}

void PanelEnterBattleSummary::SetData(const GameLobbyManager::LobbyBattlecopyBean& copy, Callback<> onClose,
                                      float time) {
  _lobbyBattleCopy = copy;
  _onClose = std::move(onClose);
  Run(AutoEnter(time));
}

Task PanelEnterBattleSummary::AutoEnter(float time) {
  UIManager::BeginWaiting(this);
  GetObject().GetOrAdd<Panel>()->alpha = 0;
  co_await Seconds(Random::Main().Between(0, time));
  UIManager::EndWaiting(this);
  Enter();
}

/// Asks first when the player takes no policies or no officers along.
void PanelEnterBattleSummary::OnConfirm() {
  // Policies are asked about first: with neither policies nor officers only that question comes,
  // and a yes enters without the second one.
  const bool hasPolicies = _counts.curPolicyCnt > 0;
  if (hasPolicies && _counts.curOfficerCnt > 0) return Enter();
  UIManager::Confirm(Localization::Get(hasPolicies ? "OFFICER_CHOOSE_MSG" : "POLICY_CHOOSE_NO_SELECTED"),
                     {this, &Self::Enter});
}

void PanelEnterBattleSummary::Enter() {
  Monitor::EnterBattleOk(_lobbyBattleCopy.battleId, ServerId(), _counts.curPolicyCnt, _counts.curOfficerCnt);
  // Both are copied out before the popup closes, as they are members of the component being
  // closed. `onClose` runs last, after the scene has been asked for.
  const auto onClose = _onClose;
  const auto copy = _lobbyBattleCopy;
  ClosePopup(this);
  GameLobbyManager::EnterBattleScene(copy);
  onClose();
}

void PanelEnterBattleSummary::OnCancel() {
  if (_lobbyBattleCopy.id != 0) Monitor::EnterBattleBack(_lobbyBattleCopy.battleId, ServerId());
  ClosePopup(this);
}

std::string PanelEnterBattleSummary::ServerId() const {
  return fmt::format("{}:{}", _lobbyBattleCopy.ip.Stored(), _lobbyBattleCopy.port.Stored());
}

}  // namespace kx
