#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Sets up a row of `count` cells side by side, as `FillRows` has made them, so that each can be dragged to the middle,
/// and puts the chosen one there.
void CenterAtOnce(const Ref<CenterOnChild>& center, size_t count, size_t chosen);

}  // namespace kx
