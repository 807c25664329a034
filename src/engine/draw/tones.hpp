#pragma once

#include "engine/core/math.hpp"

namespace engine {

/// What a text of this colour is written in: its `Tone` where the style has one, so that what records and servers name
/// goes with the rest.
Color Toned(const Color& color);

}  // namespace engine
