/*
 * Keeps the role's alliance up to date in the session and, apart from that, in the running battle.
 * The popup guard only watches the session's entry record, so a change has to reach that record
 * before the popup closes.
 */
#include "alliance/membership.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

void SetRoleGang(int64_t id, const Text& name, const Text& badge) {
  GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  entry.gangId = role.gangId = id;
  entry.gangName = role.gangName = name;
  entry.badgeId = role.badgeId = badge;
}

void ClearRoleGang() {
  SetRoleGang(-1, {}, {});
  GameLobbyManager::RoleData.honorInfo.gangFlagBean = {};
}

void SetFieldGang(int64_t id) { PlayerManager::Instance()->MainPlayer()._ganId = id; }

void FollowFieldGang() {
  if (PlayerManager::Instance()->MainPlayer()._ganId <= 0) GameLobbyManager::EnterBattleData.gangId = -1;
}

void FollowGangRefusal(int32_t code) {
  if (code == NOT_IN_GANG) GameLobbyManager::RequestSynRoleInfo();
  if (code == NO_ANSWER) Tell<lobby::protocol::gang::LobbySelfGangInfoReq>({});
}

COMPONENT(MembersOnly) {}

void MembersOnly::Frame() {
  const bool isMember = GameLobbyManager::EnterBattleData.gangId > 0;
  // The exchange stores the new state and yields the old one, so the popup closes on the change
  // from member to none. One opened without an alliance stays open.
  if (std::exchange(_wasMember, isMember) && !isMember) ClosePopup(this);
}

}  // namespace kx
