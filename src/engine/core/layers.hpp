#pragma once

#include <string_view>

namespace engine {

/// The number of a layer, for `Object::layer`: objects of a kind that cameras and ray casts tell apart. There is room
/// for 32 names; "Default" is 0.
int LayerNamed(std::string_view name);

}  // namespace engine
