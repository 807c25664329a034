/*
 * Gives orders the way a player does and follows them through the practice server: select a troop,
 * tap a command, tap a place, and wait until the model arrives. Along the way it checks prompts,
 * flags, the queue of orders, refused or unanswered requests, and what the back key does. Slowing
 * the server's clock holds an order in progress while the client is looked at; speeding it up lets
 * the order finish. A second fixture checks the command bar itself for several screens.
 */
#include "battlefield/command/CommandManager.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "resources/Localization.hpp"
#include "server/battle/troops/fighting.hpp"
#include "server/world.hpp"
#include "store/pay/PayManager.hpp"
#include "tests/battlefield/orders.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

using testing::ElementsAre;

struct MarchTest : OrdersTest {
  /// A model that halts up to 8 from the server's place stays there, and a drawn path ends up to a step past the
  /// finger.
  static constexpr float ARRIVED = 9, PATH_STEP = 4;

  // The tests that slow the server's clock put it back to this same factor.
  MarchTest() { speed = 4; }

  /// The names of the flags that stand on the map.
  static std::vector<std::string> Flags() {
    std::vector<std::string> names;
    for (const auto& marker : World::Current().FindShown("Markers")->Children()) {
      // Only active markers count. The name is cut at the bracket, so "target_move(Clone)" becomes
      // "target_move".
      if (marker->IsActive()) names.push_back(marker->name.substr(0, marker->name.find('(')));
    }
    return names;
  }
  static List<ExecuteListBean> QueueOf(const Ref<Actor>& actor) {
    const auto* queue = ActorManager::Instance()->ExeQueueData().Find(actor->Id());
    // An actor the server has told no queue of counts as one with an empty queue.
    return queue ? *queue : List<ExecuteListBean>();
  }
};

TEST_F(MarchTest, ATroopGoesWhereThePlayerTaps) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  Select(tank);
  Picture("command_bar");
  TapCommand("Move");
  WaitFor("Move: where to?");
  // While an order waits for its place, the other commands are out of reach.
  EXPECT_FALSE(CanTap("Attack"));
  Picture("command_waits");
  TapAt({60, 20});
  EXPECT_FALSE(Shows("Move: where to?"));
  EXPECT_THAT(SelectedIds(), ElementsAre(tank->Id())) << "the tap is the order's, not the selection's";
  WaitLong([&] { return Distance(tank, {60, 20}) < ARRIVED; });
}

TEST_F(MarchTest, ATroopOutOfViewKeepsTheFlagOfItsOrderUntilItIsThere) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  const MapObjId id = tank->Id();
  const auto setSpeed = [this](double factor) {
    server->Visit([factor](server::World& world) { world.clock.SetSpeed(factor); });
  };
  // So slow that the march of about 120 is still going on when the camera leaves the troop behind.
  setSpeed(0.02);
  Select(tank);
  TapCommand("Move");
  TapAt({60, 20});
  LookAt(origin - Vec3{0, 0, 2500}, 0);
  // The actor must be gone first, or the flag could still be drawn from it.
  ASSERT_TRUE(Wait([id] { return !ActorManager::Instance()->TryGetActor(id); }));
  Pass(2.5f);
  EXPECT_THAT(Flags(), ElementsAre("target_move"));

  // The troop now arrives unseen, so the flag has to go by what the server tells.
  setSpeed(4);
  EXPECT_TRUE(WaitLong([] { return Flags().empty(); }));
}

TEST_F(MarchTest, TheBackKeyCancelsAnOrderBeforeItAsksToLeave) {
  Select(Stage({.kind = Kind::SHERMAN}).front());
  TapCommand("Move");
  WaitFor("Move: where to?");
  Key("Escape");
  // Each press undoes one thing: the order, then the selection, and only then comes the question
  // whether to leave.
  EXPECT_FALSE(Shows("Move: where to?") || UIManager::Popuping());
  EXPECT_FALSE(SelectedIds().empty());
  Key("Escape");
  EXPECT_TRUE(SelectedIds().empty() && !UIManager::Popuping());
  Pass(1);
  Key("Escape");
  EXPECT_TRUE(World::Current().First<KXMessageBox>());
}

TEST_F(MarchTest, TheBackKeyIsMeantForATroopThatHasGoneMeanwhile) {
  const auto loseSelectedTroop = [this] {
    const auto tank = Stage({.kind = Kind::SHERMAN}).front();
    Select(tank);
    // The server destroys the troop, so the selection ends without any act of the player.
    OnServer([id = tank->Id()](server::Commander& player) { server::Beat(*player.battle.Find(id), nullptr); });
    ASSERT_TRUE(Wait([] { return SelectedIds().empty(); }));
  };
  loseSelectedTroop();
  Pass(30);
  Key("Escape");
  EXPECT_TRUE(World::Current().First<KXMessageBox>()) << "he knows by now";
  Pass(0.3f);
  // Has to close the box again, as the second half begins with nothing popped up.
  Key("Escape");

  loseSelectedTroop();
  // One second after the loss the key is taken as meant for the troop and does nothing. The next
  // press asks to leave.
  Pass(1);
  Key("Escape");
  EXPECT_FALSE(UIManager::Popuping());
  Pass(1);
  Key("Escape");
  EXPECT_TRUE(World::Current().First<KXMessageBox>());
}

