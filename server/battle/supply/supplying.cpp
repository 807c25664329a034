/*
 * Moves supplies from the stock of a city into the rations of troops. A commander's request names
 * a source, which is checked to be his to use; then the friendly troops around it, or around the
 * target of an air drop, are gathered and filled up one after another. A periodic round does the
 * same for centres without a request, but only for troops that run low. The two switches of a
 * centre are shared by its keepers, so what each of them was last told is kept as well, to find
 * out which one he has turned.
 */
#include "server/battle/supply/supplying.hpp"

#include "config/kinds.hpp"
#include "protocol/ls/supply.hpp"
#include "server/battle/alliances/gangs.hpp"
#include "server/battle/alliances/works.hpp"
#include "server/battle/battle.hpp"
#include "server/battle/command_ids.hpp"
#include "server/battle/commanders/relations.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/occasions.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/handlers.hpp"
#include "server/saved.hpp"
#include "server/words.hpp"

namespace server {

/// Of a centre.
struct SupplySwitches {
  bool servesAllies = true;   ///< when it supplies unasked
  bool dropsToAllies = true;  ///< as members of its alliance have set it for their air drops
};

/// Of a centre, too: as each of its keepers knows them.
struct ToldSwitches {
  // Written when a keeper asks for the list and when he sets the switches; `SetSwitches` compares
  // his request with it.
  kxio::Map<int64_t, SupplySwitches> byKeeper;
};

namespace {

using namespace kx::ls::protocol::supply;

constexpr float SUPPLY_REACH = 320;
constexpr int32_t ROUND_PERIOD = 600;  ///< seconds between the rounds on which centres supply unasked

/// Also a city of his alliance: each member may supply from it.
Unit& OwnSource(const Commander& commander, const MapObjId& id) {
  Unit& source = OwnOrShared(commander, id);
  // Either a centre or a unit that can supply from the sea. `DropSupplies` narrows this to
  // centres.
  if (!source.IsCentre() && !source.Knows(CommandId::ShipSupply)) throw Refusal(NotPossible);
  if (source.IsBeaten()) throw Refusal(NotAtWork);
  return source;
}

/// The troops of `owner` and of his friends around a unit, and those in what stands there.
std::vector<Unit*> FriendsAround(const Unit& middle, int64_t owner) {
  const Battle& battle = middle.battle;
  std::vector<Unit*> troops;
  const auto add = [&](Unit& unit) {
    // Applied both to what stands in the reach and to what is inside it, so a troop in a friendly
    // base is found although the base itself is left out.
    if (!unit.IsBuilding() && !unit.IsBeaten() && AreFriends(battle, owner, unit.OwnerId())) troops.push_back(&unit);
  };
  battle.ForEachNear(middle.Place(), SUPPLY_REACH, [&](Unit& unit) {
    add(unit);
    for (const MapObjId& id : unit.cargo) add(*battle.Find(id));
  });
  return troops;
}

bool RunsLow(const Unit& troop) {
  // One of the three being low is enough. Low means less than a fifth: 99 of 500 is, 100 isn't.
  return std::ranges::any_of(Good::SUPPLIES, [&](int32_t goods) { return RationOf(troop, goods).IsLow(); });
}

/// False when the troop got nothing.
bool Refill(Unit& source, Unit& troop) {
  bool hasGot = false;
  for (const int32_t goods : Good::SUPPLIES) {
    const Ration ration = RationOf(troop, goods);
    // A troop that needs 300 gets 120 when the stock holds no more. Full troops and empty stocks
    // both end up below 1 and are passed over.
    const int32_t amount = std::min(ration.Need(), AmountHeld(source, goods));
    if (amount < 1) continue;
    // The stock pays first, so a refusal thrown there doesn't leave the troop with goods that
    // nobody gave.
    Pay(source, {{goods, amount}});
    SetRation(troop, goods, ration.amount + amount);
    hasGot = true;
  }
  return hasGot;
}

// Troops are served in the order of the list, so those at its end go without when the stock runs
// short.
void RefillAll(Unit& source, const std::vector<Unit*>& troops) {
  bool hasHelped = false, isNeeded = false;
  for (Unit* troop : troops) {
    // Has to be asked before the refill, which may take the need away. It serves only to give the
    // right reason when nobody got anything.
    for (const int32_t goods : Good::SUPPLIES) isNeeded |= RationOf(*troop, goods).Need() > 0;
    // `|=` doesn't stop at the first success as `||` would, so the rest of the troops are still
    // served.
    hasHelped |= Refill(source, *troop);
  }
  if (!hasHelped) throw Refusal(isNeeded ? NoSupplies : NobodyInNeed);
}

void MakeRounds(Battle& battle) {
  battle.ForEachUnit([&](Unit& centre) {
    // Centres that nobody keeps do no rounds.
    if (!centre.IsCentre() || centre.IsBeaten() || KeepersOf(centre).empty()) return;
    for (Unit* troop : TroopsInReach(centre)) {
      // For a centre of an alliance, the troops of all its keepers count as its own. The switch
      // concerns only the others.
      const bool isOwn = troop->Owner() && IsKeeper(*troop->Owner(), centre);
      const bool isServed = isOwn || centre.State<SupplySwitches>().servesAllies;
      // Being low decides who is served, not how much he gets: the refill goes up to the full
      // capacity.
      if (isServed && RunsLow(*troop)) Refill(centre, *troop);
    }
  });
}

ArmySupplyBean DescribeNeeds(const Unit& troop) {
  const Ration food = RationOf(troop, Good::FOOD), fuel = RationOf(troop, Good::FUEL),
               ammunition = RationOf(troop, Good::AMMUNITION);
  return {.id = troop.Id(),
          .weaponType = troop.kind.id,
          .name = troop.seen.name,
          .food = food.amount,
          .maxfood = food.capacity,
          .bullet = ammunition.amount,
          .maxbullet = ammunition.capacity,
          .fuel = fuel.amount,
          .maxfuel = fuel.capacity,
          .armyLevel = troop.seen.level,
          .officerType = troop.seen.objAttr.officerPrototypeId,
          .num = troop.Count(),
          .woundedNum = troop.seen.objAttr.woundedNum};
}

/// What the replies for a commander's source and for an alliance's have in common.
template <class Reply>
Reply DescribeSource(const Commander& commander, const Unit& source) {
  Reply reply{.id = source.Id(),
              .food = AmountHeld(source, Good::FOOD),
              .bullet = AmountHeld(source, Good::AMMUNITION),
              .fuel = AmountHeld(source, Good::FUEL),
              .aliesAutoSwitch = source.State<SupplySwitches>().servesAllies};
  for (const Unit* troop : TroopsInReach(source)) {
    // Parted by the commander who asks and not by the owner of the source. At a centre of his
    // alliance, the troops of fellow members are listed among the allies.
    if (troop->OwnerId() == commander.id) {
      reply.myList.Add(DescribeNeeds(*troop));
    } else {
      reply.alliesList.Add(DescribeNeeds(*troop)).roleName = troop->seen.pName;
    }
  }
  return reply;
}

void ListNeeds(Commander& commander, const SupplyListReq::Data& ask) {
  Unit& source = OwnSource(commander, ask.id);
  // Notes what he is about to be shown, so that his next request can be measured against it.
  source.State<ToldSwitches>().byKeeper.Set(commander.id, source.State<SupplySwitches>());
  // A centre of an alliance needs the other reply, which also carries the switch for air drops.
  if (!IsGangCentre(source))
    return commander.Send<SupplyListRes>(DescribeSource<SupplyListRes::Data>(commander, source));
  auto reply = DescribeSource<GangSupplyListRes::Data>(commander, source);
  reply.airDropSwitch = source.State<SupplySwitches>().dropsToAllies;
  commander.Send<GangSupplyListRes>(reply);
}

/// Clients name both. The one that he hasn't turned stays as a fellow officer may just have set it.
SupplySwitchRes::Data SetSwitches(Commander& commander, const SupplySwitchReq::Data& ask) {
  Unit& source = OwnSource(commander, ask.id);
  // Members may supply from a centre of the alliance without this right, but its switches affect
  // everyone.
  if (IsGangCentre(source)) CheckCommand(commander, Right::ShareOut);
  SupplySwitches& now = source.State<SupplySwitches>();
  auto& told = source.State<ToldSwitches>().byKeeper;
  const SupplySwitches* known = told.Find(commander.id);
  // Suppose he was told that both are on, and a fellow officer has since turned off the air drops.
  // He now turns off the first and sends off and on. The first differs from what he was told and
  // is set; the second doesn't, so it stays off. If he was never told, both are taken as he sends
  // them.
  if (!known || known->servesAllies != ask.autotoggle) now.servesAllies = ask.autotoggle;
  if (!known || known->dropsToAllies != ask.airdropToggle) now.dropsToAllies = ask.airdropToggle;
  // From now on he is measured against the outcome, which the reply tells him, too.
  told.Set(commander.id, now);
  TellKeepers(source);
  return {ask.id, now.servesAllies, now.dropsToAllies};
}

const Feature supplying = {
    Saved<SupplySwitches>("supplySwitches"),
    On<SupplyListReq>(ListNeeds),
    On<SupplySwitchReq, SupplySwitchRes>(SetSwitches),
    On<MultiSupplyReq>([](Commander& commander, const MultiSupplyReq::Data& ask) {
      Supply(commander, ask.srcId, ask.armyList);
      return Success;
    }),
    On<StartSpecialSupplyReq>([](Commander& commander, const StartSpecialSupplyReq::Data& ask) {
      DropSupplies(commander, ask.srcId, ask.dstId, ask.aliesToggle);
    }),
    Every(ROUND_PERIOD, MakeRounds),
};

}  // namespace

std::vector<Unit*> TroopsInReach(const Unit& source) {
  std::vector<Unit*> troops = FriendsAround(source, source.OwnerId());
  for (const Unit* base : source.battle.UnitsOf(source.OwnerId())) {
    // Bases of the source's own city count at any distance. Empty ones are skipped first.
    if (base->cargo.IsEmpty() || !base->IsBuilding() || CityOf(*base) != &source) continue;
    for (const MapObjId& id : base->cargo) {
      Unit* troop = source.battle.Find(id);
      // A base that lies within the reach has already given its troops above. Twice in the list, a
      // troop would be shown twice.
      if (std::ranges::count(troops, troop) == 0) troops.push_back(troop);
    }
  }
  return troops;
}

void Supply(Commander& commander, const MapObjId& sourceId, const kxio::List<MapObjId>& ids) {
  Unit& source = OwnSource(commander, sourceId);
  const std::vector<Unit*> near = TroopsInReach(source);
  std::vector<Unit*> troops;
  for (const MapObjId& id : ids) {
    // Troops that have left the reach are dropped in silence, and he is refused only when none
    // remains. The order is that of the request, which decides who comes first when the stock is
    // short.
    if (const auto found = std::ranges::find(near, id, &Unit::Id); found != near.end()) troops.push_back(*found);
  }
  if (troops.empty()) throw Refusal(OutOfRange);
  RefillAll(source, troops);
}

void DropSupplies(Commander& commander, const MapObjId& sourceId, const MapObjId& centreId, bool withAllies) {
  Unit& source = OwnSource(commander, sourceId);
  if (!source.IsCentre()) throw Refusal(NotPossible);
  const Unit* centre = commander.battle.Find(centreId);
  if (!centre || !centre->IsCentre()) throw Refusal(NoTarget);
  // Friends of the commander, not of the target's owner. Only the reach around the target counts
  // here, without the distant bases that `TroopsInReach` adds.
  std::vector<Unit*> troops = FriendsAround(*centre, commander.id);
  if (!withAllies) std::erase_if(troops, [&](const Unit* troop) { return troop->OwnerId() != commander.id; });
  RefillAll(source, troops);
  // Not reached when nobody got anything, as `RefillAll` refuses then.
  Notify(&commander, PushMsgType::TransportComplete, Words("PUSH_SUPPLIES_DROPPED", centre->seen.name),
         centre->Place());
}

}  // namespace server
