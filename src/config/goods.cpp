/*
 * Explicitly instantiates kxio::Describe for the goods, drop, refresh cost and check-in tables.
 */
#include "config/goods.hpp"

#include "net/reflection.hpp"

template struct kxio::Describe<kx::resouce::tech::Drops, kx::path::TLobbyRandom, kx::path::TCurrencyCost,
                               kx::path::TGangMemberShareGoods, kx::path::TDailySign, kx::path::TGoods>;
