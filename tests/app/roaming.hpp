#pragma once

#include <mutex>

#include "tests/battlefield/battle.hpp"
#include "tests/driver/monkey.hpp"

namespace server {
class World;
}

namespace kx {

class Actor;

/// The whole game in the hands of somebody who goes everywhere, against a server that behaves badly. What it does to
/// the client is judged after each step; what the network says about it is no fault.
struct RoamingTest : BattleTest {
  RoamingTest();
  ~RoamingTest() override;

  /// Nothing is left of the server and the client that were there before.
  void BeginAnew();
  /// As after a double click.
  void Restart();
  static void KeepBrowserShut();
  /// Gives the only role everything, and an alliance.
  static void MakeRichChief(server::World& world);
  /// Fresh troops of both sides around the camera.
  static void StageFight(server::World& world);
  /// What stands on the battlefield before the camera.
  static std::vector<Ref<Actor>> FindActors();

  /// The mask goes by itself, or a box above it lets the player go on.
  void AwaitAnswers();
  static bool IsMasked();

  /// The windows that are open, without boxes.
  static std::string Place();
  /// Fails the test for a fault, an error, or a text that nobody can read.
  void Judge(const std::function<bool(const std::string& text)>& hasTyped);

  /// Printed at once, so that a crash has its story, too.
  static void Say(const std::string& line);

  static constexpr double LONGEST_WAIT = 60;  ///< seconds, of any time-out

 private:
  std::mutex _lock;
  std::vector<std::string> _errors;  ///< guarded by the lock
  const int _sink;
};

}  // namespace kx
