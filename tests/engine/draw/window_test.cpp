#include "engine/draw/window.hpp"

#include <gmock/gmock.h>

#include <cstdlib>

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
  window.Inject({.kind = WindowEvent::TouchDown, .at = {3, 4}});
  EXPECT_EQ(window.NextEvent()->at, (Vec2{3, 4}));
  EXPECT_FALSE(window.NextEvent());
}

}  // namespace
}  // namespace engine
