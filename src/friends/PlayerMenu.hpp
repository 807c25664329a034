#pragma once

#include <string>
#include <vector>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelCommonPopupMenu;

/// What can be done with another player, as a menu that names him, beside what was tapped. Each screen names its
/// entries, in its order:
///
///     PlayerMenu(member.roleId, member.name.Stored())
///         .Mail()
///         .Add("POPUP_MENU_KICK", {this, [this] { Kick(); }})
///         .Show(row->WorldPosition());
class PlayerMenu {
 public:
  /// `name` as the player wrote it.
  PlayerMenu(int64_t roleId, std::string name) : _roleId(roleId), _name(std::move(name)) {}

  PlayerMenu& PrivateChat();
  PlayerMenu& Mail();
  /// Some screens send his name with the request.
  PlayerMenu& Details(std::string name = {});
  PlayerMenu& AddFriend();
  /// Acts without asking.
  PlayerMenu& AddBlack();
  /// Left out while the player has no alliance.
  PlayerMenu& InviteJoinGang();
  /// Any other entry, by the key of its text.
  PlayerMenu& Add(std::string key, Callback<> action);

  /// `pivot` is the side of the menu that lies on `place`.
  Ref<PanelCommonPopupMenu> Show(Vec3 place, Pivot pivot = Pivot::Center) const;

 private:
  int64_t _roleId;
  std::string _name;
  std::vector<std::string> _keys;
  std::vector<Callback<>> _actions;
};

/// Asks a question about a player, whose name stands at "{0}" in the text of `key`. Only a yes is told.
void ConfirmAboutPlayer(std::string_view key, const std::string& name, Callback<> onYes, const std::string& title = {});

}  // namespace kx
