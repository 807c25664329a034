/*
 * Judges whether a building that can't be found any more is also out of view. While its actor is
 * found, HasLeft stores the position and later decides by the last one, so it must be called
 * regularly from the start.
 */
#include "city/construction/BuildingWatch.hpp"

#include "battlefield/actors/Actor.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "battlefield/command/PickInfo.hpp"
#include "troops/production.hpp"
#include "ui/UIManager.hpp"

namespace kx {

bool BuildingWatch::HasLeft(const MapObjId& id, const Component& window) {
  if (const auto actor = PickInfo{._id = id}.FindActor()) {
    _place = actor->TransformPosLogic();
    return false;
  }
  // Without a stored position there is nothing to hold against the screen.
  if (!_place || KindOfBuilding(id)) return false;
  const Rect seen = TerrainCamera::Instance()->GroundOnScreen();  // it may also have been lost before his eyes
  return !TerrainCamera::IsLogicPosInLayerVisibleRect(*_place, seen) &&
         UIManager::TopPopup() == UIManager::PopupAround(window.GetObject());
}

}  // namespace kx
