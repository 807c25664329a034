/*
 * Sends an order for building work and then notes it with a report and a sound, without waiting
 * for an answer. The centre of a construction and the target level of an upgrade aren't part of
 * the requests; they serve the report.
 */
#include "city/construction/building_orders.hpp"

#include "analytics/Monitor.hpp"
#include "app/device/AudioManager.hpp"
#include "app/session/SocketWorker.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

// The id only decides whether the report counts as one for a gang building.
static void NoteBuildOrder(const MapObjId& id, int32_t weaponType, int32_t level) {
  (id.isGang() ? Monitor::BuildOrUpgradeGangBuilding : Monitor::BuildOrUpgradeBuilding)(weaponType, level);
  AudioManager::Play("action_build_construct");
}

void OrderConstruction(const MapObjId& centre, int32_t weaponType, const Vector2D& plot) {
  SocketWorker::Send<ls::protocol::army::CreateCommonBuildingReq>({weaponType, plot});
  // A new building is reported as level 1.
  NoteBuildOrder(centre, weaponType, 1);
}

void OrderUpgrade(const MapObjId& building, int32_t weaponType, int32_t targetLevel) {
  SocketWorker::Send<ls::protocol::army::UpgradeBuildingReq>({building});
  NoteBuildOrder(building, weaponType, targetLevel);
}

}  // namespace kx
