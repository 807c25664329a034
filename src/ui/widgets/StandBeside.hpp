#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Puts a small panel beside a place of the screen: towards the middle, and so that all of it is seen. Call it once its
/// texts are there.
void StandBeside(const Ref<Widget>& panel, const Vec3& worldPosition);

}  // namespace kx
