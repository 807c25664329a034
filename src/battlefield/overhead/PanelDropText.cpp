/*
 * Shows short lines over a place on the map, and recycles its widgets through a pool. A caller
 * asks `HasRoomAt`, takes a widget and calls `Init`, which fills the rows and starts the rise.
 * `OnRisen` then puts the widget back. The count of those shown limits how many rise, and also
 * picks the sideways shift.
 */
#include "battlefield/overhead/PanelDropText.hpp"

#include "app/pools/PoolManager.hpp"
#include "base/text.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "engine/space/camera.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelDropText) {
  Bind<&Self::_go_grid, &Self::_go_item>(type);
  BindOptional<&Self::duration, &Self::interval, &Self::hight, &Self::hightFactor>(type);
}

bool PanelDropText::HasRoomAt(const Vec3& worldPos) {
  if (_rising >= MOST_AT_ONCE) return false;
  const Vec3 seen = TerrainCamera::Instance()->RawCamera()->WorldToViewport(worldPos);
  // A place behind the camera can still project into the unit square, hence the test of the depth.
  return seen.z > 0 && Rect{0, 0, 1, 1}.Contains({seen.x, seen.y});
}

Ref<PanelDropText> PanelDropText::Take() {
  const Ref<Object> spare = PoolManager::Instance()->Alloc(POOL);
  return (spare ? spare : UIManager::AddSceneUI("Panels", "panelDropText"))->Get<PanelDropText>();
}

void PanelDropText::Init(const Lines& drops, const Vec3& worldPos) {
  constexpr float OVER_THE_PLATE = 34;
  constexpr float ASIDE[] = {0, 22, -20, 10, -12};  // so that one hit doesn't cover the next
  _lift = OVER_THE_PLATE;
  // With 7 already rising, 7 % 5 = 2 gives a shift of -20.
  _aside = ASIDE[static_cast<size_t>(_rising) % std::size(ASIDE)];
  _drops = drops;
  GetObject().SetActive(true);
  const auto lines = MakeRows(_go_grid, _go_item, drops.Size());
  for (auto line = lines.begin(); const auto& [text, isNumber] : drops) {
    const auto label = (*line++)->Below<Label>();
    label->SetStyle(isNumber ? "hurt" : "head.progress");
    label->SetText(std::string(Trim(text)));
  }
  Rise(lines, worldPos);
}

void PanelDropText::OnRisen() {
  GetObject().SetActive(false);
  PoolManager::Instance()->Recycle(POOL, &GetObject());
}

}  // namespace kx
