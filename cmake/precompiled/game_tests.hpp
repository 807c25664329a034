// What the tests of the game read.
#include "cmake/precompiled/game.hpp"
#include "cmake/precompiled/tests.hpp"
