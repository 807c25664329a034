/*
 * Draws on a small canvas and compares the pixels read back with colours or counts worked out by
 * hand. Drawing calls are collected and carried out on a flush or when an image is asked for, so
 * several tests change or drop things in between and check that the result doesn't suffer. Other
 * tests compare two canvases that must agree, count draw calls or read the messages for failures.
 * A new canvas starts out black, which tests without a Clear rely on.
 */
#include "engine/draw/canvas.hpp"

#include <gmock/gmock.h>

#include <fstream>

#include "engine/draw/color.hpp"
#include "engine/draw/gl/shader_program.hpp"
#include "engine/draw/sprite.hpp"
#include "engine/draw/text.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

constexpr Pixel BLACK = {0, 0, 0, 255}, WHITE = {255, 255, 255, 255}, RED = {255, 0, 0, 255};

struct CanvasTest : testing::Test {
  Canvas canvas{40, 30};

  // Reads the whole canvas back for one pixel, which also carries out what was drawn so far. Loops
  // over many pixels should take one image instead.
  Pixel At(int x, int y) { return canvas.ToImage().At(x, y); }
  int Count(Pixel wanted) {
    const Image image = canvas.ToImage();
    return int(std::count(image.Pixels().begin(), image.Pixels().end(), wanted));
  }
};

TEST_F(CanvasTest, ShowsAPictureAsItsLookSays) {
  const TexturePtr red = Texture::Make(Image(4, 4, RED)), clear = Texture::Make(Image(4, 4, {255, 0, 0, 128}));
  const struct {
    TexturePtr texture;
    Look look;
    Pixel expected;
  } cases[] = {
      {red, {}, RED},
      {clear, {}, {255, 127, 127, 255}},
      {red, {.tint = {0.5f, 1, 1, 1}}, {128, 0, 0, 255}},
      {red, {.tint = {1, 1, 1, 0}}, WHITE},
      {red, {.grey = true}, {76, 76, 76, 255}},
      {red, {.mask = clear}, {255, 127, 127, 255}},
      {red, {.tint = {1, 1, 1, 0.5f}, .grey = true, .mask = clear}, {210, 210, 210, 255}},
  };
  // Pixel for pixel, enlarged, turned by a right angle: the same colours.
  const Affine places[] = {{}, Affine::Scale(3, 3), Affine::Move(20, 0) * Affine::Turn(90) * Affine::Scale(2, 2)};
  // Over white, an alpha of 128 leaves 255 - 128 = 127 of green and blue. Grey red is 0.299 * 255
  // = 76. In the last case tint and mask multiply to an alpha of 0.25, giving 76 * 0.25 + 255 *
  // 0.75 = 210.
  for (auto& [texture, look, expected] : cases) {
    for (const Affine& place : places) {
      canvas.SetTransform(place);
      canvas.Clear({1, 1, 1, 1});
      canvas.Picture(texture, {2, 2, 4, 4}, look);
      // The picture covers 2 to 6 both ways, so (4, 4) is its middle, and the same transform tells
      // where that lands. Rounding may differ by one.
      const Vec2 middle = place({4, 4});
      const Pixel seen = At(int(middle.x), int(middle.y));
      EXPECT_NEAR(seen.r, expected.r, 1) << &expected - &cases[0].expected;
      EXPECT_NEAR(seen.g, expected.g, 1);
      EXPECT_NEAR(seen.b, expected.b, 1);
    }
  }
}

TEST_F(CanvasTest, APictureGoesOnWithItsEdges) {
  Image half(4, 4, WHITE);
  for (int y = 0; y < 4; y++) half.At(3, y) = RED;
  const TexturePtr texture = Texture::Make(half);
  // The source parts lie wholly beside the 4 pixels of the picture. To the left its white first
  // column goes on, to the right its red last one, and no black may show through.
  for (const auto& [x, expected] : {std::pair{-40.0f, WHITE}, {-4.0f, WHITE}, {4.0f, RED}, {40.0f, RED}}) {
    canvas.Clear({0, 0, 0, 1});
    canvas.Picture(texture, {0, 0, 20, 20}, Rect{x, 0, 4, 4});
    EXPECT_EQ(Count(expected), 20 * 20) << x;
  }
}

