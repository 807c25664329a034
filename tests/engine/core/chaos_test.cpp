/*
 * Lets components destroy, move, copy, switch and call each other at random, in the middle of
 * their own calls and tasks. MakeTrouble picks a victim and a deed; the calls of the component's
 * life, its task and its delayed calls all lead there. There are no expectations: the test passes
 * if the world survives every frame without a crash or an escaping exception. All chance comes
 * from one seeded generator, so a seed repeats its run.
 */
#include <gtest/gtest.h>

#include "base/random.hpp"
#include "engine/core.hpp"

namespace engine {
namespace {

/// Does something at random in each of its calls, to itself and to whoever is there.
class Troublemaker : public Component {
  COMPONENT_CLASS(Troublemaker);

 public:
  void Wake() override { MakeTrouble(); }
  void Shown() override { MakeTrouble(); }
  void Start() override { Run(Wander()); }
  void Frame() override { MakeTrouble(); }
  void Late() override { MakeTrouble(); }
  void Hidden() override { MakeTrouble(); }
  void Gone() override { MakeTrouble(); }
  // Counts only, and makes no further trouble.
  void ChildrenChanged() override { ++changes; }
  void OnCall() { MakeTrouble(); }

  Ref<Object> friendly;

 private:
  void MakeTrouble();
  Task Wander() {
    for (;;) {
      MakeTrouble();
      co_await Seconds(0.02f);
      // Once case 9 has filled it, this may even be the very task that waits here.
      if (_wandering) co_await _wandering;
      co_await Until([this] { return Random::Main().Whole(0, 3) > 0; });
    }
  }

  Task _wandering;
  int changes = 0;
};

// Binding OnCall lets Broadcast and Send find it by its name.
COMPONENT(Troublemaker) { Bind<&Self::friendly, &Self::OnCall>(type); }

void Troublemaker::MakeTrouble() {
  Random& chance = Random::Main();
  const auto roots = World::Current().Roots();
  if (roots.empty()) return;
  Ref<Object> any = roots[chance.Whole(0, static_cast<int32_t>(roots.size()) - 1)];
  // Goes one level deeper with a chance of two in three, so both roots and deep children are hit.
  while (any && any->ChildCount() > 0 && chance.Whole(0, 2)) {
    any = any->Child(chance.Whole(0, static_cast<int32_t>(any->ChildCount()) - 1));
  }
  const Ref<Object> own = &GetObject(), other = chance.Whole(0, 1) ? any : own;
  // Copies and new objects make trouble too; without a limit their number could grow with every
  // frame.
  const bool isCrowded = World::Current().All<Troublemaker>().size() > 60;
  // 25 of the 61 numbers do something, and the rest leave the world alone.
  switch (chance.Whole(0, 60)) {
    case 0:
      return other->Destroy();
    case 1:
      return other->DestroyNow();
    case 2:
      return other->DestroyAfter(0.05f);
    case 3:
      return Destroy();
    case 4:
      return other->SetActive(!other->IsActiveSelf());
    case 5:
      return SetEnabled(!IsEnabled());
    case 6:
      // The new parent may lie below the object itself, which is refused with an exception.
      return other->SetParent(any, Placement::KeepWorld);
    case 7:
      return other->SetParent({});
    case 8:
      return StopTasks();
    case 9:
      _wandering = Run(_wandering ? _wandering : Wander());
      return;
    case 10:
      return CallLater(&Troublemaker::OnCall, 0.03f);
    case 11:
      return CallEvery(&Troublemaker::OnCall, 0, 0.02f);
    case 12:
      return CancelCalls(&Troublemaker::OnCall);
    case 13:
      return other->Broadcast("OnCall");
    case 14:
      return void(friendly = other);
    case 15:
      // Before case 14 has set it, the reference is empty and its use throws.
      return friendly->Send("OnCall");
    case 16:
      return other->SetSiblingIndex(0);
    case 17:
    case 18:
    case 19:
      if (!isCrowded) Object::Copy(other, any);
      return;
    case 20:
    case 21:
    case 22:
    case 23:
      if (!isCrowded) Object::Create("new", any)->Add<Troublemaker>();
      return;
    case 24:
      throw std::runtime_error("trouble");
    default:
      return;
  }
}

TEST(ChaosTest, NothingThatComponentsDoToEachOtherBreaksTheWorld) {
  for (int seed = 0; seed < 10; ++seed) {
    SCOPED_TRACE(seed);
    // Seeded before the world exists, because the first objects already roll when they wake.
    Random::Main().Seed(seed);
    World world;
    for (int i = 0; i < 10; ++i) Object::Create("root")->Add<Troublemaker>();
    for (int frame = 0; frame < 100; ++frame) {
      // Trouble often destroys whole trees; new roots keep the later frames from running empty.
      if (world.Roots().size() < 3) Object::Create("root")->Add<Troublemaker>();
      world.Step(0.01f);
    }
  }
}

}  // namespace
}  // namespace engine
