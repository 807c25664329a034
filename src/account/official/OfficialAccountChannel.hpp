#pragma once

#include "account/AccountChannels.hpp"

namespace kx {

/// Players sign in with an account of the game's own. Its callback gets a user's name and password, in place of a
/// nickname and an account's id.
class OfficialAccountChannel : public IAccountChannel {
  COMPONENT_CLASS(OfficialAccountChannel);

 public:
  /// None in builds with another channel.
  static Ref<OfficialAccountChannel> Instance() { return World::Current().First<OfficialAccountChannel>(); }

  void Login(const SignInCallback& callback) override;
  /// The player has chosen, whichever kind. After a refusal he may do so again.
  void RecvPhoneLogin(const std::string& userName, const std::string& password) {
    _loginCallback(true, userName, password);
  }

 private:
  SignInCallback _loginCallback;
};

}  // namespace kx
