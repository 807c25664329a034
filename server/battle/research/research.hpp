#pragma once

#include "server/battle/commander.hpp"

/// What a commander studies in one battle: the levels of "tech", one at a time.
namespace server {

/// What research refuses with. The texts stand in assets/texts/technology.txt.
enum ResearchCode : int32_t {
  StudyRunsAlready = 1770,
  StudyNeedsOthers = 1771,
  StudyAheadOfItsTime = 1772,
  NoSuchStudy = 1773,
};

/// Whether he has finished this level of a technology.
bool HasStudied(const Commander& commander, int32_t techId);
/// The factor that his technologies put on the time that weapons take.
float ArsenalTimeFactor(const Commander& commander);

}  // namespace server
