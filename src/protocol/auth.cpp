/*
 * Puts the sign-in and account-binding messages into a table that the caller owns. Each row names
 * only a type, which itself carries the id and the fields.
 */
#include "protocol/auth.hpp"

#include "net/registry.hpp"

namespace kx::protocol::auth {

// Rows run in ascending id order, from Id(10, 1000) to Id(10, 1120), so a message left out shows
// up when read against the header.
void Register(ProtocolRows& rows) {
  rows.Add<AuthReq>();
  rows.Add<AuthRep>();
  rows.Add<AccountCheckReq>();
  rows.Add<AccountCheckRep>();
  rows.Add<AccountBindAuthConfireReq>();
  rows.Add<AccountBindAuthConfireRep>();
  rows.Add<AccountBindAuthCheckReq>();
  rows.Add<AccountBindAuthCheckRep>();
  rows.Add<AccountRegisteredReq>();
  rows.Add<SendVerificationCodeReq>();
  rows.Add<VerificationCodeTimeReq>();
  rows.Add<VerificationCodeTimeRep>();
  rows.Add<AccountRegisteredRep>();
  rows.Add<CheckBindReq>();
  rows.Add<CheckBindRep>();
  rows.Add<QuickLoginTokenReq>();
  rows.Add<QuickLoginTokenRep>();
  rows.Add<PhoneBindReq>();
  rows.Add<PhoneBindRep>();
  rows.Add<GmAccountReplaceReq>();
  rows.Add<GmAccountReplaceRep>();
  rows.Add<BindInfoReq>();
  rows.Add<BindInfoRep>();
  rows.Add<PhoneBindLoginReq>();
  rows.Add<PhoneBindLoginRep>();
}

}  // namespace kx::protocol::auth
