#pragma once

#include "chat/groups/ChatMemberRow.hpp"
#include "protocol/lobby/chat.hpp"
#include "protocol/ls/relation.hpp"
#include "ui/lists/ShownList.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

/// Where a group's manager finds roles to invite: by name, among his friends, or among his allies in a battle.
class PanelChatInvite : public Component {
  COMPONENT_CLASS(PanelChatInvite);

 public:
  void Init(int64_t groupId) { _groupId = groupId; }

 private:
  using SearchRep = lobby::protocol::chat::LobbySendBirdSearchRoleRep;
  using GetMyAllyRolesRep = ls::protocol::relation::GetMyAllyRolesRep;
  enum Tab { ByName, Friends, Allies };

  void Wake() override;
  void OnSearchToggle(int tab);
  void OnSearchClick();
  void AskForFriends();
  void OnLobbySendBirdSearchRoleRep(const SearchRep::Data& reply);
  void OnGetMyAllyRolesRep(const GetMyAllyRolesRep::Data& reply);
  void Fill(const Ref<Object>& row, const ChatMemberBean& member) const;
  /// Says so when the server has found nobody.
  void Show(const List<ChatMemberBean>& found, bool isNobody);

  void AddToGroup(Ref<Object> go);
  void InviteAll();
  void Invite(const ChatMemberBean& member);
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<Object> _tip, _aliceBtn, _searchRow;
  Ref<PanelScrollView> _list;
  Ref<TextInput> _inpute;

  int64_t _groupId = 0;
  ShownList<ChatMemberBean> _datas;
  std::string _tempInputStr;  ///< what was searched last
  bool isSearch = false;      ///< the last request was for a name
};

}  // namespace kx
