#pragma once

#include "engine/draw/image.hpp"

// The pictures that the shaders bring along.

namespace engine {

/// Noise around one half that repeats without a seam: red is the grain of the ground, green and blue are waves.
Image MakeNoise();
/// A billowing ball of white smoke in the sun, which fades toward its edge.
Image MakePuff();

}  // namespace engine
