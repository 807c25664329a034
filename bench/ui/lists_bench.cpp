/*
 * Times the frames of a list that never rests. Each pass moves the drag panel by 40, runs one
 * frame and finishes the canvas within the measured time. The direction is kept between passes and
 * turned round near either end.
 */
#include <benchmark/benchmark.h>

#include "engine/draw/style.hpp"
#include "engine/program/program.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {
namespace {

/// A list over the whole screen moves all the time: every frame is drawn anew, and rows are filled.
void ScrollsALongList(benchmark::State& state) {
  Style::Load("assets");
  Program program({.width = 1280, .height = 720, .headless = true});
  program.GetWorld().Service<Screen>();
  const auto panel = Object::Copy(program.GetWorld().Service<Templates>().Read(R"(
      <Window titleLiteral="Army staff" width="100%" height="100%"><List class="PanelScrollView" grow="1">
        <ListRow><Sprite sprite="unit-armour" size="40"/><Label name="Name" literal=" " grow="1"/>
          <Bar style="good" value="0.86"/><Button literal="Dispatch"/></ListRow>
      </List></Window>)",
                                                                               "panel"));
  const auto list = panel->Below<PanelScrollView>();
  const int count = static_cast<int>(state.range(0));
  list->Init(
      {}, count,
      [](Ref<Object> row, int index) { row->Find("Name")->Get<Label>()->SetText("Division " + std::to_string(index)); },
      true);
  float way = 40;
  for (auto _ : state) {
    // With 100 rows the way back begins at head index 80, with 10'000 at 9980. Index 0 turns it
    // forward again, so any number of passes finds rows to scroll.
    if (list->HeadIndex() + 20 >= count) way = -40;
    if (list->HeadIndex() == 0) way = 40;
    list->DragPanel()->Move({0, way});
    program.Frame(1 / 30.0f);
    program.GetWindow().GetCanvas().Finish();
  }
  state.counters["rows"] = static_cast<double>(list->MapIndex().size());
}
BENCHMARK(ScrollsALongList)->Arg(100)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace kx
