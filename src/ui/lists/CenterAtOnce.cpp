#include "ui/lists/CenterAtOnce.hpp"

namespace kx {

void CenterAtOnce(const Ref<CenterOnChild>& center, size_t count, size_t chosen) {
  Object& row = center->GetObject();
  const auto area = row.Above<ScrollArea>();
  const Rect window = area->GetObject().Get<Panel>()->ClipBox();
  const auto cell = [&](size_t index) { return row.Find(std::to_string(index)); };
  const auto place = [&](size_t index) { return area->GetObject().ToLocal(cell(index)->WorldPosition()).x; };
  // The first and the last one come to the middle, too.
  area->contents =
      Rect{place(0) - window.width / 2, window.y, place(count - 1) - place(0) + window.width, window.height};
  // It is there at once; only the player's hand makes it slide.
  area->Stop();
  area->Move({window.Center().x - place(chosen), 0});
  center->CenterOn(cell(chosen));
}

}  // namespace kx
