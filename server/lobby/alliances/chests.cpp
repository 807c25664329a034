// Reward chests: what one member buys or wins brings all of them one, to be opened within a day.

#include <algorithm>

#include "config/goods.hpp"
#include "config/kinds.hpp"
#include "protocol/lobby/gang.hpp"
#include "server/handlers.hpp"
#include "server/lobby/alliances/rules.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/pushes.hpp"
#include "server/lobby/received.hpp"
#include "server/lobby/store/products.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

// A chest stays in its role's list until it is opened, removed or pushed out by newer ones.
// Running out of time doesn't take it away by itself, so code that walks the list has to compare
// `endTime` with the clock.
struct RewardChest {
  int64_t id = 0;
  int32_t goodsId = 0;
  // The name as it was when the chest was given. A giver who becomes anonymous later keeps his
  // name on the older chests.
  kxio::Text giver;
  int64_t endTime = 0;
};

struct RewardChests {
  kxio::List<RewardChest> kept;  ///< the oldest first
  // Counts up with each chest and never goes back, so an id isn't used again after its chest has
  // gone. The first chest gets 1.
  int64_t lastId = 0;
};

namespace {

using namespace kx::lobby::protocol::gang;
using kx::lobby::protocol::officer::LobbyExchangeGoodsRep;

// What a client sends in place of a chest's id to mean the whole list. Real ids begin at 1, so it
// can't be mistaken for one.
constexpr int64_t ALL_CHESTS = -1;
constexpr size_t MOST_CHESTS = 100;
constexpr int64_t CHEST_TIME = DAY;

void GiveChest(World& world, Role& role, int64_t giverId, const kxio::Text& giver, int32_t goodsId) {
  RewardChests& chests = role.State<RewardChests>();
  // The list is in order of arrival, so at 100 chests the first one makes room, opened or not.
  if (chests.kept.Size() >= MOST_CHESTS) chests.kept.RemoveAt(0);
  chests.kept.Add({++chests.lastId, goodsId, giver, world.clock.Now() + CHEST_TIME});
  // The giver gets a chest like the others, but no push about his own gift.
  if (role.id == giverId) return;
  SendPush(world, role, {.type = PushMsgType::GangGift, .content = Words("PUSH_GANG_GIFT", giver)});
}

// Chests that have run out are listed too, with 0 left, until RemoveChests takes them away.
LobbyGangRewardChestsRes::Data ChestsOf(Session& session) {
  LobbyGangRewardChestsRes::Data reply;
  for (const RewardChest& chest : session.role.State<RewardChests>().kept) {
    // One that came while the machine's date was ahead has more left.
    const auto left =
        static_cast<int32_t>(std::clamp<int64_t>(chest.endTime - session.world.clock.Now(), 0, CHEST_TIME));
    reply.rewardChests.Add({chest.id, chest.goodsId, chest.giver, left});
  }
  return reply;
}

/// What lies in it.
GoodsCounts ContentsOf(const World& world, const RewardChest& chest) {
  const auto* goods = world.tables.GetConfig<kx::path::TGoods>().Get(chest.goodsId);
  const GoodsCounts contents = goods ? ParseGoods(goods->vVals) : GoodsCounts();
  // An id without a row, or whose row lists nothing, stands for itself: one piece of `goodsId`. So
  // the result is never empty, which OpenChests counts on.
  return contents.IsEmpty() ? GoodsCounts{{chest.goodsId, 1}} : contents;
}

LobbyExchangeGoodsRep::Data OpenChests(Session& session, const OpenRewardChestReq::Data& ask) {
  auto& chests = session.role.State<RewardChests>().kept;
  // The time is read once, when the lambda is made. Both passes below therefore pick the same
  // chests, and none can run out between being added up and being removed.
  const auto isOpened = [&, now = session.world.clock.Now()](const RewardChest& chest) {
    return chest.endTime > now && (ask.chestId == ALL_CHESTS || ask.chestId == chest.id);
  };
  GoodsCounts goods;
  for (const RewardChest& chest : chests) {
    if (isOpened(chest)) AddGoods(goods, ContentsOf(session.world, chest));
  }
  // Each matching chest adds something, so no goods means that no chest matched: a wrong id, or
  // nothing left in time.
  if (goods.IsEmpty()) throw Refusal(AllianceCode::NoChest);
  Grant(session.world, session.role, goods);
  // RemoveIf takes the opened chests out and its count goes to the deed, so three chests opened at
  // once count as three.
  Count(session.world, session.role, Deed::ReceiveGangGift,
        {.amount = static_cast<int64_t>(chests.RemoveIf(isOpened))});
  return TellReceived(goods);
}

// The counterpart of OpenChests: it takes only chests whose time is up, so one that can still be
// opened stays even if it is named. Finding nothing to remove is a success as well.
Code RemoveChests(Session& session, const RemoveRewardChestReq::Data& ask) {
  session.role.State<RewardChests>().kept.RemoveIf([&](const RewardChest& chest) {
    return chest.endTime <= session.world.clock.Now() && (ask.chestId == ALL_CHESTS || ask.chestId == chest.id);
  });
  return Success;
}

void ShareChestOf(World& world, const Role& role, int32_t goodsId) {
  if (Alliance* alliance = AllianceOf(world, role)) ShareChest(world, *alliance, role.id, goodsId);
}

/// Computer commanders buy something every day.
void GiveComputersChest(World& world, Role& role) {
  const Alliance* alliance = AllianceOf(world, role);
  if (!alliance) return;
  // The first computer in the member list is the giver. An alliance of players alone gets nothing
  // here.
  const auto* computer = std::ranges::find_if(alliance->members, IsComputer, &AllianceMember::id);
  if (computer == alliance->members.end()) return;
  GiveChest(world, role, computer->id, CommanderOf(world, computer->id).name, Good::CHEST_SMALL);
}

const Feature rewardChests = {
    Saved<RewardChests>("rewardChests"),
    On<LobbyGangRewardChestsReq, LobbyGangRewardChestsRes>(
        [](Session& session, const LobbyGangRewardChestsReq::Data&) { return ChestsOf(session); }),
    On<OpenRewardChestReq, LobbyExchangeGoodsRep>(OpenChests),
    On<RemoveRewardChestReq>(RemoveChests),
    When(ProductCredited,
         [](World& world, Role& role, const Product&) { ShareChestOf(world, role, Good::CHEST_SMALL); }),
    When(DeedDone,
         [](World& world, Role& role, Deed deed, const DeedDetails&) {
           if (deed == Deed::WinBattleTimes) ShareChestOf(world, role, Good::CHEST_LARGE);
         }),
    When(DayBegins, GiveComputersChest),
};

}  // namespace

void ShareChest(World& world, Alliance& alliance, int64_t giverId, int32_t goodsId) {
  const AllianceMember* giver = alliance.FindMember(giverId);
  // A giver who is anonymous, or no longer in the member list, is shown by the general wording
  // instead of his name.
  const kxio::Text name = giver && !giver->isAnonymous ? CommanderOf(world, giverId).name : Words("GANG_ANONYMOUS");
  for (Role* player : PlayersOf(world, alliance)) GiveChest(world, *player, giverId, name, goodsId);
}

}  // namespace server
