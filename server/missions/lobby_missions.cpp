// The lobby's missions. The main ones come one after the other and count all that a role has ever done. The daily ones
// count the deeds of the day, and bring stars that open chests.

#include "config/goods.hpp"
#include "protocol/lobby/mission.hpp"
#include "server/lobby/occasions.hpp"
#include "server/missions/guidance.hpp"
#include "server/missions/missions.hpp"
#include "server/saved.hpp"

namespace server {

// Grows with each main mission that is paid and isn't emptied when a day begins, since the next
// one is found as the first that is missing here.
struct MainMissions {
  kxio::Set<int32_t> submitted;
};

// Replaced as a whole when a day begins, so a field added here starts anew each day, too.
struct DayMissions {
  kxio::List<int32_t> listed;  ///< empty: the first ones of the table
  kxio::Set<int32_t> submitted;
  kxio::List<int32_t> pickedChests;
  int32_t stars = 0;
  int32_t refreshes = 0;
};

namespace {

using namespace kx::lobby::protocol::mission;

// Holds only until the first refresh of the day; from then on `listed` decides, which keeps the
// former number.
constexpr size_t MISSIONS_A_DAY = 6;
// StarChests reads this text for the checks here and TellDay sends it on unchanged, so the client
// is told of the same chests that PickChest grants.
constexpr const char* STAR_CHESTS = "10:1001|22:1002";

// Neither checks nor notes that the mission is paid: SubmitInLobby does both around this call.
void PayInLobby(Session& session, const Mission& mission) {
  Grant(session.world, session.role, RewardOf(mission));
  Count(session.world, session.role, Deed::CompleteMissionCount);
}

// Main missions.

kxio::List<MissionData> CurrentMainMission(const Session& session) {
  // MissionsWhere sorts by sortId, so the first row left is the one whose turn it is.
  const auto open = MissionsWhere(session.world, [&](const Mission& row) {
    return row.misType == MAIN_MISSION && !session.role.State<MainMissions>().submitted.Contains(row.id);
  });
  if (open.empty() || !session.world.State<Guidance>().isGiven) return {};
  const auto count = [&](Deed deed, int32_t subject) { return CountOf(session.role, deed, subject); };
  return {ProgressOf(*open[0], {session.world, session.role, count}).Describe<MissionData>(open[0]->id, false)};
}

// Daily missions.

std::vector<const Mission*> DayPool(const World& world) {
  return MissionsWhere(world, [](const Mission& row) { return row.misType == DAY_MISSION; });
}

kxio::List<MissionData> TodaysMissions(const Session& session) {
  const DayMissions& today = session.role.State<DayMissions>();
  const auto count = [&](Deed deed, int32_t subject) { return CountOfToday(session.role, deed, subject); };
  kxio::List<MissionData> list;
  for (const Mission* row : DayPool(session.world)) {
    // An empty `listed` lets the first six rows pass; otherwise the pool's order stays and
    // `listed` only filters it.
    if (today.listed.IsEmpty() ? list.Size() == MISSIONS_A_DAY : !today.listed.Contains(row->id)) continue;
    const MissionProgress progress = ProgressOf(*row, {session.world, session.role, count});
    list.Add(progress.Describe<MissionData>(row->id, today.submitted.Contains(row->id)));
  }
  return list;
}

SynDailyMissionDataRep::Data TellDay(Session& session, const SynDailyMissionDataReq::Data&) {
  const DayMissions& today = session.role.State<DayMissions>();
  return {Success, today.refreshes, today.stars, TodaysMissions(session), today.pickedChests.Copy(), STAR_CHESTS};
}

/// Unfinished missions make way for others, as far as the table has any. The rest stays, so none is paid twice.
RefreshDayMissionRep::Data RefreshDay(Session& session, const RefreshDayMissionReq::Data&) {
  auto& [world, role] = session;
  DayMissions& today = role.State<DayMissions>();
  // Rows are looked up from 1 on: after two refreshes the third needs row 3, and without such a
  // row the day has no refresh left.
  const auto* cost = world.tables._configCurrencyCost.Get(today.refreshes + 1);
  if (!cost) throw Refusal(NoMissionRefreshLeft);

  const kxio::List<MissionData> former = TodaysMissions(session);
  kxio::List<int32_t> before, listed;
  for (const MissionData& mission : former) before.Add(mission.id);
  auto others = DayPool(world);
  std::erase_if(others, [&](const Mission* row) { return before.Contains(row->id); });
  // Without the turn each refresh would start from the same end of the pool. With 5 others and 7
  // refreshes done it starts at index 2; the test before it prevents a remainder by zero.
  if (!others.empty()) std::ranges::rotate(others, others.begin() + today.refreshes % std::ssize(others));
  auto next = others.begin();
  // With two unfinished missions and only one other left, the first gives way and the second
  // stays.
  for (const MissionData& mission : former)
    listed.Add(mission.state == MISSION_UNFINISHED && next != others.end() ? (*next++)->id : mission.id);
  // Checked before paying, so a refresh that would change nothing costs nothing.
  if (next == others.begin()) throw Refusal(NoOtherMissions);

  Spend(world, role, CrystalsOrDiamonds(role, cost->lobbyMissionRe));
  today.listed = listed;
  ++today.refreshes;
  Count(world, role, Deed::RefreshMission);
  return {Success, TodaysMissions(session)};
}

bool HasChestToOpen(const DayMissions& today) {
  return std::ranges::any_of(StarChests(STAR_CHESTS), [&](const StarChest& chest) {
    return today.stars >= chest.stars && !today.pickedChests.Contains(chest.chestId);
  });
}

PickChestRep::Data PickChest(Session& session, const PickChestReq::Data& ask) {
  DayMissions& today = session.role.State<DayMissions>();
  const std::vector<StarChest> chests = StarChests(STAR_CHESTS);
  const auto chest = std::ranges::find(chests, ask.chestId, &StarChest::chestId);
  // An unknown chest gets the same refusal as too few stars. Opening doesn't use up stars:
  // `pickedChests` alone keeps a chest from being granted again.
  if (chest == chests.end() || today.stars < chest->stars) throw Refusal(TooFewStars);
  if (today.pickedChests.Contains(ask.chestId)) throw Refusal(ChestPicked);
  Grant(session.world, session.role, {{ask.chestId, 1}});
  today.pickedChests.Add(ask.chestId);
  Count(session.world, session.role, Deed::GainMissionAwardCount);
  return {Success, ask.chestId};
}

// Both.

bool HasFinished(const kxio::List<MissionData>& missions) {
  // Submitted missions have a state of their own and don't count, so a red point goes out once the
  // rewards are taken.
  return std::ranges::count(missions, MISSION_FINISHED, &MissionData::state) > 0;
}

SubmitMissionRep::Data SubmitInLobby(Session& session, const SubmitMissionReq::Data& ask) {
  // Only what is open to him now can be submitted, so an id from the other list or one not handed
  // out today is refused.
  const kxio::List<MissionData> open = ask.isMain ? CurrentMainMission(session) : TodaysMissions(session);
  const MissionData* told = std::ranges::find(open, ask.missionId, &MissionData::id);
  if (told == open.end()) throw Refusal(NoSuchMission);
  if (told->state != MISSION_FINISHED)
    throw Refusal(told->state == MISSION_SUBMITTED ? MissionSubmitted : MissionUnfinished);
  const Mission& mission = *session.world.tables._configMission.Get(ask.missionId);
  PayInLobby(session, mission);
  if (ask.isMain) {
    session.role.State<MainMissions>().submitted.Add(mission.id);
  } else {
    session.role.State<DayMissions>().submitted.Add(mission.id);
    session.role.State<DayMissions>().stars += mission.starLevel;
  }
  // Worked out after the submission, so a main mission is followed here by the next one.
  return {Success, mission.id, ask.isMain, CurrentMainMission(session)};
}

const Feature lobbyMissions = {
    Saved<MainMissions>("mainMissions"),
    Saved<DayMissions>("dayMissions"),
    When(DayBegins, [](World&, Role& role) { role.State<DayMissions>() = {}; }),
    RedPoint(RemindKey::Mission, [](Session& session) { return HasFinished(CurrentMainMission(session)); }),
    RedPoint(RemindKey::MissionReward,
             [](Session& session) {
               return HasFinished(TodaysMissions(session)) || HasChestToOpen(session.role.State<DayMissions>());
             }),
    On<SynMissionDataReq, SynMissionDataRep>([](Session& session, const SynMissionDataReq::Data&) {
      return SynMissionDataRep::Data{Success, CurrentMainMission(session)};
    }),
    On<SynDailyMissionDataReq, SynDailyMissionDataRep>(TellDay),
    On<SubmitMissionReq, SubmitMissionRep>(SubmitInLobby),
    On<RefreshDayMissionReq, RefreshDayMissionRep>(RefreshDay),
    On<PickChestReq, PickChestRep>(PickChest),
};

}  // namespace
}  // namespace server
