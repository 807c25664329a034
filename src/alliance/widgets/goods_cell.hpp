#pragma once

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// Fills the piece `Goods` of a row, and its label "name" if it has one. Unknown goods leave both blank.
void ShowGoodsIn(const Ref<Object>& row, int32_t goodsId, int32_t count);

}  // namespace kx
