#pragma once

// What every part of the game begins with.
#include "engine/core.hpp"
#include "engine/core/singleton.hpp"
#include "net/record.hpp"

/// The game. Its own names go before those of the engine and the codec.
namespace kx {
using namespace engine;
}
