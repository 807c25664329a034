/*
 * Checks the life of objects and components, copies, scenes, singletons, searching and the
 * mathematics of places. Diary writes each call it gets to the shared list calls, and the tests
 * compare this list with the expected order. Its reaction lets a test destroy things or throw from
 * inside a call. Most tests take the list after each action, which separates what happens at once
 * from what waits for the next step.
 */
#include <gmock/gmock.h>

#include "engine/core/singleton.hpp"

namespace engine {
namespace {

using testing::ElementsAre;

// Shared by all diaries, so the order of calls between objects shows as well. The fixture empties
// it before each test.
std::vector<std::string> calls;

/// Writes down the calls of its life.
class Diary : public Component {
  COMPONENT_CLASS(Diary);

 public:
  void Wake() override { Note("wake"); }
  void Shown() override { Note("shown"); }
  void Start() override { Note("start"); }
  void Frame() override { Note("frame"); }
  void Late() override { Note("late"); }
  void Hidden() override { Note("hidden"); }
  void Gone() override { Note("gone"); }
  void OnCall() { Note("call"); }

  Ref<Object> friendly;
  std::vector<Ref<Diary>> diaries;
  int number = 0;
  std::function<void(const std::string&)> reaction;

 private:
  void Note(const std::string& call) {
    // Written down before the reaction runs, so a call that throws is in the list too.
    calls.push_back(GetObject().name + " " + call);
    if (reaction) reaction(call);
  }
};

// A copy takes over the bound fields, and Send finds OnCall by its name.
COMPONENT(Diary) { Bind<&Self::friendly, &Self::diaries, &Self::number, &Self::OnCall>(type); }

struct WorldTest : testing::Test {
  WorldTest() { calls.clear(); }
  // Empties the list as well, so the next comparison sees only newer calls.
  std::vector<std::string> Taken() { return std::exchange(calls, {}); }