TEST_F(MarchTest, ATroopFollowsADraggedPathWhileTheMapStandsStill) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  Select(tank);
  // The drag begins on the troop itself, which makes it a path; the same gesture beside a troop
  // moves the map.
  Down(PixelsOf(At({-60, 0})));
  for (const Vec2 place : {Vec2{-50, 10}, {-20, 45}, {20, 45}, {60, 0}}) {
    Move(PixelsOf(At(place)));
    Frame();
  }
  Picture("command_path");
  Up(PixelsOf(At({60, 0})));
  Frame();
  // Compared exactly: the map must not have moved at all during the drag.
  EXPECT_EQ(Eye().TargetLogicPos(), origin);
  EXPECT_FALSE(World::Current().FindShown("DragArrow"));
  ASSERT_TRUE(Wait([&] { return !QueueOf(tank).IsEmpty(); }));
  // A straight march would pass through {0, 0}. A point near {0, 45} shows that the drawn bend
  // reached the server.
  EXPECT_TRUE(std::ranges::any_of(QueueOf(tank).First().pathList, [&](const Vector2D& point) {
    return (Vec3{point.x, 0, point.y} - At({0, 45})).Length() < 6;
  }));
  WaitLong([&] { return Distance(tank, {60, 0}) < ARRIVED + PATH_STEP; });

  // The troop has left this place by now, so the finger meets bare ground.
  Drag(PixelsOf(At({-60, 0})), PixelsOf(At({0, 0})));
  EXPECT_LT(Eye().TargetLogicPos().x, origin.x - 30) << "a swipe beside the troop moves the map";
}

TEST_F(MarchTest, AnOrderThatIsRefusedOrNeverAnsweredCanBeGivenAgain) {
  constexpr int32_t CANNOT_MOVE = 194;
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-60, 0}}).front();
  const auto marchTo = [&](Vec2 place) {
    TapCommand("Move");
    TapAt(place);
  };
  Select(tank);

  // The server answers with this error: the player sees its text, no flag stays and the troop
  // doesn't move.
  server->Break("MoveFindPathReq", {.code = CANNOT_MOVE});
  marchTo({0, 20});
  WaitFor(Localization::GetErrMsg(CANNOT_MOVE));
  EXPECT_THAT(Flags(), testing::IsEmpty());
  EXPECT_LT(Distance(tank, {-60, 0}), 1);

  // The server carries it out, and only its reply is lost.
  server->Break("MoveFindPathReq", {.isSilent = true});
  marchTo({0, 20});
  WaitLong([&] { return Distance(tank, {0, 20}) < ARRIVED; });
  // The lost reply must leave nothing behind that blocks the next order, neither a waiting sign
  // nor the prompt.
  EXPECT_FALSE(UIManager::IsWaiting() || UIManager::Popuping() || Shows("Move: where to?"));

  server->Mend();
  marchTo({60, 20});
  WaitLong([&] { return Distance(tank, {60, 20}) < ARRIVED; });
}

TEST_F(MarchTest, QueuedOrdersGetFlagsAndAreDoneInTurn) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-80, 0}}).front();
  // Keeps the first order running while the others are queued and the counts are read.
  server->Visit([](server::World& world) { world.clock.SetSpeed(0.02); });
  Select(tank);
  Pass(0.5f);
  // The double tap keeps the bar in queueing mode until Done is tapped below; the effect on button
  // 2 shows it.
  DoubleTap(PixelsOf(LabelOf("Queue orders")->GetObject()));
  const std::string after = Localization::Get("PanelExecuteQueue_AfterRunning");
  Pass(0.1f);
  EXPECT_FALSE(Shows(after)) << "the first order begins at once";
  // The second one is given before the server has told of the first.
  const std::pair<int32_t, Vec2> orders[] = {{ExecuteListBean::Move, {-40, 45}}, {ExecuteListBean::Attack, {50, 45}}};
  for (const auto& [command, place] : orders) {
    // Called directly and not through taps, since waiting for the bar would give the server time
    // to answer. The place goes in as a selection with nothing but a position.
    CommandManager::Instance()->InvokeCmd(command);
    Selector::Instance()->SetSingleSelection({._logicPos = At(place)});
  }
  TapCommand("Hold");
  TapAt({0, -10});
  // Three orders are given but two are counted, because the running one doesn't wait. It does keep
  // its flag.
  WaitFor("(2/3)");
  EXPECT_THAT(Flags(), ElementsAre("target_move", "target_jingong", "target_zhufang"));
  Pass(0.5f);
  EXPECT_TRUE(Shows(after));
  Picture("command_queue");

  EXPECT_TRUE(Bar()->Find("panelBtns/panelBtn/grid btn/2/eff")->IsActive());
  // Hold ends the queue, so a further Move is refused with this hint.
  TapCommand("Move");
  WaitFor("No order can follow Hold or Enter.");
  TapCommand("Stop");
  WaitFor(Localization::Get("PanelExecuteQueue_NotAvailableOrder"));
  Tap("Done");
  EXPECT_FALSE(Bar()->Find("panelBtns/panelBtn/grid btn/2/eff")->IsActive());
  Pass(0.1f);
  EXPECT_FALSE(Shows(after));

  server->Visit([](server::World& world) { world.clock.SetSpeed(4); });
  // The first order is done and its flag gone. The attack is running, so only Hold still waits; at
  // 0 Hold itself is running.
  WaitFor("(1/3)");
  EXPECT_THAT(Flags(), ElementsAre("target_jingong", "target_zhufang"));
  WaitFor("(0/3)");
  WaitLong([&] { return Distance(tank, {0, -10}) < ARRIVED; });
}

