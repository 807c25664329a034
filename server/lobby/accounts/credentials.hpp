#pragma once

#include <string>

#include "protocol/auth.hpp"
#include "server/world.hpp"

/// The ways into an account besides the one that made it.
namespace server {

std::string HashPassword(const std::string& password, const std::string& salt);

/// Null when nobody is known by this id of a device or an outside account.
Account* FindAccountByWid(World& world, const std::string& wid);
/// Null when it is bound to nobody.
Account* FindByOutsideAccount(World& world, const std::string& wid);

/// Refuses an address that isn't registered, or another password than its own.
Account& SignInByMail(World& world, const kx::protocol::auth::AuthReq::Data& ask);
/// Refuses anything but the code just sent to the phone, or a token that was given out for it. A phone that proves
/// itself for the first time gets an account.
Account& SignInByPhone(World& world, const kx::protocol::auth::AuthReq::Data& ask);
/// From now on this device may bind things to the account.
void NoteSignIn(World& world, const std::string& wid, const Account& account);

}  // namespace server
