/*
 * Adds the messages on map events and gift packages to the caller's rows, from Id(11, 5501) to
 * Id(11, 5518).
 */
#include "protocol/ls/bubble.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::bubble {

void Register(ProtocolRows& rows) {
  rows.Add<BubbleEventReq>();
  rows.Add<BubbleEventRes>();
  rows.Add<BubbleEventOprateReq>();
  rows.Add<BubbleEventOprateRes>();
  rows.Add<GiftPackageListReq>();
  rows.Add<GiftPackageListRep>();
  rows.Add<GiftPackageRecieveListReq>();
  rows.Add<GiftPackageRecieveListRep>();
  rows.Add<GiftPackageBuyReq>();
  rows.Add<GiftPackageBuyRep>();
  rows.Add<GiftRecieveReq>();
  rows.Add<GiftRecieveRep>();
  rows.Add<RefreshGiftReq>();
  rows.Add<RefreshGiftRep>();
  rows.Add<InviteBattleChatReq>();
  // Here the answer comes first: 5516 serves both requests below, 5517 to unlock and 5518 to ask.
  rows.Add<L2CGiftNewRep>();
  rows.Add<GiftPackageNewBuyReq>();
  rows.Add<L2CGiftNewReq>();
}

}  // namespace kx::ls::protocol::bubble
