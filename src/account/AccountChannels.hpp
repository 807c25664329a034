#pragma once

#include <string>

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

/// Gets whether something has worked, and why not.
using DoneCallback = Callback<bool /*isSuccess*/, const std::string& /*msg*/>;
/// Gets who has signed in: his name in the channel, and the id of his account.
using SignInCallback = Callback<bool /*isSuccess*/, const std::string& /*nickName*/, const std::string& /*account*/>;

/// A kind of account and the way to sign in with it. Each build has one, by the name of its class; it stands beside the
/// account manager.
class IAccountChannel : public Component {
 public:
  virtual void Init(const DoneCallback& callback) { callback(true, ""); }
  virtual void Login(const SignInCallback& callback) = 0;
  /// The client starts anew.
  virtual void LoginOut(const DoneCallback& callback);
  virtual void ExitGame(const DoneCallback& callback) { callback(true, ""); }
};

/// The device itself is the account.
class DeviceAccountChannel : public IAccountChannel {
  COMPONENT_CLASS(DeviceAccountChannel);

 public:
  /// Stands for the device in an account's id, which is all that a sign-in takes. The device's own id would be too easy
  /// to find out.
  static std::string DeviceSecret();

  void Login(const SignInCallback& callback) override;
};

/// For developers, who sign in by name and password on the login panel.
class DebugAccountChannel : public IAccountChannel {
  COMPONENT_CLASS(DebugAccountChannel);

 public:
  void Init(const DoneCallback& callback) override;
  void Login(const SignInCallback&) override {}
};

/// The platform's own service for players, where the device has one.
struct PlatformPlayers {
  explicit PlatformPlayers(World&) {}

  struct Player {
    std::string id;  ///< empty when nobody could be signed in
    std::string name;
  };
  /// Signs in whoever uses the device, and tells who that is.
  std::function<void(Callback<const Player&> callback)> authenticate;
};

/// Players sign in with the platform's service.
class AppstoreAccountChannel : public IAccountChannel {
  COMPONENT_CLASS(AppstoreAccountChannel);

 public:
  void Login(const SignInCallback& callback) override;

 private:
  void OnPlayer(const PlatformPlayers::Player& player);
  void CheckCallback() { OnPlayer({}); }

  SignInCallback _callback;  ///< of the sign-in under way
};

}  // namespace kx
