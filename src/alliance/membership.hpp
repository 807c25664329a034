#pragma once

#include <cstdint>
#include <string>

#include "app/kx.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

/// All about one alliance of the lobby.
using GangRecord = lobby::protocol::gang::LobbySelfGangInfoRep::Data;

/// The lobby's result for a role that belongs to no alliance.
constexpr int32_t NOT_IN_GANG = 110;

// The session keeps the role's alliance in two records; these write both.
void SetRoleGang(int64_t id, const Text& name, const Text& badge);
void ClearRoleGang();
/// The running battle has a membership of its own: 0 or less for none. `OwnFieldGangId` reads it.
void SetFieldGang(int64_t id);
/// With the role's figures in a battle: who has no alliance there counts as having none.
void FollowFieldGang();

/// For the `Else` of requests that only members may send: when the lobby says that the role has no alliance, the
/// session is brought up to date. Without an answer it may have been done, so the alliance's window asks anew.
void FollowGangRefusal(int32_t code);

/// Stands on a popup that only members can use, and closes it when the role has lost its alliance.
class MembersOnly : public Component {
  COMPONENT_CLASS(MembersOnly);

 private:
  void Frame() override;

  bool _wasMember = false;
};

}  // namespace kx
