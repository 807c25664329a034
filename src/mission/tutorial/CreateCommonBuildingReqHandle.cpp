/*
 * Carries out an order for a building in the tutorial. A request that passes the checks becomes a
 * site near no other rule than the ordered place, with its owner's details taken from the centre;
 * the site gets its building state and countdown, goes onto the map, and is paid for in money and
 * steel. The countdown and an instant finish both end in FinishBuild, which acts only on a site
 * still under construction, so whichever comes second does nothing. Finishing the base also
 * completes its mission.
 */
#include "mission/tutorial/CreateCommonBuildingReqHandle.hpp"

#include "battlefield/actors/ActorKinds.hpp"
#include "config/combat.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/small_handlers.hpp"
#include "mission/tutorial/state_handlers.hpp"

namespace kx {

void CreateCommonBuildingReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  constexpr int32_t STILL_BUILDING = 143;
  const ls::protocol::army::CreateCommonBuildingReq::Data& order = request;
  auto& world = Fellow<MoveToEnterHandle>();
  if (world.CheckIsBuild()) return TeachBattleManager::SendErrorCode(STILL_BUILDING);
  const WeaponInfoBean* kind = ActorKinds::FindWeapon(order.type);
  const EnterAttr* center = world.GetCenterEnttr();
  // An unknown type, or a player without a centre, ends the request before anything is counted,
  // built or paid.
  if (!kind || !center) return;

  Fellow<BuildBuildingListReqHandle>().AddNum(order.type);
  EnterAttr site = CreateEnterAttr(*kind, order.pos, *center);
  // Done before the site is added, so that it enters the map with its building state, which
  // FinishBuild looks for.
  BeginWork(site);
  world.AddBuildingEnterAtter(site);
  Fellow<SynRoleInfoHandle>().ReduceMoney(BuildBuildingListReqHandle::MONEY_COST);
  Fellow<SynRoleInfoHandle>().ReduceSteel(BuildBuildingListReqHandle::STEEL_COST);
}

MapObjId CreateCommonBuildingReqHandle::NextId(int32_t type) {
  // The base has a fixed id, because the mission check and the army queue refer to it by that id.
  if (type == Kind::BARRACKS) return tutorial::FACTORY;
  // Counts up from the base's number past ids in use. With the base's number plus 1 and plus 2 on
  // the map, the result is plus 3. This matters after loading, when `_index` starts at 1 again but
  // the loaded buildings keep their ids.
  const auto next = [this] { return MapObjId{tutorial::PLAYER, tutorial::FACTORY.instance + _index}; };
  while (Fellow<MoveToEnterHandle>().GetAttrByID(next())) ++_index;
  return next();
}

EnterAttr CreateCommonBuildingReqHandle::CreateEnterAttr(const WeaponInfoBean& kind, const Vector2D& place,
                                                         const EnterAttr& center) {
  // Made whole before it is multiplied, so the result is a multiple of the level.
  const int32_t hp = ToInt(kind.hpFactor * static_cast<float>(kind.assessHp)) * tutorial::BUILDING_LEVEL;
  return {.id = NextId(kind.id),
          .pName = center.pName,
          .name = kind.name,
          .gangId = center.gangId,
          .gangName = center.gangName,
          .gangIcon = center.gangIcon,
          .level = tutorial::BUILDING_LEVEL,
          .curpos = place,
          .objAttr = {.speed = kind.moveSpeed * 10,
                      .range = kind.attackRange,
                      .viewRadius = kind.viewRadius,
                      .coliRadius = kind.collisionRadius,
                      .awareRadius = kind.viewRadius,
                      .weaType = kind.id,
                      .orgType = kind.serviceType,
                      .curHp = hp,
                      .maxHp = hp,
                      .morale = kind.morale,
                      .sumHp = hp},
          .campId = center.campId,
          .curNum = 1};
}

void CreateCommonBuildingReqHandle::BeginWork(EnterAttr& site) {
  const int32_t seconds = BuildBuildingListReqHandle::BuildingSeconds(site.objAttr.weaType);
  site.objAttr.curState = {tutorial::word::BUILDING, {{MapObjState::Buiding, {.totalTime = seconds}}}};
  ++site.lastUpdateTime;
  Run(StartMission(site.id, seconds));
}

// Static, with the id by value: the wait outlives the caller's `site`, so the coroutine must not
// hold a reference to it or to the handler.
Task CreateCommonBuildingReqHandle::StartMission(MapObjId id, int32_t seconds) {
  co_await Seconds(static_cast<float>(seconds));
  FinishBuild(id);
}

void CreateCommonBuildingReqHandle::FinishBuild(const MapObjId& id) {
  const auto world = TeachBattleManager::GetTeachBattleProtocol<MoveToEnterHandle>();
  // Looked up anew, since the tutorial may have closed or the building may have gone during the
  // wait.
  const EnterAttr* site = world ? world->GetAttrByID(id) : nullptr;
  if (!site || site->objAttr.curState.value != tutorial::word::BUILDING) return;
  // Read before the world changes, so that `site` isn't needed after SetBuildingFinish.
  const bool isBase = site->objAttr.weaType == Kind::BARRACKS;
  world->SetBuildingFinish(id);
  if (isBase) {
    TeachBattleManager::GetTeachBattleProtocol<LogicSynMissionDataReqHandle>()->RunNextMission(tutorial::BUILD_BASE);
  }
}

}  // namespace kx
