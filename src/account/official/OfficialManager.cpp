/*
 * Leads the player through signing in and keeps the account's state between panels. A choice or a
 * remembered sign-in goes through SignIn to the channel's callback, and a successful AuthRep ends
 * the process in OnAuthRep. The sign-in under way stays in _auto, which greeting, token request
 * and saving all use. Replies about bindings arrive through the listeners set in Wake and meet in
 * SetBound, which tells the panels through OnBindState.
 */
#include "account/official/OfficialManager.hpp"

#include "account/ChannelManager.hpp"
#include "account/official/OfficialAccountChannel.hpp"
#include "account/official/panelOfficialBindAttention.hpp"
#include "account/official/panelOfficialInfomations.hpp"
#include "account/official/panelOfficialLoginMail.hpp"
#include "account/official/panelOfficialLoginPhone.hpp"
#include "account/official/panelOfficialLoginSelect.hpp"
#include "account/official/panelOfficialLoginSuc.hpp"
#include "account/official/panelOfficialMailRegister.hpp"
#include "account/official/panelOfficialUserAgreement.hpp"
#include "app/Preference.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "resources/Localization.hpp"
#include "resources/client_settings.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace protocol::auth;

/// UTC ticks.
Preference<int64_t> NextCodeAt(GetYZMType type) {
  // Each kind has its own key, so waiting for a mail code doesn't hold up one for a phone.
  // Anything but Phone would use the mail key, which is why GetLeftYZMTime handles None itself.
  return Preference<int64_t>(type == GetYZMType::Phone ? "Phoneyzm" : "Mailyzm");
}

}  // namespace

COMPONENT(OfficialManager) {}

void OfficialManager::Wake() {
  SocketWorker::AddProtListener<AuthRep>(this, &Self::OnAuthRep);
  SocketWorker::AddProtListener<CheckBindRep>(this, &Self::RecvBind);
  SocketWorker::AddProtListener<BindInfoRep>(this, &Self::RecvBindEx);
}

bool OfficialManager::IsSigningIn() {
  return ChannelManager::Instance().GetIsOfficialLogin() && Instance()->_loginProcess;
}

bool OfficialManager::CanBindMail() {
  // Also true before the service has answered, since the address is empty until then.
  return ChannelManager::Instance().GetIsOfficialLogin() && !Instance()->HasBindMail();
}

std::string OfficialManager::DeviceAccount() { return "QV@" + DeviceAccountChannel::DeviceSecret(); }

// Signing in.

void OfficialManager::OpenOfficialLoginSelect(bool forceOpen) {
  // The exchange stands first so that the flag is cleared even when forceOpen is set. After
  // `forceOpen ||` it would be skipped, and a later sign-in would ask once more.
  const bool asks = std::exchange(_isBackFromLobby, false) || forceOpen;
  _loginProcess = true;
  if (const auto stored = SavedSignIns::GetAutoLogin(); stored && !asks) {
    // A returning guest isn't signed in at once but is first asked to bind a phone.
    if (stored->type == OfficialLoginType::Guest) return OpenBindAttention();
    return SignIn(stored->type, stored->name, stored->password);
  }
  OfficialPanel::Open<panelOfficialLoginSelect>();
  // IsFirstOpen uses up its flag when called, so it is asked only once the choice is on screen. An
  // automatic sign-in leaves it untouched.
  if (SavedSignIns::IsFirstOpen())
    OfficialPanel::Open<panelOfficialUserAgreement>()->Init(panelOfficialUserAgreement::ForceRead);
}

void OfficialManager::SignIn(OfficialLoginType type, const std::string& userName, const std::string& password) {
  AccountManager::officialLoginType = type;
  // A phone's code works once. What is kept in its place comes after the sign-in.
  _auto = {type, userName, type == OfficialLoginType::Phone ? "" : password};
  // Comes after _auto is set, because OnAuthRep greets the player from it when the reply arrives.
  if (const auto channel = OfficialAccountChannel::Instance()) channel->RecvPhoneLogin(userName, password);
}

void OfficialManager::OnAuthRep(const AuthRep::Data& reply) {
  // Refusals leave the process open and _auto as it is, so the player can try again.
  if (!ChannelManager::Instance().GetIsOfficialLogin() || reply.authCode != 0) return;
  _loginProcess = false;
  // What was known may belong to another account, so it is dropped until the service tells again.
  _bindMail = _bindPhone = "";
  // Guests sign in without a name, so their greeting takes the one in the reply.
  const bool isGuest = !_auto || _auto->type == OfficialLoginType::Guest;
  panelOfficialLoginSuc::Open(isGuest ? reply.username.Verbatim() + Localization::Get("LOGIN_WELCOME_3")
                                      : Verbatim(_auto->name));
}

void OfficialManager::SaveAutoLogin() const {
  if (_auto) SavedSignIns::SaveAutoLogin(*_auto);
}

void OfficialManager::SaveAutoLogin(const SavedSignIns::AutoLogin& login) {
  // Replaces the sign-in in memory as well, so a later SaveAutoLogin() writes this one and not the
  // old one.
  AccountManager::officialLoginType = login.type;
  _auto = login;
  SaveAutoLogin();
}

std::vector<std::string> OfficialManager::GetTuijianLoginSelect() {
  // A setting of "mail|phone" gives two entries; a missing one gives an empty list.
  const auto ways = ClientSetting("eLoginRecommendPath");
  return ways ? Split(*ways, "|") : std::vector<std::string>();
}

// Requests.

