// The rules of activities, announcements and gift bags, without a server.

#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "config/store.hpp"
#include "events/SeenMarks.hpp"
#include "events/activities/panelDeadlineMission.hpp"
#include "events/announcements/PanelEventsAnnouncement.hpp"
#include "resources/ResourceLoader.hpp"
#include "tests/events/events.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::role::ActivityData;
using lobby::protocol::role::LobbyRoleActivityListRep;
using lobby::protocol::role::LobbyRoleActivityRewardRep;

// Runs these rules against the client's tables with a clock that the test sets. Times are in
// milliseconds: START lies five seconds after a multiple of DAY, and FIRST_MIDNIGHT is the next
// multiple, so the first day is five seconds short of 24 hours.
struct ActivitiesTest : WithEvents<PanelTest> {
  static constexpr int64_t DAY = 86'400'000, START = 20'000 * DAY + 5000, FIRST_MIDNIGHT = 20'001 * DAY;
  static constexpr int32_t SPRING = 1, FIRST_WEEK = 2, DAY_1 = 11, DAY_3 = 13;

  ActivitiesTest() {
    LoadTables();
    // The clock is put one second after START, so a test that sets no time of its own runs within
    // the first day.
    GameLobbyManager::ServerTimeOffsetHours = 8;
    GameLobbyManager::SetServerTime(START + 1000);
    DeadlineMissionManager::Instance();
  }
  // Pairs the data with the same two times that the tests below send in LobbyRoleActivityListRep.
  static DeadlineActiveInfo Make(const ActivityData& data) { return {data, {START, FIRST_MIDNIGHT}}; }
};

TEST_F(ActivitiesTest, HaveTheirTimes) {
  // Day 1 ends at FIRST_MIDNIGHT, so day 3 runs from one DAY after it to two. The first week
  // counts until 6 * DAY after it and stays active one DAY longer, which leaves time to collect.
  // An id without a row, 999, has started but neither counts nor is active.
  const struct {
    int32_t activity;
    int64_t now;
    bool hasStarted, isCounting, isActive;
  } cases[] = {
      {DAY_1, START - 500, false, false, false},
      {DAY_1, START + 500, true, true, true},
      {DAY_3, FIRST_MIDNIGHT + DAY - 500, false, false, false},
      {DAY_3, FIRST_MIDNIGHT + 2 * DAY - 500, true, true, true},
      {DAY_3, FIRST_MIDNIGHT + 2 * DAY, true, false, false},
      {FIRST_WEEK, FIRST_MIDNIGHT + 6 * DAY - 500, true, true, true},
      {FIRST_WEEK, FIRST_MIDNIGHT + 6 * DAY, true, false, true},
      {FIRST_WEEK, FIRST_MIDNIGHT + 7 * DAY, true, false, false},
      {999, START, true, false, false},
  };
  for (const auto& [id, now, hasStarted, isCounting, isActive] : cases) {
    GameLobbyManager::SetServerTime(now);
    const auto activity = Make({id});
    // Comparing the three answers as one tuple shows them together when a case fails, with the
    // time given relative to FIRST_MIDNIGHT.
    EXPECT_EQ(std::tuple(activity.GetMissionIsStart(), activity.GetIsInMissionTime(), activity.GetIsActive()),
              std::tuple(hasStarted, isCounting, isActive))
        << id << " at " << now - FIRST_MIDNIGHT;
  }
  EXPECT_TRUE(Make({SPRING}).GetIsForeverMission());
  EXPECT_FALSE(Make({FIRST_WEEK}).GetIsForeverMission());
}

TEST_F(ActivitiesTest, ListTasksByStateAndThenAsTheirRowDoes) {
  // The second number of a task is its state, and it sorts first: 1 (to be claimed) leads, 0
  // follows, 2 comes last. Within state 0 the rows put 1003 before 1002, and task 7 ends that
  // group with no progress text.
  const auto activity =
      Make({SPRING, 0, {{7, {7}}, {1001, {1001, 2}}, {1002, {1002}}, {1003, {1003}}, {1006, {1006, 1}}}});
  std::vector<int32_t> order;
  for (const auto& task : activity.tasks) order.push_back(task._taskId);
  EXPECT_THAT(order, testing::ElementsAre(1006, 1003, 1002, 7, 1001));
  EXPECT_EQ(activity.tasks[3].GetProgress(), "");
}

TEST_F(ActivitiesTest, ThePageGoesOnToItsNextPhaseAndShowsNoRewardThatWasNotPaid) {
  // 2500 ms are left until the tasks stop counting, and the countdown drops the fraction: "2s".
  GameLobbyManager::SetServerTime(FIRST_MIDNIGHT + 6 * DAY - 2500);
  Hear<LobbyRoleActivityListRep>({{{FIRST_WEEK, 0, {{1005, {1005, 1, 50}}, {1007, {1007}}}}}, START, FIRST_MIDNIGHT});
  OpenPopup("panelDeadlineMission")
      ->Get<panelDeadlineMission>()
      ->SetData(DeadlineMissionManager::GetActiveInfoById(FIRST_WEEK), true);
  EXPECT_TRUE(Shows(Text("Act_info_time2") + "2s") && Shows("Under way") && Shows("Claim"));
  GameLobbyManager::SetServerTime(FIRST_MIDNIGHT + 6 * DAY + 500);
  Pass(3.2f);
  // The unfinished task 1007 has become "Missed", while 1005 can still be claimed during the extra
  // day.
  EXPECT_TRUE(Shows("Missed") && Shows("Claim"));

  // The reply answers with state 0 and progress 49 instead of a payment. The page must take over
  // those values, open no goods window and clear the red flag.
  Hear<LobbyRoleActivityRewardRep>({FIRST_WEEK, 1005, 0, 49});
  EXPECT_TRUE(Shows("Spend diamonds  (49/50)"));
  EXPECT_FALSE(Shows("Claim") || World::Current().First<PanelGoodsResultShow>());
  EXPECT_FALSE(DeadlineMissionManager::lobbyActiveCanGetReward);
}

