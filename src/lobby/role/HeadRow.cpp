#include "lobby/role/HeadRow.hpp"

#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/widgets/SetGreyed.hpp"

namespace kx {

COMPONENT(HeadRow) { Bind<&Self::_center, &Self::_iconItem, &Self::OnHead>(type); }

void HeadRow::Show(std::vector<Head> heads, size_t chosen) {
  _heads = std::move(heads);
  Object& row = _center->GetObject();
  FillRows(&row, _iconItem, _heads, [](const Ref<Object>& cell, const Head& head) {
    const auto picture = cell->Find("Picture");
    picture->Get<TextureWidget>()->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, head.id));
    SetGreyed(picture, head.isLocked);
    const auto points = cell->Find("Points");
    points->SetActive(head.isLocked && head.points > 0);
    points->Below<Label>(true)->SetText(std::to_string(head.points));
  });
  _told.reset();
  if (_heads.empty()) return;
  const auto area = row.Above<ScrollArea>();
  const Rect window = area->GetObject().Get<Panel>()->ClipBox();
  const auto cell = [&](size_t index) { return row.Find(std::to_string(index)); };
  const auto place = [&](size_t index) { return area->GetObject().ToLocal(cell(index)->WorldPosition()).x; };
  // The first and the last one come to the middle, too.
  area->contents =
      Rect{place(0) - window.width / 2, window.y, place(_heads.size() - 1) - place(0) + window.width, window.height};
  // It is there at once; only the player's hand makes it slide.
  area->Stop();
  area->Move({window.Center().x - place(chosen), 0});
  _center->CenterOn(cell(chosen));
}

std::optional<size_t> HeadRow::Chosen() const {
  return _heads.empty() || !_center->Centered() ? std::nullopt : RowOf(_center->Centered());
}

void HeadRow::Frame() {
  if (Chosen() == _told) return;
  _told = Chosen();
  onChange();
}

}  // namespace kx
