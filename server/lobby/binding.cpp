// What a role can be bound to. A visit to the game's page is reported that way, and rewarded once.

#include "protocol/lobby/accountBind.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

struct PageVisit {
  bool isRewarded = false;
};

namespace {

using kx::lobby::protocol::accountBind::LobbyAccountBindRep;
using kx::lobby::protocol::accountBind::LobbyAccountBindReq;

LobbyAccountBindRep::Data BindAccount(Session& session, const LobbyAccountBindReq::Data& ask) {
  constexpr int32_t VISIT = 10, REWARD = 50;
  if (ask.type != VISIT) throw Refusal(NotBuiltYet);
  PageVisit& visit = session.role.State<PageVisit>();
  if (visit.isRewarded) throw Refusal(GiftUsed);
  Grant(session.world, session.role, {{Good::Diamonds, REWARD}});
  visit.isRewarded = true;
  return {};
}

const Feature binding = {
    Saved<PageVisit>("pageVisit"),
    RedPoint(RemindKey::LikePage, [](Session& session) { return !session.role.State<PageVisit>().isRewarded; }),
    On<LobbyAccountBindReq, LobbyAccountBindRep>(BindAccount),
};

}  // namespace
}  // namespace server
