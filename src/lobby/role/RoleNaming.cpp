/*
 * Sends changes of name, army and portrait to the lobby, and reads the role's profile when it
 * can't tell whether a change went through. `Save` keeps a wish that got no answer in
 * `_unanswered`. Its own failure handler and the next `Save` both go through `FindOut`, which
 * settles that wish against the profile before another one is sent.
 */
#include "lobby/role/RoleNaming.hpp"

#include <tuple>

#include "lobby/PanelGameLobby.hpp"
#include "lobby/role/CharacterInfoManger.hpp"
#include "lobby/role/PanelCharacterInfo.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/Request.hpp"

namespace kx {

using namespace lobby::protocol::role;

COMPONENT(RoleNaming) {}

void RoleNaming::Wake() { SocketWorker::AddProtListener<LobbySaveNameRep>(this, &Self::OnLobbySaveNameRep); }

/// Also when it comes so late that nobody waits for it any more.
void RoleNaming::OnLobbySaveNameRep(const LobbySaveNameRep::Data& reply) {
  if (reply.result == 0) GameLobbyManager::ChangeRoleName(reply.name.Stored());
}

void RoleNaming::Save(Wish wish, Callback<const std::string&> then, Callback<int32_t> refuse, bool isMasked) {
  // The old attempt stays to be settled, but without its callback `FindOut` takes the `next`
  // branch, and the new wish is sent after it.
  if (_unanswered && wish.name.IsEmpty()) _unanswered->then = {};  // he may have chosen another army since
  if (_unanswered) return FindOut({this, [=, this] { Save(wish, then, refuse, isMasked); }});
  // Filled in only after the test above, which has to see that the wish came without a name. The
  // handlers below capture the completed wish, so `FindOut` has a name to compare.
  if (wish.name.IsEmpty()) wish.name = GameLobbyManager::EnterBattleData.userName;
  Request<LobbySaveNameReq, LobbySaveNameRep>(this, wish, {.isMasked = isMasked})
      .Always([then, refuse](const LobbySaveNameRep::Data& reply) {
        if (reply.result == 0) return then(reply.name.Stored());
        if (!refuse) ErrCodeManager::ShowServerError(reply.result, false);
      })
      .Else([this, wish, then, refuse](int32_t code) {
        if (code != NO_ANSWER) return refuse(code);
        _unanswered = {wish, then};
        FindOut({nullptr, [refuse] { refuse(NO_ANSWER); }});
      });
}

/// Whether the lobby has done what it gave no answer to. Otherwise `next` is done.
void RoleNaming::FindOut(Callback<> next) {
  AskForProfile({this, [this, next](const Profile& role) {
                   // Two profiles may be under way for one attempt; the second finds it settled
                   // and calls nothing.
                   if (!_unanswered) return;
                   const auto [wish, done] = *_unanswered;
                   // Cleared before the callbacks, since `next` may be a `Save` that would
                   // otherwise turn back to `FindOut` again and again.
                   _unanswered.reset();
                   const bool hasArmy = std::tie(role.tNumber, role.armyType, role.armyGrade) ==
                                        std::tie(wish.tNumber, wish.armyType, wish.armyGrade);
                   const bool isDone =
                       role.roleName == wish.name && (wish.changeType != LobbySaveNameReq::ARMY || hasArmy);
                   isDone&& done ? done(wish.name.Stored()) : next();
                 }});
}

void RoleNaming::SaveHead(const std::string& headId) {
  // The profile puts the portrait that the lobby really has back into the session.
  Request<LobbySaveHeadReq>(this, {.headId = headId}, {.isMasked = false}).Else([this](int32_t) { AskForProfile({}); });
}

void RoleNaming::AskForProfile(Callback<const Profile&> then) {
  const int64_t ownId = GameLobbyManager::EnterBattleData.roleId;
  const bool isAwaited = static_cast<bool>(then);
  // A renaming that waits for it isn't made, and paid for, after the player has read that no answer came.
  Request<LobbyRoleInfoReq, LobbyRoleInfoRep>(this, {.targetRoleId = ownId},
                                              {.isMasked = isAwaited, .isRepeated = !isAwaited})
      .Then([then](const Profile& role) {
        GameLobbyManager::ChangeRoleName(role.roleName.Stored());
        GameLobbyManager::Avater = role.headId;
        PanelGameLobby::UpdateRoleInfo();
        const auto window = CharacterInfoManger::panel;
        if (const auto shown = window ? window->Get<PanelCharacterInfo>() : nullptr) shown->RequestRoleInfo();
        then(role);
      });
}

}  // namespace kx
