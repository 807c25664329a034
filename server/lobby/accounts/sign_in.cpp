// Accounts: who somebody is, before there is a role.

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>

#include "protocol/auth.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"
#include "server/lobby/accounts/credentials.hpp"

namespace server {
namespace {

using namespace kx::protocol::auth;
using namespace kx::lobby::protocol::accountBind;
using namespace kx::lobby::protocol::role;

/// The device remembers a channel's prefix and the token of its account.
bool IsKnownAs(const Account& account, const std::string& wid) {
  return account.username.IsEmpty() && (account.wid.Stored() == wid || wid.ends_with("@" + account.token.Stored()));
}

/// Whoever knows the id has the account, and who comes for the first time gets one.
Account& SignInByWid(World& world, const kxio::Text& wid) {
  if (wid.IsEmpty()) throw Refusal(NoAccount);
  if (Account* known = FindAccountByWid(world, wid.Stored())) return *known;
  Account& account = world.AddAccount();
  account.wid = wid;
  return account;
}

/// Developers get an account on the spot, with the password that they give.
Account& SignInByName(World& world, const AuthReq::Data& ask) {
  const auto hashFor = [&](const Account& account) {
    return HashPassword(ask.password.Stored(), account.token.Stored());
  };
  for (auto& [id, account] : world.accounts) {
    if (account.username != ask.username) continue;
    if (account.password.Stored() != hashFor(account)) throw Refusal(WrongPassword);
    return account;
  }
  Account& account = world.AddAccount();
  account.username = ask.username;
  account.password = hashFor(account);
  return account;
}

AuthRep::Data SignIn(World& world, const AuthReq::Data& ask) {
  constexpr int32_t BY_PHONE = 5, BY_MAIL = 6;
  const size_t accountsBefore = world.accounts.size();
  const Account& account = ask.type == BY_PHONE     ? SignInByPhone(world, ask)
                           : ask.type == BY_MAIL    ? SignInByMail(world, ask)
                           : ask.username.IsEmpty() ? SignInByWid(world, ask.wid)
                                                    : SignInByName(world, ask);
  AuthRep::Data reply{
      .username = account.username, .userId = account.userId, .isNew = world.accounts.size() > accountsBefore};
  if (ask.type == BY_PHONE || ask.type == BY_MAIL || ask.wid.Stored().starts_with("QV@")) {
    // These prove themselves each time, and get no token that would outlast a password.
    NoteSignIn(world, ask.wid.Stored(), account);
    reply.username = std::to_string(account.userId);
  } else {
    reply.aliId = account.token;
  }
  return reply;
}

LobbyGetRoleIdRep::Data GetRoleId(World& world, const LobbyGetRoleIdReq::Data& ask) {
  const auto account = world.accounts.find(static_cast<int32_t>(ask.userId));
  if (account == world.accounts.end()) throw Refusal(NoAccount);
  return {account->second.roleId};
}

/// For the companion app. Nobody asks what became of it, so it is forgotten.
LobbyCommunityAppBindGameRep::Data GiveToken(Session& session, const LobbyCommunityAppBindGameReq::Data&) {
  return {.token = MakeToken(), .roleId = session.role.id, .userId = session.role.userId};
}

const Feature accounts = {
    On<AuthReq, AuthRep>(SignIn),
    On<LobbyGetRoleIdReq, LobbyGetRoleIdRep>(GetRoleId),
    On<LobbyCommunityAppBindGameReq, LobbyCommunityAppBindGameRep>(GiveToken),
};

}  // namespace

std::string HashPassword(const std::string& password, const std::string& salt) {
  std::array<uint8_t, 32> hash;
  PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()), reinterpret_cast<const uint8_t*>(salt.data()),
                    static_cast<int>(salt.size()), 10'000, EVP_sha256(), hash.size(), hash.data());
  std::string text;
  for (const uint8_t byte : hash) text += fmt::format("{:02x}", byte);
  return text;
}

Account* FindAccountByWid(World& world, const std::string& wid) {
  if (wid.empty()) return nullptr;
  if (Account* bound = FindByOutsideAccount(world, wid)) return bound;
  for (auto& [id, account] : world.accounts) {
    if (IsKnownAs(account, wid)) return &account;
  }
  return nullptr;
}

}  // namespace server
