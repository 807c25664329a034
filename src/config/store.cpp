#include "config/store.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::path::TLobbyGiftbag, kx::path::TLobbyShop, kx::path::TLobbyGold, kx::path::TVipLevel,
                               kx::path::TPayPrototype, kx::path::TRandomshopStorage, kx::path::TRandomshopInfo>;
