// The officers who lead a role's troops. Its level says how many they are and which rank they hold; what they wear
// comes out of its bag.

#include "base/text.hpp"
#include "config/goods.hpp"
#include "config/officer_rules.hpp"
#include "config/role.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/officers/officers.hpp"
#include "server/saved.hpp"

namespace server {

// Holds just what can't be derived. Who belongs to the corps, their ranks and their power are
// worked out from the role's level and the config tables whenever they are needed.
struct Corps {
  kxio::Map<int32_t, kxio::Set<int32_t>> worn;  ///< equipment by officer
  int32_t listedAtLevel = 1;                    ///< the role's, when its client last asked for them
};

namespace {

using namespace kx::lobby::protocol::officer;

constexpr int32_t WORN = 1;

/// The modest ones come first.
std::vector<const kx::path::Officer*> OfficersAtLevel(const World& world, int32_t level) {
  std::vector<const kx::path::Officer*> rows;
  for (const auto& [id, row] : world.tables.GetConfig<kx::path::TOfficer>().officerMap) rows.push_back(&row);
  // A stable sort keeps the map's order among officers of equal quality. As the list is then cut
  // to its first entries, a higher level adds officers at the end and replaces nobody.
  std::ranges::stable_sort(rows, {}, &kx::path::Officer::quality);
  // The largest number in any row up to the level counts, so the rows may stand in any order. With
  // 2 at level 1, 5 at level 4 and 4 at level 6, a role of level 6 has 5 officers.
  size_t count = 0;
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyRoleLevel>()) {
    if (row.level <= level) count = std::max<size_t>(count, row.officerNum);
  }
  // The level rows may promise more officers than there are; without the minimum, `resize` would
  // fill the list up with null pointers.
  rows.resize(std::min(rows.size(), count));
  return rows;
}

// Begins with the rank the officer is born with and takes the highest that the level rows reach,
// leaving out ranks that his equipment group lacks. Born with 1, with rows that give 2 and 4, he
// ends at 2 if his group has no rank 4.
int32_t RankAtLevel(const World& world, const kx::path::Officer& officer, int32_t level) {
  const auto& ranks = world.tables.GetConfig<kx::path::TOfficerRank>().officerRankMap;
  int32_t rank = officer.born_rank;
  for (const auto& row : world.tables.GetConfig<kx::path::TLobbyRoleLevel>()) {
    if (row.level <= level && ranks.Contains({officer.equip_group, row.officerRank}))
      rank = std::max(rank, row.officerRank);
  }
  return rank;
}

LobbyOfficerListRep::Data ListCorps(Session& session, const LobbyOfficerListReq::Data&) {
  LobbyOfficerListRep::Data reply;
  for (const LobbyOfficerDetail& officer : CorpsOf(session.world, session.role)) reply.result.Add(officer);
  reply.currCnt = reply.maxCnt = static_cast<int32_t>(reply.result.Size());
  // Puts out the red point of HasNewOfficers until a further level brings somebody new.
  session.role.State<Corps>().listedAtLevel = session.role.level;
  return reply;
}

// Compares the numbers of officers, since a new level may bring nobody. The levels are compared
// first, which spares most polls from building two sorted lists.
bool HasNewOfficers(Session& session) {
  const int32_t listed = session.role.State<Corps>().listedAtLevel;
  return listed != session.role.level &&
         OfficersAtLevel(session.world, listed).size() < OfficersAtLevel(session.world, session.role.level).size();
}

LobbyOfficerEquipListRep::Data ListEquipment(Session& session, const LobbyOfficerEquipListReq::Data&) {
  const auto& equipment = session.world.tables.GetConfig<kx::path::TOfficerEquiment>().officerEquimentMap;
  LobbyOfficerEquipListRep::Data reply;
  // Pieces that officers wear aren't counted here, as WearEquipment has taken them out of the bag.
  for (const auto& [id, stack] : session.role.State<Bag>().stacks) {
    if (equipment.Contains(id)) reply.equipList.Add(id, stack.count);
  }
  return reply;
}

LobbyOfficerUseEquipRep::Data WearEquipment(Session& session, const LobbyOfficerUseEquipReq::Data& ask) {
  auto& [world, role] = session;
  const auto corps = CorpsOf(world, role);
  const auto officer = std::ranges::find(corps, ask.officerId, &LobbyOfficerDetail::officerId);
  if (officer == corps.end()) throw Refusal(NoSuchOfficer);
  // Of the request, just the first position is used. The piece itself follows from the officer's
  // present rank, whatever else the client sends. No slots at all, or a position he doesn't have,
  // ends in a refusal.
  const LobbyEquitDetail* slot = ask.slots.IsEmpty() ? nullptr : officer->equips.Find(ask.slots.begin()->first);
  if (!slot) throw Refusal(NoSuchThing);
  if (slot->status == WORN) throw Refusal(EquipmentIsWorn);
  Spend(world, role, {{slot->equipId, 1}});
  role.State<Corps>().worn.GetOrAdd(ask.officerId).Add(slot->equipId);
  Count(world, role, Deed::WearEquip, {.subject = slot->equipId});
  // Described anew, because `officer` dates from before the piece was put on and its power lacks
  // it.
  return {.power = DescribeOfficer(world, role, ask.officerId).power};
}

void ShowCorpsInProfile(Session& session, const Role& role, LobbyRoleInfoRep::Data& profile) {
  const auto& rows = session.world.tables.GetConfig<kx::path::TOfficer>().officerMap;
  auto& figures = profile.officerInfo;
  for (const LobbyOfficerDetail& officer : CorpsOf(session.world, role)) {
    figures.officerTotalPower += officer.power;
    // The row is there, since the officer was listed from this same table.
    ++figures.officerNumInfo.GetOrAdd(rows.Find(officer.prototypeId)->quality);
    if (officer.power <= figures.topOfficerPower) continue;
    figures.topOfficerId = officer.prototypeId;
    figures.topOfficerPower = officer.power;
  }
}

const Feature corps = {
    Saved<Corps>("corps"),
    On<LobbyOfficerListReq, LobbyOfficerListRep>(ListCorps),
    On<LobbyOfficerEquipListReq, LobbyOfficerEquipListRep>(ListEquipment),
    On<LobbyOfficerUseEquipReq, LobbyOfficerUseEquipRep>(WearEquipment),
    When(ProfileAsked, ShowCorpsInProfile),
    RedPoint(RemindKey::Officer, HasNewOfficers),
};

}  // namespace

