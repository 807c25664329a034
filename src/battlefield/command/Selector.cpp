#include "battlefield/command/Selector.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "ui/UIManager.hpp"

namespace kx {

COMPONENT(Selector) {}

bool Selector::PickBlocked() const { return UIManager::Popuping() || !_enablePick; }

void Selector::SetMultiSelections(Picks picks) {
  EventBroadcast offer;
  OnSelecting(picks, offer);
  if (offer.Skipped()) return;
  MarkActors(false);
  _selections = std::move(picks);
  MarkActors(true);
  OnSelectionChange();
}

void Selector::ClearSelection() {
  MarkActors(false);
  _selections.clear();
  PickGround(World::Current().Service<Screen>().PixelSize() / 2);
}

void Selector::PickGround(Vec2 screen) {
  const Vec3 ground = TerrainCamera::Instance()->ScreenToGroundPoint(screen);
  SetSingleSelection({._logicPos = TerrainCamera::WorldPosToLogicPos(ground)});
}

void Selector::MarkActors(bool selected) const {
  for (const PickInfo& pick : _selections) {
    const auto actor = pick._id ? ActorManager::Instance()->TryGetActor(*pick._id) : nullptr;
    if (actor) actor->SetIsSelected(selected);
  }
}

}  // namespace kx
