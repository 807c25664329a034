// What a frame costs at 1280 × 720, on one core unless a name says otherwise.
#include "engine/draw/canvas.hpp"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"

namespace engine {
namespace {

struct Screen {
  Canvas canvas{1280, 720};

  explicit Screen(int threads = 1) {
    Canvas::SetMostThreads(threads);
    static const int faults = Style::Load("assets");
    benchmark::DoNotOptimize(faults);
    canvas.SetTransform(Affine::Scale(0.9375f, 0.9375f));
  }
};

/// A window full of rows: 500 widgets, half of them texts, a quarter icons and a quarter frames.
void Widgets(benchmark::State& state) {
  Screen screen(int(state.range(0)));
  const bool changes = state.range(1);
  int frame = 0;
  Canvas& canvas = screen.canvas;
  std::vector<TextLayout> labels;
  for (int i = 0; i < 250; i++)
    labels.emplace_back(i % 2 ? fmt::format("Division {}", i) : fmt::format("第{}裝甲師", i), Style::GetText("text"));
  const Sprite *window = Style::FindSprite("window"), *button = Style::FindSprite("button"),
               *icon = Style::FindSprite("steel");
  for (auto _ : state) {
    canvas.Clear(Rgb(changes ? ++frame & 0xff : 0));  // another ground: everything is drawn again
    canvas.Draw(*window, {20, 20, 1325, 728});
    for (int i = 0; i < 125; i++) {
      const Rect r = {30 + i % 9 * 146.f, 40 + i / 9 * 50.f, 140, 44};
      canvas.Draw(*button, r);
      canvas.Draw(*icon, {r.x + 6, r.y + 6, 32, 32});
      canvas.Draw(labels[2 * i], {r.x + 42, r.y});
      canvas.Draw(labels[2 * i + 1], {r.x + 42, r.y + 18});
    }
    canvas.Flush();
  }
}
BENCHMARK(Widgets)
    ->ArgNames({"threads", "changes"})
    ->Args({1, 1})
    ->Args({4, 1})
    ->Args({1, 0})
    ->Unit(benchmark::kMillisecond);

/// A landscape of shaded triangles that fills the screen.
void Triangles(benchmark::State& state) {
  Screen screen(int(state.range(1)));
  const int columns = 128, rows = 63;
  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  for (int y = 0; y <= rows; y++) {
    for (int x = 0; x <= columns; x++) {
      const float light = 0.5f + 0.3f * std::sin(x * 0.7f) * std::cos(y * 0.9f);
      vertices.push_back(
          {x * 1366.f / columns, y * 768.f / rows, {light * 0.6f, light * 0.7f, light * 0.4f, 1}, x / 8.f, y / 8.f});
    }
  }
  for (uint32_t y = 0; y < rows; y++) {
    for (uint32_t x = 0; x < columns; x++) {
      const uint32_t a = y * (columns + 1) + x, b = a + 1, c = a + columns + 1, d = c + 1;
      for (const uint32_t index : {a, b, c, b, d, c}) indices.push_back(index);
    }
  }
  const TexturePtr texture = state.range(0) ? Texture::Missing() : nullptr;
  for (auto _ : state) {
    screen.canvas.Triangles(vertices, indices, texture);
    screen.canvas.Flush();
  }
  state.SetLabel(fmt::format("{} triangles{}", indices.size() / 3, texture ? ", textured" : ""));
}
BENCHMARK(Triangles)
    ->ArgNames({"textured", "threads"})
    ->Args({0, 1})
    ->Args({1, 1})
    ->Args({0, 4})
    ->Unit(benchmark::kMillisecond);

/// A label whose text changes: shaping and placing, with letters seen before.
void NewText(benchmark::State& state) {
  Screen screen;
  int number = 0;
  for (auto _ : state) {
    benchmark::DoNotOptimize(
        TextLayout(fmt::format("Reinforcements in {} 秒", ++number), Style::GetText("text")).GetSize());
  }
}
BENCHMARK(NewText)->Unit(benchmark::kMicrosecond);

void Picture(benchmark::State& state) {
  Screen screen;
  const TexturePtr texture = Texture::Make(Image(1280, 720, {200, 100, 50, uint8_t(state.range(0))}));
  screen.canvas.SetTransform(state.range(1) ? Affine::Turn(5) : Affine());
  for (auto _ : state) {
    screen.canvas.Picture(texture, {0, 0, 1280.f + state.range(2), 720.f + state.range(2)});
    screen.canvas.Flush();
  }
  state.SetLabel("a whole screen");
}
BENCHMARK(Picture)
    ->ArgNames({"alpha", "turned", "larger"})
    ->Args({255, 0, 0})
    ->Args({128, 0, 0})
    ->Args({128, 0, 10})
    ->Args({128, 1, 0})
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
