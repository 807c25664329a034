// What a frame costs at 1280 × 720, until the picture is done. "CPU" is that of all threads.
#include "engine/draw/canvas.hpp"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "engine/draw/color.hpp"
#include "engine/draw/style.hpp"

namespace engine {
namespace {

struct Screen {
  Canvas canvas{1280, 720};

  Screen() {
    static const int faults = Style::Load("assets");
    benchmark::DoNotOptimize(faults);
    canvas.SetTransform(Affine::Scale(0.9375f, 0.9375f));
  }
};

/// A window full of rows: 500 widgets, half of them texts, a quarter icons and a quarter frames.
void Widgets(benchmark::State& state) {
  Screen screen;
  Canvas& canvas = screen.canvas;
  std::vector<TextLayout> labels;
  for (int i = 0; i < 250; i++)
    labels.emplace_back(i % 2 ? fmt::format("Division {}", i) : fmt::format("第{}裝甲師", i), Style::GetText("text"));
  const Sprite *window = Style::FindSprite("window"), *button = Style::FindSprite("button"),
               *icon = Style::FindSprite("steel");
  const auto frame = [&] {
    canvas.Clear(Rgb(0));
    canvas.Draw(*window, {20, 20, 1325, 728});
    for (int i = 0; i < 125; i++) {
      const Rect r = {30 + i % 9 * 146.f, 40 + i / 9 * 50.f, 140, 44};
      canvas.Draw(*button, r);
      canvas.Draw(*icon, {r.x + 6, r.y + 6, 32, 32});
      canvas.Draw(labels[2 * i], {r.x + 42, r.y});
      canvas.Draw(labels[2 * i + 1], {r.x + 42, r.y + 18});
    }
    canvas.Finish();
  };
  frame();  // makes the pictures and letters
  for (auto _ : state) frame();
}
BENCHMARK(Widgets)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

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
    screen.canvas.Finish();
  }
  state.SetLabel("a whole screen");
}
BENCHMARK(Picture)
    ->ArgNames({"alpha", "turned", "larger"})
    ->Args({255, 0, 0})
    ->Args({128, 0, 0})
    ->Args({128, 0, 10})
    ->Args({128, 1, 0})
    ->UseRealTime()
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
