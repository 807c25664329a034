#include "alliance/field/manage/FieldGangPage.hpp"

#include "alliance/membership.hpp"
#include "alliance/widgets/PanelGangMessageBox.hpp"
#include "base/format.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "diplomacy/PanelWarNewsDiplomacy.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "protocol/ls/gang.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/boxes/KXClickMenu.hpp"

namespace kx {

using namespace ls::protocol::gang;
using ls::protocol::battlearrange::LogicGangMembersRep;
using ls::protocol::battlearrange::LogicGangMembersReq;

void FieldGangPage::Wake() {
  SocketWorker::AddProtListener<LogicGangMembersRep>(this, &FieldGangPage::OnLogicGangMembersRep);
}

void FieldGangPage::RequestInfo() {
  Request<LogicGangMembersReq, LogicGangMembersRep>(this, {}, {.isRepeated = true}).Else(FollowGangRefusal);
}

void FieldGangPage::OnLogicGangMembersRep(const FieldGangRecord& record) {
  if (!IsOwnGangRecord(record)) return;
  _data = record;
  if (IsRunning()) UpdateView();
}

void FieldGangPage::ShowOrRequest() { _data ? UpdateView() : RequestInfo(); }

void FieldGangPage::ExplainRanks() { UIManager::ShowInfo(Localization::Get("HELP_BATTLE_ROLE_RANK")); }

// Members.

void FieldGangPage::ShowMemberMenu(const FieldMember& member, const Ref<Object>& row, Callback<> kick) {
  const auto menu = KXClickMenuContainer::DoModal(
      {this, [this, member, kick](const Any&, int entry) { OnMemberMenu(member, entry, kick); }}, {},
      {Localization::Get("POPUP_MENU_PRIVATE_CHAT"), Localization::Get("POPUP_MENU_COMMANDER_DETAIL"),
       Localization::Get("POPUP_MENU_ADD_FRIEND"), Localization::Get("GANG_ADJUST_RANK") + "_Second",
       Localization::Get("GANG_KICK")},
      UIManager::PopupAround(GetObject())->ToLocal(row->WorldPosition()), &GetObject());
  if (menu) menu->SetTitle(member.name.Verbatim());
}

void FieldGangPage::OnMemberMenu(const FieldMember& member, int entry, const Callback<>& kick) {
  enum Entry { Chat, Details, Friend, Duty, Kick };
  switch (entry) {
    case Chat:
      ChatManager::ChatPrivate(member.name.Stored(), -1);
      return ClosePopup(this);
    case Details:
      return CharacterInfoManger::RequestCharacterInfo(member.roleId, "", "");
    case Friend:
      return FriendsManager::RequestAddFriend(member.name.Stored());
    case Duty:
      return KXClickMenuContainer::SecondMenu(
          {this, [this, id = member.roleId](const Any&, int duty) { SendDuty(id, PositionType(duty + 1)); }}, {},
          {Localization::Get("GANG_DUTY_COMMOD"), Localization::Get("GANG_DUTY_ADVICER"),
           Localization::Get("GANG_DUTY_SOLIDER")});
    case Kick:
      return kick();
  }
}

/// A new record answers it.
void FieldGangPage::SendDuty(int64_t roleId, PositionType position) {
  Request<ChangeGangMemberDuty, LogicGangMembersRep>(
      this, {.id = OwnFieldGangId(), .targetId = roleId, .duty = {static_cast<uint8_t>(position)}});
}

void FieldGangPage::SendKick(int64_t roleId, Callback<> onKicked) {
  Request<BattlefieldKickOffGangReq, BattlefieldKickOffGangRes>(this, {.targetRoleId = roleId})
      .Then([onKicked](const BattlefieldKickOffGangRes::Data&) { onKicked(); });
}

// Leaving.

void FieldGangPage::ConfirmLeaving() {
  if (!_data) return;
  // Alone in the battle isn't alone in the alliance.
  const bool isLast = _data->gangMemberList.Size() == 1 && _data->lobbyGangMembers <= 1;
  UIManager::Confirm(Format(Localization::Get(isLast ? "GANG_LEAVE_MESSAGE2" : "GANG_LEAVE_MESSAGE"),
                            _data->gangName.Verbatim(), PanelWarNewsDiplomacy::HostileDelay(false)),
                     {this, &FieldGangPage::SendLeaveGangReq}, Localization::Get("GANG_LEAVE"));
}

void FieldGangPage::SendLeaveGangReq() {
  Request<BattlefieldQuitGangReq, BattlefieldQuitGangRes>(this, {}).Then([this](const BattlefieldQuitGangRes::Data&) {
    SetFieldGang(-1);
    ClearRoleGang();
    ClosePopup(this);
  });
}

// The notice.

/// Another member may have changed it since, and saving would bring the old one back.
void FieldGangPage::EditNotice() {
  Request<LogicGangMembersReq, LogicGangMembersRep>(this, {}).Then(&FieldGangPage::ShowNotice).Else(FollowGangRefusal);
}

void FieldGangPage::ShowNotice(const FieldGangRecord& record) {
  _messageBox =
      PanelGangMessageBox::AskForNotice(record.announcement.Stored(), {this, &FieldGangPage::OnConfireChangeAffiche});
  _messageBox->GetObject().Add<FieldMembersOnly>();
}

void FieldGangPage::OnConfireChangeAffiche() {
  Request<SetGangAfficheReq>(this, {.id = OwnFieldGangId(), .content = _messageBox->InputAffiche()->Text()})
      .Then([this] {
        if (_messageBox) _messageBox->OnClose();
        RequestInfo();
      });
}

}  // namespace kx
