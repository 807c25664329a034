#pragma once

#include <string>

#include "protocol/lobby/battle.hpp"

namespace kx {

/// Why a battle on offer can't be entered, in the three parts that its card shows.
struct LockReason {
  std::string condition, sprite, value;

  /// The lobby's first reason: a text, in it maybe a sprite in brackets, and then a value behind the last blank.
  static LockReason Of(const lobby::protocol::battle::LobbyBattles& offer);
};

}  // namespace kx
