#pragma once

#include "alliance/UIGangFlag.hpp"

namespace kx {

/// A role in the lists of a group.
struct ChatMemberBean {
  // Relations that the client knows by itself. All others are the battle server's word.
  static constexpr int32_t ALLY = 0, UNRELATED = 5;

  protocol::common::SendBirdSearchRoleBean roleInfo;
  int32_t relation = UNRELATED;
};

/// Shows him with head, alliance and relation.
class ChatMemberRow : public Component {
  COMPONENT_CLASS(ChatMemberRow);

 public:
  void Show(const ChatMemberBean& member);

 private:
  Ref<TextureWidget> _icon;
  Ref<Label> _name, _gang, _relation;
  Ref<UIGangFlag> _badge;
};

}  // namespace kx
