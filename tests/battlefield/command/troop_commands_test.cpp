/*
 * Plays through the orders for troops, ships and buildings as a player gives them, by taps on
 * commands and on the map, and checks both what the client shows and what the server's battle
 * makes of them. A test usually stages units, selects them, taps a command and a target, and then
 * waits for a text, a queued order or a change in the troops. Offsets count from the shared
 * origin, which many tests move to the ruin, ship or city they are about, so it has to be right
 * before anything is staged or tapped by offset. Wait gives the client time to follow the server,
 * while Skip also pushes the server's clock on, for marches and captures that would take too long.
 */
#include "battlefield/arrows/DynamicLeader.hpp"
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/troops/bases.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "battlefield/map/data/TerrainType.hpp"
#include "battlefield/map/frontiers/FrontierLoader.hpp"
#include "battlefield/overhead/ActorHeadSheet.hpp"
#include "battlefield/overhead/PanelActorHead.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "city/construction/building_texts.hpp"
#include "mission/guide/PanelMissionGuide.hpp"
#include "resources/Localization.hpp"
#include "server/battle/behaviours/behaviours.hpp"
#include "server/battle/economy/cities.hpp"
#include "server/battle/economy/stocks.hpp"
#include "server/battle/logs/notices.hpp"
#include "server/battle/supply/rations.hpp"
#include "server/battle/troops/carrying.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/battle/troops/orders.hpp"
#include "server/battle/work/processes.hpp"
#include "server/world.hpp"
#include "tech/casting/PanelPolicesBar.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/PanelErrMsgZone.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;

struct TroopCommandsTest : OrdersTest {
  /// Lets the server's time jump until it is so.
  bool Skip(const std::function<bool()>& condition, Caller caller = Caller::current()) {
    return Wait(
        [&] {
          // The jump comes before the check, so server time has moved on at least once even if the
          // condition held from the start. A test that must see the state before anything marches
          // on should use Wait.
          server->Visit([](server::World& world) { world.Skip(250); });
          return condition();
        },
        caller);
  }
  static std::vector<int32_t> OwnTroopSizes() {
    // The sizes come in the order in which the actors are listed, and the tests compare them with
    // ordered vectors such as {7, 3}. Ships count as well. A troop that has gone into a base or
    // aboard is expected to drop out, which is how the tests notice that it has entered.
    std::vector<int32_t> sizes;
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->IsTroop()) sizes.push_back(actor->Hp());
    }
    return sizes;
  }
  static bool IsAny(const server::Unit&) { return true; }
  /// No soldier gets there from the player's capital.
  static bool IsBeyondTheSea(const server::Unit& village) {
    server::Battle& battle = village.battle;
    const server::Unit& capital = *server::PlayerOf(battle.world).Capital();
    constexpr int32_t ON_FOOT = 1;
    // An empty way is the answer for "cannot be reached", so this asks for a real route on foot
    // and not just for water in between.
    return battle.ground.FindWay(capital.Place(), village.Place(), ON_FOOT).empty();
  }
  static bool IsFarByLand(const server::Unit& village) {
    constexpr float OUT_OF_VIEW = 1200;
    const Vector2D& place = village.Place();
    const Vec3 capital = Capital();
    // The server's places are flat and their y is the client's z. A village at (4000, 900) and a
    // capital at x 3000, z 1000 are about 1005 apart, which is not far enough. The distance is
    // checked first, so a way is searched only for villages more than 1200 off.
    return std::hypot(place.x - capital.x, place.y - capital.z) > OUT_OF_VIEW && !IsBeyondTheSea(village);
  }
  /// The nearest such village that isn't the player's, in ruins; the camera looks at it.
  Ref<Actor> RuinAVillage(bool (*isMeant)(const server::Unit&) = &IsAny) {
    MapObjId id;
    Vector2D place;
    // The server picks and beats the village, and only its id and place are carried out of the
    // visit; the client's actor is fetched afterwards. The filter has to let at least one foreign
    // village through.
    OnServer([&](server::Commander& player) {
      server::Unit* village = nullptr;
      const auto distance = [&](const server::Unit& unit) {
        return std::hypot(unit.Place().x - origin.x, unit.Place().y - origin.z);
      };
      // Distances count from origin as it was before the call. It is moved to the village only
      // after this visit, so whatever is staged or tapped by offset from then on lies around the
      // ruin.
      player.battle.ForEachUnit([&](server::Unit& unit) {
        if (unit.kind.id != Kind::VILLAGE || unit.OwnerId() == player.id || !isMeant(unit)) return;
        if (!village || distance(unit) < distance(*village)) village = &unit;
      });
      for (server::Unit* annex : server::AnnexesOf(*village)) server::Beat(*annex, nullptr);
      server::Beat(*village, nullptr);
      id = village->Id();
      place = village->Place();
    });
    origin = {place.x, 0, place.y};
    LookAt(origin, 0);
    // The client hears of the beating later than the server does it. Waiting until it takes the
    // village for capturable lets the caller go straight on to the flag.
    Wait([&] { return Actor::CanActorBeCaptured(ActorManager::Instance()->TryGetActor(id)); });
    return ActorManager::Instance()->TryGetActor(id);
  }
  bool IsVillageMine() const {
    // This goes by place and not by id: an own centre less than 1 away from origin counts. It
    // therefore answers for the ruin only as long as origin hasn't been moved since RuinAVillage.
    return std::ranges::any_of(ActorManager::Instance()->Actors(), [&](const auto& entry) {
      return entry.second->IsMy() && entry.second->IsCenterBuilding() && Distance(entry.second, {}) < 1;
    });
  }
  /// A way east from the village crosses the player's drawn borders an odd number of times.
  bool IsWithinMyBorder() const {
    bool isWithin = false;
    // The count runs on over the pieces of all courses, because the parity is right only for the
    // border as a whole. Starting afresh for each piece would give a wrong answer where the border
    // has several neighbours.
    for (const std::vector<Vec3>& course : FrontierLoader::Instance()->DrawnCourses(DiplomacyType::Owner)) {
      for (size_t i = 0; i + 1 < course.size(); ++i) {  // a border has several pieces where it has several neighbours
        const Vec3 a = course[i] - origin, b = course[i + 1] - origin;
        // The first test asks whether the edge passes from one side of the line z = 0 to the
        // other; it also keeps the division from meeting two equal z. The second asks whether it
        // does so east of the village. From a = (10, 5) to b = (30, -5), as x and z, the crossing
        // lies at 10 - 5 * 20 / -10 = 20, so it counts. A corner exactly on the line belongs to
        // the lower side and isn't counted twice when the border passes through it.
        if ((a.z > 0) != (b.z > 0) && a.x - a.z * (b.x - a.x) / (b.z - a.z) > 0) isWithin = !isWithin;
      }
    }
    return isWithin;
  }
  void TapCaptureFlag(const Ref<Actor>& ruin) {
    Ref<Object> flag;
    // The flag is looked up afresh at each poll, as it may appear or be switched on later than the
    // ruin itself. The last find stays in the variable and is tapped at its place on the screen,
    // so the ruin has to be in view.
    Wait([&] { return (flag = ruin->GetObject().FindDeep("zhanling")) && flag->IsActive(); });
    Tap(PixelsOf(flag->WorldPosition()));
  }
};

