#include <benchmark/benchmark.h>

#include "app/testers/PanelPreview.hpp"
#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"

namespace kx {
namespace {

/// The lobby's bars and buttons over its map, until the picture is done.
void ShowsTheLobby(benchmark::State& state) {
  Style::Load("assets");
  Program program({.width = 1280, .height = 720, .headless = true});
  PanelPreview::LoadTexts("en");
  PanelPreview::LoadTables();
  PanelPreview::Show("panelGameLobby");
  const auto frame = [&] {
    program.Frame(1 / 30.0f);
    program.GetWindow().GetCanvas().Finish();
  };
  for (int i = 0; i < 30; ++i) frame();  // until all has moved in
  for (auto _ : state) frame();
}
BENCHMARK(ShowsTheLobby)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

}  // namespace
}  // namespace kx
