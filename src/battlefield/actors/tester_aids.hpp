#pragma once

namespace kx {

/// Lets the testers' overlay and their circles see the actors of the running battle.
void ShowActorsToTesters();

}  // namespace kx
