/*
 * Shows the members of an alliance and the menu for dealing with one of them. The record comes
 * from the parent window through InitData. Changes of duty and kicks aren't applied locally: after
 * success or refusal RenewMembers asks for the record again, and its reply returns through the
 * parent's listener and InitData. Menu callbacks carry copies of the member or its id, because
 * such a refresh can replace the rows while a menu is open.
 */
#include "alliance/manage/PanelLobbyGangMember.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "alliance/join/panelLobbyGangDetail.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "analytics/Monitor.hpp"
#include "base/format.hpp"
#include "chat/ChatManager.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "lobby/role/army_title.hpp"
#include "mail/MailManager.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/KXClickMenu.hpp"

namespace kx {

using namespace lobby::protocol::gang;
using protocol::common::GangDuty;

namespace {

// The values are positions in the menu that OnMyGangItemClick builds, so both must keep the same
// order. The last two exist only for the role's own alliance.
enum MemberEntry { ChatEntry, MailEntry, DetailsEntry, FriendEntry, BlackListEntry, DutyEntry, KickEntry };

std::string ActivityOfMember(const LobbyGangMember& member) {
  constexpr const char* KEYS[] = {"LOBBY_STATE_FREE", "LOBBY_STATE_PRESON_BATTLE", "LOBBY_STATE_GANG_BATTLE"};
  // The state is an index into KEYS: 2 gives the third text, while -1 or 3 gives an empty one.
  return member.state >= 0 && member.state < std::ssize(KEYS) ? Localization::Get(KEYS[member.state]) : "";
}

// The reply isn't handled here; panelLobbyGangDetail listens for it and passes the record back to
// InitData.
void RenewMembers() { Tell<LobbySelfGangInfoReq>({}); }

/// The member may have left meanwhile, or another one has changed his duty.
void FollowMemberRefusal(int32_t code) {
  FollowGangRefusal(code);
  RenewMembers();
}

}  // namespace

COMPONENT(PanelLobbyGangMember) { Bind<&Self::_list, &Self::_num, &Self::OnMyGangItemClick>(type); }

void PanelLobbyGangMember::Wake() {
  _members.Bind(_list, [this](const Ref<Object>& row, const Member& member) { SetItemVariableData(row, member); });
}

void PanelLobbyGangMember::InitData(Ref<panelLobbyGangDetail> parent, const GangRecord& data) {
  _parent = parent;
  _myGangData = data;
  // The record is kept in any case, but drawn at once only if the component is running.
  if (IsRunning()) UpdateMyGangView();
}

// Needs a record, as the optional is read without a check. The callers here run for rows, which
// exist only once there is one.
bool PanelLobbyGangMember::IsMyGang() const { return _myGangData->id == GameLobbyManager::EnterBattleData.gangId; }

void PanelLobbyGangMember::UpdateMyGangView() {
  if (!_myGangData) return;
  _members.Update(_myGangData->memberList);
  _num->SetText(
      fmt::format("{} {}/{}", Localization::Get("GANG_LABEL6"), _myGangData->memberCnt, _myGangData->memberLimit));
}

void PanelLobbyGangMember::SetItemVariableData(const Ref<Object>& row, const Member& member) const {
  // The place is the member's position in the list plus one, so member must refer to an element of
  // _members and not to a copy.
  row->Get<CommanderRow>()->Show({.place = static_cast<int32_t>(&member - _members.Items().begin()) + 1,
                                  .head = member.head,
                                  .name = member.name,
                                  .note = ArmyTitle(member.tNumber, member.armyType, member.armyGrade),
                                  .level = member.level,
                                  .honour = member.battleScorelevel,
                                  .isOwn = member.id == GameLobbyManager::EnterBattleData.roleId});
  WriteIn(row, "duty", PanelLobbyManageGang::GetDutyName(member.duty.value));
  WriteIn(row, "contribution", std::to_string(member.contributions));
  WriteIn(row, "state", ActivityOfMember(member));
  // Presence is shown only for the role's own alliance. For others the text is "--" and the colour
  // grey, whatever isOnline says.
  const std::string presence =
      IsMyGang() ? PresenceText(member.isOnline, _myGangData->offLineTimes.Find(member.id)) : "--";
  WriteIn(row, "isOnLine", presence)
      ->SetColor(IsMyGang() && member.isOnline ? UIManager::ColorGreen() : Color{0.6f, 0.6f, 0.6f, 1});
}

void PanelLobbyGangMember::OnMyGangItemClick(Ref<Object> row) {
  const Member& member = _members.Of(row);
  // There is no menu for the role's own row.
  if (member.id == GameLobbyManager::EnterBattleData.roleId) return;
  std::vector<std::string> entries;
  for (const char* key : {"POPUP_MENU_PRIVATE_CHAT", "POPUP_MENU_MAIL", "POPUP_MENU_COMMANDER_DETAIL",
                          "POPUP_MENU_ADD_FRIEND", "POPUP_MENU_BLACK_LIST"}) {
    entries.push_back(Localization::Get(key));
  }
  // These two must stay last: a menu for another alliance then simply ends earlier, and the
  // positions of the first five are the same in both.
  if (IsMyGang()) {
    entries.push_back(Localization::Get("GANG_ADJUST_RANK") + "_Second");
    entries.push_back(Localization::Get("GANG_KICK"));
  }
  // The member is captured by value, since the reference into the list may not outlast an update
  // while the menu is open.
  const auto menu = KXClickMenuContainer::DoModal(
      {this, [this, member](const Any&, int entry) { OnSelectMyGangClickMenu(member, entry); }}, {}, entries,
      GetObject().ToLocal(row->WorldPosition()), &GetObject());
  if (menu) menu->SetTitle(member.name.Verbatim());
}

// Turns the chosen position into an action. Chat also closes the parent window, while kicking asks
// for confirmation first and keeps only the member's id for it.
void PanelLobbyGangMember::OnSelectMyGangClickMenu(const Member& member, int entry) {
  const std::string& name = member.name.Stored();
  switch (entry) {
    case ChatEntry:
      ChatManager::Instance()->ChatPrivate(name, member.id);
      if (_parent) _parent->OnClose();
      return;
    case MailEntry:
      return MailManager::SendPersonalMail(name);
    case DetailsEntry:
      return CharacterInfoManger::RequestCharacterInfo(member.id, "", "");
    case FriendEntry:
      return FriendsManager::RequestAddFriend(name);
    case BlackListEntry:
      return FriendsManager::RequestAddBlack(name);
    case DutyEntry:
      return OfferDuties(member);
    case KickEntry:
      return ConfirmAboutPlayer("GANG_KICK_MESSAGE", name, {this, [this, id = member.id] { OnKickGangMember(id); }},
                                Localization::Get("GANG_KICK"));
  }
}

// Offers every duty except the present one. The two vectors grow together, so a menu position
// finds its duty in the first. For a member with the second duty, position 0 is the first duty and
// position 1 the third.
void PanelLobbyGangMember::OfferDuties(const Member& member) {
  std::vector<int32_t> duties;
  std::vector<std::string> names;
  // Relies on the duties being consecutive numbers from Chief to Member.
  for (int32_t duty = GangDuty::Chief; duty <= GangDuty::Member; ++duty) {
    if (duty == member.duty.value) continue;
    duties.push_back(duty);
    names.push_back(PanelLobbyManageGang::GetDutyName(duty));
  }
  const auto choose = [this, member, duties](const Any&, int entry) {
    OnChangeGangMemberDuty(member, duties.at(entry));
  };
  KXClickMenuContainer::SecondMenu({this, choose}, {}, names);
}

void PanelLobbyGangMember::OnChangeGangMemberDuty(const Member& member, int32_t duty) {
  // Handing over the lead needs a confirmation, so the request is sent from its callback. Other
  // duties are sent at once.
  if (duty == GangDuty::Chief) {
    return ConfirmAboutPlayer("GANG_TURN_CHIEF_MESSAGE", member.name.Stored(),
                              {this, [this, id = member.id] { SendDuty(id, GangDuty::Chief); }},
                              Localization::Get("GANG_CHANGE_CHIEF"));
  }
  SendDuty(member.id, duty);
  Monitor::SetGangPosition(PanelLobbyManageGang::GetDutyName(member.duty.value),
                           PanelLobbyManageGang::GetDutyName(duty));
}

void PanelLobbyGangMember::SendDuty(int64_t memberId, int32_t duty) {
  // The duty travels as a single byte, so its value must fit into 0 to 255.
  Request<LobbyChangeMemberDutyReq, LobbyChangeMemberDutyRep>(
      this, {.gangId = _myGangData->id, .targetId = memberId, .duty = {static_cast<uint8_t>(duty)}})
      .Then([](const LobbyChangeMemberDutyRep::Data&) { RenewMembers(); })
      .Else(FollowMemberRefusal);
}

void PanelLobbyGangMember::OnKickGangMember(int64_t memberId) {
  // The kicked member stays in the list until the renewed record arrives. A refusal renews it too,
  // as the member may be gone already.
  Request<LobbyKickGangMemberReq, LobbyKickGangMemberRep>(this, {.gangId = _myGangData->id, .targetId = memberId})
      .Then([](const LobbyKickGangMemberRep::Data&) { RenewMembers(); })
      .Else(FollowMemberRefusal);
}

}  // namespace kx