TEST_F(CanvasTest, FillsAPictureFromTheRightSide) {
  const TexturePtr red = Texture::Make(Image(2, 2, RED));
  const Vec2 left = {2, 10}, right = {17, 10}, top = {10, 2}, bottom = {10, 17}, topRight = {12, 4},
             bottomLeft = {7, 15};
  // The picture is 20 pixels wide, so half of it ends at x = 10 and 0.3 of its height at y = 6.
  // Radial fills run clockwise from the top: 0.25 is the upper right quarter, and 0.9 leaves out
  // the last 36 degrees, where (8, 2) lies. Reversed ones start from the opposite side or run the
  // other way round.
  const struct {
    Fill fill;
    std::vector<Vec2> in, out;
  } cases[] = {
      {{FillShape::Horizontal, 0.5f}, {left}, {right}},
      {{FillShape::Horizontal, 0.5f, true}, {right}, {left}},
      {{FillShape::Vertical, 0.3f}, {top}, {bottom}},
      {{FillShape::Vertical, 0.3f, true}, {bottom}, {top}},
      {{FillShape::Radial, 0.25f}, {topRight}, {left, bottom, bottomLeft}},
      {{FillShape::Radial, 0.9f}, {topRight, right, bottom, bottomLeft, left}, {{8, 2}}},
      {{FillShape::Radial, 0.25f, true}, {{7, 4}}, {topRight, right, bottomLeft}},
      {{FillShape::Radial, 0}, {}, {topRight, right, bottom, left}},
      {{FillShape::Horizontal, 0}, {}, {left, right}},
      {{FillShape::Radial, 1}, {topRight, right, bottom, left}, {}},
  };
  for (auto& [fill, in, out] : cases) {
    canvas.Clear({0, 0, 0, 1});
    canvas.Picture(red, {0, 0, 20, 20}, {.fill = fill});
    for (const Vec2 p : in)
      EXPECT_EQ(At(int(p.x), int(p.y)), RED) << int(fill.shape) << ' ' << fill.amount << " at " << p.x << ' ' << p.y;
    for (const Vec2 p : out)
      EXPECT_EQ(At(int(p.x), int(p.y)), BLACK) << int(fill.shape) << ' ' << fill.amount << " at " << p.x << ' ' << p.y;
  }
}

TEST_F(CanvasTest, StretchesAFrameBetweenItsCorners) {
  Image frame(5, 5, WHITE);
  for (int i = 0; i < 5; i++) frame.At(i, 0) = frame.At(0, i) = frame.At(4, i) = frame.At(i, 4) = RED;
  canvas.Draw(Sprite(Texture::Make(frame), Sprite::Sliced, {2, 2, 2, 2}), {4, 3, 30, 20});
  // Corners keep their size and only the parts between them stretch, so the red border stays one
  // pixel wide: two rows of 30 and two columns of 18. Inside remain 28 by 18 white pixels.
  EXPECT_EQ(Count(RED), 2 * 30 + 2 * 18);
  EXPECT_EQ(Count(WHITE), 28 * 18);
}

TEST_F(CanvasTest, ClipsNestAndFadeOut) {
  canvas.PushClip({5, 5, 20, 20});
  canvas.PushClip({10, 0, 100, 10});
  canvas.Rectangle({0, 0, 40, 30}, {1, 0, 0, 1});
  canvas.PopClip();
  canvas.PopClip();
  // The clips overlap from x = 10 to 25 and from y = 5 to 10, and both must hold.
  EXPECT_EQ(Count(RED), 15 * 5);

  canvas.Clear({0, 0, 0, 1});
  canvas.PushClip({0, 0, 40, 30}, {10, 0});
  canvas.Flush();  // open clips outlast it
  canvas.Rectangle({0, 0, 40, 30}, {1, 0, 0, 1});
  canvas.PopClip();
  // The clip fades over 10 pixels at the left and right. Measured at pixel centres, x = 0 gets 0.5
  // / 10 of 255, about 13, and x = 5 gets 5.5 / 10, about 140. Upwards there is no fade, so (20,
  // 0) is fully red.
  EXPECT_NEAR(At(0, 15).r, 13, 1);
  EXPECT_NEAR(At(5, 15).r, 140, 1);
  EXPECT_EQ(At(20, 0), RED);
  EXPECT_NEAR(At(39, 15).r, 13, 1);
  // The last clip was already closed, so one more PopClip has no partner and must throw.
  EXPECT_THROW(canvas.PopClip(), std::logic_error);
}

