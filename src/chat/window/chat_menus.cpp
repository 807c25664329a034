// What the chat window offers beside talk: things to do with a sender, with a group, and the game's pages on the web.

#include "alliance/GangEntryManager.hpp"
#include "analytics/HelpManager.hpp"
#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/text.hpp"
#include "battlefield/camera/TerrainCamera.hpp"
#include "chat/ChatManager.hpp"
#include "chat/ForbidenPhaseManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "chat/groups/PanelChatInvite.hpp"
#include "chat/groups/PanelChatMember.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "lobby/LobbyLinks.hpp"
#include "mail/MailManager.hpp"
#include "protocol/lobby/gang.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

// The question is passed on as a key and the title as finished text. The name stays empty because
// the question is about no player.
void PanelNewChat::Confirm(const char* title, const char* question, Callback<> onOk) {
  ConfirmAboutPlayer(question, "", std::move(onOk), Localization::Get(title));
}

// A sender.

void PanelNewChat::OnMsgClick(const RecvMessageBean& msg, Vec3 place) {
  if (msg.fromRoleId == ChatManager::RoleId()) return;
  // Id, alliance and name are copied out of the message, since the entries of the menu run later,
  // when the reference may no longer hold.
  const int64_t id = msg.fromRoleId, gangId = msg.fromGangId;
  const std::string name = msg.fromName.Stored();
  const bool haveGang = ChatManager::GetGangID() > 0, isWorld = _curChatChannelId == LOBBY_CHANNEL_ID;
  const auto mail = [this, name] {
    // The window is closed first, so that the mail doesn't open behind it.
    OnClose();
    MailManager::SendPersonalMail(name);
  };
  const auto block = [this, name] {
    ConfirmAboutPlayer("MsgBox_Friends_AddBlack", name, {this, [name] { FriendsManager::RequestAddBlack(name); }},
                       Localization::Get("MESSAGE_BOX_TITLE"));
  };

  PlayerMenu menu(id, name);
  menu.PrivateChat()
      .Add("POPUP_MENU_MAIL", {this, mail})
      .Details(name)
      .AddFriend()
      .Add("POPUP_MENU_BLACK_LIST", {this, block});
  // An invitation needs a player with an alliance and a sender without one; asking to join needs
  // the reverse. If both have one, only the entry for its details is added.
  if (gangId <= 0 && haveGang) menu.Add("ROLE_INFO_LB5", {this, [this, id] { OnInviteGangBtnClick(id); }});
  if (gangId > 0 && !haveGang) menu.Add("CHAT_JOIN_GANG", {this, [this, gangId] { OnJoinGangPopupMenuClick(gangId); }});
  if (gangId > 0) {
    menu.Add("CHAT_GANG_INFO", {this, [gangId, isWorld] { GangEntryManager::LookOverGangInfo(gangId, isWorld); }});
  }
  // The whole message is copied, because its battle and its place are read only when the entry is
  // chosen.
  if (GameUtils::IsInBattle() && !isWorld) menu.Add("CHAT_LOOK_AT", {this, [this, msg] { OnLookAtCapitalClick(msg); }});
  menu.Show(place);
}

void PanelNewChat::OnInviteGangBtnClick(int64_t roleId) {
  constexpr int32_t INVITED = 336;
  Request<lobby::protocol::gang::LobbyGangInviteReq>(this, {.targetRoleId = roleId}).Then([] {
    ErrCodeManager::ShowServerError(INVITED, true);
  });
}

void PanelNewChat::OnJoinGangPopupMenuClick(int64_t gangId) {
  // In the lobby's channel the player has to be in the lobby himself; elsewhere he gets the error
  // and nothing is sent.
  if (_curChatChannelId == LOBBY_CHANNEL_ID && !GameUtils::IsInLobby()) {
    return UIManager::ShowErrorMessage(Localization::Get("PUSH_MSG_ERROR_1"));
  }
  // Shown before the request goes out, so it doesn't tell whether the alliance accepts.
  UIManager::ShowErrorMessage(Localization::Get("CmdJoinGang"), true);
  GangEntryManager::ApplyToGang(gangId);
}

void PanelNewChat::OnLookAtCapitalClick(const RecvMessageBean& msg) {
  const bool isHere = msg.fromBattleId == GameLobbyManager::EnterBattleData.id;
  // Infinity is greater than 1, so it takes the check of the sum to refuse it; NaN already fails
  // the comparisons.
  const bool hasCity = msg.pos.x > 1 && msg.pos.y > 1 && std::isfinite(msg.pos.x + msg.pos.y);
  // A battle id below 1 names no battle and doesn't stop the look. A sender from battle 7 seen in
  // battle 9 gives the second error; one from this battle without a city gives the first.
  if (!hasCity || (!isHere && msg.fromBattleId >= 1)) {
    return UIManager::ShowErrorMessage(
        Localization::Get(isHere ? "POPUP_MENU_LOOK_AT_ERR" : "POPUP_MENU_LOOK_AT_ERR2"));
  }
  TerrainCamera::Instance()->LookAtLogicPos(msg.pos);
  OnClose();
}

// Groups.

