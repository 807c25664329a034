#pragma once

#include "app/kx.hpp"

namespace kx {

/// Takes the colours from all pictures of a card and turns its buttons off, or puts both back: for what the player
/// doesn't have yet.
void SetGreyed(const Ref<Object>& card, bool isGreyed);

}  // namespace kx
