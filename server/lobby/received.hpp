#pragma once

#include "config/kinds.hpp"
#include "protocol/lobby/officer.hpp"
#include "server/lobby/goods.hpp"

namespace server {

/// The reply from which clients show what somebody has just received: currencies by themselves, and the other goods.
inline kx::lobby::protocol::officer::LobbyExchangeGoodsRep::Data TellReceived(const GoodsCounts& gain) {
  GoodsCounts others = gain.Copy();
  const auto take = [&](int32_t currency) {
    const int32_t count = CountIn(others, currency);
    others.Remove(currency);
    return count;
  };
  return {take(Good::GOLD), take(Good::DIAMONDS), take(Good::EXPERIENCE), take(Good::CRYSTALS), others};
}

}  // namespace server
