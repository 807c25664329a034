#pragma once

#include <functional>

#include "server/battle/commander.hpp"

namespace server {

/// The nearest land that a commander's free troops can walk to and take, or else the weakest that they can walk to and
/// that no commander holds. They pass no commander who is stronger. Who has no free troops there sets out from his
/// capital. Null when there is none.
const Unit* FindNextLand(
    const Commander& commander, const std::function<bool(const Unit& centre)>& isWanted = [](auto&) { return true; });

}  // namespace server
