/*
 * Instantiates the reflection descriptions of the tables for role levels, portraits, branches,
 * grades and achievements.
 */
#include "config/role.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<
    kx::path::TLobbyAchievement, kx::path::TLobbyAchievementSteps, kx::path::TLobbyAchievementMetal,
    kx::path::TLobbyAchievementHead, kx::path::TLobbyRoleHead, kx::path::TLobbyRoleLevel,
    kx::path::TLobbyRoleBattlescoreLevel, kx::path::TLobbyArmyType, kx::path::TLobbyArmyGrade>;
