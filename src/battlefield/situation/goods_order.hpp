#pragma once

#include <vector>

#include "app/kx.hpp"

namespace kx {

/// The ids of these goods by falling quality, and of equals by falling id. Those that the table lacks are left out.
std::vector<int32_t> BestGoodsFirst(const Map<int32_t, int32_t>& counts);

}  // namespace kx
