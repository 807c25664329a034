// What nearly every file of the game reads. Changing one of these compiles the whole game anew, so no header of a
// feature belongs here.
#include "app/kx.hpp"
#include "base/format.hpp"
#include "base/text.hpp"
#include "cmake/precompiled/standard.hpp"
#include "engine/ui.hpp"
#include "net/record.hpp"
