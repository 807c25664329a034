#pragma once

namespace kx {

/// The player of a `ClientTest` has been guided: he gets no hands, no main missions, and no goals with their trips.
/// While one of these lives, clients and servers that start treat him as the game does.
///
///     struct GoalsTest : BattleTest {
///       Newcomer newcomer;
struct Newcomer {
  Newcomer() { IsPlaying = true; }
  Newcomer(const Newcomer&) = delete;
  ~Newcomer() { IsPlaying = false; }

  static inline bool IsPlaying = false;
};

}  // namespace kx
