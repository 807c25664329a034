/*
 * Adds the rows for the price and payment messages of single processes, queue entries and whole
 * queues. QuickFunction has no row, because it is a field that these messages share.
 */
#include "protocol/ls/quick.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::quick {

void Register(ProtocolRows& rows) {
  rows.Add<QuickProgressDiamondReq>();
  rows.Add<QuickProgressDiamondRes>();
  rows.Add<QuickProgressReq>();
  rows.Add<QuickProgressRes>();
  rows.Add<QuickQueueSingleDiamondReq>();
  rows.Add<QuickQueueSingleDiamondRes>();
  rows.Add<QuickQueueSingleReq>();
  rows.Add<QuickQueueSingleRes>();
  rows.Add<QuickQueueAllDiamondReq>();
  rows.Add<QuickQueueAllDiamondRes>();
  rows.Add<QuickQueueAllReq>();
  rows.Add<QuickQueueAllRes>();
}

}  // namespace kx::ls::protocol::quick
