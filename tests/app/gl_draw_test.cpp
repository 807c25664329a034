/*
 * Draws the scene from above and reads three pixels to learn which circles show under which
 * switches. The constructor sets up the camera and the actors, `Switch` chooses what is drawn, and
 * `Found` renders anew and gives one letter per distance.
 */
#include "app/testers/GLDraw.hpp"

#include <gtest/gtest.h>

#include "app/testers/Cheater.hpp"
#include "engine/draw/canvas.hpp"
#include "engine/draw/image.hpp"
#include "engine/space/camera.hpp"
#include "engine/ui/screen.hpp"

namespace kx {
namespace {

constexpr int Size = 400;

/// Looks straight down, four pixels to a unit.
struct GLDrawTest : testing::Test {
  GLDrawTest() {
    Switch(false, false);
    world.Service<Screen>().SetSize(Size, Size);
    const auto eye = Object::Create("eye");
    eye->SetPosition({0, 100, 0});
    eye->SetEulerAngles({90, 0, 0});
    const auto camera = eye->Add<Camera>();
    camera->orthographic = true;
    // 100 units fill the 400 pixels of height, which makes the four pixels per unit that `Found`
    // counts with.
    camera->halfHeight = 50;
    eye->Add<GLDraw>();
    // These are static and a test may replace them, so they are set anew for each test.
    GLDraw::Selected = [] { return std::vector<GLDraw::Actor>{{.range = 10, .viewRadius = 20, .awareRadius = 30}}; };
    GLDraw::Exposed = [] { return std::vector<GLDraw::Actor>{{.scale = {2, 1, 1}, .range = 10}}; };
  }
  static void Switch(bool all, bool selected) {
    Cheater::SetValue(GLDraw::KEY_ShowCircle_All, all);
    Cheater::SetValue(GLDraw::KEY_ShowCircle_Select, selected);
  }
  /// The colours of the circles on the way to the right, by their distance.
  std::string Found() {
    canvas.Clear({0, 0, 0, 1});
    world.Service<Screen>().Draw(canvas);
    const Image image = canvas.ToImage();
    std::string found;
    for (int units : {10, 20, 30}) {
      const Pixel pixel = image.Pixels()[Size / 2 * Size + Size / 2 + units * 4];
      // Red alone is `r`, with green `y`, with blue `m`. No red means the black background.
      found += pixel.r == 0 ? '-' : pixel.g > 0 ? 'y' : pixel.b > 0 ? 'm' : 'r';
    }
    return found;
  }

  World world;
  Canvas canvas{Size, Size};
};

TEST_F(GLDrawTest, DrawsWhatTheSwitchesSay) {
  EXPECT_EQ(Found(), "---");
  Switch(true, false);
  // A range of 10, scaled by 2, is drawn at 20.
  EXPECT_EQ(Found(), "-r-") << "as large as the actor";
  Switch(true, true);
  EXPECT_EQ(Found(), "rym") << "the selection goes first";
  GLDraw::Selected = [] { return std::vector<GLDraw::Actor>{}; };
  // With both switches on, an empty selection still hides the circles of the others.
  EXPECT_EQ(Found(), "---");
}

}  // namespace
}  // namespace kx
