/*
 * Signs players in by phone, mail and one-time token on a practice server and checks when codes,
 * tokens and bindings are refused. The reply to a request for a code doesn't hold the code:
 * NewCode moves the server's clock on, asks, and reads it from the outbox page. The sign-in
 * helpers use one phone number and one mail address, so a case follows the same account
 * throughout.
 */
#include <gmock/gmock.h>

#include <regex>

#include "server/codes.hpp"
#include "server/lobby/accounts/outbox.hpp"
#include "tests/server/player.hpp"

namespace server {
namespace {

struct OwnAccountsTest : testing::Test {
  static constexpr int32_t PHONE = 1, MAIL = 2;

  int32_t AskForCode(int32_t type, const std::string& address, int32_t purpose = 1) {
    return player.Ask<SendVerificationCodeReq, VerificationCodeTimeRep>({type, purpose, address}).errorCode;
  }
  /// As a browser reads it.
  std::string Outbox() {
    std::string pages;
    server.Visit([&](World& world) { pages = world.addresses.pages; });
    web::Client web;
    return player.Wait(web.Get(pages + "/outbox.html"))->Bytes();
  }
  std::string NewCode(int32_t type, const std::string& address, int32_t purpose = 1) {
    // Codes can't be had in quick succession, so the clock moves on first.
    Skip(CODE_PAUSE);
    EXPECT_EQ(AskForCode(type, address, purpose), Success);
    const std::string page = Outbox();
    std::smatch code;
    // Takes the first code on the page, so it counts on the newest message standing at the top.
    return std::regex_search(page, code, std::regex("<code>(\\d+)")) ? code.str(1) : "";
  }
  void Skip(int64_t time) {
    server.Visit([&](World& world) { world.Skip(time); });
  }
  // The secret may be a code from a text message or a token from an earlier sign-in.
  AuthRep::Data ByPhone(const std::string& secret) {
    return player.Ask<AuthReq, AuthRep>({"5550123", secret, "QV@a", 5});
  }
  AuthRep::Data ByMail(const std::string& password) {
    return player.Ask<AuthReq, AuthRep>({"a@b.c", password, "QV@a", 6});
  }
  int32_t Register(const std::string& code, const std::string& password, const std::string& wid = "",
                   int32_t user = 0) {
    return player.Ask<AccountRegisteredReq, AccountRegisteredRep>({"", password, "a@b.c", code, wid, user}).code;
  }

  PracticeServer server;
  Player player{server};
};

TEST_F(OwnAccountsTest, CodesWorkOnceExpireAndCannotBeGuessed) {
  EXPECT_EQ(ByPhone("").authCode, CodeIsOver);
  std::string code = NewCode(PHONE, "5550123");
  EXPECT_EQ(ByPhone(code).authCode, Success);
  EXPECT_EQ(ByPhone(code).authCode, CodeIsOver);

  code = NewCode(PHONE, "5550123");
  // Eleven minutes in milliseconds, longer than a code lasts.
  Skip(11 * 60'000);
  EXPECT_EQ(ByPhone(code).authCode, CodeIsOver);

  code = NewCode(PHONE, "5550123");
  // Five wrong guesses use the code up, so the right one comes too late.
  for (int tries = 0; tries < 5; ++tries) EXPECT_EQ(ByPhone("guess").authCode, WrongCode);
  EXPECT_EQ(ByPhone(code).authCode, CodeIsOver);

  // Three codes were asked for above and two more make five, so the sixth is refused even after
  // the pause. The time skipped so far has to stay under an hour for that.
  for (int more = 0; more < 2; ++more) NewCode(PHONE, "5550123");
  Skip(CODE_PAUSE);
  EXPECT_EQ(AskForCode(PHONE, "5550123"), CodeTooSoon) << "five in an hour";
  EXPECT_EQ(AskForCode(PHONE, "call me"), BadPhoneNumber);
  EXPECT_EQ(AskForCode(MAIL, "<script>@b.c"), Success);
  EXPECT_THAT(Outbox(), testing::Not(testing::HasSubstr("<script>")));
}

TEST_F(OwnAccountsTest, ATokenIsGivenOnceAfterASignIn) {
  const auto refusal = [&] { return player.Ask<QuickLoginTokenReq, LobbyRequestRes>({"5550123"}).ret; };
  const auto token = [&] { return player.Ask<QuickLoginTokenReq, QuickLoginTokenRep>({"5550123"}).token.Stored(); };
  EXPECT_EQ(refusal(), NotSignedIn);
  const int32_t user = ByPhone(NewCode(PHONE, "5550123")).userId;
  const std::string first = token();
  EXPECT_EQ(refusal(), NotSignedIn);
  // Signing in with a token uses it up and earns the next one, so the second can be had without a
  // new code.
  EXPECT_EQ(ByPhone(first).userId, user);
  const std::string second = token();
  EXPECT_NE(ByPhone(first).authCode, Success);
  EXPECT_EQ(ByPhone(second).userId, user);
}

TEST_F(OwnAccountsTest, OnlyWhoIsSignedInBindsAndOnlyRecoveryChangesAPassword) {
  EXPECT_EQ(ByMail("").authCode, WrongMailOrPassword) << "an unknown address gets no account";
  const int32_t guest = player.Ask<AuthReq, AuthRep>({.wid = "QV@guest"}).userId;
  player.Ask<AuthReq, AuthRep>({.wid = "QV@thief"});
  const auto bindPhone = [&](const char* wid, const std::string& code) {
    return player.Ask<PhoneBindReq, PhoneBindRep>({wid, guest, "5550123", code});
  };
  const std::string text = NewCode(PHONE, "5550123"), code = NewCode(MAIL, "a@b.c");
  // These refusals must leave both codes unused, as the guest binds with the same two right after.
  EXPECT_EQ(bindPhone("QV@thief", text).errorCode, NotSignedIn);
  EXPECT_EQ(Register(code, "old", "QV@thief", guest), NotSignedIn);
  EXPECT_EQ(ByPhone(bindPhone("QV@guest", text).token.Stored()).userId, guest);
  EXPECT_EQ(Register(code, "old", "QV@guest", guest), Success);

  EXPECT_EQ(Register(NewCode(MAIL, "a@b.c"), "new"), MailTaken);
  EXPECT_EQ(ByMail("old").userId, guest);
  EXPECT_EQ(Register(NewCode(MAIL, "A@b.c", 2), "new"), Success);
  EXPECT_EQ(ByMail("old").authCode, WrongMailOrPassword);
  EXPECT_EQ(ByMail("new").userId, guest);
}

}  // namespace
}  // namespace server
