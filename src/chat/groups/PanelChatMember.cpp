/*
 * Lists a group's members with the manager first, and offers what can be done with each. Init
 * takes the ids from the channel and asks for the roles; in a battle a second request adds their
 * relations before the rows are shown. Frame compares the channel with the ids last asked for,
 * starts over when they differ, and closes the panel when the group is gone.
 */
#include "chat/groups/PanelChatMember.hpp"

#include "app/GameUtils.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "chat/window/PanelNewChat.hpp"
#include "friends/FriendsManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelChatMember) { Bind<&Self::_list, &Self::OnRoleNameClick, &Self::QuiteGroup, &Self::OnClose>(type); }

void PanelChatMember::Wake() {
  _datas.Bind(_list, [this](const Ref<Object>& row, const ChatMemberBean& member) {
    row->Get<ChatMemberRow>()->Show(member);
    row->FindDeep("isManager")->SetActive(member.roleInfo.roleId == _managerId);
  });
}

/// Others come and go meanwhile, or end the group.
void PanelChatMember::Frame() {
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_groupId);
  if (!group) return OnClose();
  if (!std::ranges::equal(group->members, _members)) Init(_groupId);
}

void PanelChatMember::Init(int64_t groupId) {
  _groupId = groupId;
  ChannelInfoBean* group = ChatManager::Instance()->FindChannel(groupId);
  if (!group || group->members.empty()) return;
  _managerId = group->manageID;
  if (_managerId > 0) {
    // The channel's own list is put in order, not a copy. Otherwise Frame would find it different
    // from `_members` each time and send the requests again. With members 7, 3, 9 and manager 9 it
    // becomes 9, 7, 3; an unknown manager, 0, leaves the order alone.
    std::erase(group->members, _managerId);
    group->members.insert(group->members.begin(), _managerId);
  }
  _members = {group->members.begin(), group->members.end()};
  Request<lobby::protocol::chat::LobbySendBirdSearchRoleReq, SearchRep>(this, {.roleIds = _members}, HowToAsk())
      .Then([this, asked = _members](const SearchRep::Data& reply) {
        // Members may have changed since the request went out. An answer to an older list is
        // dropped, as Init has already asked for the new one.
        if (std::ranges::equal(asked, _members)) OnLobbySendBirdSearchRoleRep(reply);
      });
}

bool PanelChatMember::IsManager() const { return _managerId == ChatManager::RoleId(); }

void PanelChatMember::OnLobbySendBirdSearchRoleRep(const SearchRep::Data& reply) {
  _found = {};
  // Going by `_members` and not by the reply keeps the manager on top. Roles that the server
  // doesn't return get no row.
  for (const int64_t id : _members) {
    const auto* role = reply.singleRole.Contains(id) ? reply.singleRole.Find(id) : reply.gangRoles.Find(id);
    if (role) _found.Add({*role});
  }
  // Outside a battle there is nothing more to ask, and the rows keep the relation UNRELATED.
  if (!GameUtils::IsInBattle()) return _datas.Update(_found);
  Request<ls::protocol::relation::GetMyRelationsOfRolesReq, RelationsRep>(this, {.roleIds = _members}, HowToAsk())
      .Then([this, asked = _members](const RelationsRep::Data& reply) {
        if (std::ranges::equal(asked, _members)) OnGetMyRelationsOfRolesRep(reply);
      });
}

void PanelChatMember::OnGetMyRelationsOfRolesRep(const RelationsRep::Data& reply) {
  for (auto& [role, relation] : _found) {
    const int32_t* told = reply.relations.Find(role.roleId);
    // The player's own row, and those of which the server says nothing, keep UNRELATED.
    if (told && role.roleId != ChatManager::RoleId()) relation = *told;
  }
  _datas.Update(_found);
}

void PanelChatMember::OnRoleNameClick(Ref<Object> go) {
  const auto& role = _datas.Of(go).roleInfo;
  const int64_t id = role.roleId;
  // Id and name are copied, since the menu's actions run later, when the list may have been filled
  // anew.
  const std::string name = role.roleName.Stored();
  if (id == ChatManager::RoleId()) return;
  const auto talk = [this, id, name] {
    ChatManager::ChatPrivate(name, id);
    OnClose();
  };
  PlayerMenu menu(id, name);
  menu.Details().Add("POPUP_MENU_PRIVATE_CHAT", {this, talk}).AddFriend();
  menu.Add("POPUP_MENU_BLACK_LIST", {this, [name] { FriendsManager::RequestAddBlack(name); }});
  if (IsManager()) menu.Add("Chat_KickOut", {this, [this, id, name] { Kick(id, name); }});
  menu.Show(go->WorldPosition());
}

void PanelChatMember::Kick(int64_t roleId, const std::string& name) {
  if (!ChatManager::Instance()->CheckIsConnected()) return;
  ChatManager::Instance()->Groups().Kick(_groupId, roleId, name);
  // Takes the row away at once. The kick has also changed the channel's members, so Frame will ask
  // for the list again.
  _datas.Remove([&](const ChatMemberBean& member) { return member.roleInfo.roleId == roleId; });
}

void PanelChatMember::QuiteGroup() {
  // Settled before the question is asked, so that what is done on confirming matches the text that
  // the player has read. The panel isn't closed here; Frame does that once the group can't be
  // found any more.
  const bool isEnd = IsManager();
  const auto quit = [this, isEnd] {
    if (!ChatManager::Instance()->CheckIsConnected()) return;
    ChatGroups& groups = ChatManager::Instance()->Groups();
    isEnd ? groups.Dissolve(_groupId) : groups.Leave(_groupId);
  };
  PanelNewChat::Confirm("WARNING", isEnd ? "Chat_Quit_Tip1" : "Chat_Quit_Tip2", {this, quit});
}

void PanelChatMember::OnClose() { ClosePopup(this); }

}  // namespace kx
