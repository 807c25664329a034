/*
 * Goes through the sign-in windows of the "quorvantis" build as a guest, by mail and by phone,
 * against a running server. A test accepts the agreement, signs in, and compares RoleId() after a
 * restart or on a fresh device to see that the same role comes back. Codes are read from the
 * server's outbox by GetCode(). The last tests work on the list of sign-ins that SavedSignIns
 * keeps on the device.
 */
#include "account/official/OfficialManager.hpp"
#include "app/Preference.hpp"
#include "app/session/SocketWorker.hpp"
#include "base/clock.hpp"
#include "engine/device/device.hpp"
#include "tests/account/accounts.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using testing::HasSubstr;
using testing::Not;

struct OfficialTest : AccountTest {
  void StartForTheFirstTime() {
    StartBuild("quorvantis");
    SocketWorker::IsTracing = true;
    WaitFor("I accept");
    Settle();
    Picture("official_agreement");
    Tap("I accept");
  }
  // The code comes last, because GetCode() taps a button of this same form and the mail has to go
  // to the address filled in above.
  void FillMailForm(const std::string& mail, const std::string& password) {
    Fill(OnTop("Mail"), mail);
    Fill(OnTop("Secret"), password);
    Fill(OnTop("Again"), password);
    Fill(OnTop("Code"), GetCode());
  }
  // In the log the secret is searched for in quotes, as a whole string, so a short code that is
  // part of some longer number doesn't count. In the preferences it may not appear at all.
  void ExpectKeptSecret(const std::string& secret) {
    EXPECT_THAT(Logged(), Not(HasSubstr("\"" + secret + "\"")));
    for (const char* key : {"auto_login_password_aes", "saved_mail"}) {
      EXPECT_THAT(Preference<std::string>(key).Get(), Not(HasSubstr(secret)));
    }
  }
};

TEST_F(OfficialTest, AGuestBindsAMailAddressAndFindsHisRoleOnAnotherDevice) {
  // The comma, the bar and the literal %2C could each be mangled by a saved list with separators
  // or escapes. The sign-in from "Saved" at the end works only if the password comes back whole.
  const std::string mail = "anna@example.com", password = "one,two|three%2C";
  StartForTheFirstTime();
  Key("Escape");
  ASSERT_TRUE(WaitFor(Says("QuitGame")));
  Tap(Says("CANCEL"));
  Picture("official_select");
  Tap("As a guest");
  ASSERT_TRUE(WaitForLobby());
  const int64_t role = RoleId();

  OpenRoleWindow("bt5OfficialAccount");
  Picture("official_page_guest");
  Tap(OnTop("bindMail"));
  FillMailForm(mail, password);
  std::string visited;
  // The hook takes the address that would be opened, so the test can look at it.
  World::Current().Service<Device>().browser = [&](const std::string& url) { visited = url; };
  Tap("Outbox");
  EXPECT_THAT(visited, testing::EndsWith("/outbox.html"));
  Picture("official_register");
  // Differs from the password in its case alone, so the comparison has to heed case.
  Fill(OnTop("Again"), "ONE,two|three%2C");
  Tap(OnTop("Sure"));
  EXPECT_TRUE(WaitFor("The two passwords differ."));
  Fill(OnTop("Again"), password);
  Tap(OnTop("Sure"));
  ASSERT_TRUE(Wait([] { return OfficialManager::Instance()->HasBindMail(); }));
  Settle();
  EXPECT_FALSE(OnTop("bindMail")->IsActive());
  Picture("official_page_bound");
  ExpectKeptSecret(password);

  Tap("Change account");
  ASSERT_TRUE(WaitFor(Says("LOGIN_GUEST_IS_BOUND")));
  EXPECT_FALSE(OnTop("fast")->Get<Button>()->IsEnabled());

  // This deletes the client's folder but leaves the server running, and StartBuild starts no
  // second one. The account and its role are therefore still there for the new device.
  LeaveDevice();
  StartForTheFirstTime();
  Tap("By e-mail");
  Fill(OnTop("Name"), mail);
  Fill(OnTop("Password"), "forgotten");
  Tap("Sign in");
  ASSERT_TRUE(WaitFor("The e-mail address or the password is wrong."));
  Tap("Forgot your password?");
  Picture("official_recover");
  Tap("With a code by e-mail");
  // Binding has already had a code sent to this address, so the pause between two codes has to
  // pass before FillMailForm asks for another.
  server->Visit([](server::World& world) { world.Skip(server::CODE_PAUSE); });
  FillMailForm(mail, password + "!");
  Tap("Set the password");
  Tap("Sign in");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(RoleId(), role);
  ExpectKeptSecret(password + "!");

  // The device remembers the whole password.
  OpenRoleWindow("bt5OfficialAccount");
  Tap("Change account");
  Tap("By e-mail");
  Tap(OnTop("Saved"));
  Picture("official_mail");
  Tap(OnTop("Catcher"));
  Tap("Sign in");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(RoleId(), role);
}

