#pragma once

#include "server/role.hpp"

namespace server {

/// Gives a role one of the medals that no achievement brings. It can earn it several times.
void AwardMedal(Role& role, int32_t medal);

/// What its claimed steps have brought, which unlocks portraits.
int32_t AchievementPointsOf(const Role& role);

}  // namespace server
