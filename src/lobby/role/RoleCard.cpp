/*
 * Fills a card from a role's profile: head and name straight from the reply, level name and icon
 * by way of the level table.
 */
#include "lobby/role/RoleCard.hpp"

#include "config/role.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/goods/IconBundleManager.hpp"
#include "ui/widgets/share_of.hpp"

namespace kx {

COMPONENT(RoleCard) {
  Bind<&Self::_head, &Self::_levelIcon, &Self::_name, &Self::_level, &Self::_exp, &Self::_process>(type);
}

void RoleCard::Show(const lobby::protocol::role::LobbyRoleInfoRep::Data& role) {
  _name->SetText(role.roleName.Verbatim());
  _head->SetTexture(IconBundleManager::Get(IconBundleType::icon_hero, role.headId.Stored()));
  // A level that the table lacks leaves the former name and icon standing.
  if (const auto* level = ResourceLoader::ConfigSets().GetConfig<path::TLobbyRoleLevel>().Get(role.level)) {
    _level->SetText(level->name);
    _levelIcon->SetSprite(level->icon.Stored());
  } else {
    Log::Error("Error Level data");
  }
  // `needExp` is what is still missing, so 30 with 70 to go reads "30/100".
  const int32_t whole = role.curExp + role.needExp;
  _exp->SetText(Format("{0}/{1}", role.curExp, whole));
  _process->SetValue(ShareOf(role.curExp, whole));
}

}  // namespace kx
