#pragma once

#include "base/random.hpp"
#include "tests/driver/driver.hpp"

namespace engine {

/// Plays at random, mostly with what can be pressed. What it does next depends on its seed, on how often it has chosen
/// before and on the screen; a control more or less on the screen seldom changes the choice.
///
///     Monkey monkey(*this, seed);
///     for (int i = 0; i < 100; ++i) monkey.Do(monkey.Choose());
class Monkey {
 public:
  Monkey(Driver& driver, uint64_t seed) : _driver(driver), _seed(seed) {}

  /// A line that says what to do, such as "tap 640 360 UI Root (2D)/…/btClose".
  std::string Choose();
  void Do(const std::string& line);

  /// Where there is more to press than controls, in the window's pixels.
  std::function<std::vector<Vec2>()> findTargets;

  /// Everything that a finger can press now.
  static std::vector<Ref<Object>> Reachable();
  /// Whether it has typed a text that holds this one, or a part of it.
  bool HasTyped(const std::string& text) const;

 private:
  /// One of the controls that can be reached.
  Ref<Object> ChooseControl(base::Random& dice) const;
  Vec2 ChoosePlace(base::Random& dice) const;

  Driver& _driver;
  const uint64_t _seed;
  uint64_t _step = 0;
  std::set<std::string> _typed;
};

}  // namespace engine
