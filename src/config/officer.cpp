/*
 * Explicitly instantiates kxio::Describe for the tables of officers, their skills, ranks,
 * equipment and training.
 */
#include "config/officer.hpp"

#include "net/reflection.hpp"

// Names the tables alone; their row and key types aren't listed.
template struct kxio::Describe<kx::path::TOfficer, kx::path::TOfficerSkill, kx::path::TOfficerEnhance,
                               kx::path::TOfficerEnhanceLevel, kx::path::TOfficerRank, kx::path::TOfficerEquiment,
                               kx::path::TOfficerRankPro, kx::path::TMilitaryTraining, kx::path::TOfficerInfoNew,
                               kx::path::TOfficerLevelNew, kx::path::TOfficerPropertyNew>;