TEST_F(ActivitiesTest, ARewardThatWasNotCollectedInTimeIsNoLongerOffered) {
  GameLobbyManager::SetServerTime(FIRST_MIDNIGHT + 7 * DAY - 1500);
  Hear<LobbyRoleActivityListRep>({{{FIRST_WEEK, 0, {{1005, {1005, 1, 50}}}}}, START, FIRST_MIDNIGHT});
  OpenPopup("panelDeadlineMission")
      ->Get<panelDeadlineMission>()
      ->SetData(DeadlineMissionManager::GetActiveInfoById(FIRST_WEEK), true);
  EXPECT_TRUE(Shows("Claim"));
  // Half a second past the extra day even a finished task turns from "Claim" to "Missed", though
  // the lobby has sent nothing new.
  GameLobbyManager::SetServerTime(FIRST_MIDNIGHT + 7 * DAY + 500);
  Pass(3.2f);
  EXPECT_TRUE(Shows("Missed"));
  EXPECT_FALSE(Shows("Claim"));
}

TEST_F(ActivitiesTest, ThePollOnlyRaisesRedPoints) {
  SeenMarks::SetLobbyGiftReaded(1);
  // The second poll says false for the same key, yet the flag stays up: a poll can raise it but
  // not lower it. Bag 1 was marked as read beforehand and is unread again once the poll names it.
  Hear<LobbySynPoolRep>({.remindMap = {{24, true}}, .giftIds = {999, 1}});
  Hear<LobbySynPoolRep>({.remindMap = {{24, false}}});
  EXPECT_TRUE(DeadlineMissionManager::lobbyActiveCanGetReward);
  EXPECT_FALSE(DeadlineMissionManager::sevenDayCanGet);
  EXPECT_FALSE(SeenMarks::GetAllLobbyGiftReaded() || SeenMarks::GetLobbyGiftReaded(1));
}

TEST_F(ActivitiesTest, ABagOfThreeHundredDaysShowsNoEnd) {
  auto& bag = *ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>().GetToEdit(1);
  const auto isForever = [&](int32_t status, const char* end) {
    bag.status = status;
    bag.limitTimeStartTime = "2023-01-01 00:00:00";
    bag.limitTimeEndTime = end;
    return LobbyGiftInfo(1, 0).IsForeverLibao();
  };
  // isForever writes into the shared row itself, so the copy has to be taken before its first call
  // and put back at the end.
  const path::LobbyGiftbag before = bag;
  // From 1 January to 28 October 2023 are exactly 300 days, which is enough; one second less is
  // not. Status 1 fails even with seven years, and so does an end of "0".
  EXPECT_TRUE(isForever(2, "2023-10-28 00:00:00"));
  EXPECT_FALSE(isForever(2, "2023-10-27 23:59:59") || isForever(1, "2030-01-01 00:00:00") || isForever(2, "0"));
  bag = before;
}

TEST(Announcements, HaveABadgeInTheirTitle) {
  using enum PanelEvents::TabSuperscript;
  // The caption is what stands before the first bar, and the number after it picks the badge: 1 is
  // Hot, 2 is DeadLine. A further field changes nothing, and a number out of range or a word gives
  // None.
  const std::tuple<const char*, const char*, PanelEvents::TabSuperscript> cases[] = {
      {"News", "News", None}, {"News|2|1", "News", DeadLine}, {"|1", "", Hot}, {"a|4", "a", None}, {"a|-1", "a", None},
      {"a|x", "a", None}};
  for (const auto& [title, caption, badge] : cases) {
    EXPECT_EQ(PanelEventsAnnouncement::GetTitle({.title = title}), caption);
    EXPECT_EQ(PanelEventsAnnouncement::GetSuperscript({.title = title}), badge) << title;
  }
}

TEST(Announcements, HaveOneLinkInTheirText) {
  const auto content = PanelEventsAnnouncement::ParseMailContent(R"(See <text="go" url="page"> now)");
  EXPECT_EQ(content.text, "See [0000ff]go[-] now");
  EXPECT_EQ(content.link, "page");
  // A link without its url, with a stray quote or without its end is left in the text as written,
  // and no link is reported.
  for (const char* text : {R"(<text="go">)", R"(<text="a" b="c"d">)", R"("> <text="go" url="page)", "plain"}) {
    EXPECT_EQ(PanelEventsAnnouncement::ParseMailContent(text).text, text);
    EXPECT_EQ(PanelEventsAnnouncement::ParseMailContent(text).link, "");
  }
}

}  // namespace
}  // namespace kx
