#include "chat/groups/PanelChatInvite.hpp"

#include "app/GameUtils.hpp"
#include "chat/ChatManager.hpp"
#include "chat/groups/ChatGroups.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

COMPONENT(PanelChatInvite) {
  Bind<&Self::_tabs, &Self::_item, &Self::_tip, &Self::_aliceBtn, &Self::_searchRow, &Self::_grid, &Self::_inpute,
       &Self::OnSearchClick, &Self::AddToGroup, &Self::InviteAll, &Self::OnClose>(type);
}

void PanelChatInvite::Wake() {
  _aliceBtn->SetActive(GameUtils::IsInBattle());
  _tabs->onSelect.Add(this, &Self::OnSearchToggle);
}

// Finding.

void PanelChatInvite::OnSearchToggle(int tab) {
  _searchRow->SetActive(tab == ByName);
  if (tab == ByName) return;
  isSearch = false;
  _tempInputStr.clear();  // its list is about to go
  _tip->SetActive(false);
  if (tab == Friends) return Search("", true);
  Request<ls::protocol::relation::GetMyAllyRolesReq, GetMyAllyRolesRep>(this, {}).Then(&Self::OnGetMyAllyRolesRep);
}

void PanelChatInvite::OnSearchClick() {
  if (_inpute->Text() == _tempInputStr) return;
  _tempInputStr = _inpute->Text();
  _tip->SetActive(false);
  isSearch = true;
  Search(_tempInputStr, false);
}

void PanelChatInvite::Search(const std::string& name, bool isFriend) {
  Request<lobby::protocol::chat::LobbySendBirdSearchRoleReq, SearchRep>(this, {.keyName = name, .isFriend = isFriend})
      .Then(&Self::OnLobbySendBirdSearchRoleRep)
      .Else([this](int32_t) { _tempInputStr.clear(); });  // the player may try again
}

void PanelChatInvite::OnLobbySendBirdSearchRoleRep(const SearchRep::Data& reply) {
  const bool isEmpty = reply.gangRoles.IsEmpty() && reply.singleRole.IsEmpty();
  if (isEmpty && std::exchange(isSearch, false)) {
    return UIManager::ShowErrorMessage(Localization::Get("Chat_Invite_Tip2"));
  }
  _datas.clear();
  for (const auto& [id, role] : reply.singleRole) _datas.push_back({role});
  for (const auto& [id, role] : reply.gangRoles) {
    _datas.insert(role.roleName.Stored() == _inpute->Text() ? _datas.begin() : _datas.end(), {role});
  }
  std::erase_if(_datas, [](const ChatMemberBean& row) { return row.roleInfo.roleName == ChatManager::RoleName(); });
  _tip->SetActive(_datas.empty());
  UpdateView();
}

void PanelChatInvite::OnGetMyAllyRolesRep(const GetMyAllyRolesRep::Data& reply) {
  _datas.clear();
  for (const auto& role : reply.relations) _datas.push_back({role, ChatMemberBean::ALLY});
  _tip->SetActive(_datas.empty());
  UpdateView();
}

void PanelChatInvite::UpdateView() {
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_groupId);
  FillRows<ChatMemberRow>(_grid, _item, _datas, [&](ChatMemberRow& row, const ChatMemberBean& member) {
    const int64_t id = member.roleInfo.roleId;
    const bool isMember = group && group->Has(id), isInvited = std::ranges::count(_invited, id) > 0;
    row.Show(member);
    row.GetObject().FindDeep("add")->SetActive(!isMember);
    row.GetObject().FindDeep("lb5")->Get<Label>()->SetText(
        isMember ? Localization::Get(isInvited ? "Chat_Invite" : "Chat_Add") : "");
  });
}

// Inviting.

void PanelChatInvite::Invite(const ChatMemberBean& member) {
  const ChannelInfoBean* group = ChatManager::Instance()->FindChannel(_groupId);
  if (!group || group->Has(member.roleInfo.roleId)) return;
  _invited.push_back(member.roleInfo.roleId);
  ChatManager::Instance()->Groups().Invite(_groupId, member.roleInfo.roleId, member.roleInfo.roleName.Stored());
}

void PanelChatInvite::AddToGroup(Ref<Object> go) {
  Invite(_datas.at(RowOf(go).value()));
  UpdateView();
}

void PanelChatInvite::InviteAll() {
  for (const ChatMemberBean& member : _datas) Invite(member);
  UpdateView();
}

void PanelChatInvite::OnClose() {
  ChatManager::Instance()->Groups().Announce(_groupId);
  ClosePopup(this);
}

}  // namespace kx
