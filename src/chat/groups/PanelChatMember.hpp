#pragma once

#include "chat/groups/ChatMemberRow.hpp"
#include "protocol/lobby/chat.hpp"
#include "protocol/ls/relation.hpp"
#include "ui/Request.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The members of a group, its manager first, for as long as there is one. Here he removes members, and anybody leaves.
class PanelChatMember : public Component {
  COMPONENT_CLASS(PanelChatMember);

 public:
  void Init(int64_t groupId);

 private:
  using SearchRep = lobby::protocol::chat::LobbySendBirdSearchRoleRep;
  using RelationsRep = ls::protocol::relation::GetMyRelationsOfRolesRep;

  void Wake() override;
  void Frame() override;
  void OnLobbySendBirdSearchRoleRep(const SearchRep::Data& reply);
  void OnGetMyRelationsOfRolesRep(const RelationsRep::Data& reply);
  /// Once members are shown, those who come and go are looked up without a mask.
  RequestOptions HowToAsk() const { return {.isMasked = _datas.Items().IsEmpty(), .isRepeated = true}; }
  bool IsManager() const;

  void OnRoleNameClick(Ref<Object> go);
  void Kick(int64_t roleId, const std::string& name);
  void QuiteGroup();
  void OnClose();

  Ref<PanelScrollView> _list;

  int64_t _groupId = 0, _managerId = 0;
  List<int64_t> _members;
  List<ChatMemberBean> _found;  ///< until their relations are known
  ShownList<ChatMemberBean> _datas;
};

}  // namespace kx