TEST_F(TroopCommandsTest, TheFlagOfARuinAsksForAnArmyWhichTakesIt) {
  const auto ruin = RuinAVillage();
  // Without this the later wait for the border would prove nothing, since it could have held from
  // the beginning.
  ASSERT_FALSE(IsWithinMyBorder());
  // Three units stand by but only two of them may be listed, since the Spitfire can't capture. The
  // Sherman is about 136 from the ruin and the riflemen about 73.
  const auto far = Stage({.kind = Kind::SHERMAN, .offset = {130, -40}}).front();
  Stage({.kind = Kind::RIFLEMEN, .offset = {-70, -20}});
  Stage({.kind = Kind::SPITFIRE, .offset = {-50, -50}});
  TapCaptureFlag(ruin);
  WaitFor("Who is to capture it?");
  // A function and not a stored list: the panel's buttons are collected again at each use while
  // the dialog is still filling. The wait below asks for the panel first, because this
  // dereferences it.
  const auto lines = [] { return World::Current().First<PanelScrollView>()->GetObject().AllBelow<Button>(); };
  ASSERT_TRUE(Wait([&] { return World::Current().First<PanelScrollView>() && lines().size() == 2; }))
      << "aircraft can't";
  Picture("command_capture");
  // The second line is the Sherman's, the farther of the two. Picking it shows that the player's
  // choice counts and not simply the nearest troop, which is why the order is looked for under its
  // id.
  Tap(&lines()[1]->GetObject());
  Tap("Capture");
  Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(far->Id()) != nullptr; });
  Skip([&] { return IsVillageMine(); });
  // The owner and the drawn border are two things that reach the client separately, so the border
  // gets a wait of its own after the village has changed hands.
  Wait([&] { return IsWithinMyBorder(); });
  Pass(1);
  EXPECT_THAT(ShownTexts(), Contains(testing::HasSubstr("is yours. Tap its ruins")));
  for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
    const auto flag = actor->GetObject().FindDeep("zhanling");
    EXPECT_FALSE(flag && flag->IsActive()) << "there is nothing left to capture";
  }
  LookAt(origin, 3);
  Picture("command_captured");
}

TEST_F(TroopCommandsTest, APolicyThatWaitsForItsPlaceTakesTheFlagOfARuin) {
  const auto ruin = RuinAVillage();
  const auto policies = World::Current().First<PanelPolicesBar>();
  Tap("Quick use");
  ASSERT_TRUE(Wait([&] { return policies->BShow(); }));
  Tap(policies->GetObject().Find("root/grid/3"));
  TapCaptureFlag(ruin);
  // The same tap opens the capture dialog in the test before. Here the chosen policy must receive
  // it: its circle is there and no window has opened.
  EXPECT_TRUE(policies->CircleObj());
  EXPECT_FALSE(UIManager::Popuping());
}

TEST_F(TroopCommandsTest, TheNearestOfTheSelectedCapturesWhatIsTapped) {
  const auto ruin = RuinAVillage();
  const auto far = Stage({.kind = Kind::SHERMAN, .offset = {130, -40}}).front();
  const auto near = Stage({.kind = Kind::SHERMAN, .offset = {-70, -20}}).front();
  const auto plane = Stage({.kind = Kind::SPITFIRE, .offset = {-50, 20}}).front();
  // An aircraft alone isn't even offered the command. Together with the tanks it must not spoil it
  // for them, nor be chosen, though at about 54 it is the nearest of the three; the tanks are
  // about 73 and 136 away.
  Select(std::vector{plane});
  EXPECT_THAT(Offered(), Not(Contains("Capture")));
  Select({plane, far, near});
  TapCommand("Capture");
  // This tap meets no ruin. The command must stay active and ask again, so that the next tap, on
  // the flag, still belongs to it.
  TapAt({100, 40});
  EXPECT_TRUE(Shows("Capture: which place?"));
  TapCaptureFlag(ruin);
  Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(near->Id()) != nullptr; });
  Picture("command_capture_group");
  // One captor is enough, so the tank farther off has to be left without an order.
  EXPECT_FALSE(ActorManager::Instance()->ExeQueueData().Find(far->Id()));

  // Behind another order, it gets its flag at the ruin.
  Select(far);
  Tap("Queue orders");
  for (const auto& [name, place] : {std::pair{"Move", Vec2{-130, 60}}, {"Capture", {0, -10}}}) {
    TapCommand(name);
    TapAt(place);
    Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(far->Id()) != nullptr; });
  }
  // The order under way isn't part of the count: the tank is moving, and the capture is the one
  // that waits.
  WaitFor("(1/3)");
  const auto flag = World::Current().FindShown("Markers/target_zhanling(Clone)");
  ASSERT_TRUE(flag);
  // The marker has to stand at the ruin and not where the first order leads, which is about 143
  // from origin.
  EXPECT_LT((flag->Position() - origin).Length(), 60);
}

TEST_F(TroopCommandsTest, AQueuedCaptureIsAnnouncedOnceItHasFoundRoomInTheQueue) {
  const auto ruin = RuinAVillage();
  const auto troops = Stage({.kind = Kind::RIFLEMEN, .troops = 2, .offset = {-90, -40}, .spacing = 40});
  // Gives both troops a fresh queue straight on the server. Halt comes first, so the legs don't
  // pile up on older orders. Each leg is a distance east of origin, not of the previous leg: -400,
  // -300 means two places 100 apart. PlanAhead turns each order into the planned form before it is
  // added.
  const auto march = [&](const std::vector<float>& legs) {
    OnServer([&](server::Commander& player) {
      for (const auto& troop : troops) {
        server::Unit& unit = *player.battle.Find(troop->Id());
        server::Halt(unit);
        for (const float east : legs) {
          const server::ExecuteListBean order{.eventType = ExecuteListBean::Move,
                                              .despos = {origin.x + east, origin.z}};
          server::AddPlannedOrder(unit, server::PlanAhead(unit, order, unit.Place()));
        }
      }
    });
  };
  const auto queueCapture = [&] {
    Select(troops);
    Tap("Queue orders");
    TapCommand("Capture");
    TapCaptureFlag(ruin);
  };
  // Four legs fill the queue: one is being marched and three wait, hence (3/3). Going to and fro
  // between two places keeps the troops busy while the capture is tried.
  march({-400, -300, -400, -300});
  Select(troops);
  WaitFor("(3/3)");
  // The capture finds no room now. The refusal must come without the line that promises that the
  // riflemen will do it, or the player would read two contrary answers.
  queueCapture();
  ASSERT_TRUE(WaitFor("No more orders fit into this queue. Wait until one is done."));
  EXPECT_THAT(ShownTexts(), Not(Contains(testing::HasSubstr("Riflemen will do it next"))));
  Pass(4);
  Tap("Done");
  // After "Done" the same command is no longer appended. It takes the place of the marches, so the
  // capture has to turn up as the first order of one of the two troops.
  TapCommand("Capture");
  TapCaptureFlag(ruin);
  ASSERT_TRUE(Wait([&] {
    return std::ranges::any_of(troops, [](const auto& troop) {
      const auto* queue = PickInfo::Of(*troop).QueuedOrders();
      return queue && queue->First().eventType == ExecuteListBean::Capture;
    });
  }));
  EXPECT_THAT(ShownTexts(), Not(Contains(testing::HasSubstr("Riflemen will do it next")))) << "it is their only one";
  Pass(1);  // or the next tap on the flag would make it a double tap
  // A single leg leaves (0/3), so there is room this time. The capture is queued behind the march,
  // and now the announcement has to appear.
  march({-400});
  Select(troops);
  WaitFor("(0/3)");
  queueCapture();
  EXPECT_TRUE(WaitFor("One troop is enough to capture " + ruin->InstName() + ". Riflemen will do it next."));
}

