#pragma once

#include <optional>

#include "engine/models/element.hpp"
#include "engine/models/shapes.hpp"

namespace engine {

/// The solid that a Box, Cylinder, Ball, Rod, Pulled, Profile, Turned or Body stands for; none for other elements.
std::optional<Solid> ReadSolid(ModelElement& element);

/// How many corners a round shape has.
int ReadSides(ModelElement& element, int otherwise);

}  // namespace engine
