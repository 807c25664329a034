/*
 * Checks windows with SDL's offscreen driver and headless ones: how places in the window map to
 * the canvas, how the canvas takes the window's shape, when drawing really happens and what is
 * said when a display or OpenGL is missing. Tests with an SDL window resize it and take out the
 * pending events before they look at the result. The environment variables they set stay for the
 * whole process, so each sets what it needs.
 */
#include "engine/draw/window.hpp"

#include <SDL2/SDL.h>
#include <gmock/gmock.h>

#include <cstdlib>

#include "engine/draw/gl/context.hpp"
#include "engine/program/program.hpp"
#include "engine/ui/screen.hpp"

// Weak, so the program links without a leak checker too; the address is then null and has to be
// tested before a call.
extern "C" [[gnu::weak]] void __lsan_disable();
extern "C" [[gnu::weak]] void __lsan_enable();

namespace engine {
namespace {

TEST(WindowTest, WithoutADisplaySaysWhatToDo) {
  for (const char* variable : {"DISPLAY", "WAYLAND_DISPLAY", "SDL_VIDEODRIVER"}) unsetenv(variable);
  try {
    Window window({});
    FAIL() << "there should be no display";
  } catch (const std::runtime_error& error) {
    EXPECT_THAT(error.what(), testing::HasSubstr("--headless"));
  }
}

/// Display drivers keep what they load: while this lives, the leak checker, where there is one, looks away.
struct DriverMayLeak {
  DriverMayLeak() {
    if (__lsan_disable) __lsan_disable();
  }
  ~DriverMayLeak() {
    if (__lsan_enable) __lsan_enable();
  }
};

// SDL finds windows by number, so this counts up until one exists. It needs an open window, or it
// never ends.
SDL_Window* FindShown() {
  SDL_Window* shown = nullptr;
  for (uint32_t id = 0; !shown; ++id) shown = SDL_GetWindowFromID(id);
  return shown;
}

/// As the player does it.
SDL_Window* Resize(Window& window, int width, int height) {
  SDL_Window* shown = FindShown();
  SDL_SetWindowSize(shown, width, height);
  // Taking out all events lets the window learn its new size, and the next event a test reads is
  // then one it pushed itself.
  while (window.NextEvent()) {
  }
  return shown;
}

TEST(WindowTest, PlacesAreTheCanvassWhateverTheWindowsSize) {
  // Stands before the window and so outlives it, which covers closing the driver as well.
  const DriverMayLeak driver;
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window window({.width = 1280, .height = 720});
  SDL_Window* shown = Resize(window, 640, 400);
  SDL_Event event{.motion = {.type = SDL_MOUSEMOTION, .windowID = SDL_GetWindowID(shown), .x = 100, .y = 70}};
  SDL_PushEvent(&event);
  event = {.wheel = {.type = SDL_MOUSEWHEEL, .windowID = SDL_GetWindowID(shown), .mouseX = 100, .mouseY = 70}};
  SDL_PushEvent(&event);
  // The canvas of 1280 by 720 is shown at half size in 640 by 400, which leaves bars of 20 above
  // and below. The point (100, 70) is therefore (100 * 2, (70 - 20) * 2) = (200, 100) on the
  // canvas.
  EXPECT_EQ(window.NextEvent()->at, (Vec2{200, 100}));
  EXPECT_EQ(window.NextEvent()->at, (Vec2{200, 100}));
  EXPECT_EQ(window.GetCanvas().ToImage().Width(), 640);
}

TEST(WindowTest, TheCanvasTakesTheWindowsShapeWhereLayoutsFitIt) {
  const DriverMayLeak driver;
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  Window window({.width = 1280, .height = 720});
  // The height stays 720 and the width follows the window: 960 by 600 gives 720 * 960 / 600 =
  // 1152. The width is held between 960 and 1560, so 600 by 900, which would give 480, stops at
  // 960, and 2000 by 500, which would give 2880, stops at 1560.
  const auto widthIn = [&](int width, int height) {
    Resize(window, width, height);
    window.TakeShape();
    EXPECT_EQ(window.GetCanvas().Height(), 720);
    return window.GetCanvas().Width();
  };
  EXPECT_EQ(widthIn(853, 480), 1280) << "that is the same shape in whole pixels";
  EXPECT_EQ(widthIn(960, 600), 1152);
  EXPECT_EQ(window.GetCanvas().ToImage().Width(), 960) << "without bars";
  EXPECT_EQ(widthIn(600, 900), 960);
  EXPECT_EQ(widthIn(2000, 500), 1560);
}

TEST(WindowTest, OneThatIsLargerThanTheDisplayOpensWithinIt) {
  const DriverMayLeak driver;
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  const Window window({.width = 3840, .height = 2160});
  SDL_Rect display;
  ASSERT_EQ(SDL_GetDisplayUsableBounds(0, &display), 0);
  int width, height;
  SDL_GetWindowSize(FindShown(), &width, &height);
  EXPECT_LT(width, display.w);
  EXPECT_LT(height, display.h);
  // Both sides shrink together, so the shape is still that of 3840 by 2160.
  EXPECT_NEAR(float(width) / height, 16.0f / 9, 0.01f);
}

TEST(WindowTest, WithoutOpenGlSaysWhatToInstall) {
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // drivers are looked for once in a process
  const auto draw = [] {
    setenv("__EGL_VENDOR_LIBRARY_FILENAMES", "/no/driver.json", 1);
    // The exit with code 0 comes after Guard, so it is reached only if Guard takes the failure and
    // returns. The message is then looked for in what the child process wrote to stderr.
    base::Guard("drawing", [] { Canvas(4, 4).Clear({}); });
    std::_Exit(0);
  };
  EXPECT_EXIT(draw(), testing::ExitedWithCode(0), "no OpenGL ES 3.*libgl1-mesa-dri");
}

TEST(WindowTest, NothingIsDrawnUntilSomebodyLooks) {
  struct Green : base::Referable {
    void Draw(Canvas& canvas) { ++times, canvas.Clear({0, 1, 0, 1}); }
    int times = 0;
  } green;
  // An earlier test may have left a context, which would make the check for none below
  // meaningless.
  gl::Context::End();
  Program program({.width = 32, .height = 16, .headless = true});
  program.GetWorld().Service<Screen>().OnDrawWorld.Add(&green, &Green::Draw);
  for (int i = 0; i < 3; i++) program.Frame(0.1f);
  EXPECT_FALSE(gl::Context::Exists());
  // ToImage is what makes the drawing happen. Of the three frames only one is drawn, so `times` is
  // 1.
  EXPECT_EQ(program.GetWindow().GetCanvas().ToImage(), Image(32, 16, {0, 255, 0, 255}));
  EXPECT_EQ(green.times, 1);
}

TEST(WindowTest, HeadlessItDrawsAndTakesEvents) {
  Window window({.width = 32, .height = 16, .headless = true});
  window.GetCanvas().Clear({0, 1, 0, 1});
  window.Present();
  const auto file = std::filesystem::temp_directory_path() / "window_test.png";
  window.SaveScreenshot(file);
  EXPECT_EQ(Image::Load(file), Image(32, 16, {0, 255, 0, 255}));
  std::filesystem::remove(file);
  EXPECT_THROW(window.SaveScreenshot("no/such/folder/a.png"), std::runtime_error);

  EXPECT_FALSE(window.NextEvent());
  // An injected event comes out with its place unchanged, and once, as the queue is empty before
  // and after.
  window.Inject({.kind = WindowEvent::TouchDown, .at = {3, 4}});
  EXPECT_EQ(window.NextEvent()->at, (Vec2{3, 4}));
  EXPECT_FALSE(window.NextEvent());
}

}  // namespace
}  // namespace engine
