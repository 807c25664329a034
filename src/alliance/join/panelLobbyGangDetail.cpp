/*
 * Shows one alliance with its members and offers to apply to it. Init stores the id and requests
 * the record, and the listener passes the matching reply on to the summary and the member list.
 * The apply button is governed by three sources: the record, the list of alliances to join, and
 * the role info.
 */
#include "alliance/join/panelLobbyGangDetail.hpp"

#include "alliance/GangEntryManager.hpp"
#include "alliance/manage/PanelLobbyGangMember.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "alliance/widgets/panelLobbyGangDetail_myGroup.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::gang;
using lobby::protocol::login::LobbySynRoleInfoRep;

COMPONENT(panelLobbyGangDetail) {
  Bind<&Self::_panelLobbyGangDetail_myGroup, &Self::_gangMember, &Self::_apply, &Self::ApplyToGangid, &Self::OnClose>(
      type);
}

void panelLobbyGangDetail::Wake() {
  SocketWorker::AddProtListener<LobbySelfGangInfoRep>(this, &Self::OnLobbySelfGangInfoRep);
  SocketWorker::AddProtListener<LobbyGangRankRep>(this, &Self::OnLobbyGangRankRep);
  SocketWorker::AddProtListener<LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
}

void panelLobbyGangDetail::Init(int64_t gangId) {
  _gangId = gangId;
  // Without a record there is nothing to show, so a failed request closes the window.
  Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {.gangId = gangId}).Else([this](int32_t) { OnClose(); });
}

void panelLobbyGangDetail::ShowApplied() { ShowAsApplied(_apply); }

/// The record of an alliance doesn't say whether the role has applied. The list of alliances to join does, and always
/// holds those that it has applied to.
void panelLobbyGangDetail::LookForApplication() {
  if (GameLobbyManager::EnterBattleData.gangId <= 0) Tell<LobbyGangRankReq>({});
}

void panelLobbyGangDetail::OnLobbyGangRankRep(const LobbyGangRankRep::Data& reply) {
  // Handles any list reply, whoever asked for it. An alliance that isn't in the list leaves the
  // button as it is.
  const auto gang = std::ranges::find(reply.gangRanks, _gangId, &LobbyGangRank::gangId);
  if (gang != reply.gangRanks.end() && gang->applyState == GangRow::APPLIED) ShowApplied();
}

void panelLobbyGangDetail::OnLobbySelfGangInfoRep(const GangRecord& record) {
  // The listener can also hear records requested elsewhere, so those of other alliances are
  // dropped. Later records of the same alliance refresh the window.
  if (record.retCode != 0 || record.id != _gangId) return;
  _panelLobbyGangDetail_myGroup->SetData(record);
  _gangMember->InitData(this, record);
  _apply->SetActive(!record.myGang && GameLobbyManager::EnterBattleData.gangId <= 0);
  const auto button = _apply->Get<Button>();
  // 50 members of 50 count as full. A button that is already disabled keeps its text, so the one
  // for a full alliance doesn't replace it.
  if (record.memberCnt < record.memberLimit || !button->IsEnabled()) return;
  button->SetEnabled(false);
  _apply->Below<Label>(true)->SetText(Localization::Get("BTN_PLAYER_FULL"));
}

/// Another alliance may have admitted him meanwhile.
void panelLobbyGangDetail::OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& role) {
  if (role.retCode == 0 && role.gangId > 0) _apply->SetActive(false);
}

// The window's OnClose goes along as a callback, leaving GangEntryManager to decide when it runs.
void panelLobbyGangDetail::ApplyToGangid() { GangEntryManager::ApplyInLobby(_gangId, {this, &Self::OnClose}); }

void panelLobbyGangDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
