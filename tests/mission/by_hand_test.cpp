/*
 * Plays a battle's goals from first to last as someone who knows nothing but what the guide shows.
 * BeginAt settles him in a given city, then GoOnUntil repeats GoOn, which does one thing a step:
 * it waits for answers, collects a reward, follows the hand, answers a window, picks a plot or
 * lets the server's time run. The test goes through the configured goals of the battlefield and
 * wants each to become the current one in that order.
 */
#include "battlefield/command/troops/PanelCapture.hpp"
#include "config/ConfigSets.hpp"
#include "config/mission.hpp"
#include "mission/BattleMissionManager.hpp"
#include "mission/PanelMissionFlag.hpp"
#include "mission/guide/PanelGuide.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "mission/guide/guide_paths.hpp"
#include "mission/trips/CameraTripManage.hpp"
#include "protocol/ls/quick.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "server/battle/map/settling.hpp"
#include "server/battle/rivals/staff.hpp"
#include "server/battle/work/queues.hpp"
#include "server/lobby/deeds.hpp"
#include "server/world.hpp"
#include "tests/app/newcomer.hpp"
#include "tests/mission/guided.hpp"

namespace kx {
namespace {

/// A battlefield, and the city in which the player begins.
using Beginning = std::pair<int32_t, std::string>;

/// A newcomer who does nothing but what the hand shows, and what the windows that it opens and his goals say. He asks
/// for the way whenever nothing is under way.
struct ByHandTest : GuidedTest, testing::WithParamInterface<Beginning> {
  Newcomer newcomer;

  // He is settled on the server between the lobby and the battle, so the client enters with his
  // city already chosen. The name has to be that of a site on this battlefield.
  bool BeginAt(const Beginning& beginning) {
    const auto& [battlefield, city] = beginning;
    if (!EnterLobby() || !WaitFor("Join a battle")) return false;
    OnRole([&](server::World& world, server::Role& role) {
      server::Battle& battle = world.BattleFor(role, battlefield);
      const auto& sites = battle.ground.Sites();
      const auto isThere = [&](const server::Site& site) { return site.name.Stored() == city; };
      EXPECT_TRUE(SettleAt(battle.Admit(role), *std::ranges::find_if(sites, isThere)));
    });
    return EnterBattle(battlefield);
  }

  static const ExtMission* Goal() { return BattleMissionManager::Instance()->CurGoalMission(); }
  static bool HasWon() { return Shows("Champion"); }

  bool IsAnythingUnderWay() {
    bool isUnderWay = CameraTripManage::IsAnyPlaying();
    OnServer([&](const server::Commander& player) {
      // Or-ed onto the first answer, so that a playing trip counts even when his units are all at
      // rest.
      isUnderWay |= std::ranges::any_of(player.battle.UnitsOf(player.id), [](const server::Unit* unit) {
        constexpr int32_t FORMING = ls::protocol::quick::QuickFunction::ArmyForm;
        return !unit->processes.IsEmpty() || !QueueOf(*unit, FORMING).IsEmpty() ||
               (unit->IsLandTroop() && !server::IsIdle(*unit));
      });
    });
    return isUnderWay;
  }
  // The server's clock jumps ahead at once, and the half second after it is for the client to take
  // in what came of that.
  void LetTimePass(int64_t milliseconds) {
    OnServer([=](server::Commander& player) { player.battle.world.Skip(milliseconds); });
    Pass(0.5f);
  }

  /// The mark on one where the chosen building may stand.
  static Ref<Object> FindPlot() {
    for (const auto& root : World::Current().Roots()) {
      for (const auto& child : root->Children()) {
        if (child->name == "buildSlot(Clone)" && child->IsActive()) return child;
      }
    }
    return nullptr;
  }

