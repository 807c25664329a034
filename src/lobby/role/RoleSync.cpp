/*
 * Copies the lobby's role replies into the session, opens the VIP window on a rise and then raises
 * `OnSynced`. `Frame` asks for a reply by itself while the alliance data is incomplete, and
 * `_isReqRoleInfo` holds it back until a timer releases it.
 */
#include "lobby/role/RoleSync.hpp"

#include "alliance/membership.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "config/store.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "lobby/role/PanelCharacterInfo.hpp"
#include "resources/ResourceLoader.hpp"
#include "store/vip/PanelVipLevelUp.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

// The VIP level is left out on purpose: `FollowVip` must still find the former one to compare.
void StoreSyncedRole(const RoleSync::Reply& reply) {
  GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  SetRoleGang(reply.gangId, reply.gangName, reply.gangBadge);
  entry.contribution = role.contribution = reply.contribution;
  entry.lobbyRoleLevel = role.level = reply.level;
  role.gem = reply.gem;
  role.money = reply.money;
  role.crystal = reply.crystal;
  role.policyPoint = reply.policyPoint;
  role.curXp = reply.curExp;
  role.maxXp = reply.maxExp;
  role.canReceiveAchievement = reply.canReceiveAchievement;
  role.honorInfo = reply.honorInfoBean;
  GameLobbyManager::costPrice = reply.costPrice;
}

}  // namespace

COMPONENT(RoleSync) {}

void RoleSync::Wake() {
  SocketWorker::AddProtListener<lobby::protocol::login::LobbySynRoleInfoRep>(this, &Self::OnLobbySynRoleInfoRep);
}

// Forgets the sum of the last sign-in, so that the first reply can't pass for a new payment.
void RoleSync::OnLoginOk() { _tempCost = -1; }

/// Asks the lobby by itself when the role is in an alliance whose id or name the session doesn't know.
void RoleSync::Frame() {
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  const bool isBehind = GameUtils::IsInBattle()
                            ? GameUtils::HaveGang() && entry.gangId <= 0
                            : GameUtils::IsInLobby() && entry.gangId > 0 && entry.gangName.IsEmpty();
  if (isBehind && GameLobbyManager::IsLogined()) RequestRoleInfo();
}

void RoleSync::RequestRoleInfo() {
  // `Frame` comes here again in each frame while something is missing; the flag lets one request
  // through.
  if (std::exchange(_isReqRoleInfo, true)) return;
  GameLobbyManager::RequestSynRoleInfo();
  AllowNextRequestIn(UIManager::WAITING_SECONDS);  // should no answer come
}

void RoleSync::AllowNextRequestIn(float seconds) {
  // Without this an older timer would lift the flag before the new time is over.
  CancelCalls(&Self::SetRoleInfoFlag);
  CallLater(&Self::SetRoleInfoFlag, seconds);
}

void RoleSync::OnLobbySynRoleInfoRep(const Reply& data) {
  constexpr float PAUSE = 3;
  // Even a late or refused reply replaces the long wait by this short one. The flag isn't lifted
  // at once, as a reply that still lacks the alliance would set off the next request in the
  // following frame.
  AllowNextRequestIn(PAUSE);
  if (_order.IsLate()) return;  // it would bring back the money and the alliance of before
  // Has to be read before `StoreSyncedRole` takes over the new alliance.
  const int64_t formerGang = GameLobbyManager::EnterBattleData.gangId;
  if (data.retCode == 0) {
    StoreSyncedRole(data);
    FollowVip(data);
    const auto window = CharacterInfoManger::panel;
    if (const auto profile = window ? window->Get<PanelCharacterInfo>() : nullptr) profile->RequestRoleInfo();
  }
  OnSynced(data, formerGang);
}

// Both former values are exchanged before the first return, so each comparison is with the latest
// reply. A sum that goes from 100 to 150 at the same level opens the window; from -1 or 0 to 150
// it doesn't.
void RoleSync::FollowVip(const Reply& data) {
  const int32_t formerLevel = std::exchange(GameLobbyManager::RoleData.vipLevel, data.vip);
  const int32_t formerCost = std::exchange(_tempCost, data.costPrice);
  if (formerLevel < data.vip) return PanelVipLevelUp::Open(data.vip, data.costPrice, true);
  if (formerCost < 1 || data.costPrice <= formerCost) return;
  // Counts on rows from level 0 up without gaps: 11 rows make 10 the top, where a higher sum alone
  // opens nothing.
  const auto topLevel = std::ranges::distance(ResourceLoader::ConfigSets().GetConfig<path::TVipLevel>()) - 1;
  if (data.vip < topLevel) PanelVipLevelUp::Open(data.vip, data.costPrice, false);
}

}  // namespace kx
