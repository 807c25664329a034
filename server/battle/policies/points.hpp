#pragma once

#include "server/battle/commander.hpp"

/// The points that a commander pays policies with. He begins a battle with as many as he can hold.
namespace server {

/// By his role's level and VIP level. Cards may bring more than that.
int32_t MaxPolicyPoints(const Commander& commander);
int32_t PolicyPointsOf(const Commander& commander);
/// Below zero to take some; he never has fewer than none. His client is told with his figures.
void AddPolicyPoints(Commander& commander, int32_t points);

}  // namespace server