TEST_F(TroopCommandsTest, OrdersForTroopsOutOfViewAreShownAndConfirmedAsWell) {
  const auto troops = Stage({.kind = Kind::RIFLEMEN, .troops = 2, .offset = {0, -40}, .spacing = 40});
  // The ids and the starting place are copied while the actors are still there; once the camera
  // has left them, the client can't look them up any more.
  const std::vector<MapObjId> ids = {troops[0]->Id(), troops[1]->Id()};
  const Vec3 start = troops[0]->TransformPosLogic();
  Select(troops);
  // The village must be so far away that the troops leave the view, yet on the same land, or they
  // could be refused for want of a way.
  const auto ruin = RuinAVillage(&IsFarByLand);
  const std::string village = ruin->InstName();
  ASSERT_TRUE(Wait([&] {
    return std::ranges::none_of(ids, [](const MapObjId& id) { return !!ActorManager::Instance()->TryGetActor(id); });
  }));
  TapCommand("Move");
  TapAt({0, -10});
  ASSERT_TRUE(Wait([&] {
    return std::ranges::all_of(ids,
                               [](const MapObjId& id) { return ActorManager::Instance()->ExeQueueData().Find(id); });
  })) << "or the next order would come at once";
  Tap("Queue orders");
  TapCommand("Capture");
  TapCaptureFlag(ruin);
  EXPECT_TRUE(WaitFor("One troop is enough to capture " + village + ". Riflemen will do it next."));
  Pass(0.5f);
  Picture("command_out_of_view");
  // The arrow has to begin where the troops really stand, although they have no actors to ask.
  // Their place before the camera moved serves as the measure, with 60 to spare for what they have
  // marched since.
  EXPECT_LT((World::Current().FindShown("Queue Arrow")->Get<DynamicLeader>()->_path.front() - start).Length(), 60);
}

TEST_F(TroopCommandsTest, WhoStandsAcrossTheWaterLeavesTheCaptureToTheOthers) {
  constexpr int32_t ON_FOOT = 1;
  MapObjId ruin, captor;
  OnServer([&](server::Commander& player) {
    server::Battle& battle = player.battle;
    // Looks for ground on a circle around a centre where soldiers can stand and which is cut off
    // from the centre on foot, or joined to it, as isApart asks. It tries 32 directions, 0.2
    // apart; at radius 400 neighbours are about 80 from each other. The last match wins, and an
    // empty result means that the circle has none.
    const auto findGround = [&](const server::Unit& place, float radius, bool isApart) {
      std::optional<Vector2D> found;
      for (float angle = 0; angle < 2 * Pi; angle += 0.2f) {
        const Vector2D at{place.Place().x + radius * std::cos(angle), place.Place().y + radius * std::sin(angle)};
        const bool canStand = battle.ground.SpeedAt(at, ON_FOOT) > 0;
        if (canStand && battle.ground.AreApart(at, place.Place(), ON_FOOT) == isApart) found = at;
      }
      return found;
    };
    // Takes a foreign centre that has both kinds of ground. The troop across the water will stand
    // at 400 and the other at 460, so the one that can't get there is the nearer. Choosing by
    // distance alone would pick the wrong captor.
    battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.IsCentre() && unit.OwnerId() != player.id && findGround(unit, 400, true) && findGround(unit, 460, false))
        ruin = unit.Id();
    });
    server::Unit& place = *battle.Find(ruin);
    // The centre is beaten with the buildings that belong to its place, since it has to count as
    // capturable before the command is tried.
    for (server::Unit* building : server::BuildingsAt(place)) server::Beat(*building, nullptr);
    origin = {place.Place().x, 0, place.Place().y};
    server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = findGround(place, 400, true)});
    captor = server::Stage(player, {.kind = Kind::RIFLEMEN, .middle = findGround(place, 460, false)}).front()->Id();
  });
  LookAt(origin, 2);
  // Actors are looked up by id at each use, as the units were staged on the server and reach the
  // client only later.
  const auto find = [](const MapObjId& id) { return ActorManager::Instance()->TryGetActor(id); };
  ASSERT_TRUE(Wait([&] { return find(captor) && Actor::CanActorBeCaptured(find(ruin)); }));
  Pass(1);
  Tap("Select troops");
  ASSERT_TRUE(Wait([] { return SelectedIds().size() == 2; }));
  Pass(0.6f);
  TapCommand("Capture");
  TapAt({0, 0});
  EXPECT_TRUE(Wait([&] { return PickInfo::Of(*find(captor)).QueuedOrders() != nullptr; }));

  // The selection is emptied so that the next one is made by the button alone. The captor has an
  // order by now and must be left out; only the troop across the water may be picked.
  Selector::Instance()->ClearSelection();
  ASSERT_TRUE(Wait([] { return CanTap("Select troops"); }));
  Tap("Select troops");
  EXPECT_TRUE(Wait([&] { return SelectedIds().size() == 1 && SelectedIds().front() != captor; }))
      << "the next order to all doesn't call the capture off";
}

TEST_F(TroopCommandsTest, WhoHasARuinCapturedIsntToldThatHeCould) {
  const auto ruin = RuinAVillage();
  const auto tell = [&] {
    OnServer([&](server::Commander& player) {
      // The message carries the ruin's place, which is what ties it to the capture ordered below.
      Notify(&player, server::PushMsgType::ArmyUnderAttack, "Capture it.", ruin->ServerPosLogic());
    });
  };
  // Two equal messages are sent so that one is still waiting when the capture is ordered. Taking
  // away just the visible one wouldn't do: the other would come up within the pause of 3 at the
  // end.
  tell();
  tell();
  ASSERT_TRUE(WaitLong([] { return Shows("Capture it."); }));
  Select(Stage({.kind = Kind::SHERMAN, .offset = {-70, -20}}));
  TapCommand("Capture");
  TapCaptureFlag(ruin);
  Pass(1);
  EXPECT_FALSE(Shows("Capture it."));
  Pass(3);
  EXPECT_FALSE(Shows("Capture it.")) << "the second one waited behind the first";
}

TEST_F(TroopCommandsTest, FromAfarARuinIsCapturedByItsIconAlsoUnderTheTroopsThatStandThere) {
  RuinAVillage();
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {45, 0}}).front();
  LookAt(origin, 2);
  // The tap is meant for the state in which the tank is drawn piled up at the place, so this has
  // to be reached before the command begins.
  Wait([&] { return tank->PileUp(); });
  Pass(1);
  Select(std::vector{tank});
  TapCommand("Capture");
  // The tap goes to the tank that is itself selected, yet it has to be understood as meant for the
  // ruin beneath it.
  TapOn(tank);
  EXPECT_TRUE(Wait([&] { return ActorManager::Instance()->ExeQueueData().Find(tank->Id()) != nullptr; }));
}