TEST_F(CanvasTest, NeighbouringTrianglesNeitherShareNorMissAPixel) {
  // A fan around an odd point that covers everything, half transparent: any pixel drawn twice or never stands out.
  std::vector<Vertex> vertices = {{17.3f, 11.9f, {1, 0, 0, 0.5f}}};
  std::vector<uint32_t> indices;
  for (uint32_t i = 0; i < 23; i++) {
    const float angle = i * 2 * Pi / 23;
    vertices.push_back({17.3f + 60 * std::cos(angle), 11.9f + 60 * std::sin(angle), {1, 0, 0, 0.5f}});
    // The remainder joins the last triangle to the first point of the rim and closes the fan. Its
    // radius of 60 reaches past all four corners of the canvas.
    indices.insert(indices.end(), {0, 1 + i, 1 + (i + 1) % 23});
  }
  canvas.Triangles(vertices, indices);
  // Half red over black gives 128. A pixel drawn twice would have about 192 and a missed one 0, so
  // the full count rules out both.
  EXPECT_EQ(Count({128, 0, 0, 255}), 40 * 30);
  // There are 24 vertices, so index 99 must be refused before it is used.
  EXPECT_THROW(canvas.Triangles(vertices, std::vector<uint32_t>{0, 1, 99}), std::out_of_range);
}

TEST_F(CanvasTest, ATextureRepeatsBeyondItsEnds) {
  Image halves(8, 1, RED);
  for (int x = 4; x < 8; x++) halves.At(x, 0) = WHITE;
  canvas.Triangles(std::vector<Vertex>{{0, 0, {}, -1, 0}, {40, 0, {}, 1.5f, 0}, {0, 60, {}, -1, 7}},
                   std::vector<uint32_t>{0, 1, 2}, Texture::Make(halves));
  const Image image = canvas.ToImage();
  // The texture coordinate runs from -1 to 1.5 over 40 pixels, so one repeat takes 16 of them, 8
  // red and 8 white. The loop ends at 36 because the triangle's slanted side cuts off the last
  // pixels of the row.
  for (int x = 0; x < 36; x++) {
    if (x % 8 <= 1 || x % 8 >= 6) continue;  // where the colours meet
    EXPECT_EQ(image.At(x, 1), x / 8 % 2 ? WHITE : RED) << x;
  }
}

TEST_F(CanvasTest, WhatChangesIsDrawnWhateverStays) {
  // One canvas goes on from picture to picture, a new one draws each from nothing.
  const TexturePtr red = Texture::Make(Image(9, 9, {255, 0, 0, 99}));
  Canvas lasting(300, 200);
  // A fixed seed gives the same frames on each run, so a failing frame number can be repeated.
  std::minstd_rand random(1);
  std::vector<std::array<float, 4>> things(12);
  for (int frame = 0; frame < 60; frame++) {
    // Changes one thing and leaves eleven as they were, the case in which a canvas could wrongly
    // reuse earlier work. The first thing also sets the clip, so changing it affects them all.
    for (float& value : things[random() % things.size()]) value = random() % 200;
    // The texture stays the same object while its content changes, so comparing textures by
    // identity isn't enough to see that a picture needs drawing again.
    if (frame % 20 == 0) red->Update(Image(9, 9, {0, 255, uint8_t(frame), 99}));
    auto draw = [&](Canvas& canvas) {
      canvas.Clear({0.1f, 0.2f, 0.3f, 1});
      canvas.PushClip({0, 0, 300, things[0][0]}, {0, things[0][1]});
      for (size_t i = 0; i < things.size(); i++) {
        const auto [x, y, width, height] = things[i];
        if (i % 3 == 0) canvas.Picture(red, {x, y, width, height}, {.fill = {FillShape::Radial, 0.7f}});
        if (i % 3 == 1) canvas.Draw(TextLayout("Ag", {.size = 20}), {x, y});
        if (i % 3 == 2)
          canvas.Triangles(std::vector<Vertex>{{x, y}, {width, height}, {width, y, {1, 0, 1, 1}}},
                           std::vector<uint32_t>{0, 1, 2});
      }
      canvas.PopClip();
      return canvas.ToImage();
    };
    Canvas fresh(300, 200);
    ASSERT_EQ(draw(lasting), draw(fresh)) << frame;
    // Leaves something on the lasting canvas that the next frame doesn't know of, and its Clear
    // has to remove it.
    if (frame % 7 == 0) lasting.Rectangle({3, 3, 30, 30}, {});  // without a clear
  }
}

