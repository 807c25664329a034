/*
 * Answers the client's tutorial requests, partly from records kept here and partly by asking other
 * handlers through `Fellow`. Orders to move or attack are tested along a straight line, then
 * passed to `MoveToEnterHandle` or refused with an error code. The build menu is kept between
 * requests, so that the counts from `AddNum` and an added kind last, while its money, people and
 * steel are read from the role for each reply.
 */
#include "mission/tutorial/small_handlers.hpp"

#include "battlefield/actors/ActorManager.hpp"
#include "battlefield/command/SelectHandler.hpp"
#include "battlefield/map/TerrainDatabase.hpp"
#include "config/kinds.hpp"
#include "mission/tutorial/BuildListReqHandle.hpp"
#include "mission/tutorial/LogicSynMissionDataReqHandle.hpp"
#include "mission/tutorial/MoveToEnterHandle.hpp"
#include "mission/tutorial/TeachBattleManager.hpp"
#include "mission/tutorial/state_handlers.hpp"

namespace kx {
namespace {

constexpr int32_t WAY_IS_BLOCKED = 19;

void MarkAttack(const Vector2D& place) {
  SelectHandler::Instance()->ShowFlagTarget(SelectHandler::ATTACK_TARGET, place);
}

}  // namespace

// Orders.

bool MoveFindPathReqHandle::CanPass(int32_t armyType, const Vector2D& from, const Vector2D& dest) {
  constexpr int32_t FIRST_AIRCRAFT = 101, LAST_AIRCRAFT = 104;
  constexpr float MOST_STEPS = 100;
  if (armyType >= FIRST_AIRCRAFT && armyType <= LAST_AIRCRAFT) return true;
  const Vec3 start{from.x, 0, from.y}, end{dest.x, 0, dest.y};
  // One step for each unit of length begun: 7.2 units give 8 steps and so 9 tested places, both
  // ends included. Beyond 100 units the places lie further apart, for 250 units 2.5 from one to
  // the next. The lower bound of 1 keeps the division below from being by zero when start and end
  // are the same.
  const int32_t steps = ToInt(std::clamp(std::ceil((end - start).Length()), 1.0f, MOST_STEPS));
  for (int32_t step = 0; step <= steps; ++step) {
    const Vec3 place = Lerp(start, end, static_cast<float>(step) / static_cast<float>(steps));
    if (!TerrainDatabase::CanPass(armyType, TerrainDatabase::getPassabilityType(place))) return false;
  }
  return true;
}

void MoveFindPathReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  const client::protocol::MoveFindPathReq::Data& order = request;
  const auto actor = ActorManager::Instance()->TryGetActor(order.id);
  if (!actor) return;
  // The line starts where the request says the troop is, whereas an attack starts from the place
  // that the world has on record.
  if (!CanPass(actor->ArmyType(), order.curpos, order.despos)) return TeachBattleManager::SendErrorCode(WAY_IS_BLOCKED);
  Fellow<MoveToEnterHandle>().OrderMove(order.id, order.despos);
}

void AttackToReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  const client::protocol::AttackToReq::Data& order = request;
  auto& world = Fellow<MoveToEnterHandle>();
  // Comes before the checks, so the flag point is kept for scripted and for refused orders too.
  Fellow<ShortcutInfoReqHandle>().SaveFlagPoint(order.id, order.dest);
  if (order.id.owner != tutorial::ENEMY) MarkAttack(order.dest);

  const EnterAttr* attacker = world.GetAttrByID(order.id);
  const auto actor = ActorManager::Instance()->TryGetActor(order.id);
  if (!attacker || !actor) return;
  // Only the instance is compared, so the other half of the map id makes no difference.
  if (order.mapId.instance != SCRIPTED.instance &&
      !MoveFindPathReqHandle::CanPass(actor->ArmyType(), attacker->curpos, order.dest)) {
    return TeachBattleManager::SendErrorCode(WAY_IS_BLOCKED);
  }
  world.OrderAttack(order.id, order.dest, order.targetId);
}

void OccupyReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  const ls::protocol::army::OccupyReq::Data& order = request;
  Fellow<MoveToEnterHandle>().ChangeRelationShip(order.dstid, order.srcid.owner);
}

// Questions.

void ShortcutInfoReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  const Info* info = _resData.Find(request.As<ls::protocol::view::ShortcutInfoReq::Data>()->targetId);
  if (!info) return;
  TeachBattleManager::SendProtocol<ls::protocol::view::ShortcutInfoRes>(*info);
  MarkAttack(info->flagPoint);
}