TEST_F(MarchTest, OfOrdersForOnePlaceNoFlagHidesAnother) {
  const auto tank = Stage({.kind = Kind::SHERMAN, .offset = {-80, 0}}).front();
  Select(tank);
  // The server's points are flat: their y is the z of the client's map.
  const Vector2D place = {At({40, 10}).x, At({40, 10}).z};
  SelectHandler::Instance()->ShowFlagOnTargetPos({{ExecuteListBean::Attack, place}, {ExecuteListBean::Capture, place}});
  Pass(0.5f);
  Picture("command_flags");
  std::vector<Vec2> cloths;
  for (const auto& marker : World::Current().FindShown("Markers")->Children()) {
    if (marker->IsActive()) cloths.push_back(PixelsOf(marker->Find("flag")->WorldPosition()));
  }
  // Two elements are needed for the comparisons below, so the test ends here without them.
  ASSERT_EQ(cloths.size(), 2u);
  // The flags share a pole's place on the screen, and their cloths hang more than 20 pixels apart
  // in height.
  EXPECT_NEAR(cloths[0].x, cloths[1].x, 1);
  EXPECT_GT(std::abs(cloths[0].y - cloths[1].y), 20);
}

TEST_F(MarchTest, AllPlacesOfTheQueueCanBeBought) {
  Select(Stage({.kind = Kind::SHERMAN}).front());
  Tap("Queue orders");
  Tap(Bar()->FindDeep("cmdGrid")->Find("3"));
  WaitFor("A longer queue");
  Picture("command_buy");
  Tap(PayManager::PriceText(PayManager::MapGemItemBean().at(9)));
  // The queue has 3 places at first; one purchase brings it to 5.
  WaitFor("(0/5)");
}

/// By the screen's width and the language.
struct CommandBarTest : OrdersTest, testing::WithParamInterface<std::pair<int, std::string>> {
  // Set before the client starts, which has to come up with this size and language.
  CommandBarTest() {
    std::tie(width, language) = GetParam();
    height = 768;
  }
};

TEST_P(CommandBarTest, BeginsAtOnePlaceAndCanBeReachedWhole) {
  const auto tank = Stage({.kind = Kind::SHERMAN}).front();
  // Halfway between the tank and the capital, so that both can be in view and be selected without
  // moving the camera.
  LookAt(Lerp(origin, Capital(), 0.5f), 1);
  const MapObjId capital = PlayerManager::Instance()->GetCapitalCityAttr()->id;
  Wait([&] { return static_cast<bool>(ActorManager::Instance()->TryGetActor(capital)); });
  // Holds the x of the first button for each selection. One element at the end means that both
  // bars begin at exactly the same place.
  std::set<float> beginnings;
  for (const auto& actor : {tank, ActorManager::Instance()->TryGetActor(capital)}) {
    Select(std::vector{actor});
    Pass(0.5f);
    Picture(fmt::format("command_bar_{}_{}", width, actor->ArmyType()));
    const auto buttons = Bar()->Find("panelBtns/panelBtn")->AllBelow<Button>();
    beginnings.insert(PixelsOf(buttons.front()->GetObject()).x);
    std::set<std::string> reached;
    // Two rounds: what can be tapped as the bar stands, and what can be tapped after it was swiped
    // 400 pixels to the left. A button reached in either round counts.
    for (int i = 0; i < 2; ++i) {
      for (const auto& button : buttons) {
        if (CanTap(&button->GetObject())) reached.insert(button->GetObject().name);
      }
      const Vec2 last = PixelsOf(buttons[3]->GetObject());
      Drag(last, last - Vec2{400, 0});
      // Lets the bar come to rest before the buttons are tried again.
      Pass(1);
    }
    // Buttons are counted by name, so their names have to differ within a bar.
    EXPECT_EQ(reached.size(), buttons.size());
  }
  EXPECT_EQ(beginnings.size(), 1u);
  EXPECT_GT(*beginnings.begin(), 500) << "what is told of the selection stands there";
}
INSTANTIATE_TEST_SUITE_P(Screens, CommandBarTest, testing::Values(std::pair{1024, "en"}, std::pair{1620, "tc"}));

}  // namespace
}  // namespace kx
