#include "server/battle/policies/points.hpp"

#include "config/goods.hpp"
#include "config/role.hpp"
#include "config/store.hpp"
#include "protocol/ls/policy.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/own_state.hpp"
#include "server/battle/occasions.hpp"
#include "server/handlers.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/store/store_codes.hpp"
#include "server/saved.hpp"

namespace server {

struct PolicyPoints {
  int32_t count = 0;
};

namespace {

using kx::ls::protocol::policy::CheckPolicyItemRep;
using kx::ls::protocol::policy::CheckPolicyItemReq;

/// The goods that bring points.
constexpr int32_t POINT_CARDS[] = {8086, 8087, 8088};

/// One that is bought is used at once.
void UsePointCard(Commander& commander, const CheckPolicyItemReq::Data& ask) {
  World& world = commander.battle.world;
  const auto* card = world.tables.GetConfig<kx::path::TGoods>().Get(ask.goodsId);
  if (!card || std::ranges::count(POINT_CARDS, ask.goodsId) == 0) throw Refusal(CannotBeUsed);
  if (ask.diamond) {
    const auto* ware = world.tables.GetConfig<kx::path::TLobbyShop>().Get(ask.goodsId);
    if (!ware) throw Refusal(NotOnSale);
    Spend(world, commander.role, {{Good::Diamonds, ware->originalPrice}});
  } else {
    Spend(world, commander.role, {{ask.goodsId, 1}});
  }
  AddPolicyPoints(commander, static_cast<int32_t>(card->vVal));
}

CheckPolicyItemRep::Data CheckPointCards(Commander& commander, const CheckPolicyItemReq::Data& ask) {
  if (ask.goodsId != 0) UsePointCard(commander, ask);
  CheckPolicyItemRep::Data reply{.policyNum = PolicyPointsOf(commander),
                                 .maxPolicyNum = MaxPolicyPoints(commander),
                                 .diamond = Owned(commander.role, Good::Diamonds)};
  for (const int32_t card : POINT_CARDS) reply.goodsMap.Add(card, Owned(commander.role, card));
  return reply;
}

const Feature policyPoints = {
    Saved<PolicyPoints>("policyPoints"),
    When(CommanderJoins,
         [](Commander& commander) { commander.State<PolicyPoints>().count = MaxPolicyPoints(commander); }),
    When(RoleDescribed,
         [](const Commander& commander, RoleInfo& info) {
           info.currPolicyPoint = PolicyPointsOf(commander);
           info.maxPolicyPoint = MaxPolicyPoints(commander);
         }),
    On<CheckPolicyItemReq, CheckPolicyItemRep>(CheckPointCards),
};

}  // namespace

int32_t MaxPolicyPoints(const Commander& commander) {
  const kx::ConfigSets& tables = commander.battle.world.tables;
  const auto* level = tables.GetConfig<kx::path::TLobbyRoleLevel>().Get(commander.role.level);
  const auto* vip = tables.GetConfig<kx::path::TVipLevel>().Get(commander.role.vip);
  return (level ? level->policyPoint : 0) + (vip ? vip->policyPlusNum : 0);
}

int32_t PolicyPointsOf(const Commander& commander) { return commander.State<PolicyPoints>().count; }

void AddPolicyPoints(Commander& commander, int32_t points) {
  int32_t& count = commander.State<PolicyPoints>().count;
  count = std::max(0, count + points);
  commander.NoteChange();
}

}  // namespace server