void OfficialManager::SendGetYZM(GetYZMType type, GetYZMFunction function, const std::string& account,
                                 Callback<> onSent) {
  Request<SendVerificationCodeReq, VerificationCodeTimeRep>(
      this, {.type = static_cast<int32_t>(type), .functionType = static_cast<int32_t>(function), .account = account})
      .Then([type, onSent](const VerificationCodeTimeRep::Data& reply) {
        // The wait is kept as a point in time, which is how it outlasts a restart. The reply's
        // time counts as milliseconds, so 60000 ends one minute from now. The cap limits it to
        // about 24.8 days.
        NextCodeAt(type) =
            FromUnixMilliseconds(ToUnixMilliseconds(Clock::UtcNow()) + std::min<int64_t>(reply.time, INT32_MAX));
        // Runs after the time is stored, since CodeField reads it back in this callback.
        onSent();
      });
}

int64_t OfficialManager::GetLeftYZMTime(GetYZMType type) {
  const int64_t now = Clock::UtcNow();
  // The maximum turns a time already past into 0 instead of a negative number. The division rounds
  // down, so 59.9 seconds left gives 59 and anything under one second gives 0.
  return type == GetYZMType::None ? 0 : (std::max(NextCodeAt(type).Get(), now) - now) / TICKS_PER_SECOND;
}

void OfficialManager::SendMailRegister(const std::string& mail, const std::string& password, const std::string& yzm,
                                       int32_t userId, Callback<> onRegistered) {
  Request<AccountRegisteredReq, AccountRegisteredRep>(
      this, {.password = password, .mail = mail, .code = yzm, .wid = DeviceAccount(), .userId = userId})
      .Then([this, mail, onRegistered](const AccountRegisteredRep::Data&) {
        // Set before the callback and the event, because listeners to OnRegister read the address
        // from here.
        _bindMail = mail;
        onRegistered();
        OnRegister();
      })
      .Else([this, userId](int32_t) {
        // A new account has no bindings to ask about yet.
        if (userId != 0) SendCheckBindEx();
      });
}

void OfficialManager::SendPhoneBind(const std::string& phone, const std::string& yzm, Callback<> onBound) {
  Request<PhoneBindReq, PhoneBindRep>(
      this, {.wid = DeviceAccount(), .userId = GameLobbyManager::EnterBattleData.userId, .phone = phone, .code = yzm})
      .Then([this, phone, onBound](const PhoneBindRep::Data& reply) {
        _bindPhone = phone;
        // The code is spent, so the token from the reply is kept as the password. The next start
        // then signs in by phone, even if this session began as a guest.
        SaveAutoLogin({OfficialLoginType::Phone, phone, reply.token.Stored()});
        onBound();
      })
      .Else([this](int32_t) { SendCheckBindEx(); });  // it may be bound all the same
}

void OfficialManager::SendYoukePhoneBind(const std::string& phone, Callback<> onAllowed) {
  Request<PhoneBindLoginReq, PhoneBindLoginRep>(this, {.wid = DeviceAccount(), .phone = phone})
      .Then([onAllowed](const PhoneBindLoginRep::Data&) { onAllowed(); });
}

void OfficialManager::SendGetPhoneToken(Callback<> onDone) {
  // Fills in the password that SignIn leaves empty for a phone. Every path calls onDone, so the
  // caller can go on; after a refusal the password stays as it was. The token is only in memory
  // here, and SaveAutoLogin has to follow for the device to keep it.
  if (!_auto) return onDone();
  Request<QuickLoginTokenReq, QuickLoginTokenRep>(this, {.iphone = _auto->name})
      .Then([this, onDone](const QuickLoginTokenRep::Data& reply) {
        _auto->password = reply.token.Stored();
        onDone();
      })
      .Else([onDone](int32_t) { onDone(); });
}

// Has no handler of its own: the reply reaches RecvBind through the listener set in Wake.
void OfficialManager::SendCheckBind() { Request<CheckBindReq, CheckBindRep>(this, {.wid = DeviceAccount()}); }

void OfficialManager::SendCheckBindEx() {
  Request<BindInfoReq, BindInfoRep>(this, {.userId = GameLobbyManager::EnterBattleData.userId}, {.isRepeated = true});
}

void OfficialManager::SetBound(const Text& mail, const Text& phone) {
  // Both values are replaced before the event, as its listeners read them straight away. An empty
  // value means nothing of that kind is bound.
  _bindMail = mail.Stored();
  _bindPhone = phone.Stored();
  OnBindState();
}

// The panels.

void OfficialManager::OpenBindAttention() { OfficialPanel::Open<panelOfficialBindAttention>(); }
void OfficialManager::OpenLoginMail() { OfficialPanel::Open<panelOfficialLoginMail>(); }

void OfficialManager::OpenLoginPhone(OfficialUIType uitype) {
  OfficialPanel::Open<panelOfficialLoginPhone>()->SetUIType(uitype);
}

void OfficialManager::OpenMailRegister(OfficialUIType uitype, Callback<> closeFunc, MailCallback registerSucFunc) {
  OfficialPanel::Open<panelOfficialMailRegister>()->Init(uitype, std::move(closeFunc), std::move(registerSucFunc));
}

void OfficialManager::OpenInformations() {
  // The sign-in can be opened repeatedly, and this keeps a second copy of the panel from being
  // added.
  if (panelOfficialInfomations::Instance()) return;
  UIManager::AddFlatPanel(UIManager::Instance()->_anchorCenter, {}, "panelOfficialInfomations");
}

}  // namespace kx