std::string PanelNewChat::DefaultGroupName() const {
  // The index starts at 1 and rises with each group created here, so the next suggestion differs
  // from the last.
  return Localization::Get("Chat_Group_Default_Name") + std::to_string(_groupIndex);
}

void PanelNewChat::AddGroupClick() {
  // Creating and renaming share one input; this flag tells ConfirmAddGroup which of them is meant.
  _isAddGroup = true;
  groupNameObj->SetActive(true);
  _groupNameInput->SetText(DefaultGroupName());
  _groupNameInput->SetFocus(true);
  // With everything selected, the first key typed replaces the suggested name.
  _groupNameInput->SelectAll();
}

void PanelNewChat::ChangeGroupNameClick() {
  _isAddGroup = false;
  groupNameObj->SetActive(true);
  _groupNameInput->SetText(ChatManager::Instance()->GetTabName(_curChatChannelId));
  _groupNameInput->SetFocus(true);
}

void PanelNewChat::CloseAddGroup() {
  _groupNameInput->SetText("");
  groupNameObj->SetActive(false);
}

void PanelNewChat::ConfirmAddGroup() {
  const std::string name(Trim(_groupNameInput->Text()));
  // Names are trimmed first, so one of spaces alone is refused as empty. The unchanged suggestion
  // passes without a check. A refused name leaves the input open, with the focus in it.
  if (name != DefaultGroupName() && !CheckGroupName(name)) return _groupNameInput->SetFocus(true);
  if (_isAddGroup) {
    ChatManager::Instance()->Groups().CreateGroup(name);
    ++_groupIndex;
  } else if (!ChatManager::Instance()->CheckIsConnected()) {
    // Without a connection the typed name stays in the input, ready for another try.
    return _groupNameInput->SetFocus(true);
  } else {
    ChatManager::Instance()->Groups().UpdateGroupName(name);
  }
  CloseAddGroup();
}

/// What is forbidden in it is taken out, for the player to confirm the rest.
bool PanelNewChat::CheckGroupName(const std::string& name) {
  // The first check that fails decides. A cleaned name is put into the input but still refused, so
  // the player sees it before it's used.
  if (const std::string clean = ForbidenPhaseManager::RemoveForbidenPhaseByReplace(name); clean != name) {
    UIManager::ShowErrorMessage(Localization::Get("CREATE_CHARACTER_NOT_NULL"));
    _groupNameInput->SetText(clean);
  } else if (ForbidenPhaseManager::LenStr(name) > PRIVATE_NAME_INPUT_LIMIT) {
    // Exactly 16 by LenStr still passes; 17 is refused, and the text is left for the player to
    // shorten.
    UIManager::ShowErrorMessage(Localization::Get("CREATE_CHARACTER_ERROR"));
  } else if (name.empty()) {
    UIManager::ShowErrorMessage(Localization::Get("Chat_Change_Name_Tip"));
  } else if (ForbidenPhaseManager::CheckHasForbidenPhase(name, true)) {
    // Reached only by names that the replacement above left unchanged.
    _groupNameInput->SetText(ForbidenPhaseManager::RemoveForbidenPhase(name));
  } else {
    return true;
  }
  return false;
}

void PanelNewChat::DeleteGroupClick() {
  // Taken now, because the player may be in another channel by the time he answers.
  const int64_t id = _curChatChannelId;
  const bool isPrivate = ChatManager::Instance()->CheckIsPrivateChannel(id);
  Confirm("MESSAGE_BOX_TITLE", isPrivate ? "Chat_Quit_Tip3" : "Chat_Quit_Tip2",
          {this, [id] {
             // The connection is checked at the answer, since it can be lost while the question is
             // open. Without one, the player stays in the group.
             if (ChatManager::Instance()->CheckIsConnected()) ChatManager::Instance()->LeaveChannel(id);
           }});
}

void PanelNewChat::GroupOptionClick() {
  if (!ChatManager::Instance()->FindChannel(_curChatChannelId)) return;
  OpenPopup<PanelChatMember>({.panel = "panelChatMember"})->Init(_curChatChannelId);
}

void PanelNewChat::InviteJoinGroup() {
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_curChatChannelId);
  // Only the manager of a group may invite. A channel that is gone or has no members gets the same
  // message, and the null check must come first.
  if (!group || group->members.empty() || group->manageID != ChatManager::RoleId()) {
    return UIManager::ShowErrorMessage(Localization::Get("Chat_Invite_Chat_Tip"));
  }
  OpenPopup<PanelChatInvite>({.panel = "panelChatInvite"})->Init(_curChatChannelId);
}

// Pages on the web.

void PanelNewChat::OnBBSClick() { LobbyLinks::OpenForum(); }

void PanelNewChat::OnFAQClick() {
  HelpManager::ShowFAQs();
  Monitor::ClickFAQ();
}

void PanelNewChat::OnContactUsClick() {
  HelpManager::ShowContactUs();
  Monitor::ClickContact();
}

void PanelNewChat::OnFBClick() { LobbyLinks::OpenSocialPage(); }

void PanelNewChat::OnTwitterClick() { LobbyLinks::OpenTwitter(); }

}  // namespace kx
