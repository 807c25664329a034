#pragma once

#include "net/record.hpp"
#include "server/state.hpp"

namespace server {

/// Somebody who can sign in.
struct Account {
  int32_t userId = 0;
  kxio::Text wid;    ///< the channel's prefix and the channel's id, as first seen
  kxio::Text token;  ///< what the device keeps instead of that id
  kxio::Text username;
  kxio::Text password;  ///< as HashPassword makes it
  int64_t roleId = 0;   ///< 0: none yet
};

/// What all features know of a role. What one of them needs is a state of its own. Money, gems, crystals and experience
/// change through server/lobby/goods.hpp.
struct RoleRecord {
  int64_t id = 0;
  int32_t userId = 0;
  kxio::Text name;
  bool isNamed = false;  ///< by the player, not by the server
  kxio::Text headId = "role_icon_1";
  int32_t level = 1;
  int32_t exp = 0;  ///< within the level
  int32_t battleScore = 0;
  int32_t money = 10'000;
  int32_t gem = 500;
  int32_t crystal = 100;
  int32_t vip = 0;
  int32_t armyNumber = 1;
  int32_t armyType = 0;
  int32_t armyGrade = 0;
  int32_t guideStep = 0;
  int64_t registerTime = 0;  ///< server time
  int64_t lastLoginTime = 0;
  int32_t day = 0;  ///< the last one that has begun for it
  kxio::Text language;
  kxio::Text pushToken;  ///< reaches the device that it plays on
};

/// A player's character, with all that features keep for it.
struct Role : RoleRecord, Stateful {};

}  // namespace server