TEST_F(TroopCommandsTest, TheCaptureDialogExplainsWhyNotAndGoesWithItsRuin) {
  const auto ruin = RuinAVillage();
  Stage({.kind = Kind::SPITFIRE, .offset = {-70, -20}});
  TapCaptureFlag(ruin);
  WaitFor("Nobody to capture it");
  // The camera is about to leave the ruin and come back. The id outlives that, while the actor
  // held so far may not be the one that is there afterwards.
  const MapObjId id = ruin->Id();
  Tap("Form troops");
  const auto guide = World::Current().First<PanelMissionGuide>();
  ASSERT_TRUE(guide);
  guide->GetObject().Destroy();
  LookAt(origin, 0);  // it has taken the camera home
  Wait([] { return !UIManager::Popuping(); });

  Stage({.kind = Kind::SHERMAN, .offset = {70, -20}});
  // The ruin must be loaded again and no actor still on its way before the map is tapped, or the
  // tap could find nothing there.
  Wait([&] { return ActorManager::Instance()->PendingCount() == 0 && ActorManager::Instance()->TryGetActor(id); });
  TapAt({0, -10});
  TapCommand("Capture");
  WaitFor("Distance");
  // The dialog is open when the village becomes the player's own. There is nothing left to capture
  // then, so it must close without a tap.
  OnServer([&](server::Commander& player) { server::HandOver(*player.battle.Find(id), player.id); });
  Wait([] { return !UIManager::Popuping(); });
}

TEST_F(TroopCommandsTest, WhatStillStandsIsToldInOneBox) {
  MapObjId id;
  OnServer([&](server::Commander& player) {
    player.battle.ForEachUnit([&](server::Unit& unit) {
      // Each match overwrites the one before, so the last foreign village is used, and origin goes
      // with it. Nothing is beaten here: the village has to be still standing.
      if (unit.kind.id == Kind::VILLAGE && unit.OwnerId() != player.id)
        id = unit.Id(), origin = {unit.Place().x, 0, unit.Place().y};
    });
  });
  LookAt(origin, 0);
  ASSERT_TRUE(Wait([&] { return static_cast<bool>(ActorManager::Instance()->TryGetActor(id)); }));
  Select(std::vector{ActorManager::Instance()->TryGetActor(id)});
  TapCommand("Capture");
  ASSERT_TRUE(WaitFor("Still defended"));
  Picture("command_capture_defended");
  // One tap has to be enough to get rid of the answer; a second window behind it would keep the
  // next wait from ending.
  Tap("OK");
  EXPECT_TRUE(Wait([] { return !UIManager::Popuping(); }));
}

TEST_F(TroopCommandsTest, WhoSelectsTroopsWhereThereAreNoneReadsThat) {
  Stage({.kind = Kind::RIFLEMEN});
  // Moves 1500 towards the side with more room: from x 1800 to 3300, from 2500 to 1000. The
  // riflemen staged before are then out of view, so the answer is about the place shown and not
  // about a player without troops.
  LookAt(origin + Vec3{origin.x < 2000 ? 1500.0f : -1500.0f, 0, 0}, 0);
  Tap("Select troops");
  EXPECT_TRUE(WaitFor(Localization::Get("HUD_SELECT_NOBODY")));
  EXPECT_THAT(SelectedIds(), testing::IsEmpty());
}

TEST_F(TroopCommandsTest, SuppliesAreConfirmedOnceTheyAreHandedOut) {
  LookAt(origin = Capital(), 0);
  const MapObjId tank = Stage({.kind = Kind::SHERMAN, .offset = {60, -40}}).front()->Id();
  // Runs the dialog from the command to the last button. "0/1" is awaited first, as it shows that
  // the one troop is listed and not yet chosen; "Select all" would otherwise come too early.
  const auto handOut = [&] {
    TapCommand("Supply");
    Wait([] { return Shows("0/1"); });
    for (const char* button : {"Select all", "Resupply", "Hand out"}) Tap(button);
  };
  TapAt({});
  handOut();
  EXPECT_TRUE(WaitFor("No troop there needs supplies."));
  EXPECT_FALSE(Shows("The troops have been supplied."));
  // The tank was staged with nothing lacking, so the first round had to be refused. With its food
  // down to 1 the same taps now have something to hand out.
  OnServer([&](server::Commander& player) { server::SetRation(*player.battle.Find(tank), Good::FOOD, 1); });
  handOut();
  EXPECT_TRUE(WaitFor("The troops have been supplied."));
}

TEST_F(TroopCommandsTest, CollectNamesTheWorksThatWaitToBeRebuilt) {
  const auto district = Stage({.kind = Kind::RESOURCE_DISTRICT}).front();
  // The works get the district's instance as their home. That makes them its own, so its "Collect"
  // has to speak of them.
  const auto place = [&](server::Commander& player, int32_t kind, float east) {
    return player.battle.Place(
        {.owner = player.id, .kind = kind, .place = {origin.x + east, origin.z}, .home = district->Id().instance});
  };
  // These point at units of the battle and are used again in later visits. They are touched only
  // inside OnServer, and the units have to stay in the battle until the test ends.
  server::Unit *steel = nullptr, *oil = nullptr;
  const auto answer = [&](const std::function<void()>& change) {
    OnServer([&](server::Commander&) { change(); });
    Pass(6);  // the last answers have gone, too
    Select(std::vector{district});
    TapCommand("Collect");
    // Puts the lines on the screen into one string, so that a single comparison covers both what
    // is told and what isn't. Ruined steelworks alone give "Steelworks; nothing", because the
    // other well-known line appears as well; both ruins together give "Steelworks, Oil field; ".
    const auto told = [] {
      std::string texts;
      for (const char* works : {"Steelworks", "Steelworks, Oil field"}) {
        if (Shows(Format(Localization::Get("COLLECT_RUINS"), works))) texts += works + std::string("; ");
      }
      return texts + (Shows(Localization::Get("COLLECT_NOTHING")) ? "nothing" : "");
    };
    Wait([&] { return !told().empty(); });
    return told();
  };
  OnServer([&](server::Commander& player) {
    steel = place(player, Kind::STEELWORKS, 60);
    oil = place(player, Kind::OIL_WELL, -60);
  });
  EXPECT_EQ(answer([&] { server::Beat(*steel, nullptr); }), "Steelworks; nothing");
  EXPECT_EQ(answer([&] { server::Beat(*oil, nullptr); }), "Steelworks, Oil field; ");
  // Works that are already being restored no longer wait for it, so neither may be named, though
  // both have been beaten.
  EXPECT_EQ(answer([&] {
              for (server::Unit* works : {steel, oil})
                StartProcess(*works, {.kind = MapObjState::Pacifying, .duration = server::MINUTE});
            }),
            "nothing");
}

TEST_F(TroopCommandsTest, SplittingAndCombiningKeepTheSoldiers) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .size = 10}).front();
  Select(tank);
  TapCommand("Split");
  WaitFor("Split the troop");
  Tap(UIManager::TopPopup()->FindDeep("btnSub"));
  Tap(UIManager::TopPopup()->FindDeep("btnSub"));
  Picture("command_split");
  Tap(UIManager::TopPopup()->FindDeep("btnSeparate"));
  // The two taps on btnSub lead to 7 and 3 out of 10. Together they must still make up the whole.
  Skip([] { return OwnTroopSizes() == std::vector{7, 3}; });
  EXPECT_THAT(Offered(), Contains("Split")) << "once more";

  const auto other = Stage({.kind = Kind::RIFLEMEN, .size = 1, .offset = {-60, 0}}).front();
  TapCommand("Combine");
  TapOn(other);
  // The riflemen are another kind and the second tap is on the tank itself. Both have to leave the
  // command waiting for a proper target.
  TapAt({-4, 0});
  EXPECT_TRUE(Shows("Combine: into which troop?")) << "neither another kind nor the troop itself";
  EXPECT_TRUE(Shows(Localization::Get("COMBINE_MISSED")));
  const auto heads = World::Current().First<ActorHeadSheet>()->ShownHeads();
  // The part that was split off has no id here yet, so it is found by its head on the screen: the
  // one farthest to the right, away from the riflemen at -60 and the selected tank.
  const auto rest = std::ranges::max_element(heads, {}, [](auto& head) { return PixelsOf(head->Anchor()).x; });
  TapOn((*rest)->actor());
  EXPECT_TRUE(WaitFor("The troops go to join up, as far as there is room. That takes as long as their way."));
  // The tank has its 10 back, and the 1 is the rifleman, who took no part. He is also the one too
  // small to be split next.
  Skip([] { return OwnTroopSizes() == std::vector{10, 1}; });

  Select(other);
  TapCommand("Split");
  WaitFor("This troop is too small to be split.");
  TapCommand("Disband");
  Tap("OK");
  Skip([] { return OwnTroopSizes() == std::vector{10}; });
}

