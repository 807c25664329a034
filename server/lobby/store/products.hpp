#pragma once

#include "config/store.hpp"
#include "protocol/lobby/pay.hpp"
#include "protocol/lobby/shop.hpp"
#include "server/lobby/goods.hpp"

/// What is sold for money: the rows of the table "tpay_prototype". Diamonds and the lobby's gift bags are delivered
/// here; a feature that sells more takes part in the two occasions.
namespace server {

using Product = kx::path::PayPrototype;

/// Before an order is taken. Throw a Refusal when the role may not have it now. What is paid is delivered, even if the
/// sale has ended meanwhile, or it comes twice.
inline constinit Occasion<World&, Role&, const Product&> ProductOrdered;
/// It is paid, and counted by `TimesBought` already. Deliver it.
inline constinit Occasion<World&, Role&, const Product&> ProductCredited;

int32_t TimesBought(const Role& role, int32_t itemId);
/// Those that it is sold as, or as many as its price stands for.
int32_t WorthInDiamonds(const Product& product);
/// Delivers a product and has the next poll tell of it; or refuses, and changes nothing.
void Credit(World& world, Role& role, const Product& product, const std::string& orderId);

/// The replies that also come within others.
kx::lobby::protocol::pay::GetGemShopRep::Data GemShopOf(World& world, const Role& role);
kx::lobby::protocol::shop::LobbyGiftInfoListRep::Data GiftTimesOf(World& world, const Role& role);

/// Until when the role has the place in its build queues that money buys, in server time.
int64_t WaitQueueEnd(const Role& role);

/// The server time of a date that a table writes.
int64_t TimeOfDate(const World& world, const kxio::Text& date);

}  // namespace server
