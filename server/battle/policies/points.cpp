/*
 * Keeps each commander's count of policy points and answers the requests that refill it. The count
 * and the time of his last claim are saved state, set when he joins the battle. From then on
 * points come in by a timed claim, by a card or by a reset paid in diamonds, and these go through
 * AddPolicyPoints, which changes the count, tells the client and notes the change. Cards and
 * resets are paid for before the points are added, so a refusal while paying leaves the count as
 * it was.
 */
#include "server/battle/policies/points.hpp"

#include "config/battlefield.hpp"
#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "config/role.hpp"
#include "config/store.hpp"
#include "protocol/ls/policy.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/policies/policy_codes.hpp"
#include "server/handlers.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

struct PolicyPoints {
  int32_t count = 0;
};

struct PolicyClaim {
  int64_t last = 0;  ///< on the battle's clock; his joining counts as one
};

namespace {

using namespace kx::ls::protocol::policy;

/// Nothing is sold to who has no use for it any more.
void CheckIsOn(const Battle& battle) {
  if (battle.IsOver()) throw Refusal(NoBattle);
}

/// One that is bought is used at once.
void UsePointCard(Commander& commander, const CheckPolicyItemReq::Data& ask) {
  World& world = commander.battle.world;
  const auto* card = world.tables.GetConfig<kx::path::TGoods>().Get(ask.goodsId);
  // The id comes from the client, so it must both exist in the table and be one of the point
  // cards. Other goods would otherwise be spent here as cards.
  if (!card || std::ranges::count(Good::POINT_CARDS, ask.goodsId) == 0) throw Refusal(CannotBeUsed);
  CheckIsOn(commander.battle);
  // With `diamond` set the card is bought and used in one step: its price is taken and no card
  // passes through his goods. Otherwise one card that he holds is spent.
  if (ask.diamond) {
    const auto* ware = world.tables.GetConfig<kx::path::TLobbyShop>().Get(ask.goodsId);
    if (!ware) throw Refusal(NotOnSale);
    Spend(world, commander.role, {{Good::DIAMONDS, ware->originalPrice}});
  } else {
    Spend(world, commander.role, {{ask.goodsId, 1}});
  }
  // The maximum isn't applied here: with 8 points of 10, a card worth 5 brings him to 13.
  AddPolicyPoints(commander, static_cast<int32_t>(card->vVal));
}

CheckPolicyItemRep::Data CheckPointCards(Commander& commander, const CheckPolicyItemReq::Data& ask) {
  // A goods id of zero only asks for the figures, and nothing is spent.
  if (ask.goodsId != 0) UsePointCard(commander, ask);
  CheckPolicyItemRep::Data reply{.policyNum = PolicyPointsOf(commander),
                                 .maxPolicyNum = MaxPolicyPoints(commander),
                                 .diamond = Owned(commander.role, Good::DIAMONDS)};
  for (const int32_t card : Good::POINT_CARDS) reply.goodsMap.Add(card, Owned(commander.role, card));
  return reply;
}

// Cards can lift the count above the maximum, so the difference is cut off at zero: 13 points of
// 10 give 0, not -3. The price of a reset therefore can't become negative.
int32_t RoomForPoints(const Commander& commander) {
  return std::max(0, MaxPolicyPoints(commander) - PolicyPointsOf(commander));
}

/// Points that he has no room for at all stay due.
ReceivePolicyRep::Data ClaimPoints(Commander& commander, const ReceivePolicyReq::Data& ask) {
  constexpr int32_t USUAL_PAUSE = 600;  // seconds
  constexpr int64_t GRACE = 2000;       // clients round their countdown down twice
  const Battle& battle = commander.battle;
  const int64_t pause = (battle.setup.policyCD > 0 ? battle.setup.policyCD : USUAL_PAUSE) * SECOND;
  int64_t& last = commander.State<PolicyClaim>().last;
  // Without `type` the request only reads the countdown. With a pause of 600 seconds and a last
  // claim at 100000 ms, a claim is accepted from 698000 ms on.
  if (ask.type && battle.Elapsed() + GRACE >= last + pause) {
    if (RoomForPoints(commander) > 0) {
      // A claim stops at the maximum: with room for 3 and a portion of 5 he gets 3.
      AddPolicyPoints(commander, std::min(battle.setup.policyNum, RoomForPoints(commander)));
      // The next pause runs from now and not from when the claim fell due, so pauses that he let
      // pass don't add up.
      last = battle.Elapsed();
    } else {
      // Explained rather than thrown, so that the reply with his figures still goes out.
      commander.Explain(ReceivePolicyReq::PROTOCOL_TYPE, Code(PolicyPointsFull));
    }
  }
  return {PolicyPointsOf(commander), std::max<int64_t>(0, last + pause - battle.Elapsed())};
}

int32_t PriceOfReset(const Commander& commander) {
  constexpr int32_t DIAMONDS_A_POINT = 2;
  return RoomForPoints(commander) * DIAMONDS_A_POINT;
}

void ResetPoints(Commander& commander, const ResetPolicyReq::Data&) {
  CheckIsOn(commander.battle);
  if (RoomForPoints(commander) == 0) throw Refusal(PolicyPointsFull);
  // The price depends on the room that is left, so it must be taken before the points are added.
  // With 13 points of 20 it is 7 * 2 = 14 diamonds.
  Spend(commander.battle.world, commander.role, {{Good::DIAMONDS, PriceOfReset(commander)}});
  AddPolicyPoints(commander, RoomForPoints(commander));
  Count(commander.battle.world, commander.role, Deed::ResetPolicy, {.battle = commander.battle.id});
}

const Feature policyPoints = {
    Saved<PolicyPoints>("policyPoints"),
    Saved<PolicyClaim>("policyClaim"),
    When(CommanderJoins,
         [](Commander& commander) {
           commander.State<PolicyPoints>().count = MaxPolicyPoints(commander);
           commander.State<PolicyClaim>().last = commander.battle.Elapsed();
         }),
    On<ReceivePolicyReq, ReceivePolicyRep>(ClaimPoints),
    On<ResetPolicyInfoReq, ResetPolicyInfoRep>([](Commander& commander, const ResetPolicyInfoReq::Data&) {
      return ResetPolicyInfoRep::Data{Success, PriceOfReset(commander)};
    }),
    On<ResetPolicyReq>(ResetPoints),
    When(RoleDescribed,
         [](const Commander& commander, RoleInfo& info) {
           info.currPolicyPoint = PolicyPointsOf(commander);
           info.maxPolicyPoint = MaxPolicyPoints(commander);
         }),
    On<CheckPolicyItemReq, CheckPolicyItemRep>(CheckPointCards),
};

}  // namespace

int32_t MaxPolicyPoints(const Commander& commander) {
  // A level without a row in the table gives no points of its own, which leaves only those from
  // his privileges.
  const auto* level = commander.battle.world.tables.GetConfig<kx::path::TLobbyRoleLevel>().Get(commander.role.level);
  return (level ? level->policyPoint : 0) + PrivilegesOf(commander).policyPlusNum;
}

int32_t PolicyPointsOf(const Commander& commander) { return commander.State<PolicyPoints>().count; }

void AddPolicyPoints(Commander& commander, int32_t points) {
  int32_t& count = commander.State<PolicyPoints>().count;
  // Taking more than he has isn't refused but ends at zero: 3 points less 5 leave 0. A caller that
  // wants a price paid in full must compare with PolicyPointsOf first.
  count = std::max(0, count + points);
  commander.Send<NotifyCurrPolicyPoint>({count});
  commander.NoteChange();
}

}  // namespace server
