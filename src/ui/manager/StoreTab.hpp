#pragma once

#include <cstdint>

namespace kx {

/// The pages of the game store.
enum class StoreTab : int32_t {
  panelPayStore,  ///< diamonds for money
  panelGiftStore,
  panelLobbyRandomStore,
  panelGoodsStore,
  panelBaggage
};

}  // namespace kx
