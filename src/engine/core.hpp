#pragma once

// What every component needs: the object tree, the life of components, tasks and the binding of templates.
#include "base/per_world.hpp"
#include "engine/core/component.hpp"
#include "engine/core/type.hpp"
#include "engine/core/world.hpp"
