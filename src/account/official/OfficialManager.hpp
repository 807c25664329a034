#pragma once

#include <optional>
#include <string>
#include <vector>

#include "account/AccountManager.hpp"
#include "account/official/SavedSignIns.hpp"

namespace kx {

/// Where a verification code ("YZM") is sent, and what for.
enum class GetYZMType { None, Phone, Mail };
enum class GetYZMFunction { Validate = 1, GetbackPassword };

/// What a form for a phone or a mail address is opened for.
enum class OfficialUIType {
  Common,     ///< to sign in, or for a new account
  Bind,       ///< to give it to the device's guest account and sign in with it
  LobbyBind,  ///< to give it to the account that is signed in
  Recover     ///< to set another password
};

/// The game's own accounts: guests, who are known by their device, and players with a phone number or a mail address.
/// Leads through the sign-in, asks the authentication service, and knows what is bound to the account.
class OfficialManager : public KeptSingleton<OfficialManager> {
  COMPONENT_CLASS(OfficialManager);

 public:
  using MailCallback = Callback<const std::string& /*mail*/, const std::string& /*password*/>;

  static inline auto& OnRegister = PerWorld<Event<>>();   ///< a mail address was registered
  static inline auto& OnBindState = PerWorld<Event<>>();  ///< the service has told what is bound

  /// Whether the player has yet to get past the sign-in of a build with these accounts.
  static bool IsSigningIn();
  /// Whether he should bind a mail address to his account, so as not to lose it.
  static bool CanBindMail();
  /// What the device's guest is known by.
  static std::string DeviceAccount();

  // Signing in.
  /// Signs in as the last time, unless `forceOpen` or `ReLogin` ask for the choice.
  void OpenOfficialLoginSelect(bool forceOpen);
  /// Hands the player's choice to the account manager. A guest has neither name nor password.
  void SignIn(OfficialLoginType type, const std::string& userName, const std::string& password);
  /// The next sign-in offers the choice.
  void ReLogin() { _loginProcess = _isBackFromLobby = true; }
  /// The next start signs in as this one did.
  void SaveAutoLogin() const;
  /// From now on it signs in this way.
  void SaveAutoLogin(const SavedSignIns::AutoLogin& login);
  /// "fast", "mail" and "phone", as far as the operators recommend them.
  static std::vector<std::string> GetTuijianLoginSelect();

  // What is bound.
  const std::string& BindMail() const { return _bindMail; }
  const std::string& BindPhone() const { return _bindPhone; }
  bool HasBindMail() const { return !_bindMail.empty(); }
  bool HasBindPhone() const { return !_bindPhone.empty(); }

  // Requests. The player is told of refusals; callbacks hear of successes.
  void SendGetYZM(GetYZMType type, GetYZMFunction function, const std::string& account, Callback<> onSent);
  /// Whole seconds until another code of this kind may be asked for, also after a restart.
  static int64_t GetLeftYZMTime(GetYZMType type);
  /// `userId` is 0 for a new account.
  void SendMailRegister(const std::string& mail, const std::string& password, const std::string& yzm, int32_t userId,
                        Callback<> onRegistered);
  void SendPhoneBind(const std::string& phone, const std::string& yzm, Callback<> onBound);
  void SendYoukePhoneBind(const std::string& phone, Callback<> onAllowed);
  /// For the phone that has just signed in. `onDone` is called with a token or without.
  void SendGetPhoneToken(Callback<> onDone);
  void SendCheckBind();    ///< what the device's guest has bound
  void SendCheckBindEx();  ///< what the account that is signed in has

  // The panels.
  static void OpenBindAttention();
  static void OpenLoginPhone(OfficialUIType uitype);
  static void OpenLoginMail();
  static void OpenMailRegister(OfficialUIType uitype, Callback<> closeFunc = {}, MailCallback registerSucFunc = {});
  static void OpenInformations();

 private:
  void Wake() override;
  void OnAuthRep(const protocol::auth::AuthRep::Data& reply);
  void RecvBind(const protocol::auth::CheckBindRep::Data& reply) { SetBound(reply.mail, reply.iphone); }
  void RecvBindEx(const protocol::auth::BindInfoRep::Data& reply) { SetBound(reply.mail, reply.phone); }
  void SetBound(const Text& mail, const Text& phone);

  bool _loginProcess = true;
  bool _isBackFromLobby = false;
  std::string _bindMail, _bindPhone;
  std::optional<SavedSignIns::AutoLogin> _auto;  ///< the sign-in under way, or the last one
};

}  // namespace kx
