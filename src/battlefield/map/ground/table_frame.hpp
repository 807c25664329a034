#pragma once

#include "app/kx.hpp"

namespace kx {

/// The frame of the table on which a map of this side is laid out: walnut, with a lip of brass.
void AddTableFrame(const Ref<Object>& parent, float side);

}  // namespace kx
