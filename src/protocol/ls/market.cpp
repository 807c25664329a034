/*
 * Enters the market messages, Id(11, 4001) to Id(11, 4009), into the caller's protocol rows.
 */
#include "protocol/ls/market.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::market {

void Register(ProtocolRows& rows) {
  rows.Add<TradingMarketInfoReq>();
  rows.Add<TradingMarketInfoRes>();
  rows.Add<TradingMarketBuyReq>();
  rows.Add<TradingMarketBuyRes>();
  rows.Add<TradingMarketRefreshDiamondReq>();
  rows.Add<TradingMarketRefreshDiamondRes>();
  rows.Add<TradingMarketRefreshReq>();
  // The numbers jump from 4007 to 4009 here.
  rows.Add<UpdateGemReq>();
}

}  // namespace kx::ls::protocol::market