std::vector<LobbyOfficerDetail> CorpsOf(const World& world, const Role& role) {
  std::vector<LobbyOfficerDetail> officers;
  for (const auto* row : OfficersAtLevel(world, role.level)) officers.push_back(DescribeOfficer(world, role, row->id));
  // Officers of equal power keep the order of their quality from OfficersAtLevel.
  std::ranges::stable_sort(officers, std::greater(), &LobbyOfficerDetail::power);
  return officers;
}

// Power is the sum of three parts: an officer of quality 3 and rank 2 who wears two pieces has 180
// + 40 + 20 = 240.
LobbyOfficerDetail DescribeOfficer(const World& world, const Role& role, int32_t id) {
  constexpr int32_t POWER_PER_QUALITY = 60, POWER_PER_RANK = 20, POWER_PER_PIECE = 10;
  const kx::path::Officer& row = *world.tables.GetConfig<kx::path::TOfficer>().officerMap.Find(id);
  const int32_t rank = RankAtLevel(world, row, role.level);
  const auto* badge = world.tables.GetConfig<kx::path::TOfficerRankPro>().Get(row.serviceType, rank);
  LobbyOfficerDetail officer{.officerId = id,
                             .prototypeId = id,
                             .rank = rank,
                             .power = POWER_PER_QUALITY * row.quality + POWER_PER_RANK * rank,
                             .army_addition_land = row.army_addition_land,
                             .army_addition_sea = row.army_addition_sea,
                             .army_addition_air = row.army_addition_air,
                             .directionLevel = badge ? badge->armyLevel : 0};
  // Skills get the keys 1, 2, 3 and so on in the order of the parsed text: the size before each
  // one is added, plus one.
  for (const int32_t skill : base::ParseNumbers(row.born_skills.Stored(), ",|"))
    officer.skills.Add(static_cast<int32_t>(officer.skills.Size()) + 1, skill);

  // Null if the group has no such rank, which can happen with the rank he is born with. The loop
  // below then doesn't run, and he has no slots to equip.
  const auto* slots = world.tables.GetConfig<kx::path::TOfficerRank>().officerRankMap.Find({row.equip_group, rank});
  // This set also holds pieces put on at earlier ranks. They add power just while a slot of the
  // present rank asks for the same piece.
  const auto* worn = role.State<Corps>().worn.Find(id);
  for (int32_t position = 1; slots && position <= kx::path::EQUIP_POSITIONS; ++position) {
    const int32_t piece = GetEquipmentAttributeByPos(position, *slots);
    const bool isWorn = worn && worn->Contains(piece);
    officer.equips.Add(position, {isWorn ? WORN : 0, piece});
    if (isWorn) officer.power += POWER_PER_PIECE;
  }
  return officer;
}

}  // namespace server
