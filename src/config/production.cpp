/*
 * Instantiates the reflection descriptions of the tables for buildings, troops, weapons and
 * supplies.
 */
#include "config/production.hpp"

#include "net/reflection.hpp"

// C++ allows this instantiation only in a namespace enclosing `kxio`, so not inside `kx::path`.
template struct kxio::Describe<kx::path::TBuildingCost, kx::path::TArmyProductCost, kx::path::TWeaponProductCost,
                               kx::path::TArmyOrganization, kx::path::TArmyDesignation, kx::path::TCityProductRate,
                               kx::path::TArmyBuildingProduct, kx::path::TWeaponLockCost,
                               kx::path::TWeaponBuildingProduct, kx::path::TSupplyProduct>;
