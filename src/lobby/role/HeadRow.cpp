/*
 * Shows portraits in a row and reports when another one reaches the middle. Show fills the cells
 * and centres one; Frame then compares the centred row with the last one told.
 */
#include "lobby/role/HeadRow.hpp"

#include "ui/goods/IconBundleManager.hpp"
#include "ui/lists/CenterAtOnce.hpp"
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
    // Only a head locked by points loses its button. An officer's locked head has 0 points and can
    // still be centred.
    const bool needsPoints = head.isLocked && head.points > 0;
    cell->Get<Button>()->SetEnabled(!needsPoints);
    points->SetActive(needsPoints);
    points->Below<Label>(true)->SetText(std::to_string(head.points));
  });
  // Forgetting the last report makes Frame announce the new row's choice, even at the same index.
  _told.reset();
  if (_heads.empty()) return;
  CenterAtOnce(_center, _heads.size(), chosen);
}

std::optional<size_t> HeadRow::Chosen() const {
  return _heads.empty() || !_center->Centered() ? std::nullopt : RowOf(_center->Centered());
}

void HeadRow::Frame() {
  if (Chosen() == _told) return;
  // Set before the event, so a listener that calls Show can clear it again.
  _told = Chosen();
  onChange();
}

}  // namespace kx
