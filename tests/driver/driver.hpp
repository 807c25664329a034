#pragma once

#include <gmock/gmock.h>

#include <functional>
#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "engine/core.hpp"
#include "engine/program/program.hpp"
#include "tests/driver/one_time.hpp"

namespace engine {

class Camera;
class Label;

/// Plays a program without a window as a player would: it reads the screen and uses fingers, wheel and keys.
///
///     Tap("Redeem");
///     WaitFor("You got 50 diamonds");
///     EXPECT_FALSE(Shows("Redeem"));
///
/// The test fails by itself when something to tap is missing or covered, when a wait comes to no end, and on every
/// fault that the program logs and survives: an exception, a missing text, a missing or faulty template.
///
/// Time passes in frames alone, for the program and its servers alike, and none ends before all has arrived that is on
/// its way. So whatever a test does next, it finds a settled world.
///
/// Points are the window's pixels, from its top left corner.
class Driver : public testing::Test {
 public:
  using Caller = std::source_location;
  static constexpr float FRAME_SECONDS = 1.0f / 30;

  Driver();
  ~Driver() override;

  /// Ends the program that runs, with its statics, and begins another with an empty world.
  World& Launch(int width = 1280, int height = 720);

  // Time.
  void Frame(int count = 1, float seconds = FRAME_SECONDS);
  void Pass(float seconds);
  /// Lets frames pass until it is so.
  bool Wait(const std::function<bool()>& condition, Caller caller = Caller::current());
  /// The same for what takes the game long, such as a time-out, in long frames.
  bool WaitLong(const std::function<bool()>& condition, Caller caller = Caller::current());
  /// On a slow line (`LAG=0.6 ./test`): until the answers have come that are there at once otherwise. Taps on widgets
  /// do it by themselves.
  void WaitForLine();
  /// Until the screen shows this text.
  bool WaitFor(const std::string& text, Caller caller = Caller::current());

  // Eyes. A text is given as it is set, or as it is read: without its colour marks.
  static bool Shows(const std::string& text);
  static Ref<Label> LabelOf(const std::string& text);
  /// Those of all active labels, or of those below `root`.
  static std::vector<std::string> ShownTexts(const Ref<Object>& root = {});
  /// Whether a finger would reach it now.
  static bool CanTap(const std::string& text);
  static bool CanTap(const Ref<Object>& object);
  /// The middle of a widget.
  static Vec2 PixelsOf(const Object& object);
  /// Where a camera shows a place of the world.
  static Vec2 PixelsOf(const Camera& camera, const Vec3& place);
  /// Keeps the screen as it is now, in the folder that the variable PICTURES names.
  void Picture(const std::string& name);

  // Fingers on widgets. They wait until it can be reached and stands still.
  void Tap(const std::string& text, Caller caller = Caller::current());
  void Tap(const Ref<Object>& object, Caller caller = Caller::current());
  /// Turns the wheel over the list that holds this text, until a finger can reach it.
  void ScrollTo(const std::string& text, Caller caller = Caller::current());

  // Fingers on points, whatever is there. Finger 0 is the mouse.
  /// Once the player has seen what is there.
  void Tap(Vec2 at);
  /// An eager finger, which something that has just come up doesn't feel.
  void TapAtOnce(Vec2 at);
  void DoubleTap(Vec2 at);
  void Hold(Vec2 at, float seconds);
  void Drag(Vec2 from, Vec2 to, int frames = 6);
  /// Two fingers around a point, so far apart at first and at last.
  void Pinch(Vec2 around, float from, float to, int frames = 6);
  void Wheel(Vec2 at, float notches);
  void Down(Vec2 at, int finger = 0);
  void Move(Vec2 at, int finger = 0);
  void Up(Vec2 at, int finger = 0);

  // Keys.
  /// "Escape", or "Left Ctrl+V". All of it happens between two frames. He has seen what Escape or Return will act on.
  void Key(const std::string& keys);
  void HoldKey(const std::string& key, float seconds);
  void Type(const std::string& text);
  Window& GetWindow() { return program->GetWindow(); }

  // The log.
  std::string Logged() const;
  void ClearLog();
  /// A fault with these words in it has to happen in this test.
  void ExpectFault(const std::string& words);
  /// It may happen.
  void AllowFault(const std::string& words);
  /// The first one that nobody expected; empty when there was none so far.
  std::string FirstFault() const;

  std::unique_ptr<Program> program;
  double patience = 100;  ///< seconds of one wait

 protected:
  /// Fixtures call it before they take away what the program needs, such as its server or its disk.
  void Quit();

 private:
  class Journal;

  bool Await(const std::function<bool()>& condition, double longest, float frameSeconds = FRAME_SECONDS);
  void TapWhenStill(const std::function<Ref<Object>()>& find, const std::function<std::string()>& whyNot,
                    Caller caller);
  void Send(WindowEvent event);

  const OneTime _time;
  const std::unique_ptr<Journal> _journal;
};

}  // namespace engine
