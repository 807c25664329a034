/*
 * Holds no logic: it instantiates the reflection of the battlefield tables, with those for
 * terrain, cups, levels and settings.
 */
#include "config/battlefield.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TBattlefieldLegacy, kx::path::TTerrainDecoration,
                               kx::path::TBattlefieldEndDescription, kx::path::TMapTerrainEffect,
                               kx::path::TBattlefieldCup, kx::path::TLeaderShipPointLevel, kx::path::TBattlefield,
                               kx::path::TRoleLevel, kx::path::TInitGConfig>;
