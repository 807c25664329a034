#pragma once

#include "config/table.hpp"

namespace kx::path {

/// A mission, of the lobby or of a battle.
struct Mission {
  int32_t id = 0;
  Text name;
  int32_t low = 0;
  int32_t top = 0;
  Text frontId = "0";                                   ///< the one before; empty: the first of the tutorial
  Text nextId = "0";                                    ///< the one after in the tutorial; empty: this is the last
  int32_t misType = 0;                                  ///< 1 main, 3 star, 2, 21 and 22 of a battle
  int32_t tOne = -1;                                    ///< kind of the first target; below 1: none
  int32_t tOnePOne = 0, tOnePTwo = 0;                   ///< its parameters
  int32_t tTwo = -1, tTwoPOne = 0, tTwoPTwo = 0;        ///< the second target
  int32_t tThree = -1, tThreePOne = 0, tThreePTwo = 0;  ///< the third target
  int32_t starLevel = 0;                                ///< stars
  int32_t ratio = 0;
  int32_t battleId = 0;
  int32_t isGoal = 0;  ///< tab of a battle mission: 1 main, 2 minor, 3 newcomers
  Text icon;           ///< texture of the mission icons
  int32_t sortId = 0;  ///< place in the list, and its number
  Text misDesc;
  /// Up to four goods and their counts.
  int32_t rewardId1 = 0, rewardNum1 = 0, rewardId2 = 0, rewardNum2 = 0, rewardId3 = 0, rewardNum3 = 0, rewardId4 = 0,
          rewardNum4 = 0;
  int32_t gifId = 0;
  int32_t needGuide = 0;  ///< 1: can show where on the map it is
  int32_t autoOpenNext = 0;
  int32_t startAnim = 0;     ///< camera trip at the start; below 0: none
  int32_t operateGuide = 0;  ///< guide played after it; below 1: none
  int32_t successAnim = 0;   ///< camera trip at the end; below 0: none
  int32_t failAnim = 0;
  int32_t npcPtcTime = 0;
  int32_t failFront = 0;
  Text failNext = "0";
  bool isTutorial = false;  ///< belongs to the tutorial battle
  int32_t useGuideId = 0;   ///< its tip, a `GuideConfig`
};
struct TMission : Table<Mission> {};

/// A chapter of missions. Only kept, not read.
struct MissionChapter {
  int32_t id = 0;
  Text name;
  Text icon;
  int32_t sortId = 0;
  int32_t type = 0;
  Text photoIcon;
  Text desc;
};
struct TMissionChapter : Table<MissionChapter> {};

/// A tip that points at what a mission asks for.
struct GuideConfig {
  int32_t id = 0;
  int32_t type = 0;  ///< what it points at
  Text missiondesc = "0";
  int32_t value1 = 0, value2 = 0, value3 = 0;  ///< its parameters
};
struct TGuideConfig : Table<GuideConfig> {};

struct InputGuideKey {
  int32_t id = 0, setp = 0;
};

/// A step of a scripted guide.
struct InputGuide {
  int32_t id = 0;    ///< the guide
  int32_t setp = 0;  ///< the step
  uint8_t repeat = 0;
  Text type = "0";  ///< what it does, as a number
  Text param1 = "0";
  Text param2 = "0";

  InputGuideKey key() const { return {id, setp}; }
};
struct TInputGuide : Table<InputGuide> {};

/// An event that is open for some time.
struct ActivityInfo {
  static constexpr int32_t DAY_OF_FIRST_WEEK = 7, FIRST_WEEK = 8;  ///< types

  int32_t id = 0;
  Text bg;
  Text tabTitle;
  int32_t order = 0;                           ///< priority; where `type` is 7 also the day on which it opens
  int32_t tabType = 0;                         ///< the tab's badge
  Text limitTimeOpenTime, limitTimeCloseTime;  ///< date and time it is shown
  Text limitTimeStartTime, limitTimeEndTime;   ///< date and time its tasks count
  int32_t type = 0;                            ///< 7 and 8: the client works out the times; else they are those above
  Text title;
  Text timeTips;  ///< the time as a text for people
  Text info;
  Text pic;
  Text taskId;  ///< "task|task", in the order shown
  Text roleLevel = "0";
  Text battleId;
  Text battleScoreLevel;
  Text lobbyRoleLevel;
};
struct TActivityInfo : Table<ActivityInfo> {};

/// A task of an event.
struct ActivityTask {
  int32_t taskId = 0;
  int32_t order = 0;
  Text explain;
  Text conditionalStartTime;
  Text conditionalEndTime;
  int32_t tTaskLogicId = 0;          ///< kind of the target
  int32_t tValue1 = 0, tValue2 = 0;  ///< its parameters
  Text reward;                       ///< "goods,count|goods,count"
  Text battleId;
  int32_t singleOrMultiple = 0;
  int32_t exchangeNum = 0;

  int32_t key() const { return taskId; }
};
struct TActivityTask : Table<ActivityTask> {};

}  // namespace kx::path