  World world;
};

TEST_F(WorldTest, CallsAComponentThroughItsLife) {
  auto object = Object::Create("a");
  object->Add<Diary>();
  // Wake and shown come within Add, while start waits for the first step.
  EXPECT_THAT(Taken(), ElementsAre("a wake", "a shown"));
  world.Step(0.1f);
  EXPECT_THAT(Taken(), ElementsAre("a start", "a frame", "a late"));
  object->SetActive(false);
  world.Step(0.1f);
  EXPECT_THAT(Taken(), ElementsAre("a hidden"));
  object->SetActive(true);
  object->Destroy();
  // Waking happens once, so only shown comes again. Destroy empties the reference at once, but
  // hidden and gone follow in the next step.
  EXPECT_THAT(Taken(), ElementsAre("a shown"));
  EXPECT_FALSE(object);
  world.Step(0.1f);
  EXPECT_THAT(Taken(), ElementsAre("a hidden", "a gone"));
}

TEST_F(WorldTest, WakesAnInactiveObjectWhenItIsFirstActivated) {
  auto parent = Object::Create("parent");
  auto child = Object::Create("child", parent);
  // The child itself stays active; an inactive parent is enough to hold back its waking.
  parent->SetActive(false);
  child->Add<Diary>();
  EXPECT_THAT(Taken(), ElementsAre());
  parent->SetActive(true);
  EXPECT_THAT(Taken(), ElementsAre("child wake", "child shown"));
}

TEST_F(WorldTest, ACopyWakesAsAWholeAndPointsIntoItself) {
  // What hangs under the shelf doesn't wake, so a window there can serve as a pattern for copies.
  auto shelf = world.Shelf();
  auto window = Object::Create("window", shelf);
  auto page = Object::Create("page", window);
  auto hidden = Object::Create("hidden", window);
  // Its copy is inactive as well, which is why no call of it is expected below.
  hidden->SetActive(false);
  hidden->Add<Diary>();
  auto diary = window->Add<Diary>();
  diary->friendly = page;
  diary->number = 7;
  // One reference to a child's component and one to the diary itself: in the copy, both have to
  // lead to the copied ones and not back to the pattern.
  diary->diaries = {page->Add<Diary>(), diary};
  EXPECT_THAT(Taken(), ElementsAre());

  auto copy = Object::Copy(window);
  EXPECT_EQ(copy->name, "window(Clone)");
  EXPECT_THAT(Taken(), ElementsAre("window(Clone) wake", "window(Clone) shown", "page wake", "page shown"));
  auto copied = copy->Get<Diary>();
  EXPECT_EQ(copied->number, 7);
  EXPECT_EQ(copied->friendly, copy->Find("page"));
  EXPECT_EQ(copied->diaries[0], copy->Find("page")->Get<Diary>());
  EXPECT_EQ(copied->diaries[1], copied);
}

TEST_F(WorldTest, DestroyingAnythingFromInsideAnyCallIsSafe) {
  for (const char* when : {"wake", "shown", "start", "frame", "late", "hidden", "gone", "call"}) {
    for (const bool now : {false, true}) {
      SCOPED_TRACE(when);
      auto parent = Object::Create("parent");
      auto object = Object::Create("a", parent);
      // Inactive until the reaction is set; otherwise wake and shown would be over before it could
      // answer them.
      object->SetActive(false);
      auto diary = object->Add<Diary>();
      diary->reaction = [=](const std::string& call) {
        // Destroying causes hidden and gone, which come here again; by then the parent's reference
        // is empty.
        if (call != when || !parent) return;
        now ? parent->DestroyNow() : parent->Destroy();
      };
      object->SetActive(true);
      // From here on the object may be gone already, depending on the call that destroyed it.
      // Together the lines below bring about every call in the list above.
      if (object) object->Send("OnCall");
      world.Step(0.1f);
      if (object) object->SetActive(false);
      if (parent) parent->Destroy();
      world.Step(0.1f);
      EXPECT_FALSE(diary);
    }
  }
}

TEST_F(WorldTest, AnExceptionInACallEndsThatCallAlone) {
  auto broken = Object::Create("broken")->Add<Diary>();
  broken->reaction = [](const std::string& call) { throw std::runtime_error(call); };
  Object::Create("sound")->Add<Diary>();
  // Drops wake and shown, which came before there was a reaction.
  Taken();
  world.Step(0.1f);
  // A start that throws doesn't cost the component its frame and late, nor its neighbour anything.
  // Each kind of call goes through all components before the next kind begins.
  EXPECT_THAT(Taken(),
              ElementsAre("broken start", "sound start", "broken frame", "sound frame", "broken late", "sound late"));
}

TEST_F(WorldTest, OneThatThrowsAfterItEndedItselfHarmsNobody) {
  auto broken = Object::Create("broken")->Add<Diary>();
  broken->reaction = [&](const std::string& call) {
    if (call != "frame") return;
    broken->GetObject().Destroy();
    broken->SetEnabled(true);  // throws: there is none any more
  };
  Object::Create("sound")->Add<Diary>();
  world.Step(0.1f);
  Taken();
  world.Step(0.1f);
  EXPECT_THAT(Taken(), ElementsAre("sound frame", "sound late"));
}

TEST_F(WorldTest, WhoIsGoneStaysSilentWhateverIsSetOnIt) {
  for (const bool now : {false, true}) {
    auto diary = Object::Create("a")->Add<Diary>();
    // The reference is empty after destruction, so the component is reached by a plain pointer,
    // and only until the next step.
    Diary* memory = diary.Get();
    world.Step(0.1f);
    now ? memory->GetObject().DestroyNow() : memory->GetObject().Destroy();
    // On a living component this pair would bring hidden and shown.
    memory->SetEnabled(false);
    memory->SetEnabled(true);
    EXPECT_FALSE(memory->IsRunning());
    world.Step(0.1f);
    Taken();
    world.Step(0.1f);
    EXPECT_THAT(Taken(), ElementsAre());
  }
}

TEST_F(WorldTest, ASceneGoesButForWhatIsKept) {
  world.SetSceneBuilder([](const std::string& scene) {
    Object::Create(scene + " 1")->Add<Diary>();
    Object::Create(scene + " 2")->Add<Diary>();
  });
  Object::Create("old")->Add<Diary>();
  auto kept = Object::Create("kept");
  world.Keep(kept);
  world.LoadScene("x");
  // Two loads before one step: only the last scene is built, and "x" never appears.
  world.LoadScene("lobby");
  Taken();
  world.Step(0.1f);
  // The old scene gets its whole frame before it goes, and then the new one is built. The new
  // objects start only in the step after.
  EXPECT_THAT(Taken(), ElementsAre("old start", "old frame", "old late", "old hidden", "old gone", "lobby 1 wake",
                                   "lobby 1 shown", "lobby 2 wake", "lobby 2 shown"));
  EXPECT_TRUE(kept);
  EXPECT_EQ(world.Scene(), "lobby");
}

struct SceneService : SceneSingleton<SceneService> {};
struct KeptService : KeptSingleton<KeptService> {};

TEST_F(WorldTest, ASingletonEndsLaterTwinsAndComesAndGoesWithItsScene) {
  // Asking for a scene's singleton doesn't create one, while the kept one below is made when it is
  // first asked for.
  EXPECT_FALSE(SceneService::Instance());
  auto first = Object::Create("first")->Add<SceneService>();
  auto second = Object::Create("second");
  EXPECT_FALSE(second->Add<SceneService>());
  // The twin takes its whole object with it, not just the component.
  EXPECT_FALSE(second);
  EXPECT_EQ(SceneService::Instance(), first);
  auto kept = KeptService::Instance();
  EXPECT_EQ(kept->GetObject().name, "_KeptService");
  world.LoadScene("next");
  world.Step(0.1f);
  EXPECT_FALSE(SceneService::Instance());
  EXPECT_EQ(KeptService::Instance(), kept);
}

TEST_F(WorldTest, FindsByPathNameAndClass) {
  auto root = Object::Create("root");
  auto panel = Object::Create("panel", root);
  auto button = Object::Create("button", panel);
  auto diary = button->Add<Diary>();
  panel->SetActive(false);
  // A slash at the end does no harm.
  EXPECT_EQ(root->Find("panel/button/"), button);
  EXPECT_EQ(root->FindDeep("button"), button);
  EXPECT_FALSE(root->Find("panel/none"));
  // The panel is inactive, so neither it nor, without the extra argument, anything below it is
  // found by these searches.
  EXPECT_FALSE(world.FindShown("root/panel"));
  EXPECT_FALSE(root->Below<Diary>());
  EXPECT_EQ(root->Below<Diary>(true), diary);
  // Find returns an empty reference instead of throwing; only its use throws.
  EXPECT_THROW(root->Find("none")->SetActive(true), NullReference);
  panel->SetActive(true);
  world.AddPathAlias("root/old", "root/panel");
  EXPECT_EQ(world.FindShown("root/old"), panel);
  EXPECT_EQ(button->Path(), "root/panel/button");
}

TEST_F(WorldTest, KeepsOrDropsThePlaceUnderANewParent) {
  auto parent = Object::Create("parent");
  parent->SetPosition({10, 0, 0});
  parent->SetScale({2, 2, 2});
  parent->SetEulerAngles({0, 90, 0});
  auto child = Object::Create("child");
  child->SetPosition({1, 2, 3});
  child->SetParent(parent, Placement::KeepWorld);
  EXPECT_LT((child->WorldPosition() - Vec3{1, 2, 3}).Length(), 1e-5f);
  child->SetPosition({0, 0, 1});  // forward of the parent is now +x
  // The place is now counted from the parent: 1 forward, doubled by the scale and turned to +x,
  // gives 2, and the parent stands at 10.
  EXPECT_LT((child->WorldPosition() - Vec3{12, 0, 0}).Length(), 1e-5f);
  // A parent under its own child would close a circle.
  EXPECT_THROW(parent->SetParent(child), std::invalid_argument);
}

TEST(Math, TurnsTheWayTheGameCounts) {
  const auto near = [](Vec3 a, Vec3 b) { return (a - b).Length() < 1e-4f; };
  EXPECT_TRUE(near(Quaternion::Euler({0, 90, 0}) * Vec3{0, 0, 1}, {1, 0, 0}));
  EXPECT_TRUE(near(Quaternion::Euler({90, 0, 0}) * Vec3{0, 0, 1}, {0, -1, 0}));
  // The angles have to come back as they were given: 350 and not -10, and a half turn about y not
  // as the equal turn of 180 about x and z. At 90 about x, y and z turn about the same axis, and
  // the result has to leave z at 0.
  for (Vec3 angles : {Vec3{30, 40, 50}, Vec3{350, 200, 10}, Vec3{0, 180, 0}, Vec3{90, 45, 0}}) {
    EXPECT_TRUE(near(Quaternion::Euler(angles).ToEuler(), angles)) << angles.x << " " << angles.y << " " << angles.z;
  }
  // Straight up and straight down are included because there the upward direction gives no hint of
  // what is sideways.
  for (Vec3 forward : {Vec3{0, 0, 1}, Vec3{1, 2, -3}, Vec3{0, 1, 0}, Vec3{0, -1, 0}, Vec3{0, 0, -1}}) {
    EXPECT_TRUE(near(Quaternion::Look(forward) * Vec3{0, 0, 1}, forward.Normalized()));
  }
}

TEST(Statics, LastAcrossScenesAndEndWithTheirWorld) {
  // The references are taken once and stay valid, while the values behind them begin anew with
  // each world.
  static auto& count = PerWorld<int>(7);
  static auto& shared = PerWorld<std::shared_ptr<int>>();
  count = 1;
  // Doesn't keep the number alive, so it shows whether the world's end has let go of it.
  std::weak_ptr<int> watched;
  {
    World world;
    EXPECT_EQ(count, 7);
    count = 2;
    watched = shared = std::make_shared<int>();
    world.LoadScene("next");
    world.Step(0.1f);
    EXPECT_EQ(count, 2);
  }
  EXPECT_EQ(count, 7);
  EXPECT_TRUE(watched.expired());
}

}  // namespace
}  // namespace engine
