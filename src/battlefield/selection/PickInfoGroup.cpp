/*
 * Turns the flat selection into the list the bar shows: one group for each pick with an id, then,
 * where combining is wanted and worthwhile, one for each pair of relation and weapon, sorted at
 * the end.
 */
#include "battlefield/selection/PickInfoGroup.hpp"

#include "battlefield/actors/Actor.hpp"

namespace kx {

namespace {

// All hostile relations share one rank, so enemies are ordered by weapon alone.
int RankOfRelation(DiplomacyType relation) {
  constexpr int LAST = 5;
  return IsHostile(relation) ? LAST : static_cast<int>(relation);
}

bool JudgeNeedAutoNotCombineArmy(const std::vector<PickInfoGroup>& singles) {
  // front() is read only inside the loop, so an empty list simply yields true.
  return std::ranges::all_of(singles, [&](const PickInfoGroup& single) {
    return IsFriendly(single.diplomacy) && single.Key() == singles.front().Key();
  });
}

std::vector<PickInfoGroup> Combined(const std::vector<PickInfoGroup>& singles) {
  std::vector<PickInfoGroup> groups;
  for (const PickInfoGroup& single : singles) {
    // Each incoming group holds one pick, so front() takes all of it.
    const auto group = std::ranges::find(groups, single.Key(), &PickInfoGroup::Key);
    group == groups.end() ? groups.push_back(single) : group->pis.push_back(single.pis.front());
  }
  return groups;
}

}  // namespace

std::vector<PickInfoGroup> PickInfoGroup::Of(const std::vector<PickInfo>& picks, bool combine) {
  std::vector<PickInfoGroup> groups;
  for (PickInfo pick : picks) {
    if (!pick._id) continue;
    pick._pickedInScene = false;  // who picks it from the list means no place on the map
    groups.push_back({pick.Relation(), pick._weaponType, {pick}});
  }
  if (combine && !JudgeNeedAutoNotCombineArmy(groups)) groups = Combined(groups);
  // Each kind keeps its place, in whatever order its troops have come into the selection.
  std::ranges::stable_sort(groups, {}, [](const PickInfoGroup& group) {
    return std::pair(RankOfRelation(group.diplomacy), group.weaponType);
  });
  return groups;
}

int64_t PickInfoGroup::GetPickGroupSum() {
  int64_t sum = 0;
  for (PickInfo& pick : pis) {
    // A troop whose actor can't be found counts with the number stored last.
    if (const auto actor = pick.FindActor()) pick._num = actor->Attr().curNum;
    sum += pick._num;
  }
  return sum;
}

}  // namespace kx
