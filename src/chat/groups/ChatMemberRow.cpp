/*
 * Fills one row of a group's lists from a role's data, with `--` in place of a missing alliance
 * name.
 */
#include "chat/groups/ChatMemberRow.hpp"

#include "base/format.hpp"
#include "engine/ui/meaning.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/IconBundleManager.hpp"

namespace kx {

COMPONENT(ChatMemberRow) { Bind<&Self::_icon, &Self::_name, &Self::_gang, &Self::_relation, &Self::_badge>(type); }

void ChatMemberRow::Show(const ChatMemberBean& member) {
  const auto& role = member.roleInfo;
  StandFor(GetObject(), role.roleId);
  _icon->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, role.roleHead.Stored()));
  _name->SetText(role.roleName.Verbatim());
  _gang->SetText(role.gangName.IsEmpty() ? "--" : role.gangName.Verbatim());
  // The number is part of the text's key: an ally, relation 0, is shown with `Chat_Relation_0`.
  _relation->SetText(Localization::Get(Format("Chat_Relation_{0}", member.relation)));
  _badge->UpdateView(role.gangFlagBean, false);
}

}  // namespace kx
