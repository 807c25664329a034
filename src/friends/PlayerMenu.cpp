/*
 * Builds a popup menu about one player, entry by entry, and offers the question that goes before a
 * serious step. Each named entry is a call of `Add`, which returns the menu so that calls can be
 * chained; the order of the calls is the order of the entries. `Show` hands over copies, so the
 * builder may be a temporary that ends with the statement.
 */
#include "friends/PlayerMenu.hpp"

#include "base/format.hpp"
#include "base/text.hpp"
#include "chat/ChatManager.hpp"
#include "friends/FriendsManager.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "mail/MailManager.hpp"
#include "protocol/lobby/gang.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/boxes/PanelCommonPopupMenu.hpp"

namespace kx {

PlayerMenu& PlayerMenu::PrivateChat() {
  // Name and id are captured by value, since the entry is tapped long after the builder is gone.
  return Add("POPUP_MENU_PRIVATE_CHAT",
             {nullptr, [name = _name, id = _roleId] { ChatManager::Instance()->ChatPrivate(name, id); }});
}

PlayerMenu& PlayerMenu::Mail() {
  return Add("POPUP_MENU_MAIL", {nullptr, [name = _name] { MailManager::SendPersonalMail(name); }});
}

// Uses the `name` passed in and not `_name`, so without an argument the request carries an empty
// name. No page is chosen to begin with.
PlayerMenu& PlayerMenu::Details(std::string name) {
  return Add("POPUP_MENU_COMMANDER_DETAIL", {nullptr, [id = _roleId, name = std::move(name)] {
                                               CharacterInfoManger::RequestCharacterInfo(id, name, "");
                                             }});
}

PlayerMenu& PlayerMenu::AddFriend() {
  return Add("POPUP_MENU_ADD_FRIEND", {nullptr, [name = _name] { FriendsManager::RequestAddFriend(name); }});
}

PlayerMenu& PlayerMenu::AddBlack() {
  return Add("FriendAddBox_Btn_Black", {nullptr, [name = _name] { FriendsManager::RequestAddBlack(name); }});
}

PlayerMenu& PlayerMenu::InviteJoinGang() {
  // Returns the menu unchanged, so the rest of a chain still works.
  if (GameLobbyManager::EnterBattleData.gangId <= 0) return *this;
  const auto invite = [id = _roleId] {
    Request<lobby::protocol::gang::LobbyGangInviteReq>(UIManager::Instance().Get(), {.targetRoleId = id},
                                                       {.isMasked = false})
        .Then([] { UIManager::ShowErrorMessage(Localization::Get("ROLE_INFO_MESSAGE"), true); });
  };
  return Add("ROLE_INFO_LB5", {nullptr, invite});
}

// Key and action are added together, so both vectors keep the same length and the same index
// belongs to both.
PlayerMenu& PlayerMenu::Add(std::string key, Callback<> action) {
  _keys.push_back(std::move(key));
  _actions.push_back(std::move(action));
  return *this;
}

Ref<PanelCommonPopupMenu> PlayerMenu::Show(Vec3 place, Pivot pivot) const {
  const auto menu = UIManager::ShowCommonPopUpMenu(
      place, _keys, {nullptr, [actions = _actions](int entry) { actions.at(entry)(); }}, pivot);
  menu->SetTitle(Verbatim(_name));  // lists of players change under the finger
  return menu;
}

// Only `onYes` is handed on, so a caller gets no sign of a refusal. An empty title is passed as it
// is.
void ConfirmAboutPlayer(std::string_view key, const std::string& name, Callback<> onYes, const std::string& title) {
  UIManager::Confirm({.title = title,
                      .text = Format(Localization::Get(key), Verbatim(name)),
                      .buttons = {Localization::Get("MsgBox_OK"), Localization::Get("MsgBox_Cancel")}},
                     std::move(onYes));
}

}  // namespace kx
