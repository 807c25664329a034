// All that the events window shows, in one reply.

#include "protocol/lobby/login.hpp"
#include "server/handlers.hpp"
#include "server/lobby/cards/cards.hpp"
#include "server/lobby/events/events.hpp"
#include "server/lobby/store/products.hpp"

namespace server {
namespace {

using namespace kx::lobby::protocol::login;
using namespace kx::lobby::protocol::role;

/// A part of the page is written exactly like the reply that brings it alone.
template <class Part, class Reply>
void CopyInto(Part& part, const Reply& reply) {
  part = kxio::Decode<Part>(kxio::Encode(reply).Used());
}

LobbyRedSignRes::Data TellRedSigns(Session& session, const LobbyRedSignReq::Data&) {
  return {{{LobbyRedSignResBean::DAILYSIGN, !HasCheckedInToday(session.role)}}};
}

LobbyActivityPageInfoRes::Data TellPage(Session& session, const LobbyActivityPageInfoReq::Data&) {
  auto& [world, role] = session;
  LobbyActivityPageInfoRes::Data page;
  CopyInto(page.notice, AnnouncementsOf(world, role));
  CopyInto(page.activity, ActivitiesOf(world, role));
  CopyInto(page.sevenActivity, SevenDaysOf(world, role));
  CopyInto(page.gift, GiftTimesOf(world, role));
  CopyInto(page.freeOrDiscount, AllOffersFor(world, role));
  CopyInto(page.redSign, TellRedSigns(session, {}));
  CopyInto(page.gemShop, GemShopOf(world, role));
  return page;
}

const Feature eventsPage = {
    On<LobbyRedSignReq, LobbyRedSignRes>(TellRedSigns),
    On<LobbyActivityPageInfoReq, LobbyActivityPageInfoRes>(TellPage),
};

}  // namespace
}  // namespace server
