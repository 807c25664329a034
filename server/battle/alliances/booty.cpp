// Each centre that a member beats leaves his alliance a lot of booty. Members apply for it; a while after the first
// has, it goes to the capital of the applicant with most victory points.

#include "server/battle/alliances/booty.hpp"

#include "config/battlefield.hpp"
#include "config/goods.hpp"
#include "protocol/ls/gang.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/reinforcements.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/commanders/levels.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/standing/ranks.hpp"
#include "server/handlers.hpp"
#include "server/lobby/battles.hpp"
#include "server/saved.hpp"
#include "server/testers.hpp"
#include "server/words.hpp"

namespace server {

using kx::lobby::protocol::gang::BattlefieldBooty;
using kx::lobby::protocol::gang::Booty;

struct BootyLot {
  int32_t id = 0;
  int64_t gangId = 0;
  int32_t goods = 0, count = 0;
  int32_t leastPoints = 0;  ///< that applicants must have contributed
  kxio::Set<int64_t> applicants;
  int64_t due = 0;  ///< on the battle's clock, while there are applicants
};

struct BootyLots {
  kxio::List<BootyLot> lots;
  // Counted over all alliances together and raised before each use, so no two lots share an id.
  int32_t lastId = 0;
  // StoreBooty empties the lots at the end but leaves this, so BootyOf can still answer
  // afterwards.
  kxio::Map<int64_t, BattlefieldBooty> sharedOut;  ///< alliance → goods
};

namespace {

using namespace kx::ls::protocol::gang;

constexpr int64_t BOOTY_PERIOD = 2 * MINUTE;
constexpr int32_t MOST_BOOTY = 12, POINTS_PER_PORTION = 10;

void AddBooty(Battle& battle, int64_t gangId) {
  BootyLots& all = battle.State<BootyLots>();
  if (std::ranges::count(all.lots, gangId, &BootyLot::gangId) >= MOST_BOOTY) return;
  const Consignment& kind = CONSIGNMENTS[battle.world.random.Whole(0, std::ssize(CONSIGNMENTS) - 1)];
  // One portion asks for no points, four portions for (4 - 1) * 10 = 30.
  all.lots.Add({++all.lastId, gangId, kind.goods, kind.count, (kind.portions - 1) * POINTS_PER_PORTION});
}

/// Those who are still members and have a capital, in the order of their claims.
std::vector<Commander*> ApplicantsFor(Battle& battle, const BootyLot& lot) {
  std::vector<Commander*> members = MembersIn(battle, lot.gangId);
  // Applications stay in the lot when a member leaves or loses his capital. They are sifted anew
  // at each call, so his counts again once he is back or has another capital.
  std::erase_if(members, [&](const Commander* each) { return !lot.applicants.Contains(each->id) || !each->Capital(); });
  return members;
}

BootyApplyInfoRes::Data ListBooty(Commander& commander, const BootyApplyInfoReq::Data& = {}) {
  Alliance& alliance = OwnGang(commander);
  BootyApplyInfoRes::Data reply{.contributions = WinPointsOf(commander)};
  for (const BootyLot& lot : commander.battle.State<BootyLots>().lots) {
    if (lot.gangId != alliance.id) continue;
    BootyApply told{std::to_string(lot.id), lot.goods, lot.count, lot.leastPoints};
    told.state = lot.applicants.Contains(commander.id);
    for (const Commander* each : ApplicantsFor(commander.battle, lot))
      told.applylist.Add(
          {each->role.name, alliance.FindMember(each->id)->duty, LevelReached(*each), WinPointsOf(*each)});
    reply.applys.Add(told);
  }
  return reply;
}

/// Who has the list open sees what has come, who else wants it, and what is gone.
void TellBooty(Battle& battle, int64_t gangId) {
  for (Commander* member : MembersIn(battle, gangId)) {
    // Built for each member separately, since it holds his own points and whether he has applied.
    if (member->link) member->Send<BootyApplyInfoRes>(ListBooty(*member));
  }
}

void TakeBooty(Unit& beaten, Unit* winner) {
  if (!winner || !beaten.IsCentre()) return;
  const int64_t gangId = GangIdOf(beaten.battle, winner->OwnerId());
  if (gangId == NO_ALLIANCE) return;
  AddBooty(beaten.battle, gangId);
  TellBooty(beaten.battle, gangId);
}

void ApplyForBooty(Commander& commander, const BootyApplyReq::Data& ask) {
  Battle& battle = commander.battle;
  const int64_t gangId = OwnGang(commander).id;
  commander.Try(BootyApplyReq::PROTOCOL_TYPE, [&] {
    auto& lots = battle.State<BootyLots>().lots;
    const auto lot = std::ranges::find_if(lots, [&](const BootyLot& each) {
      // Matching the alliance as well keeps a member from claiming another alliance's lot by its
      // id.
      return each.gangId == gangId && std::to_string(each.id) == ask.id.Stored();
    });
    if (lot == lots.end()) throw Refusal(GangCode::NoBooty);
    // Withdrawing leaves the due time alone: with others still applying it runs on, and with
    // nobody left the next application sets it anew.
    if (!ask.flag) return void(lot->applicants.Remove(commander.id));
    if (WinPointsOf(commander) < lot->leastPoints) throw Refusal(GangCode::ContributedTooLittle);
    // Must come before he is added, or he would count himself. A first application 600 seconds in
    // makes the lot due at 720, and a second at 660 changes nothing. Earlier applicants without a
    // capital don't count, so then the time starts again.
    if (ApplicantsFor(battle, *lot).empty()) lot->due = battle.Elapsed() + BOOTY_PERIOD;
    lot->applicants.Add(commander.id);
  });
  TellBooty(battle, gangId);
}

/// One line stands for all of a kind that went the same way.
void WriteDownBooty(Battle& battle, const BootyLot& lot, int32_t state, size_t applicants) {
  constexpr int32_t STATES = 10;
  auto& shared = battle.State<BootyLots>().sharedOut.GetOrAdd(lot.gangId).bootys;
  // Goods and state share one key: goods 7 in state 2 give 72. States must stay below ten, or
  // lines of different goods would fall together.
  Booty& line = shared.GetOrAdd(lot.goods * STATES + state);
  // Count and applicants add up over the lots, while the least points are those of the latest one.
  line = {lot.goods, line.num + lot.count, lot.leastPoints, line.applyNum + static_cast<int32_t>(applicants), state};
}

/// What nobody has got by the end becomes the alliance's gold.
void StoreBooty(Battle& battle) {
  constexpr int32_t GOLD_PER_LOT = 50;
  auto& lots = battle.State<BootyLots>().lots;
  for (const BootyLot& lot : lots) {
    // Counts all applications on the lot, even of those who have left since, while ShareOutBooty
    // counts only those who could get it.
    WriteDownBooty(battle, lot, Booty::ToStore, lot.applicants.Size());
    if (Alliance* alliance = FindAlliance(battle.world, lot.gangId)) alliance->gold += GOLD_PER_LOT;
  }
  lots = {};
}

// Goes by the lines in sharedOut. StoreBooty adds some at the same occasion, so it has to run
// first if alliances that shared out nothing before are to be told.
void AnnounceBooty(Battle& battle) {
  if (!IsForAlliances(battle.rules)) return;
  for (const auto& [gangId, shared] : battle.State<BootyLots>().sharedOut) {
    for (Commander* member : MembersIn(battle, gangId))
      Notify(member, PushMsgType::AllocateWarAwards, Words("PUSH_SPOILS_SHARED"));
  }
}

void PushWhoGotIt(const std::vector<Commander*>& applicants, const BootyLot& lot) {
  const Commander& winner = *applicants.front();
  const auto* goods = winner.battle.world.tables.GetConfig<kx::path::TGoods>().Get(lot.goods);
  const kxio::Text name = goods ? goods->name : kxio::Text();
  for (Commander* each : applicants) {
    Notify(each, PushMsgType::ReceiveSpoils,
           each == &winner ? Words("PUSH_SPOILS_RECEIVED", lot.count, name)
                           : Words("PUSH_SPOILS_OF_ANOTHER", winner.role.name, lot.count, name));
  }
}

void ShareOutBooty(Battle& battle) {
  auto& lots = battle.State<BootyLots>().lots;
  // Who has lost his capital gets it once he has another, if nobody else applies.
  const auto lot = std::ranges::find_if(lots, [&](const BootyLot& each) {
    // The due time means something only while there are applicants, as it keeps its old value when
    // all have withdrawn.
    return !each.applicants.IsEmpty() && each.due <= battle.Elapsed() && !ApplicantsFor(battle, each).empty();
  });
  // At most one lot goes out at a time: of three that fall due together, the others wait for the
  // next two seconds.
  if (lot == lots.end()) return;
  const std::vector<Commander*> applicants = ApplicantsFor(battle, *lot);
  WriteDownBooty(battle, *lot, Booty::Assigned, applicants.size());
  Receive(*applicants.front()->Capital(), {{lot->goods, lot->count}});
  PushWhoGotIt(applicants, *lot);
  // Copied because removing the lot makes its iterator invalid, while members must be told after
  // it is gone from the list.
  const int64_t gangId = lot->gangId;
  lots.RemoveAt(lot - lots.begin());
  TellBooty(battle, gangId);
}

std::string GiveBooty(Commander& commander, Arguments& words) {
  const int64_t gangId = OwnGang(commander).id;
  // With ten lots open, a COUNT of 5 adds two, since AddBooty stops at twelve. Zero or less adds
  // nothing.
  for (int32_t left = std::min(words.Number(), MOST_BOOTY); left > 0; --left) AddBooty(commander.battle, gangId);
  return "the alliance has it";
}

const Feature booty = {
    Saved<BootyLots>("booty"),         On<BootyApplyInfoReq, BootyApplyInfoRes>(ListBooty),
    On<BootyApplyReq>(ApplyForBooty),  When(UnitBeaten, TakeBooty),
    When(SecondPasses, ShareOutBooty), When(BattleEnds, StoreBooty),
    When(BattleEnds, AnnounceBooty),   Command("booty", "COUNT", GiveBooty),
};

}  // namespace

BattlefieldBooty BootyOf(const Battle& battle, int64_t gangId) {
  const BattlefieldBooty* shared = battle.State<BootyLots>().sharedOut.Find(gangId);
  return shared ? *shared : BattlefieldBooty();
}

}  // namespace server
