// Mail addresses and phone numbers of the game's own accounts. These requests bear no session: a device counts as the
// account that last signed in with its id, which only the device knows.

#include <algorithm>

#include "base/text.hpp"
#include "server/lobby/accounts/credentials.hpp"
#include "server/lobby/accounts/outbox.hpp"
#include "server/lobby/occasions.hpp"
#include "server/saved.hpp"

namespace server {

// An empty mail or phone means that none is bound. The password is hashed with `salt`, the phone's
// tokens with the phone number.
struct OwnAccount {
  kxio::Text mail, salt, password;  ///< the last one as HashPassword makes it
  kxio::Text phone;
  kxio::List<kxio::Text> phoneTokens;  ///< hashed too; one for each of the latest devices
};

struct OwnAccounts {
  kxio::Map<int32_t, OwnAccount> byUser;
};

namespace {

using namespace kx::protocol::auth;

/// Since the server started.
struct SignIns {
  struct OfPhone {
    int64_t time = 0;
    kxio::Text usedToken;
  };
  std::map<std::string, int32_t> userOfDevice;
  std::map<std::string, OfPhone> mayAskForToken;     ///< by phone
  std::map<std::string, std::string> phoneForGuest;  ///< by device: the phone that it is about to sign in with
};

OwnAccount& OwnAccountOf(World& world, int32_t userId) { return world.State<OwnAccounts>().byUser.GetOrAdd(userId); }

// Gives a copy, and an empty one for a user without a record, so that mere questions add none as
// OwnAccountOf would.
OwnAccount BoundTo(World& world, int32_t userId) {
  const OwnAccount* own = world.State<OwnAccounts>().byUser.Find(userId);
  return own ? *own : OwnAccount();
}

/// 0 for nobody.
int32_t UserWith(World& world, kxio::Text OwnAccount::*field, const std::string& address) {
  for (const auto& [userId, own] : world.State<OwnAccounts>().byUser) {
    if ((own.*field).Stored() == address) return userId;
  }
  return 0;
}

std::string ToMailAddress(const kxio::Text& text) {
  constexpr size_t LONGEST = 254;
  // Lower case makes one address of all its spellings, both when it is stored and when it is
  // looked up.
  const std::string mail = base::ToLower(text.Stored());
  const size_t at = mail.find('@');
  if (at == 0 || at == mail.npos || at + 1 == mail.size() || mail.size() > LONGEST) throw Refusal(BadMailAddress);
  return mail;
}

std::string ToPhoneNumber(const kxio::Text& text) {
  constexpr size_t SHORTEST = 5, LONGEST = 20;
  std::string phone = text.Stored();
  std::erase_if(phone, [](char sign) { return sign == ' ' || sign == '-'; });
  // A plus is allowed only as the first sign, and it counts towards the length. "+12 345-67"
  // becomes "+1234567", which has 8 signs and passes; a lone "+" gets through this line but is too
  // short for the next.
  const bool isNumber = phone.find_first_not_of("0123456789", phone.starts_with('+') ? 1 : 0) == phone.npos;
  if (!isNumber || phone.size() < SHORTEST || phone.size() > LONGEST) throw Refusal(BadPhoneNumber);
  return phone;
}

void CheckSignedIn(World& world, const kxio::Text& wid, int32_t userId) {
  const auto& users = world.State<SignIns>().userOfDevice;
  const auto found = users.find(wid.Stored());
  if (found == users.end() || found->second != userId) throw Refusal(NotSignedIn);
}

VerificationCodeTimeRep::Data SendVerificationCode(World& world, const SendVerificationCodeReq::Data& ask) {
  constexpr int32_t TO_PHONE = 1;
  // Only mail knows recovery; a code for a phone is always sent to validate.
  const bool recovers = ask.type != TO_PHONE && ask.functionType == static_cast<int32_t>(CodePurpose::Recover);
  SendCode(world, ask.type == TO_PHONE ? ToPhoneNumber(ask.account) : ToMailAddress(ask.account),
           recovers ? CodePurpose::Recover : CodePurpose::Validate);
  return {CODE_PAUSE};
}

// Mail.

/// A code that was sent for a new password sets that of the address's account. Any other makes an account, or binds
/// the address to the one that is signed in.
AccountRegisteredRep::Data RegisterMail(World& world, const AccountRegisteredReq::Data& ask) {
  const std::string mail = ToMailAddress(ask.mail);
  if (ask.password.IsEmpty()) throw Refusal(WrongPassword);
  // What can be refused without the code comes before RedeemCode, which uses it up. Whether the
  // address is registered is looked at only afterwards, so nobody learns it here without having
  // the code.
  if (ask.userId != 0) CheckSignedIn(world, ask.wid, ask.userId);
  if (!BoundTo(world, ask.userId).mail.IsEmpty()) throw Refusal(BoundAlready);
  const bool recovers = RedeemCode(world, mail, ask.code.Stored()) == CodePurpose::Recover;
  const int32_t holder = UserWith(world, &OwnAccount::mail, mail);
  if (recovers && holder == 0) throw Refusal(MailUnknown);
  if (!recovers && holder != 0) throw Refusal(MailTaken);

  // Recovery goes to the address's holder, a signed-in user keeps his account, and only somebody
  // with neither gets a new one, since AddAccount runs in the last branch alone.
  OwnAccount& own = OwnAccountOf(world, recovers ? holder : ask.userId != 0 ? ask.userId : world.AddAccount().userId);
  own.mail = mail;
  own.salt = MakeToken();
  own.password = HashPassword(ask.password.Stored(), own.salt.Stored());
  return {};
}

// Phones.

std::string GivePhoneToken(OwnAccount& own) {
  constexpr size_t MOST_DEVICES = 5;
  const std::string token = MakeToken();
  // A sixth device pushes out the token that was added first. Only the hash is kept, so the plain
  // token is handed out this once. `phone` must be set by now, because SignInByPhone hashes with
  // the same number.
  if (own.phoneTokens.Size() >= MOST_DEVICES) own.phoneTokens.RemoveAt(0);
  own.phoneTokens.Add(HashPassword(token, own.phone.Stored()));
  return token;
}

/// Once for each sign-in, right after it. The token that was used for that ends.
QuickLoginTokenRep::Data RenewPhoneToken(World& world, const QuickLoginTokenReq::Data& ask) {
  constexpr int64_t SOON = 2 * MINUTE;
  const std::string phone = ToPhoneNumber(ask.iphone);
  // extract removes the entry, so the right is spent even if it turns out to be too late.
  const auto signIn = world.State<SignIns>().mayAskForToken.extract(phone);
  if (!signIn || world.clock.Now() - signIn.mapped().time > SOON) throw Refusal(NotSignedIn);
  OwnAccount& own = OwnAccountOf(world, UserWith(world, &OwnAccount::phone, phone));
  // After a sign-in with a code, usedToken is the hash of that code and not of a token, so there
  // is nothing to remove.
  own.phoneTokens.RemoveIf([&](const kxio::Text& token) { return token == signIn.mapped().usedToken; });
  return {GivePhoneToken(own)};
}

PhoneBindRep::Data BindPhone(World& world, const PhoneBindReq::Data& ask) {
  const std::string phone = ToPhoneNumber(ask.phone);
  CheckSignedIn(world, ask.wid, ask.userId);
  if (!BoundTo(world, ask.userId).phone.IsEmpty()) throw Refusal(BoundAlready);
  RedeemCode(world, phone, ask.code.Stored());
  if (UserWith(world, &OwnAccount::phone, phone) != 0) throw Refusal(PhoneTaken);
  OwnAccount& own = OwnAccountOf(world, ask.userId);
  own.phone = phone;
  return {Success, GivePhoneToken(own)};
}

/// The sign-in that follows, with the phone's code, binds it.
PhoneBindLoginRep::Data AllowPhoneForGuest(World& world, const PhoneBindLoginReq::Data& ask) {
  const std::string phone = ToPhoneNumber(ask.phone);
  if (UserWith(world, &OwnAccount::phone, phone) != 0) throw Refusal(PhoneTaken);
  if (const Account* guest = FindAccountByWid(world, ask.wid.Stored())) {
    if (!BoundTo(world, guest->userId).phone.IsEmpty()) throw Refusal(BoundAlready);
    // Only a wish, as no code was asked for yet. AccountForNewPhone acts on it once the phone has
    // proved itself in SignInByPhone. A device without an account gets the same reply, but nothing
    // is noted.
    world.State<SignIns>().phoneForGuest[ask.wid.Stored()] = phone;
  }
  return {};
}

Account& AccountForNewPhone(World& world, const std::string& wid, const std::string& phone) {
  // The wish is spent here in any case. It counts only if it names this very phone and the guest
  // has bound none since; otherwise the phone gets an account of its own.
  const auto wish = world.State<SignIns>().phoneForGuest.extract(wid);
  Account* guest = wish && wish.mapped() == phone ? FindAccountByWid(world, wid) : nullptr;
  Account& account = guest && BoundTo(world, guest->userId).phone.IsEmpty() ? *guest : world.AddAccount();
  OwnAccountOf(world, account.userId).phone = phone;
  return account;
}

// What is bound. Anybody can ask, so the answers show just enough for the owner to recognise it.

std::string HintAtMail(const kxio::Text& bound) {
  const std::string mail = bound.Stored();
  if (mail.empty()) return "";
  // "name@host" becomes "n***@host". rfind has something to find, because ToMailAddress lets in no
  // address without that sign. The cast matters: isalnum is undefined for negative values, which
  // bytes beyond ASCII can have.
  return (std::isalnum(static_cast<unsigned char>(mail[0])) ? mail.substr(0, 1) : "") + "***" +
         mail.substr(mail.rfind('@'));
}

std::string HintAtPhone(const kxio::Text& bound) {
  const std::string phone = bound.Stored();
  // There are three signs to show, as ToPhoneNumber demands at least five.
  return phone.empty() ? "" : "***" + phone.substr(phone.size() - 3);
}

BindInfoRep::Data TellWhatIsBound(World& world, const BindInfoReq::Data& ask) {
  const OwnAccount own = BoundTo(world, ask.userId);
  return {HintAtPhone(own.phone), HintAtMail(own.mail)};
}

CheckBindRep::Data TellWhatGuestHasBound(World& world, const CheckBindReq::Data& ask) {
  const Account* guest = FindAccountByWid(world, ask.wid.Stored());
  const OwnAccount own = BoundTo(world, guest ? guest->userId : 0);
  return {HintAtPhone(own.phone), HintAtMail(own.mail)};
}

bool IsUnboundGuest(Session& session) {
  const OwnAccount own = BoundTo(session.world, session.role.userId);
  const auto account = session.world.accounts.find(session.role.userId);
  return account != session.world.accounts.end() && account->second.wid.Stored().starts_with("QV@") &&
         own.mail.IsEmpty() && own.phone.IsEmpty();
}

const Feature ownAccounts = {
    Saved<OwnAccounts>("ownAccounts"),
    On<SendVerificationCodeReq, VerificationCodeTimeRep>(SendVerificationCode),
    On<AccountRegisteredReq, AccountRegisteredRep>(RegisterMail),
    On<QuickLoginTokenReq, QuickLoginTokenRep>(RenewPhoneToken),
    On<PhoneBindReq, PhoneBindRep>(BindPhone),
    On<PhoneBindLoginReq, PhoneBindLoginRep>(AllowPhoneForGuest),
    On<BindInfoReq, BindInfoRep>(TellWhatIsBound),
    On<CheckBindReq, CheckBindRep>(TellWhatGuestHasBound),
    RedPoint(RemindKey::BindAccount, IsUnboundGuest),
};

}  // namespace

Account& SignInByMail(World& world, const AuthReq::Data& ask) {
  const int32_t userId = UserWith(world, &OwnAccount::mail, ToMailAddress(ask.username));
  const OwnAccount own = BoundTo(world, userId);
  // An unknown address gives user 0 with an empty record, and is refused here in the same words as
  // a wrong password, so the reply doesn't tell which it was.
  if (own.password.Stored() != HashPassword(ask.password.Stored(), own.salt.Stored()))
    throw Refusal(WrongMailOrPassword);
  return world.accounts.at(userId);
}

Account& SignInByPhone(World& world, const AuthReq::Data& ask) {
  const std::string phone = ToPhoneNumber(ask.username);
  const int32_t userId = UserWith(world, &OwnAccount::phone, phone);
  const kxio::Text asToken = HashPassword(ask.password.Stored(), phone);
  // The password field bears either a token or a code. The token is tried first, so that one that
  // fits costs no try of a code; a new phone has no tokens and needs a code.
  if (!BoundTo(world, userId).phoneTokens.Contains(asToken)) RedeemCode(world, phone, ask.password.Stored());
  // Noted only after the proof, as RedeemCode throws otherwise. It allows one RenewPhoneToken
  // within two minutes.
  world.State<SignIns>().mayAskForToken[phone] = {world.clock.Now(), asToken};
  return userId != 0 ? world.accounts.at(userId) : AccountForNewPhone(world, ask.wid.Stored(), phone);
}

void NoteSignIn(World& world, const std::string& wid, const Account& account) {
  // The latest sign-in replaces the device's former one. Without an id nothing is noted, or all
  // nameless devices would count as one.
  if (!wid.empty()) world.State<SignIns>().userOfDevice[wid] = account.userId;
}

}  // namespace server
