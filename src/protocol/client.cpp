/*
 * Puts the battle map's messages into the caller's table, and instantiates the field description
 * of one record that is kept out of that table.
 */
#include "protocol/client.hpp"

#include "net/registry.hpp"

namespace kx::client::protocol {

// Only types with a PROTOCOL_TYPE get a row. Records such as EnterAttr or CityAttr have none and
// travel inside the Data of a message.
void Register(ProtocolRows& rows) {
  rows.Add<MoveTo>();
  rows.Add<MoveBroadcast>();
  rows.Add<StopMove>();
  rows.Add<MoveToEnter>();
  rows.Add<MoveToLeave>();
  rows.Add<NotifyChange>();
  rows.Add<ChangeViewSet>();
  rows.Add<ChangeViewRes>();
  rows.Add<MoveStopBroadcast>();
  rows.Add<MoveFindPathReq>();
  rows.Add<MoveFindPathRep>();
  rows.Add<MapObjAiTypeReq>();
  rows.Add<MapObjAiTypeRep>();
  rows.Add<MapObjHoldReq>();
  rows.Add<MapObjHoldRep>();
  rows.Add<AttackToReq>();
  rows.Add<AttackToRep>();
  rows.Add<DelMapObject>();
  rows.Add<SynCityList>();
  rows.Add<TestPosCommand>();
  rows.Add<StartAttack>();
  rows.Add<MapFightErrorResult>();
  rows.Add<MapStartAttack>();
  rows.Add<MapAttackResult>();
  rows.Add<StopAttack>();
  rows.Add<StartAoeAttack>();
  rows.Add<MapAoeFightErrorResult>();
  rows.Add<MapStartAoeAttack>();
  rows.Add<MapAoeAttackResult>();
  rows.Add<UnloadToReq>();
  rows.Add<UnloadToRep>();
  rows.Add<OccupyPosRep>();
  rows.Add<SynTerritoryInfo>();
  rows.Add<TerritoryChanged>();
  rows.Add<AIPathDisReq>();
  rows.Add<AIPathDisRes>();
  rows.Add<NotifyStateChange>();
  rows.Add<NotifyRoleGangChange>();
  rows.Add<PCOfficerUseSkill>();
  rows.Add<ProgressReq>();
  rows.Add<ProgressRes>();
  // The ids step from 221 to 223 here, with no message between them.
  rows.Add<MapObjectsStateReq>();
  rows.Add<MapObjectsStateRes>();
  rows.Add<CenotaphProductRes>();
  rows.Add<NotifyBuffActive>();
  rows.Add<MergeObjectReq>();
  rows.Add<MergeObjectRes>();
  rows.Add<DissolveObjectReq>();
  rows.Add<DissolveObjectRes>();
  rows.Add<PolicyShowEffectRes>();
  rows.Add<GetCircleMapObjectsReq>();
  rows.Add<GetCircleMapObjectsRep>();
  rows.Add<MoveToTargetThenActionStateOfOccupy>();
  rows.Add<AddExecuteListReq>();
  rows.Add<AddExecuteListRep>();
  rows.Add<QueryAllEventListReq>();
  rows.Add<QueryAllEventListRep>();
}

}  // namespace kx::client::protocol

// MoveToEnterOld has no row above because it shares Id(12, 103) with MoveToEnter, so the id alone
// could not tell the two apart. Its Data is instantiated explicitly instead, which has this source
// file emit the template's members for it. The line stands outside the namespace because an
// explicit instantiation must be in a namespace that encloses its template.
template struct kxio::Describe<kx::client::protocol::MoveToEnterOld::Data>;