TEST_F(TroopCommandsTest, TroopsEnterABaseByItsButtonAndFromAfarByItsCity) {
  origin = Capital();
  LookAt(origin, 0);
  // Layer 0 shows the base itself and layer 2 just its city; the marks have to lead into it from
  // both. Each round ends with no own troop outside, so the second begins as the first did.
  for (const int32_t layer : {0, 2}) {
    const auto troop = Stage({.kind = Kind::RIFLEMEN, .offset = {-100, -40}}).front();
    LookAt(origin, layer);
    Select(std::vector{troop});
    TapCommand("Enter");
    WaitFor("Tap a marked base or a transport ship.");
    Picture("command_enter" + std::to_string(layer));
    const auto icons = UIManager::Instance()->_anchorCenter->Find("panelTroopEnterIcons(Clone)");
    ASSERT_EQ(icons->AllBelow<Button>().size(), 1u);
    Tap(&icons->Below<Button>()->GetObject());
    // The reference turns empty when the panel is destroyed, and that has to happen with the tap.
    EXPECT_FALSE(icons);
    Skip([] { return OwnTroopSizes().empty(); });
  }
}

TEST_F(TroopCommandsTest, WhoSendsBatteredTroopsHomeReadsWhetherTheBaseFillsThemUp) {
  origin = Capital();
  LookAt(origin, 0);
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .offset = {-100, -40}}).front();
  // Sets up one case, opens the command and tells whether the hint was shown. The values are
  // written straight into the server's units, followed by NoteChange. All annexes of the capital
  // get the level, so the base among them has it whichever it is.
  const auto isWarned = [&](int32_t wounded, int32_t baseLevel) {
    OnServer([&](server::Commander& player) {
      server::Unit& men = *player.battle.Find(troop->Id());
      men.seen.objAttr.woundedNum = wounded;
      men.NoteChange();
      for (server::Unit* annex : server::AnnexesOf(*player.Capital())) {
        annex->seen.level = baseLevel;
        annex->NoteChange();
      }
    });
    // Both values have to have reached the client before the command is opened. Otherwise the text
    // would still be about the case before.
    Wait([&] {
      const auto bases = GetMySideTroopBaseList();
      return troop->Attr().objAttr.woundedNum == wounded && !bases.empty() && bases[0]->InstLevel() == baseLevel;
    });
    Select(std::vector{troop});
    TapCommand("Enter");
    Pass(0.5f);
    const bool isTold = std::ranges::any_of(
        ShownTexts(), [](const std::string& text) { return text.ends_with("Bases fill troops up from level 2 on."); });
    if (isTold) Picture("command_enter_battered");
    // Leaves the command, so that the next case starts without one running.
    Tap("Cancel");
    return isTold;
  };
  // The hint needs both conditions: wounded men and a base below level 2. The next two cases drop
  // one of them each.
  EXPECT_TRUE(isWarned(5, 1));
  EXPECT_FALSE(isWarned(0, 1)) << "nobody is wounded";
  EXPECT_FALSE(isWarned(5, 2)) << "this base does it";
}

TEST_F(TroopCommandsTest, ATapFindsTheBaseAmongTheTroopsThatWaitThere) {
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .offset = {-60, 0}}).front();
  Stage({.kind = Kind::BARRACKS});
  // The tanks stand on the same spot as the barracks. The tap in the middle must pass them over,
  // and once the riflemen are inside just these 3 are left.
  Stage({.kind = Kind::SHERMAN, .size = 3});
  Select(std::vector{troop});
  TapCommand("Enter");
  TapAt({0, 0});
  Skip([] { return OwnTroopSizes() == std::vector{3}; });
}

TEST_F(TroopCommandsTest, WhoEntersAnAllysBaseCanBeCalledOut) {
  const auto base =
      Stage({.kind = Kind::BARRACKS, .side = server::Side::Friend}).front();  // by a pact, not of his alliance
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .offset = {-70, 0}}).front();
  Select(std::vector{troop});
  TapCommand("Enter");
  TapOn(base);
  // Either answer is accepted: the troop goes in, or a line says why not. What may not happen is
  // neither. The rest applies only to a troop that was let in.
  ASSERT_TRUE(Skip([&] { return OwnTroopSizes().empty() || PanelErrMsgZone::IsShowing(); }));
  if (!OwnTroopSizes().empty()) return;  // it wasn't let in
  Select(std::vector{base});
  Frame(3);
  EXPECT_THAT(Offered(), Contains("Troops")) << "there is no other way out";
}

TEST_F(TroopCommandsTest, AShipThatCantEnterAnotherIsToldSoAlsoInAQueue) {
  std::vector<MapObjId> ids;
  OnServer([&](server::Commander& player) {
    for (server::Unit* ship : server::Stage(player, {.kind = Kind::LANDING_SHIP,
                                                    .troops = 2,
                                                    .size = 5,
                                                    .middle = Vector2D{origin.x, origin.z},
                                                    .spacing = 60})) {
      // Keeps both ids in order and leaves origin at the second ship, the one that gets the
      // orders.
      ids.push_back(ship->Id());
      origin = {ship->Place().x, 0, ship->Place().y};
    }
    server::Unit& ship = *player.battle.Find(ids[1]);
    // The ship needs something to do already, so that "Enter" is put behind it and not carried out
    // at once.
    server::GiveOrder(ship, {.eventType = ExecuteListBean::Move, .despos = {origin.x + 60, origin.z}});
  });
  LookAt(origin, 0);
  const auto find = [&](int index) { return ActorManager::Instance()->TryGetActor(ids[index]); };
  ASSERT_TRUE(Wait([&] { return find(0) && find(1) && PickInfo::Of(*find(1)).QueuedOrders(); }));
  Select(std::vector{find(1)});
  Tap("Queue orders");
  TapCommand("Enter");
  TapOn(find(0));
  // The refusal may come with the tap or when the order is due. Server time therefore has to run
  // on, which is why this is a Skip.
  EXPECT_TRUE(Skip([] { return PanelErrMsgZone::IsShowing(); })) << "at the latest when its turn comes";
}

