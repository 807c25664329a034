#pragma once

#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"

/// The lobby's replies that many features have a share in. Those of time stand in server/world.hpp.
namespace server {

using kx::lobby::protocol::common::LobbySynPoolRep;
using kx::lobby::protocol::common::RemindKey;
using kx::lobby::protocol::login::LobbyLoginRep;
using kx::lobby::protocol::login::LobbySynRoleInfoRep;
using kx::lobby::protocol::role::LobbyRoleInfoRep;

/// A role signs in. The reply holds its record and its session already.
inline constinit Occasion<Session&, LobbyLoginRep::Data&> SigningIn;
/// Its client asks what is new, as it does every few seconds.
inline constinit Occasion<Session&, LobbySynPoolRep::Data&> Polled;
/// Its client asks for its figures again.
inline constinit Occasion<Session&, LobbySynRoleInfoRep::Data&> RoleInfoAsked;
/// It looks at a role's profile, perhaps its own.
inline constinit Occasion<Session&, const Role&, LobbyRoleInfoRep::Data&> ProfileAsked;

/// A red point (`RemindKey`) that is worked out anew for each poll, so nobody has to switch it off. Where several
/// features name one key, it is on when any of them says so.
inline Addition RedPoint(int32_t key, std::function<bool(Session&)> isOn) {
  return When(Polled, [key, isOn](Session& session, LobbySynPoolRep::Data& news) {
    news.remindMap.Set(key, RemindKey::IsOn(news.remindMap, key) || isOn(session));
  });
}

}  // namespace server
