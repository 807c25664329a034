#pragma once

#include <optional>
#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

/// Saves the role's name, army and portrait. The session goes by what the lobby has, whatever becomes of the window
/// that has asked, or of the answer: a name that isn't the role's would be sent, and paid for, as another renaming.
class RoleNaming : public KeptSingleton<RoleNaming> {
  COMPONENT_CLASS(RoleNaming);

 public:
  using Wish = lobby::protocol::role::LobbySaveNameReq::Data;

  /// Without a name the role keeps its own. `then` gets the name once the lobby has it, also when that comes out only
  /// after a lost answer. `refuse` gets the code of a refusal, which the player is told as usual without it, and
  /// `NO_ANSWER` when the lobby never heard of the wish.
  void Save(Wish wish, Callback<const std::string&> then, Callback<int32_t> refuse = {}, bool isMasked = true);
  /// The lobby answers only when it refuses. Until then the portrait counts as taken.
  void SaveHead(const std::string& headId);

 private:
  using Profile = lobby::protocol::role::LobbyRoleInfoRep::Data;
  struct Attempt {
    Wish wish;
    Callback<const std::string&> then;
  };

  void Wake() override;
  void OnLobbySaveNameRep(const lobby::protocol::role::LobbySaveNameRep::Data& reply);
  void FindOut(Callback<> next);
  void AskForProfile(Callback<const Profile&> then);

  std::optional<Attempt> _unanswered;  ///< nobody knows yet what has become of it
};

}  // namespace kx
