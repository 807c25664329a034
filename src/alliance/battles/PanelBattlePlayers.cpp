/*
 * Shows the players of one battle in a popup. Wake tells the list how to fill a row, Init asks the
 * server for the members, and the reply fills the list. A refusal goes to FollowGangRefusal
 * instead.
 */
#include "alliance/battles/PanelBattlePlayers.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelBattlePlayers) { Bind<&Self::_view, &Self::_none, &Self::OnClose>(type); }

void PanelBattlePlayers::Wake() {
  _members.Bind(_view, [](const Ref<Object>& row, const GangBattleMember& member) {
    // The place is the row's index plus one, so the first row shows 1; the member's own
    // ranklistPosition isn't written here.
    row->Get<CommanderRow>()->Show({.place = static_cast<int32_t>(RowOf(row).value()) + 1,
                                    .head = member.avatar,
                                    .name = member.roleName,
                                    .note = member.gangName.Verbatim(),
                                    .level = member.level,
                                    .honour = member.battleLevel});
    WriteIn(row, "lbDuty", PanelLobbyManageGang::GetDutyName(member.position));
    WriteIn(row, "lbPower", std::to_string(member.battlePoint));
  });
}

void PanelBattlePlayers::Init(int64_t roomId, int32_t instanceID) {
  // Both numbers go along, as a battle without an instance can be told only by its room.
  Request<LobbyGangBattleMemberReq, LobbyGangBattleMemberRep>(this, {.targetRoomId = roomId, .instanceId = instanceID},
                                                              {.isRepeated = true})
      .Then(&Self::OnLobbyGangBattleMemberRep)
      .Else(FollowGangRefusal);
}

void PanelBattlePlayers::OnLobbyGangBattleMemberRep(const LobbyGangBattleMemberRep::Data& reply) {
  _members.Show(reply.gangBattleMembers, [](const GangBattleMember& member) { return member.ranklistPosition; });
  _none->SetActive(reply.gangBattleMembers.IsEmpty());
}

void PanelBattlePlayers::OnClose() { ClosePopup(this); }

}  // namespace kx
