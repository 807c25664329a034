// Accounts: who somebody is, before there is a role.

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>

#include "protocol/auth.hpp"
#include "protocol/lobby/accountBind.hpp"
#include "protocol/lobby/role.hpp"
#include "server/handlers.hpp"

namespace server {
namespace {

using namespace kx::protocol::auth;
using namespace kx::lobby::protocol::accountBind;
using namespace kx::lobby::protocol::role;

std::string HashPassword(const std::string& password, const std::string& salt) {
  std::array<uint8_t, 32> hash;
  PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()), reinterpret_cast<const uint8_t*>(salt.data()),
                    static_cast<int>(salt.size()), 10'000, EVP_sha256(), hash.size(), hash.data());
  std::string text;
  for (const uint8_t byte : hash) text += fmt::format("{:02x}", byte);
  return text;
}

/// The device remembers the channel's prefix and the token of its account.
bool IsKnownAs(const Account& account, const std::string& wid) {
  if (account.wid.Stored() == wid) return true;
  const size_t at = account.wid.Stored().find('@');
  return at != std::string::npos && wid == account.wid.Stored().substr(0, at + 1) + account.token.Stored();
}

Account* FindAccount(World& world, const AuthReq::Data& ask) {
  for (auto& [id, account] : world.accounts) {
    if (ask.username.IsEmpty() ? IsKnownAs(account, ask.wid.Stored()) : account.username == ask.username)
      return &account;
  }
  return nullptr;
}

/// Who comes for the first time gets an account on the spot, with the password that he gives.
AuthRep::Data SignIn(World& world, const AuthReq::Data& ask) {
  if (ask.username.IsEmpty() && ask.wid.IsEmpty()) throw Refusal(NoAccount);
  Account* account = FindAccount(world, ask);
  const bool isNew = !account;
  if (isNew) {
    account = &world.AddAccount();
    account->username = ask.username;
    if (ask.username.IsEmpty()) account->wid = ask.wid;
    if (!ask.username.IsEmpty()) account->password = HashPassword(ask.password.Stored(), account->token.Stored());
  } else if (!ask.username.IsEmpty() &&
             account->password.Stored() != HashPassword(ask.password.Stored(), account->token.Stored())) {
    throw Refusal(WrongPassword);
  }
  return {.username = account->username, .userId = account->userId, .isNew = isNew, .aliId = account->token};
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
}  // namespace server
