#pragma once

#include <gmock/gmock.h>

#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"
#include "engine/ui.hpp"

namespace engine {

/// A program without a window that shows panels from short templates and is touched like the real one.
struct UiTest : testing::Test {
  UiTest() {
    static const int faults = Style::Load("assets");
    EXPECT_EQ(faults, 0);
  }

  /// Opens a panel written here, at the middle of the screen.
  Ref<Object> Show(const std::string& xml) {
    auto panel = Object::Copy(world.Service<Templates>().Read(xml, "panel"));
    Frame();
    return panel;
  }
  void Frame(int count = 1) {
    for (int i = 0; i < count; ++i) program.Frame(1 / 30.0f);
  }

  Vec2 PixelsOf(const Object& object) {
    const Vec3& at = object.WorldPosition();
    const Vec2 pixels = screen.ToPixels({at.x, at.y});
    return {pixels.x, 720 - pixels.y};
  }
  void Down(Vec2 at) { program.GetWindow().Inject({.kind = WindowEvent::TouchDown, .at = at}), Frame(); }
  void Move(Vec2 at) { program.GetWindow().Inject({.kind = WindowEvent::TouchMove, .at = at}), Frame(); }
  void Up(Vec2 at) { program.GetWindow().Inject({.kind = WindowEvent::TouchUp, .at = at}), Frame(); }
  void Tap(Vec2 at) { Down(at), Up(at); }
  void Tap(const Ref<Object>& object) { Tap(PixelsOf(*object)); }
  void Key(const std::string& key) { program.GetWindow().Inject({.kind = WindowEvent::KeyDown, .key = key}), Frame(); }
  void Type(const std::string& text) { program.GetWindow().Inject({.kind = WindowEvent::Text, .text = text}), Frame(); }

  Program program{{.width = 1280, .height = 720, .headless = true}};
  World& world = program.GetWorld();
  Screen& screen = world.Service<Screen>();
};

}  // namespace engine
