#pragma once

#include "server/lobby/alliances/alliances.hpp"

/// Rules that several of the alliances' answers share.
namespace server {

constexpr int32_t FOUNDING_PRICE = 200;  ///< diamonds
constexpr int32_t FOUNDING_HONOUR = 1;   ///< a battle score level

/// Refuses when there is none.
Alliance& GetAlliance(World& world, int64_t id);
/// Whether a player who looks for this finds it: by a part of its name, or its whole number.
bool IsFoundBy(const Alliance& alliance, const kxio::Text& search);
/// The experience that completes a level; 0 for one that the table lacks.
int32_t ExpOfAllianceLevel(const World& world, int32_t level);
/// By its gold.
int32_t AwardLevelOf(const World& world, const Alliance& alliance);

/// Refuses more than the role has to give.
void CheckMaterials(const Role& role, int32_t materials);
/// A member has given them, and gets as much contribution.
void TakeMaterials(World& world, Alliance& alliance, Role& giver, int32_t materials);

/// Refuse what an alliance can't have.
void CheckBadge(const World& world, const kxio::Text& badge, int32_t level);
void CheckJoinRule(const World& world, int32_t rule, int32_t leastHonour);

}  // namespace server