TEST_F(TroopCommandsTest, FromAfarAShipThatTakesNoTroopsSendsThemNowhereElse) {
  const auto troop = Stage({.kind = Kind::RIFLEMEN}).front();
  MapObjId id;
  OnServer([&](server::Commander& player) {
    const server::Unit& ship =
        *server::Stage(player, {.kind = Kind::ILLUSTRIOUS, .middle = Vector2D{origin.x, origin.z}}).front();
    id = ship.Id();
    // The barracks stand where the ship lies and would take the riflemen. From afar both share one
    // spot, so the tap on the ship must be refused and not turned into an order for the barracks.
    server::Stage(player, {.kind = Kind::BARRACKS, .middle = ship.Place()});
    origin = {ship.Place().x, 0, ship.Place().y};
  });
  Select(std::vector{troop});
  LookAt(origin, 2);
  const auto ship = [&] { return ActorManager::Instance()->TryGetActor(id); };
  ASSERT_TRUE(Wait([&] { return ship() && ship()->PileUp(); }));
  Pass(1);
  TapCommand("Enter");
  TapOn(ship());
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::CannotEnter)));
}

TEST_F(TroopCommandsTest, SpecialBehavioursBeginAndEnd) {
  struct Case {
    int32_t kind;
    const char *begin, *end;
    // Aimed behaviours wait for a tap on the map after the command; the others begin with the
    // command itself.
    bool isAimed;
    int32_t state = MapObjState::SpecialBehavior1;
  };
  const Case cases[] = {
      {Kind::FIELD_GUN, "Dig in", "Pack up", false},
      {Kind::SCOUT_CAR, "Scan", "Stop", false, MapObjState::SpecialBehavior2},
      {Kind::SHERMAN, "Assault", "End assault", true},
      {Kind::HALF_TRACK, "March", "End march", true},
      {Kind::BOFORS, "Guard the sky", "End guard", true},
      {Kind::LONG_TOM, "Cannonade", "Cease fire", true, MapObjState::SpecialBehavior2},
      {Kind::SPITFIRE, "Patrol", "End patrol", true},
      {Kind::MITCHELL, "Bomb", "End bombing", true, MapObjState::SpecialBehavior2},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.begin);
    const auto troop = Stage({.kind = each.kind, .offset = {-40, 0}}).front();
    Select(std::vector{troop});
    TapCommand(each.begin);
    if (each.isAimed) TapAt({40, 0});
    ASSERT_TRUE(Skip([&] { return troop->HasState(each.state); }));
    EXPECT_THAT(Offered(), IsSupersetOf({"Move", "Attack", "Stop", "Enter"})) << "also for those selected with it";
    TapCommand(each.end);
    // The command to begin is offered again only when the behaviour is over, so this checks the
    // end as the player sees it.
    ASSERT_TRUE(Skip([&] { return std::ranges::count(Offered(), each.begin) > 0; }));
    // Clears the units away, so that the next case finds none but its own at the same place.
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  }
}

TEST_F(TroopCommandsTest, WhateverABuildingOffersCanBeTriedAndLeft) {
  for (const int32_t kind : {Kind::VILLAGE, Kind::CITY, Kind::ARSENAL, Kind::BARRACKS, Kind::TRADE_OFFICE,
                             Kind::SUPPLY_DEPOT, Kind::ALLIANCE_CITY}) {
    const auto building = Stage({.kind = kind}).front();
    Select(std::vector{building});
    // The list is taken once, before the first command runs. The building is selected again for
    // each name, as the command before may have changed the selection.
    for (const std::string& name : Offered()) {
      SCOPED_TRACE(name);
      Select(std::vector{building});
      TapCommand(name);
      bool leadsSomewhere = name == "Collect" || name == "Reinforce";  // a line tells why not
      // The condition also acts: it notes that a window has opened and closes it with Escape, as
      // often as one comes up. It holds when no window is open, nothing is being waited for and no
      // command is running, so a command that can't be left makes it fail.
      ASSERT_TRUE(Wait([&] {
        leadsSomewhere |= UIManager::Popuping();
        if (UIManager::Popuping()) Key("Escape");
        return !UIManager::Popuping() && !UIManager::IsWaiting() && CommandManager::Instance()->RunningCommandId() == 0;
      }));
      EXPECT_TRUE(leadsSomewhere);
    }
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  }
}

TEST_F(TroopCommandsTest, WhatWasSelectedIsOrderedAboutAlsoAfterTheMapHasMoved) {
  const Vec3 far = origin + Vec3{origin.x < 2000 ? 1500.0f : -1500.0f, 0, 0};
  for (const auto& [kind, name] : {std::pair{Kind::CITY, "Build"},
                                   {Kind::CITY, "Supply"},
                                   {Kind::ARSENAL, "Make weapons"},
                                   {Kind::SUPPLY_DEPOT, "Make supplies"},
                                   {Kind::SHERMAN, "Split"}}) {
    SCOPED_TRACE(name);
    LookAt(origin, 0);
    const auto selected = Stage({.kind = kind}).front();
    const MapObjId id = selected->Id();
    // Both commands tried on a city get their steel here, before the camera leaves it.
    if (kind == Kind::CITY) OnServer([&](server::Commander& player) { Receive(player.Own(id), {{Good::STEEL, 500}}); });
    Select(std::vector{selected});
    Frame(2);
    LookAt(far, 0);
    // The actor has to be really gone. The command then has only what the selection remembers to
    // go by.
    Wait([&] { return !ActorManager::Instance()->TryGetActor(id); });
    TapCommand(name);
    ASSERT_TRUE(Wait([] { return UIManager::Popuping(); }));
    EXPECT_FALSE(PanelErrMsgZone::IsShowing());
    // For a building the actor has to be loaded again by the time the window is open. For the tank
    // it must not be, so "Split" has to work without one.
    EXPECT_EQ(bool(ActorManager::Instance()->TryGetActor(id)), kind != Kind::SHERMAN)
        << "what windows tell of a building is there";
    Wait([&] {
      if (UIManager::Popuping()) Key("Escape");
      return !UIManager::Popuping();
    });
    OnServer([](server::Commander& player) { server::ClearStage(player.battle); });
  }
}

