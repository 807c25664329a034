#pragma once

#include "tests/battlefield/battle.hpp"

namespace kx {

/// Both taps land before the server has heard of the first.
inline void TapTwice(BattleTest& test, Vec2 at) {
  test.OnServer([&](server::Commander&) { test.DoubleTap(at); });
}

/// On what `find` gives, once a finger can reach it.
inline void TapTwice(BattleTest& test, const std::function<Ref<Object>()>& find,
                     BattleTest::Caller caller = BattleTest::Caller::current()) {
  constexpr float OPENING_SECONDS = 0.4f;
  const auto isReached = [&] { return find() && BattleTest::CanTap(find()); };
  if (!test.Wait(isReached, caller)) return;
  test.Pass(OPENING_SECONDS);
  if (test.Wait(isReached, caller)) TapTwice(test, BattleTest::PixelsOf(*find()));
}

inline void TapTwice(BattleTest& test, const std::string& text,
                     BattleTest::Caller caller = BattleTest::Caller::current()) {
  const auto find = [&]() -> Ref<Object> {
    const auto label = BattleTest::LabelOf(text);
    return label ? &label->GetObject() : nullptr;
  };
  TapTwice(test, find, caller);
}

}  // namespace kx
