#pragma once

#include "account/AccountChannels.hpp"
#include "app/kx.hpp"
#include "protocol/auth.hpp"
#include "protocol/lobby/role.hpp"

namespace kx {

/// The ways to sign in to one of the game's own accounts.
enum class OfficialLoginType { Mail, Phone, Guest };

/// Signs the player in: finds out which account he has, has it checked, and asks for his role, with which the lobby
/// goes on.
class AccountManager : public KeptSingleton<AccountManager> {
  COMPONENT_CLASS(AccountManager);

 public:
  /// Takes the place of the account's id when the player wants to choose another account.
  static constexpr const char* Empty_Account = "Empty";

  /// The account's id, which is kept encrypted: it is all that a server wants to see. Empty before the first sign-in.
  static std::string CurrentAccount();
  static void SetCurrentAccount(const std::string& account);
  static inline auto& NickName = PerWorld<std::string>();  ///< how the account's own service calls the player
  static inline auto& officialLoginType = PerWorld<OfficialLoginType>(OfficialLoginType::Guest);

  /// At every start of the client. Only the first one has anything to prepare.
  void Init();

  /// Signs in with the account of the last time, or else with a new one from the build's channel.
  void Login();
  /// At the player's wish: asks the channel under the waiting mask, and leaves the rest to `callback`.
  void Login(const SignInCallback& callback);
  /// The same for an account that is to be bound to the role. The player stays signed in.
  void BindAccount(const SignInCallback& callback) { Login(callback); }
  void DeviceLogin(const SignInCallback& callback) { _deviceChannel->Login(callback); }
  /// Goes on with an account that a channel has found.
  void LoginCallback(bool isSuccess, const std::string& nickName, const std::string& account);
  /// Has an account checked: one with a name and a password, or one that its id alone stands for.
  void RequestAuthReq(const std::string& userName, const std::string& psw, const std::string& userId);

  /// Lets the player choose how to sign in; where a store signs him in, it asks.
  void ShowLoginPanel();

  /// The store's program has another player now.
  void SwitchAccountSuccessCallback(const std::string& nickname, const std::string& token);
  /// Signs out. The client starts anew.
  void LoginOut(const DoneCallback& callback = {});
  void ReLogin() { LoginOut(); }
  void ExitGame() { _channel->ExitGame({}); }
  /// Whether this build knows other accounts than that of the device.
  bool HasChannel() const { return _channel != _deviceChannel; }

 private:
  void Wake() override;
  void InitCallback(bool isSuccess, const std::string& msg);
  void OfferInit();
  void AskChannel(const SignInCallback& callback);
  void OnAuthRep(const protocol::auth::AuthRep::Data& reply);
  void OfficialLoginCallback(bool isSuccess, const std::string& userName, const std::string& password);
  void OnRefused(int32_t code);
  void AfterAuteRep(const protocol::auth::AuthRep::Data& reply);
  void OnLobbyGetRoleIdRep(const lobby::protocol::role::LobbyGetRoleIdRep::Data& reply);

  Ref<IAccountChannel> _channel;        ///< the build's own
  Ref<IAccountChannel> _deviceChannel;  ///< there in every build
  Ref<Object> _panelLogin;
  Ref<Component> _waitingLobby;  ///< the lobby whose sign-in goes on once the channel is prepared
  bool _isInit = false;
  bool _isAutoLogin = false;  ///< the account is one that the device remembered
  std::string _wid;           ///< an account that the store's program has handed over
};

}  // namespace kx