TEST_F(TroopCommandsTest, WhatTheGroundForbidsIsRefusedAndCanBeTriedAgain) {
  // Searches in rings from 20 outwards, in steps of 10, and takes the first place of the asked
  // terrain. Four points 12 away have to be of the same type, so a tap slightly off still hits it.
  // The search has no outer limit: the map must have such a place.
  const auto nearest = [&](uint8_t type) {
    for (float radius = 20;; radius += 10) {
      for (float angle = 0; angle < 2 * Pi; angle += 0.1f) {
        const Vec3 place = origin + Vec3{std::cos(angle), 0, std::sin(angle)} * radius;
        const auto isSo = [&](Vec3 step) { return TerrainDatabase::getPassabilityType(place + step) == type; };
        if (isSo({}) && isSo({12, 0, 0}) && isSo({-12, 0, 0}) && isSo({0, 0, 12}) && isSo({0, 0, -12})) return place;
      }
    }
  };
  // TapAt counts from origin, while the place is one on the map; hence the difference. The camera
  // has to be there first.
  const auto tapPlace = [&](const Vec3& place) {
    LookAt(place, 0);
    TapAt({place.x - origin.x, place.z - origin.z});
  };
  // Both places are searched for now, while origin is still the starting point; it is moved to the
  // sea further down.
  const Vec3 sea = nearest(path::TerrainType::SEA), wood = nearest(path::TerrainType::FOREST);

  Select(Stage({.kind = Kind::LONG_TOM, .offset = {-100, 0}}));
  TapCommand("Cannonade");
  // The guns stand at -100, so this is about 257 away from them.
  TapAt({150, 60});
  WaitFor("That is out of range. Tap a place nearer to the guns.");
  Tap("Cancel");

  const auto riflemen = Stage({.kind = Kind::RIFLEMEN}).front();
  Select(std::vector{riflemen});
  // At the start the riflemen aren't in a wood, so the command must be missing. It is expected
  // only once they have marched there.
  EXPECT_THAT(Offered(), Not(Contains("Ambush")));
  TapCommand("Move");
  tapPlace(wood);
  LookAt(wood, 1);
  ASSERT_TRUE(Skip([&] { return std::ranges::count(Offered(), "Ambush") > 0; }));
  TapCommand("Ambush");
  ASSERT_TRUE(Skip([&] { return riflemen->HasState(MapObjState::SpecialBehavior1); }));
  TapCommand("Leave cover");
  ASSERT_TRUE(Skip([&] { return !riflemen->HasState(MapObjState::SpecialBehavior1); }));

  Select(Stage({.kind = Kind::DAKOTA, .middle = Vector2D{wood.x, wood.z}}));
  TapCommand("Drop");
  // The refused tap must not end the command: the next tap, on land, has to be taken for the same
  // drop.
  tapPlace(sea);
  WaitFor("Troops can only be dropped on open country, woods and roads.");
  tapPlace(At({60, 0}));
  // Dropped men are a new troop, so they are known by their kind and by standing within 40 of the
  // place that was tapped.
  Skip([&] {
    return std::ranges::any_of(ActorManager::Instance()->Actors(), [&](const auto& entry) {
      return entry.second->WeaponType() == Kind::RIFLEMEN && Distance(entry.second, {60, 0}) < 40;
    });
  });

  // Ships.
  origin = sea;
  LookAt(sea, 1);
  const auto escort = Stage({.kind = Kind::CORVETTE}).front();
  Select(std::vector{escort});
  TapCommand("Escort");
  TapAt({5, 0});
  ASSERT_TRUE(Skip([&] { return escort->HasState(MapObjState::SpecialBehavior1); }));
  TapCommand("End escort");
  ASSERT_TRUE(Skip([&] { return !escort->HasState(MapObjState::SpecialBehavior1); }));
}

TEST_F(TroopCommandsTest, ATroopBoardsAShipAndIsLanded) {
  // Stages the ship and reads back where it really lies, as that needn't be the place asked for.
  // Origin follows it before the riflemen are staged beside it. The ship's actor is then taken
  // from the list of bases, which shows that it counts as one.
  const auto ship = [&] {
    Vector2D place;
    OnServer([&](server::Commander& player) {
      place =
          server::Stage(player, {.kind = Kind::LANDING_SHIP, .middle = Vector2D{origin.x, origin.z}}).front()->Place();
    });
    origin = {place.x, 0, place.y};
    LookAt(origin, 0);
    const auto troop = Stage({.kind = Kind::RIFLEMEN, .size = 2}).front();
    Select(std::vector{troop});
    const auto bases = GetMySideTroopBaseList();
    return *std::ranges::find(bases, Kind::LANDING_SHIP, [](const Ref<Actor>& base) { return base->WeaponType(); });
  }();
  // Where the riflemen stood before boarding, seen from the ship. It is known to be land beside
  // the water, so it serves later as the place to land them.
  const Vec3 beach = Selector::Instance()->ActiveSelection()->_logicPos - origin;
  // A copy, because the troop's actor goes away when it boards, while its name and number are
  // still needed below.
  const PickInfo troop = *Selector::Instance()->ActiveSelection();
  TapCommand("Enter");
  TapOn(ship);
  ASSERT_TRUE(Skip([] { return OwnTroopSizes().size() == 1; }));

  // Selects the troop that is now aboard along with its ship. It can't move from there, and the
  // refusal has to name it by the details kept in the copy.
  Selector::Instance()->SetMultiSelections({PickInfo::Of(*ship), troop});
  TapCommand("Move");
  TapAt({0, 0});
  WaitFor(TroopTitle(troop._name, troop._num, Kind::RIFLEMEN) + ": " + Localization::GetErrMsg(server::CannotMove));

  Select(std::vector{ship});
  TapCommand("Land");
  TapAt({beach.x, beach.z});
  Skip([] { return OwnTroopSizes().size() == 2; });

  LookAt(origin, 2);
  // The landed troop is a new actor, so it is looked up among those on the map and not by the copy
  // from before.
  const auto landed = std::ranges::find_if(ActorManager::Instance()->Actors(), [](auto& entry) {
    return entry.second->IsMy() && entry.second->WeaponType() == Kind::RIFLEMEN;
  });
  Select(std::vector{landed->second});
  Wait([&] { return ship->PileUp(); });
  Pass(1);
  TapCommand("Enter");
  TapOn(ship);
  EXPECT_TRUE(Skip([] { return OwnTroopSizes().size() == 1; }));
}

TEST_F(TroopCommandsTest, AFightThatComesToNothingIsToldWithTheTroopAndItsEnemy) {
  const auto troop = Stage({.kind = Kind::RIFLEMEN}).front();
  const auto enemy = Stage({.kind = Kind::RIFLEMEN, .side = server::Side::Neutral, .offset = {60, 0}}).front();
  OnServer([&](server::Commander& player) {
    // No fight takes place. The server sends just its result, so the test is about how the client
    // words it: the troop with its size, the enemy's name and the reason.
    player.Send<client::protocol::MapFightErrorResult>({troop->Id(), enemy->Id(), server::CityFarTooStrong});
  });
  WaitFor(TroopTitle(troop->InstName(), troop->Hp(), Kind::RIFLEMEN) + " against " + enemy->InstName() + ": " +
          Localization::GetErrMsg(server::CityFarTooStrong));
  Picture("too_few");
}

TEST_F(TroopCommandsTest, EmptyShipsStayAndDontKeepTheOthers) {
  std::vector<MapObjId> ids;
  OnServer([&](server::Commander& player) {
    for (const server::Unit* ship : server::Stage(
             player,
             {.kind = Kind::LANDING_SHIP, .troops = 2, .middle = Vector2D{origin.x, origin.z}, .spacing = 60})) {
      ids.push_back(ship->Id());
      origin = {ship->Place().x, 0, ship->Place().y};
    }
  });
  LookAt(origin, 0);
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .size = 2}).front();
  const Vec3 beach = troop->TransformPosLogic() - origin;
  // Puts the riflemen aboard the second ship without any order. The first one stays empty, and two
  // own units are left on the map, the ships.
  OnServer([&](server::Commander& player) {
    server::TakeIn(*player.battle.Find(ids[1]), *player.battle.Find(troop->Id()));
  });
  ASSERT_TRUE(Wait([] { return OwnTroopSizes().size() == 2; }));
  Select(std::vector{ActorManager::Instance()->TryGetActor(ids[0]), ActorManager::Instance()->TryGetActor(ids[1])});
  TapCommand("Land");
  TapAt({beach.x, beach.z});
  EXPECT_TRUE(WaitFor(Localization::GetErrMsg(server::NothingAboard)));
  Picture("command_land_empty");
  // The two ships and the riflemen make three: the empty ship's refusal mustn't stop the other
  // from landing its men.
  EXPECT_TRUE(Skip([] { return OwnTroopSizes().size() == 3; }));
}