TEST_F(CanvasTest, IsDrawnAtItsRealPixels) {
  const Sprite disc(R"(<svg viewBox="0 0 10 10"><circle cx="5" cy="5" r="4" fill="red"/></svg>)", {10, 10});
  const auto draw = [&](Canvas& on) {
    on.Clear({0, 0, 0, 1});
    const Clipped clipped(on, {2, 0, 30, 30});
    on.Draw(disc, {0, 0, 10, 10});
    on.Draw(TextLayout("Ag", {.size = 12}), {12, 8});
    return on.ToImage();
  };
  Canvas large(120, 90);
  large.SetTransform(Affine::Scale(3, 3));
  // The canvas still measures 40 by 30 units but now has three pixels to each. The result must
  // equal a canvas of 120 by 90 drawn at scale 3, so shapes and letters are made at the final
  // size, not enlarged afterwards.
  canvas.SetResolution(120, 90);
  EXPECT_EQ(draw(canvas), draw(large));
  EXPECT_EQ(canvas.Width(), 40);
}

TEST_F(CanvasTest, DrawsSmallThingsTogetherAlsoWhenTheyOverflowTheAtlas) {
  const TexturePtr red = Texture::Make(Image(4, 4, RED));
  const size_t callsBefore = Canvas::DrawCalls();
  for (int i = 0; i < 20; i++) {
    canvas.Rectangle({0, 20, 5, 5}, {});
    canvas.Picture(Texture::Make(Image(4, 4, WHITE)), {8, 20, 4, 4});
    canvas.Draw(TextLayout("Ag", {.size = 10}), {20, 15});
  }
  canvas.Picture(red, {0, 0, 4, 4});
  canvas.Flush();
  // Sixty-one things of three kinds, with separate textures, share one draw call. The counter
  // belongs to the class and not to one canvas, hence the difference.
  EXPECT_EQ(Canvas::DrawCalls() - callsBefore, 1u);

  canvas.Picture(red, {4, 0, 4, 4});
  // These need 300 * 65536, nearly 20 million pixels, more than the atlas holds. The red picture
  // is drawn before and after, and its 3 * 16 pixels must come out right either way.
  for (int i = 0; i < 300; i++) canvas.Picture(Texture::Make(Image(256, 256, WHITE)), {30, 0, 256, 256});
  canvas.Picture(red, {8, 0, 4, 4});
  EXPECT_EQ(Count(RED), 3 * 4 * 4);
}

TEST_F(CanvasTest, TurnedThingsHaveSmoothSidesAndKeepToTheClip) {
  const Clipped clipped(canvas, {0, 0, 20, 30});
  canvas.Line({0, 5}, {40, 15}, 4, {1, 0, 0, 1});
  const Image image = canvas.ToImage();
  for (int x = 2; x < 40; x++) {
    float ink = 0;
    for (int y = 0; y < 30; y++) ink += image.At(x, y).r / 255.f;
    // The line rises by 10 over 40 pixels, a slope of 0.25, so a column cuts its thickness of 4 at
    // a length of 4 * 1.03 = 4.12. Partly covered pixels add fractions to this sum. From x = 20 on
    // the clip leaves nothing.
    EXPECT_NEAR(ink, x < 20 ? 4 * std::hypot(1, 0.25f) : 0, 0.1f) << x;
  }
}

