/*
 * Explicitly instantiates kxio::Describe for the mission, guide and event tables.
 */
#include "config/mission.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TMission, kx::path::TMissionChapter, kx::path::TInputGuide,
                               kx::path::TActivityInfo, kx::path::TActivityTask, kx::path::TGuideConfig>;
