/*
 * Instantiates the reflection descriptions of the store tables and looks up VIP privileges.
 */
#include "config/store.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TLobbyGiftbag, kx::path::TLobbyShop, kx::path::TLobbyGold, kx::path::TVipLevel,
                               kx::path::TPayPrototype, kx::path::TRandomshopStorage, kx::path::TRandomshopInfo>;

namespace kx::path {

const VipLevel& TVipLevel::Privileges(int32_t level) const {
  // Static, so the returned reference outlives the call; its default fields are zero or empty.
  static const VipLevel NONE;
  const VipLevel* row = Get(level);
  return row ? *row : NONE;
}

}  // namespace kx::path
