#include <benchmark/benchmark.h>

#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"
#include "engine/ui.hpp"

namespace engine {
namespace {

/// A window full of rows, as large lists are: about 500 widgets, all of them seen.
std::string FullWindow() {
  std::string xml = R"(<Window titleLiteral="Army staff" width="100%" height="100%">
                         <Grid perLine="5" gap="4" width="100%" height="100%">)";
  for (int i = 0; i < 75; ++i) {
    xml += fmt::format(R"(<ListRow gap="6"><Sprite sprite="unit-armour" size="30"/>
                            <Label literal="Division {}" grow="1"/>
                            <Bar style="good" value="0.{}" width="50"/><Button literal="Go" least="0,0"/></ListRow>)",
                       i, i + 10);
  }
  return xml + "</Grid></Window>";
}

struct Bench {
  Bench() {
    static const int faults = Style::Load("assets");
    benchmark::DoNotOptimize(faults);
    program.GetWorld().Service<Screen>();
  }
  Ref<Object> Read(const std::string& xml) { return program.GetWorld().Service<Templates>().Read(xml, "panel"); }
  void Show() {
    program.Frame(0.03f);
    program.GetWindow().GetCanvas().Finish();
  }

  Program program{{.width = 1280, .height = 720, .headless = true}};
};

void ShowsAFullWindow(benchmark::State& state) {
  Bench bench;
  auto panel = Object::Copy(bench.Read(FullWindow()));
  bench.Show();
  const size_t callsBefore = Canvas::DrawCalls();
  float side = 1;
  for (auto _ : state) {
    panel->SetPosition({side = -side, 0, 0});
    bench.Show();
  }
  state.counters["calls"] = {double(Canvas::DrawCalls() - callsBefore), benchmark::Counter::kAvgIterations};
  state.counters["widgets"] = static_cast<double>(panel->AllBelow<Widget>().size());
}
BENCHMARK(ShowsAFullWindow)->Unit(benchmark::kMillisecond)->UseRealTime()->MeasureProcessCPUTime();

void ArrangesAndShowsAFullWindow(benchmark::State& state) {
  Bench bench;
  auto panel = Object::Copy(bench.Read(FullWindow()));
  float side = 1;
  for (auto _ : state) {
    panel->Get<Widget>()->Arrange();
    panel->SetPosition({side = -side, 0, 0});
    bench.Show();
  }
}
BENCHMARK(ArrangesAndShowsAFullWindow)->Unit(benchmark::kMillisecond);

void CopiesATemplate(benchmark::State& state) {
  Bench bench;
  std::string xml = "<Column>";
  for (int i = 0; i < 14; ++i) {
    xml += R"(<Row><Sprite sprite="unit-armour" size="30"/><Label literal="Division"/><Button literal="Go"/>
                <Value value="12"/></Row>)";
  }
  const auto panel = bench.Read(xml + "</Column>");
  for (auto _ : state) {
    auto copy = Object::Copy(panel);
    state.PauseTiming();
    copy->DestroyNow();
    bench.program.GetWorld().Step(0.03f);
    state.ResumeTiming();
  }
  state.counters["widgets"] = static_cast<double>(panel->AllBelow<Widget>(true).size());
}
BENCHMARK(CopiesATemplate)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
