#pragma once

#include "protocol/common.hpp"
#include "protocol/lobby/push_kinds.hpp"
#include "server/world.hpp"

/// Push messages: short notices for a role, of which some wait for its answer.
///
///   SendPush(world, target, {.type = PushMsgType::FriendRequest,
///                            .content = Words("PUSH_FRIEND_REQUEST", role.name),
///                            .params = {.fromRoleId = role.id, .fromRoleName = role.name}});
///   …
///   const PushParams request = TakePush(session.role, ask.id, PushMsgType::FriendRequest);
namespace server {

using kx::lobby::protocol::push::PushMsgType;
using kx::lobby::protocol::push::PushParams;

struct Push {
  PushMsgType type = PushMsgType::None;
  kxio::Text content;
  PushParams params;
  kx::protocol::common::Vector2D place;  ///< in the battle that `params` name
};

/// A push as the server keeps it.
struct KeptPush {
  int64_t id = 0;
  int32_t type = 0;
  int64_t time = 0;
  kxio::Text content;
  PushParams params;
  kx::protocol::common::Vector2D place;
  bool isListed = false;     ///< the client has had it in the whole list
  bool isAnnounced = false;  ///< it needs no banner any more

  PushMsgType Type() const { return static_cast<PushMsgType>(type); }
};

/// `role.State<Pushes>()`.
struct Pushes {
  kxio::List<KeptPush> kept;  ///< the oldest first, which goes when there are too many
  int64_t lastId = 0;
  kxio::Set<int32_t> withoutBanner;  ///< the types that the role has switched off
  kxio::Set<int32_t> notWhileAway;   ///< those that its device is not to get while the game is off
};

/// Returns its id.
int64_t SendPush(World& world, Role& receiver, const Push& push);

/// The role has seen to what pushes of this type tell of this place. What it hasn't heard of yet gets no banner.
void SparePushes(Role& role, PushMsgType type, const kx::protocol::common::Vector2D& place);

/// Takes a push out of the role's list because it is answered. Refuses when the role has none of this id and type, so
/// that nobody answers twice, or what he was never asked.
PushParams TakePush(Role& role, int64_t id, PushMsgType type);

}  // namespace server
