#pragma once

#include "app/Preference.hpp"

namespace kx {

/// Draws the borders of territories. So far it knows only what the player wants to see.
struct FrontierLoader {
  static inline const Preference<bool> ShowKeyPoint{"ShowKeyPoint"};    ///< around single places
  static inline const Preference<bool> ShowNation{"ShowNation", true};  ///< around whole countries
};

}  // namespace kx
