/*
 * Finds roles by name, among friends or among allies, and invites them one by one or all together.
 * Each tab or search sends a request, whose answer becomes a list of rows; each row is checked
 * against the group's present members when it is filled. Invitations go out through ChatGroups at
 * once, but the group's full list is announced only when the panel closes.
 */
#include "chat/groups/PanelChatInvite.hpp"

#include "app/GameUtils.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {

using lobby::protocol::chat::LobbySendBirdSearchRoleReq;

COMPONENT(PanelChatInvite) {
  Bind<&Self::_tabs, &Self::_tip, &Self::_aliceBtn, &Self::_searchRow, &Self::_list, &Self::_inpute,
       &Self::OnSearchClick, &Self::AddToGroup, &Self::InviteAll, &Self::OnClose>(type);
}

void PanelChatInvite::Wake() {
  _aliceBtn->SetActive(GameUtils::IsInBattle());
  _tabs->onSelect.Add(this, &Self::OnSearchToggle);
  _datas.Bind(_list, [this](const Ref<Object>& row, const ChatMemberBean& member) { Fill(row, member); });
}

// Finding.

void PanelChatInvite::OnSearchToggle(int tab) {
  _searchRow->SetActive(tab == ByName);
  if (tab == ByName) return;
  // An empty list of friends then shows the tip in the panel, not the error message that belongs
  // to a search by name. With the remembered text cleared, the same name can be searched again
  // after a change of tabs.
  isSearch = false;
  _tempInputStr.clear();
  Show({}, false);  // "Invite all" would mean the former ones when no answer comes
  if (tab == Friends) return AskForFriends();
  Request<ls::protocol::relation::GetMyAllyRolesReq, GetMyAllyRolesRep>(this, {}, {.isRepeated = true})
      .Then([this](const GetMyAllyRolesRep::Data& reply) {
        // The player may have changed tabs before the answer came, and it must not replace the
        // other tab's rows.
        if (_tabs->Selected() == Allies) OnGetMyAllyRolesRep(reply);
      });
}

void PanelChatInvite::AskForFriends() {
  Request<LobbySendBirdSearchRoleReq, SearchRep>(this, {.isFriend = true}, {.isRepeated = true})
      .Then([this](const SearchRep::Data& reply) {
        if (_tabs->Selected() == Friends) OnLobbySendBirdSearchRoleRep(reply);
      });
}

void PanelChatInvite::OnSearchClick() {
  // The same text isn't asked for twice in a row. An empty field sends nothing at first either, as
  // the remembered text starts empty.
  if (_inpute->Text() == _tempInputStr) return;
  _tempInputStr = _inpute->Text();
  _tip->SetActive(false);
  isSearch = true;
  Request<LobbySendBirdSearchRoleReq, SearchRep>(this, {.keyName = _tempInputStr})
      .Then(&Self::OnLobbySendBirdSearchRoleRep)
      .Else([this](int32_t) { _tempInputStr.clear(); });  // the player may try again
}

void PanelChatInvite::OnLobbySendBirdSearchRoleRep(const SearchRep::Data& reply) {
  const bool isEmpty = reply.gangRoles.IsEmpty() && reply.singleRole.IsEmpty();
  // `exchange` runs only for an empty answer, so the error comes once for a search by name. The
  // rows shown before stay as they are.
  if (isEmpty && std::exchange(isSearch, false)) {
    return UIManager::ShowErrorMessage(Localization::Get("Chat_Invite_Tip2"));
  }
  List<ChatMemberBean> found;
  for (const auto& [id, role] : reply.singleRole) found.Add({role});
  for (const auto& [id, role] : reply.gangRoles) {
    // A role with exactly the name typed goes to the top, the others to the end. If `Ann` is
    // typed, `Anna` is appended and `Ann` is put at 0.
    found.Insert(role.roleName.Stored() == _inpute->Text() ? 0 : found.Size(), {role});
  }
  found.RemoveIf([](const ChatMemberBean& row) { return row.roleInfo.roleName == ChatManager::RoleName(); });
  Show(found, isEmpty);
}

void PanelChatInvite::OnGetMyAllyRolesRep(const GetMyAllyRolesRep::Data& reply) {
  List<ChatMemberBean> allies;
  for (const auto& role : reply.relations) allies.Add({role, ChatMemberBean::ALLY});
  Show(allies, allies.IsEmpty());
}

void PanelChatInvite::Show(const List<ChatMemberBean>& found, bool isNobody) {
  _tip->SetActive(isNobody);
  _datas.Show(found);
}

void PanelChatInvite::Fill(const Ref<Object>& row, const ChatMemberBean& member) const {
  // Looked up on each filling and not kept with the row, so a refresh is enough to show who has
  // become a member meanwhile.
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_groupId);
  const bool isMember = group && group->Has(member.roleInfo.roleId);
  row->Get<ChatMemberRow>()->Show(member);
  row->FindDeep("add")->SetActive(!isMember);
  WriteIn(row, "lb5", isMember ? Localization::Get("Chat_Add") : "");
}

// Inviting.

void PanelChatInvite::Invite(const ChatMemberBean& member) {
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_groupId);
  if (!group || group->Has(member.roleInfo.roleId)) return;
  ChatManager::Instance()->Groups().Invite(_groupId, member.roleInfo.roleId, member.roleInfo.roleName.Stored());
}

void PanelChatInvite::AddToGroup(Ref<Object> go) {
  if (!ChatManager::Instance()->CheckIsConnected()) return;
  Invite(_datas.Of(go));
  // Changes this one row directly, without a refresh. When the row is next filled, Fill finds the
  // role among the members and writes `Chat_Add` instead.
  go->SetActive(false);
  WriteIn(&go->Above<ChatMemberRow>()->GetObject(), "lb5", Localization::Get("Chat_Invite"));
}

void PanelChatInvite::InviteAll() {
  if (!ChatManager::Instance()->CheckIsConnected()) return;
  for (const ChatMemberBean& member : _datas.Items()) Invite(member);
  // Fills the rows again, which hides the buttons of those just invited.
  _datas.Refresh();
}

void PanelChatInvite::OnClose() {
  // Invite tells just the invited role's client and saves nothing. This one call gives the room
  // the whole list and writes the file, however many were invited.
  ChatManager::Instance()->Groups().Announce(_groupId);
  ClosePopup(this);
}

}  // namespace kx
