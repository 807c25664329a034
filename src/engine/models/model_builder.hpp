#pragma once

#include <functional>
#include <string_view>

#include "engine/core.hpp"

namespace engine {

/// Gives the model that a component's setting names, or none.
using FindModel = std::function<Ref<Object>(std::string_view name)>;

/// Builds a model that the library wrote out: an object for it and for each of its parts, each with all its shapes in
/// one mesh. `parent` must not be active, since components get their settings last. Throws ModelError, and leaves
/// nothing behind then.
Ref<Object> BuildModel(std::string_view text, Ref<Object> parent, const FindModel& findModel);

/// The same without the components that it names: a model to be looked at, outside of a battle.
Ref<Object> BuildStillModel(std::string_view text, Ref<Object> parent);

}  // namespace engine
