#pragma once

#include "mission/guide/guide_map.hpp"
#include "tests/battlefield/orders.hpp"
#include "tests/mission/hand.hpp"
#include "ui/UIManager.hpp"

namespace kx {

/// A player in a battle who does what a guide's hand shows.
struct GuidedTest : OrdersTest {
  void SetUp() override {}

  static Ref<Actor> Own(int32_t kind) {
    return FirstActorWhere([kind](const Actor& actor) { return actor.IsMy() && actor.WeaponType() == kind; });
  }
  /// Until it has pointed at one place for a few frames, or there is no need of it any more.
  bool WaitForHand(const std::function<bool()>& isDone = {}, Caller caller = Caller::current()) {
    std::optional<Vec2> last;
    int stillFrames = 0;
    return Wait(
        [&] {
          const auto now = HandPixels();
          stillFrames = now && last && (*now - *last).Length() < 1 && !UIManager::IsWaiting() ? stillFrames + 1 : 0;
          last = now;
          return stillFrames > 3 || (isDone && isDone());
        },
        caller);
  }
  bool FollowHand(int taps, const std::string& picture = {}, Caller caller = Caller::current()) {
    for (int tap = 0; tap < taps; ++tap) {
      if (!WaitForHand({}, caller)) return false;
      if (!picture.empty()) Picture(picture + std::to_string(tap));
      Tap(HandPixels().value());
      Pass(0.35f);  // or the next tap would make it a double one
    }
    return true;
  }
  /// Where a late answer's waiting mask may swallow a tap.
  bool FollowHandUntil(const std::function<bool()>& isDone, Caller caller = Caller::current()) {
    constexpr int MOST_TAPS = 30;
    for (int tap = 0; tap < MOST_TAPS && WaitForHand(isDone, caller) && !isDone(); ++tap) {
      Tap(HandPixels().value());
      Pass(0.35f);
    }
    return isDone();
  }
};

}  // namespace kx
