/*
 * Enters the officer messages, requests and replies alike, in the table that the caller passes.
 * The beans and OfficerDetail have no PROTOCOL_TYPE and go without a row, as fields of the
 * messages.
 */
#include "protocol/ls/officer.hpp"

#include "net/registry.hpp"

namespace kx::ls::protocol::officer {

void Register(ProtocolRows& rows) {
  rows.Add<OfficerFindByIdReq>();
  rows.Add<OfficerFindByIdRep>();
  rows.Add<OfficerChangeInfoReq>();
  rows.Add<OfficerGetBelongByIdRep>();
  rows.Add<OfficerChangeBelongConsumeInfoReq>();
  rows.Add<OfficerChangeBelongConsumeInfoRes>();
  rows.Add<OfficerChangeBelongReq>();
  rows.Add<OfficerBackSoonInfoReq>();
  rows.Add<OfficerBackSoonInfoRep>();
  rows.Add<OfficerBackSoonReq>();
  rows.Add<OfficerBackSoonRep>();
  rows.Add<OfficerDistributeInfoReq>();
  rows.Add<OfficerDistributeInfoRep>();
  rows.Add<OfficerDistributeReq>();
  // The numbers jump from 1614 to 1616 here.
  rows.Add<OfficerListReq>();
  rows.Add<OfficerListRep>();
  rows.Add<OfficerDetailReq>();
  rows.Add<OfficerDetailRes>();
}

}  // namespace kx::ls::protocol::officer