TEST_F(CanvasTest, ATextureTooLargeForTheCardIsToldAndShownCoarser) {
  Image wide(4100, 2, RED);
  for (int x = 2050; x < 4100; x++) wide.At(x, 0) = wide.At(x, 1) = WHITE;
  const TexturePtr texture = Texture::Make(wide);
  texture->name = "panorama";
  // Lowers the limit of the current context, so that a picture 4100 wide is too large on whatever
  // card the test runs.
  gl::Context::Current().largestTexture = 2048;
  testing::internal::CaptureStderr();
  canvas.Picture(texture, {0, 0, 40, 30});
  EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::ContainsRegex("panorama.*4100.*2048.*smaller"));
  EXPECT_EQ(At(5, 5), RED);
  EXPECT_EQ(At(35, 5), WHITE);

  gl::Context::End();  // the next one has all its room again, and gets the picture anew
  canvas.Picture(texture, {0, 0, 40, 15});
  // Half of the new picture is 20 by 15. The red half of the former one was 30 high, so this count
  // also shows that nothing drawn in the ended context remains.
  EXPECT_EQ(Count(RED), 20 * 15);
}

TEST_F(CanvasTest, AShaderThatDoesNotCompileIsToldWithFileAndLine) {
  const TempFolder folder;
  const std::string sound = folder.path / "sound.glsl", broken = folder.path / "broken.glsl";
  std::ofstream(sound) << "const float one = 1.0;\n\n\n\n";
  std::ofstream(broken) << "void main() {\n  float sum = one + two;\n}\n";
  gl::Context::Current();
  const auto says = [](const std::string& text) {
    return testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(text));
  };
  EXPECT_THAT([&] { gl::ShaderProgram({sound, broken}, ""); }, says("broken.glsl:2"));
  EXPECT_THAT([&] { gl::ShaderProgram({"lost.glsl"}, ""); }, says("lost.glsl can't be read"));
}

TEST_F(CanvasTest, StandsWildPlaces) {
  // Huge, infinite, undefined and tiny numbers are paired in both orders as places, fills, clips
  // and transforms. No pixels are checked: the test passes if nothing throws or crashes, including
  // the Flush at the end that carries out what still waits.
  const float wild[] = {1e30f, -1e30f, std::numeric_limits<float>::infinity(), std::nanf(""), 1e-30f, 0};
  const TexturePtr red = Texture::Make(Image(3, 3, RED));
  for (const float a : wild) {
    for (const float b : wild) {
      canvas.Picture(red, {a, b, b, a}, {.fill = {FillShape::Radial, a}});
      canvas.Line({a, b}, {b, 5}, 3, {});
      canvas.Triangles(std::vector<Vertex>{{a, b}, {10, 10}, {b, 20, {}, a, b}}, std::vector<uint32_t>{0, 1, 2}, red);
      canvas.PushClip({a, a, b, b}, {b, a});
      canvas.SetTransform({a, 1, b, 2, 5, 5});
      canvas.Picture(red, {1, 1, 5, 5});
      canvas.SetTransform({});
      canvas.PopClip();
    }
  }
  canvas.Flush();
}

TEST_F(CanvasTest, ATextureGoesWithItsLastHolder) {
  TexturePtr texture = Texture::Make(Image(4, 4, RED));
  const std::weak_ptr<const Bitmap> bitmap = texture->GetBitmap();
  canvas.Picture(texture, {0, 0, 4, 4});
  texture->Update(Image(4, 4, WHITE));  // what was drawn before stays as it was
  canvas.Picture(texture, {10, 0, 4, 4});
  // The canvas has yet to draw both pictures, so it must itself keep what they need.
  texture.reset();
  EXPECT_EQ(At(1, 1), RED);
  EXPECT_EQ(At(11, 1), WHITE);
  // Reading pixels has carried out the drawing, after which neither the canvas nor the updated
  // texture may hold on to the first bitmap.
  EXPECT_TRUE(bitmap.expired());
}

}  // namespace
}  // namespace engine