TEST_F(TroopCommandsTest, ACityWithoutABaseForThemTellsSo) {
  MapObjId ship;
  OnServer([&](server::Commander& player) {
    ship = server::Stage(player, {.kind = Kind::LANDING_SHIP, .middle = player.Capital()->Place()}).front()->Id();
  });
  LookAt(Capital(), 2);
  ASSERT_TRUE(Wait([&] { return ActorManager::Instance()->TryGetActor(ship) != nullptr; }));
  Select(std::vector{ActorManager::Instance()->TryGetActor(ship)});
  TapCommand("Enter");
  WaitFor("Tap a marked naval base.");
  Tap(&UIManager::Instance()->_anchorCenter->Find("panelTroopEnterIcons(Clone)")->Below<Button>()->GetObject());
  Frame(3);
  EXPECT_TRUE(PanelErrMsgZone::IsShowing())
      << "the marked city has only barracks; nothing happens, and nobody says why";
}

TEST_F(TroopCommandsTest, BasesThatComeIntoViewAreMarkedToo) {
  const auto isBaseInView = [] { return !GetMySideTroopBaseList().empty(); };
  // Far enough west of the capital that no base is in view when the command begins. The wait below
  // makes sure of that, or the marks could have been there from the start.
  origin = Capital() - Vec3{600, 0, 0};
  LookAt(origin, 0);
  ASSERT_TRUE(Wait([&] { return !isBaseInView(); }));
  Select(Stage({.kind = Kind::RIFLEMEN}).front());
  TapCommand("Enter");
  LookAt(Capital(), 0);
  ASSERT_TRUE(Wait(isBaseInView));
  EXPECT_TRUE(Wait([] {
    const auto icons = UIManager::Instance()->_anchorCenter->Find("panelTroopEnterIcons(Clone)");
    return icons && icons->Below<Button>();
  }));
}

TEST_F(TroopCommandsTest, AShipAmongTheSelectedIsntToldToEnterItself) {
  MapObjId id;
  OnServer([&](server::Commander& player) {
    const server::Unit& ship =
        *server::Stage(player, {.kind = Kind::LANDING_SHIP, .size = 5, .middle = Vector2D{origin.x, origin.z}}).front();
    id = ship.Id();
    origin = {ship.Place().x, 0, ship.Place().y};
  });
  LookAt(origin, 0);
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .size = 2}).front(),
             ship = ActorManager::Instance()->TryGetActor(id);
  // The riflemen's own place is land, so the move suits them but not the ship. Its refusal is
  // meant to be gone before "Enter" is tried.
  const Vec3 beach = troop->TransformPosLogic() - origin;
  Select(std::vector{troop, ship});
  TapCommand("Move");
  TapAt({beach.x, beach.z});
  ASSERT_TRUE(Wait([&] { return PickInfo::Of(*troop).QueuedOrders() != nullptr; }));
  Pass(3);  // what was refused has been read
  Tap("Queue orders");
  TapCommand("Enter");
  TapOn(ship);
  // Two orders are the move and the boarding behind it. The ship was selected too and is the
  // target; it must not report that it can't enter itself.
  ASSERT_TRUE(Wait([&] { return PickInfo::Of(*troop).QueuedOrders()->Size() == 2; }));
  Pass(0.5f);
  EXPECT_THAT(ShownTexts(), Not(Contains(Localization::GetErrMsg(server::CannotEnter))));
}

TEST_F(TroopCommandsTest, TheShipThatHasBroughtThemStaysWhenAllInViewAttack) {
  MapObjId ship, port;
  OnServer([&](server::Commander& player) {
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id == Kind::PORT && !unit.Owner()) port = unit.Id(), origin = {unit.Place().x, 0, unit.Place().y};
    });
    const Vector2D place{origin.x, origin.z};
    ship = server::Stage(player, {.kind = Kind::LANDING_SHIP, .middle = place}).front()->Id();
    server::Stage(player, {.kind = Kind::RIFLEMEN, .size = 3000, .middle = place, .offset = {-60, -60}});
  });
  // Asks the server and not the client who is attacking: the one ship by its id, or any land troop
  // of the player.
  const auto hasOrders = [&](bool isShip) {
    bool found = false;
    OnServer([&](const server::Commander& player) {
      for (const server::Unit* unit : player.battle.UnitsOf(player.id))
        found |= (isShip ? unit->Id() == ship : unit->IsLandTroop()) && unit->Does(server::ExecuteListBean::Attack);
    });
    return found;
  };
  LookAt(origin, 0);
  Wait([&] { return ActorManager::Instance()->TryGetActor(ship) && ActorManager::Instance()->TryGetActor(port); });
  Pass(1);
  Tap("Select troops");
  ASSERT_TRUE(Wait([] { return SelectedIds().size() == 2; }));
  Pass(0.6f);
  TapCommand("Attack");
  TapAt({});
  EXPECT_TRUE(WaitFor("Tank landing ship: " + Localization::GetErrMsg(server::TransportsStay)));
  Picture("command_attack_transport");
  // The notice alone isn't enough: the riflemen must really attack and the ship must really have
  // no such order.
  EXPECT_TRUE(hasOrders(false));
  EXPECT_FALSE(hasOrders(true));
}

TEST_F(TroopCommandsTest, WhereNoWorksCanStandThereIsNothingToCollect) {
  OnServer([&](server::Commander& player) {
    player.battle.ForEachUnit([&](const server::Unit& unit) {
      if (unit.kind.id == Kind::PORT) origin = {unit.Place().x, 0, unit.Place().y};
    });
    // The search above sees its units as const, so the port is found again by its place, within 1,
    // to be handed over.
    player.battle.ForEachNear({origin.x, origin.z}, 1, [&](server::Unit& port) { server::HandOver(port, player.id); });
  });
  LookAt(origin, 0);
  Ref<Actor> port;
  // The port is usable only when the client shows it as the player's own and exposed; the wait
  // leaves that actor in the variable.
  ASSERT_TRUE(Wait([&] {
    for (const auto& [id, actor] : ActorManager::Instance()->Actors()) {
      if (actor->IsMy() && actor->WeaponType() == Kind::PORT && actor->Exposed()) port = actor;
    }
    return bool(port);
  }));
  Select(std::vector{port});
  ASSERT_TRUE(Wait([] { return !Offered().empty(); }));
  EXPECT_THAT(Offered(), Not(Contains("Collect"))) << "\"Build\" offers none in a port";
}

TEST_F(TroopCommandsTest, WhoSendsAllInViewAboardOneShipHearsNothingOfTheOther) {
  MapObjId id;
  OnServer([&](server::Commander& player) {
    const auto ships = server::Stage(
        player,
        {.kind = Kind::LANDING_SHIP, .troops = 2, .size = 5, .middle = Vector2D{origin.x, origin.z}, .spacing = 60});
    id = ships.front()->Id();
    origin = {ships.front()->Place().x, 0, ships.front()->Place().y};
  });
  LookAt(origin, 0);
  const auto troop = Stage({.kind = Kind::RIFLEMEN, .size = 2}).front();
  Tap("Select troops");
  // The riflemen and both ships. The second ship can't board the first, and the end of the test
  // checks that no refusal is shown for it.
  ASSERT_TRUE(Wait([] { return SelectedIds().size() == 3; }));
  EXPECT_EQ(SelectedIds().front(), troop->Id()) << "the first one's way and flags are shown";
  Pass(0.6f);
  TapCommand("Enter");
  TapOn(ActorManager::Instance()->TryGetActor(id));
  ASSERT_TRUE(Wait([&] { return PickInfo::Of(*troop).QueuedOrders() != nullptr; })) << "it goes";
  Pass(0.5f);
  EXPECT_THAT(ShownTexts(), Not(Contains(Localization::GetErrMsg(server::CannotEnter))));
}

}  // namespace
}  // namespace kx