// Needs an earlier `SetInfo` for this id. Without one the point is dropped, and a request for the
// object gets no answer.
void ShortcutInfoReqHandle::SaveFlagPoint(const MapObjId& id, const Vector2D& flagPoint) {
  if (Info* info = _resData.Find(id)) info->flagPoint = flagPoint;
}

void MapDataURLReqHandle::SetData(std::span<const uint8_t> bytes) {
  _data = Decode<ls::protocol::login::MapDataURLRep::Data>(bytes);
}

void MapDataURLReqHandle::ProcessRequestProtocol(const SharedRecord&) {
  TeachBattleManager::SendProtocol<ls::protocol::login::MapDataURLRep>(_data);
}

/// Submits the current mission, whatever id the request has.
void LogicSubmitMissionReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  using namespace ls::protocol::mission;
  LogicSubmitMissionRep::Data reply{.missionId = request.As<LogicSubmitMissionReq::Data>()->missionId};
  // The map is updated for the next mission before the client hears of it. When there is no next
  // mission the reply still goes out, without one in its list.
  if (const auto next = Fellow<LogicSynMissionDataReqHandle>().GetNextMissionData()) {
    reply.curMainMissionList = {*next};
    Fellow<MoveToEnterHandle>().UpdateMissionActor(next->id);
  }
  TeachBattleManager::SendProtocol<LogicSubmitMissionRep>(reply);
}

// The menu of buildings.

int32_t BuildBuildingListReqHandle::BuildingSeconds(int32_t type) { return type == Kind::BARRACKS ? 60 : 360; }

ls::protocol::army::CreateUnitInfo BuildBuildingListReqHandle::CreateUnit(int32_t type, int32_t most) {
  return {.type = type,
          .state = {ls::protocol::army::ToBuildState::can},
          .time = static_cast<float>(BuildingSeconds(type)),
          .ress = {{Good::MONEY, MONEY_COST}, {Good::STEEL, STEEL_COST}},
          .maxnum = most,
          .productNum = 1};
}

void BuildBuildingListReqHandle::SetData(std::span<const uint8_t> bytes) {
  _resData = Decode<ls::protocol::army::BuildingListRes::Data>(bytes);
}

void BuildBuildingListReqHandle::ProcessRequestProtocol(const SharedRecord&) {
  constexpr int32_t MOST_TOWERS = 3;
  // Without a loaded save the menu is made at the first request, with the barracks alone.
  if (!_resData) _resData = {.createUnitInfoList = {CreateUnit(Kind::BARRACKS, 1)}};
  const auto& role = Fellow<SynRoleInfoHandle>();
  _resData->money = role.GetCurMoney();
  _resData->people = role.GetCurPeople();
  _resData->ress = {{Good::STEEL, role.GetCurSteel()}};
  auto& kinds = _resData->createUnitInfoList;
  // A size of 1 means that the tower isn't in the menu yet. The list outlives the request and is
  // saved, so without this test each request during the mission would add another tower.
  if (Fellow<LogicSynMissionDataReqHandle>().IsCurrent(tutorial::BUILD_TOWER) && kinds.Size() == 1) {
    kinds.Add(CreateUnit(Kind::GUN_TOWER, MOST_TOWERS));
  }
  TeachBattleManager::SendProtocol<ls::protocol::army::BuildingListRes>(*_resData);
}

// Adds 1 to the kind that matches and 0 to the others. While there is no menu, neither loaded nor
// asked for, nothing is counted.
void BuildBuildingListReqHandle::AddNum(int32_t type) {
  if (!_resData) return;
  for (auto& kind : _resData->createUnitInfoList) kind.currnum += kind.type == type;
}

// The base.

void CreateArmyHandle::ProcessRequestProtocol(const SharedRecord& request) {
  Run(Order(*request.As<ls::protocol::army::CreateArmy::Data>()));
}

// Takes the order by value, so that the coroutine has its own copy after the wait, when the
// request may be gone.
Task CreateArmyHandle::Order(ls::protocol::army::CreateArmy::Data order) {
  co_await NextFrame();
  Fellow<BuildListReqHandle>().Order(order.type, order.num);
}

void StockInfoReqHandle::ProcessRequestProtocol(const SharedRecord& request) {
  TeachBattleManager::SendProtocol<ls::protocol::army::StockInfoRep>(
      Fellow<BuildListReqHandle>().StockOf(request.As<ls::protocol::army::StockInfoReq::Data>()->mapObjId));
}

SharedRecord StockInfoReqHandle::SaveData() { return Fellow<BuildListReqHandle>().StockOf(tutorial::FACTORY); }

}  // namespace kx