TEST_F(OfficialTest, APhoneSignsInByItsCodeAndThenByItself) {
  StartForTheFirstTime();
  Tap("By phone");
  Tap(OnTop("GetCode"));
  EXPECT_TRUE(WaitFor("Please fill in: Phone number"));
  Fill(OnTop("Name"), "5550123");
  // Read before the request, so the time saved for the next code must lie more than 59 seconds
  // after it.
  const int64_t asked = Clock::UtcNow();
  const std::string code = GetCode();
  Fill(OnTop("Code"), "wrong");
  Tap(OnTop("Sure"));
  ASSERT_TRUE(WaitFor("This isn't the code that was sent."));
  Picture("official_phone");
  const Preference<int64_t> nextCode{"Phoneyzm"};
  EXPECT_GT(nextCode.Get(), asked + 59 * TICKS_PER_SECOND);
  nextCode = asked + 3600 * TICKS_PER_SECOND;  // however long the start takes

  StartBuild("quorvantis");
  SocketWorker::IsTracing = true;
  Tap("By phone");
  // The hour written before the restart is still ahead, so the new window has to take the lock
  // from the saved preference.
  EXPECT_FALSE(OnTop("GetCode")->Get<Button>()->IsEnabled());
  Fill(OnTop("Name"), "5550123");
  // The code from before the restart is still good; the wrong attempt hasn't used it up.
  Fill(OnTop("Code"), code);
  Tap(OnTop("Sure"));
  ASSERT_TRUE(WaitFor("Welcome, 5550123"));
  Pass(0.5f);
  Picture("official_welcome");
  ASSERT_TRUE(WaitForLobby());
  const int64_t role = RoleId();
  ExpectKeptSecret(code);
  // The next start signs in with this saved password, so it has to stay out of the log and the
  // readable preferences just like the code.
  ExpectKeptSecret(SavedSignIns::GetAutoLogin()->password);

  StartBuild("quorvantis");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(RoleId(), role);

  SavedSignIns::SaveAutoLogin({OfficialLoginType::Phone, "5550123", "a token of long ago"});
  StartBuild("quorvantis");
  EXPECT_TRUE(WaitFor("By phone")) << "a refused sign-in leads back to the choice";
}

TEST_F(OfficialTest, AReturningGuestKeepsHisRoleWithAPhone) {
  StartForTheFirstTime();
  Tap("As a guest");
  ASSERT_TRUE(WaitForLobby());
  const int64_t role = RoleId();

  StartBuild("quorvantis");
  ASSERT_TRUE(WaitFor("Go on as a guest"));
  Picture("official_attention");
  Tap("Link a phone");
  Fill(OnTop("Name"), "5550124");
  Fill(OnTop("Code"), GetCode());
  Tap("Link and sign in");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(RoleId(), role);
  OpenRoleWindow("bt5OfficialAccount");
  // Of 5550124 the page shows the last three digits.
  EXPECT_TRUE(WaitFor("***124"));
}

TEST_F(OfficialTest, TheUsualBuildKeepsItsOwnRoleAfterThisOne) {
  StartForTheFirstTime();
  Tap("As a guest");
  ASSERT_TRUE(WaitForLobby());
  std::vector<int64_t> roles;
  // The first start may make a role for this build; the second has to find that one again and not
  // the guest's from "quorvantis".
  for (int start = 0; start < 2; ++start) {
    StartBuild("device");
    ASSERT_TRUE(WaitForLobby());
    roles.push_back(RoleId());
  }
  EXPECT_EQ(roles[0], roles[1]);
}

TEST_F(OfficialTest, ADoubleClickForgetsOneSignIn) {
  StartForTheFirstTime();
  for (const char* phone : {"1", "2", "3"}) SavedSignIns::Remember(OfficialLoginType::Phone, {phone, ""});
  Tap("By phone");
  Tap(OnTop("Saved"));
  Pass(0.5f);
  // Both taps hit the same pixels, where the next row may have moved up after the first. Of three
  // entries two must be left, not one.
  DoubleTap(PixelsOf(*OnTop("delete")));
  EXPECT_EQ(SavedSignIns::Get(OfficialLoginType::Phone).size(), 2u);
}

TEST_F(OfficialTest, TheDeviceKeepsTheLatestFiveWithoutDoubles) {
  StartBuild("device");
  constexpr auto PHONE = OfficialLoginType::Phone;
  // Newest first, the list is 5 4 3 2 1 after five entries. The second "2" moves to the front,
  // giving 2 5 4 3 1, and "6|" pushes out the 1. Without the 4 that leaves 6| 2 5 3. The bar in
  // "6|" has to survive saving.
  for (const char* phone : {"1", "2", "3", "4", "5", "2", "6|"}) SavedSignIns::Remember(PHONE, {phone, ""});
  SavedSignIns::Forget(PHONE, "4");
  std::vector<std::string> phones;
  for (const auto& entry : SavedSignIns::Get(PHONE)) phones.push_back(entry.name);
  EXPECT_THAT(phones, testing::ElementsAre("6|", "2", "5", "3"));
}

}  // namespace
}  // namespace kx
