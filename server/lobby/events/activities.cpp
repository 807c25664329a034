// Activities: tasks that count a role's deeds for a while, and pay once. Some have dates; others go by the role's first
// seven days, of which the first is the one on which it was made.

#include "base/text.hpp"
#include "config/mission.hpp"
#include "config/mission_targets.hpp"
#include "server/lobby/deeds.hpp"
#include "server/lobby/events/events.hpp"
#include "server/lobby/goods.hpp"
#include "server/lobby/occasions.hpp"
#include "server/lobby/store/products.hpp"
#include "server/saved.hpp"

namespace server {

// A task without an entry here reads as count 0 and not paid.
struct ActivityProgress {
  struct Task {
    int32_t count = 0;
    bool isPaid = false;
  };
  kxio::Map<int32_t, kxio::Map<int32_t, Task>> tasks;  ///< by activity and task
};

namespace {

using namespace kx::lobby::protocol::role;
using kx::path::ActivityInfo;
using kx::path::ActivityTask;

constexpr int32_t UNFINISHED = 0, FINISHED = 1, PAID = 2;

/// Server time.
struct Period {
  int64_t begin = 0, end = 0;

  // The end is outside, so of two days that adjoin, midnight belongs to the later one alone.
  bool Holds(int64_t time) const { return begin <= time && time < end; }
};

/// From the role's first day to its last of these, counted from 1.
Period DaysOf(const World& world, const Role& role, int32_t first, int32_t last) {
  // The remainder is the time since the last midnight of the server's clock, so this is the
  // beginning of the day on which the role was made, at whatever hour that was.
  const int64_t midnight = role.registerTime - (role.registerTime - world.clock.StartOf(0)) % DAY;
  // The end is the midnight after the last day. For a role made on a Monday at 15:00, days 1 to 7
  // run from that Monday 0:00 to the next Monday 0:00.
  return {midnight + (first - 1) * DAY, midnight + last * DAY};
}

Period Dates(const World& world, const kxio::Text& begin, const kxio::Text& end) {
  return {TimeOfDate(world, begin), TimeOfDate(world, end)};
}

/// In which its tasks count.
Period WorkTime(const World& world, const Role& role, const ActivityInfo& activity) {
  // The activity's order is the number of its day: with order 3 it counts on the role's third day
  // and on no other.
  if (activity.type == activity.DAY_OF_FIRST_WEEK) return DaysOf(world, role, activity.order, activity.order);
  if (activity.type == activity.FIRST_WEEK) return DaysOf(world, role, 1, 7);
  return Dates(world, activity.limitTimeStartTime, activity.limitTimeEndTime);
}

/// In which its rewards are paid.
Period OpenTime(const World& world, const Role& role, const ActivityInfo& activity) {
  // Such a reward has to be fetched on the day of the work itself.
  if (activity.type == activity.DAY_OF_FIRST_WEEK) return WorkTime(world, role, activity);
  // One day longer than the work time, so what is finished late on the seventh day can still be
  // fetched on the eighth.
  if (activity.type == activity.FIRST_WEEK) return DaysOf(world, role, 1, 8);
  return Dates(world, activity.limitTimeOpenTime, activity.limitTimeCloseTime);
}

// The table holds the ids as one text, such as "12|15". An id without a row of its own is left
// out, so callers get no null pointers.
std::vector<const ActivityTask*> TasksOf(const World& world, const ActivityInfo& activity) {
  std::vector<const ActivityTask*> tasks;
  for (const int32_t id : base::ParseNumbers(activity.taskId.Stored(), "|")) {
    if (const auto* task = world.tables.GetConfig<kx::path::TActivityTask>().Get(id)) tasks.push_back(task);
  }
  return tasks;
}

// The state that clients see and the limit of the counting both come from here; they must agree,
// or a task could stop counting before it is finished.
int32_t GoalOf(const ActivityTask& task) {
  return kx::path::TargetCount(task.tTaskLogicId, task.tValue1, task.tValue2);
}

// Reads without creating entries, as the role is const here. PayTask judges by this same
// description, so a reward is paid for exactly the state that was shown.
ActivityData DescribeActivity(const World& world, const Role& role, const ActivityInfo& activity) {
  const auto* begun = role.State<ActivityProgress>().tasks.Find(activity.id);
  ActivityData data{.activityId = activity.id};
  for (const ActivityTask* task : TasksOf(world, activity)) {
    const auto* found = begun ? begun->Find(task->taskId) : nullptr;
    const auto done = found ? *found : ActivityProgress::Task();
    // Paid is asked first, because a paid task keeps its full count and would look finished again.
    // With a goal of 5, a count of 4 is unfinished and 5 is finished until it is paid.
    const int32_t state = done.isPaid ? PAID : done.count >= GoalOf(*task) ? FINISHED : UNFINISHED;
    data.taskMap.Set(task->taskId, {task->taskId, state, done.count});
  }
  return data;
}

/// Nothing that is over is listed: clients would show red points for rewards that can't be had.
template <class Reply, class Filter>
Reply ListActivities(const World& world, const Role& role, Filter isListed) {
  kxio::List<ActivityData> list;
  for (const ActivityInfo& activity : world.tables.GetConfig<kx::path::TActivityInfo>()) {
    // Only the end is looked at: an activity that hasn't opened yet is listed already, though
    // PayTask refuses its rewards until then.
    if (isListed(activity) && world.clock.Now() < OpenTime(world, role, activity).end)
      list.Add(DescribeActivity(world, role, activity));
  }
  const Period firstDay = DaysOf(world, role, 1, 1);
  return {list, firstDay.begin, firstDay.end};
}

bool HasRewardWaiting(const kxio::List<ActivityData>& activities) {
  return std::ranges::any_of(activities, [](const ActivityData& activity) {
    return std::ranges::any_of(activity.taskMap, [](const auto& task) { return task.second.state == FINISHED; });
  });
}

// Runs after each counted deed. It keeps counts of its own instead of reading the role's tallies,
// since those also hold what was done before the activity began.
void CountForTasks(World& world, Role& role, Deed deed, const DeedDetails& details) {
  for (const ActivityInfo& activity : world.tables.GetConfig<kx::path::TActivityInfo>()) {
    if (!WorkTime(world, role, activity).Holds(world.clock.Now())) continue;
    for (const ActivityTask* task : TasksOf(world, activity)) {
      // When the second value isn't 0, the first one names the subject, and deeds about others
      // don't count. When it is 0, the deed counts whatever it was about.
      const bool isOtherSubject = task->tValue2 != 0 && task->tValue1 != details.subject;
      if (static_cast<Deed>(task->tTaskLogicId) != deed || isOtherSubject) continue;
      // Kept by activity as well as by task, so a task that two activities share has a count in
      // each.
      int32_t& count = role.State<ActivityProgress>().tasks.GetOrAdd(activity.id).GetOrAdd(task->taskId).count;
      // The sum is made in 64 bits and cut to the goal before it is narrowed, so a huge amount
      // can't overflow the count. With a goal of 10, a count of 8 and an amount of 5 give 10.
      count = static_cast<int32_t>(std::min<int64_t>(count + details.amount, GoalOf(*task)));
    }
  }
}

// All refusals come before the goods are granted, so a refused request changes nothing.
LobbyRoleActivityRewardRep::Data PayTask(Session& session, const LobbyRoleActivityGetRewardReq::Data& ask) {
  auto& [world, role] = session;
  const ActivityInfo* activity = world.tables.GetConfig<kx::path::TActivityInfo>().Get(ask.activityId);
  if (!activity || !OpenTime(world, role, *activity).Holds(world.clock.Now())) throw Refusal(OfferIsOver);
  const ActivityData data = DescribeActivity(world, role, *activity);
  const TaskData* task = data.taskMap.Find(ask.taskId);
  // A task that doesn't belong to the activity isn't in its description either, and is refused
  // like an unfinished one.
  if (!task || task->state == UNFINISHED) throw Refusal(NotEarnedYet);
  if (task->state == PAID) throw Refusal(CollectedAlready);
  // The row is there without another check, because TasksOf lists a task only if the table has it.
  Grant(world, role, ParseGoods(world.tables.GetConfig<kx::path::TActivityTask>().Get(ask.taskId)->reward));
  role.State<ActivityProgress>().tasks.GetOrAdd(ask.activityId).GetOrAdd(ask.taskId).isPaid = true;
  // The description was made before the payment and still says finished, so the new state is given
  // outright; the count in it hasn't changed.
  return {ask.activityId, ask.taskId, PAID, task->progress};
}

// The red points look at the same lists as the replies, so each stands for a finished and unpaid
// task that the player can find on the page.
const Feature activities = {
    Saved<ActivityProgress>("activities"),
    When(DeedDone, CountForTasks),
    When(SigningIn,
         [](Session& session, LobbyLoginRep::Data& reply) {
           reply.sevenActivityEndTime = DaysOf(session.world, session.role, 1, 7).end;
         }),
    RedPoint(RemindKey::ActivityReward,
             [](Session& session) { return HasRewardWaiting(ActivitiesOf(session.world, session.role).activityList); }),
    RedPoint(
        RemindKey::SevenDayReward,
        [](Session& session) { return HasRewardWaiting(SevenDaysOf(session.world, session.role).sevenActivityList); }),
    On<LobbyRoleActivityListReq, LobbyRoleActivityListRep>([](Session& session, const LobbyRoleActivityListReq::Data&) {
      return ActivitiesOf(session.world, session.role);
    }),
    On<LobbyRoleSevenActivityListReq, LobbyRoleSevenActivityListRep>(
        [](Session& session, const LobbyRoleSevenActivityListReq::Data&) {
          return SevenDaysOf(session.world, session.role);
        }),
    On<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>(PayTask),
};

}  // namespace

// The two lists complement each other: activities for the whole first week come here with the
// dated ones, those for a single day of it go to the other list, and none is in both.
LobbyRoleActivityListRep::Data ActivitiesOf(const World& world, const Role& role) {
  return ListActivities<LobbyRoleActivityListRep::Data>(
      world, role, [](const ActivityInfo& activity) { return activity.type != activity.DAY_OF_FIRST_WEEK; });
}

LobbyRoleSevenActivityListRep::Data SevenDaysOf(const World& world, const Role& role) {
  return ListActivities<LobbyRoleSevenActivityListRep::Data>(
      world, role, [](const ActivityInfo& activity) { return activity.type == activity.DAY_OF_FIRST_WEEK; });
}

}  // namespace server