  // The base window serves two ends, so the goal decides: for TrainArmy a troop is formed there,
  // for other goals the troops inside are sent out. A window that fits no branch gets 0.3 seconds
  // and is looked at again in the next step.
  void AnswerWindow() {
    using namespace guide_paths;
    if (World::Current().First<PanelCapture>()) {
      ASSERT_TRUE(WaitFor("Distance"));
      Tap(&UIManager::TopPopup()->AllBelow<Button>().back()->GetObject());
    } else if (CONSTRUCTION.Find()) {
      Tap(Localization::Get("BUILDING_NAVAL_BASE"));
      Tap(Localization::Get("CONSTRUCT_PLACE"));
    } else if (BASE.Find() && server::Deed{Goal()->Proto().tOne} == server::Deed::TrainArmy) {
      ASSERT_TRUE(Wait([] { return bool(FORMING.Find()); }));  // comes up over the other
      Tap(Localization::Get("FORM_TROOP_FORM"));
      WaitForAnswers();
      // No tap of this branch closes a window, and while one is open GoOn would come back here.
      UIManager::RemovePopupPanel();
    } else if (BASE.Find()) {
      ASSERT_TRUE(Wait([] { return bool(FIRST_TROOP.Find()); }));
      Tap(Localization::Get("BTN_SELECT_ALL"));
      Tap(Localization::Get("TROOP_INFO_LIST_BTN_LAUNCH"));
    } else if (Shows(Localization::Get("GUIDE_SITUATION"))) {
      Tap(UIManager::TopPopup()->Find("panelSituationGuide(Clone)"));
    } else if (Shows(Localization::Get("MISSION_TURN_BACK"))) {
      // The guide may lead him into a hopeless fight only while the goal is to gather points,
      // which time brings as well.
      EXPECT_EQ(server::Deed{Goal()->Proto().tOne}, server::Deed::BattleScore) << "he is too weak for " << Goal()->Id();
      Tap(Localization::Get("MISSION_TURN_BACK"));
      LetTimePass(60'000);  // which brings points, too
    } else {
      Pass(0.3f);
    }
  }

  /// One thing at a time.
  void GoOn() {
    // The order matters: what covers the screen or awaits an answer comes first, and time is
    // skipped only when nothing is left to tap.
    if (UIManager::IsWaiting()) return WaitForAnswers();
    if (BattleMissionManager::IsPopMissionComplete) return Tap("Collect");
    if (HandPixels()) {
      // The hand may vanish while it is waited for. Then the step ends without a tap, and the next
      // one looks afresh.
      if (!WaitForHand([] { return !HandPixels(); }) || !HandPixels()) return;
      Tap(*HandPixels());
      return Pass(0.35f);  // or the next tap would make it a double one
    }
    if (UIManager::Popuping()) return AnswerWindow();
    if (const auto plot = FindPlot()) {
      Tap(PixelsOf(plot->WorldPosition()));
      return Pass(0.5f);
    }
    // The guide is at work but shows no hand yet, so the client gets a moment and the server's
    // clock stays as it is.
    if (PanelMissionGuide::IsPointing() || PanelGuide::IsLeading()) return Pass(0.3f);
    if (IsAnythingUnderWay()) return LetTimePass(5000);
    const auto tip = PanelMissionFlag::Instance()->GetObject().Find("offset/Tip");
    if (tip && CanTap(tip)) Tap(PixelsOf(*tip));
    LetTimePass(1000);
  }
  // The limit turns a guide that leads nowhere into a failure instead of an endless run. The last
  // check makes a goal count that was reached in the very last step.
  bool GoOnUntil(const std::function<bool()>& isReached) {
    constexpr int MOST_STEPS = 3000;
    for (int step = 0; step < MOST_STEPS && !isReached() && !HasFailure(); ++step) GoOn();
    return isReached();
  }
};

TEST_P(ByHandTest, TheHandLeadsANewcomerThroughAllGoals) {
  constexpr int32_t GOAL = 1;  // a value of `isGoal`
  ASSERT_TRUE(BeginAt(GetParam()));
  for (const path::Mission& mission : ResourceLoader::ConfigSets()._configMission) {
    if (mission.battleId != GetParam().first || mission.isGoal != GOAL) continue;
    // Waits for this very id, so a goal that is left out or comes out of turn uses up the steps
    // and fails under its name.
    ASSERT_TRUE(GoOnUntil([&] { return Goal() && Goal()->Id() == mission.id; })) << mission.name.Get();
  }
  EXPECT_TRUE(GoOnUntil([] { return !Goal() || HasWon(); })) << "the last one";
  OnServer([](const server::Commander& player) {
    EXPECT_TRUE(std::ranges::any_of(player.battle.UnitsOf(player.id), &server::Unit::IsLandTroop))
        << "none were sent where they couldn't win";
  });
}

INSTANTIATE_TEST_SUITE_P(BothShoresAndThePlain, ByHandTest,
                         testing::Values(Beginning{BattleTest::GANNET_STRAIT, "##MAP_GANNET_STRAIT_HASKHOLM"},
                                         Beginning{BattleTest::GANNET_STRAIT, "##MAP_GANNET_STRAIT_PELLWICK"},
                                         Beginning{BattleTest::SORREL_PLAIN, "##MAP_SORREL_PLAIN_KARHOLD"}));

}  // namespace
}  // namespace kx
