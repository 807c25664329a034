/*
 * Plays the "ucstore" build through the window of the practice store, where a test types an
 * account name, confirms, cancels or lets the store fail. One test switches, links and signs out
 * accounts and follows the role ids; the other follows orders from the shop's card to the gems on
 * the server.
 */
#include "account/AccountManager.hpp"
#include "account/store/StoreSdk.hpp"
#include "app/GameUtils.hpp"
#include "app/session/SocketWorker.hpp"
#include "engine/data/digest.hpp"
#include "store/StoreCard.hpp"
#include "tests/account/accounts.hpp"

namespace kx {
namespace {

struct StoreChannelTest : AccountTest {
  void SignInAtStore(const std::string& name) {
    WaitFor("Practice store");
    Fill(Named("StoreName"), name);
    Tap("Confirm");
  }
  void SignOut() {
    Tap("Change account");
    Tap(Says("MsgBox_OK"));
    WaitForRestart();
  }
};

TEST_F(StoreChannelTest, SignsInSwitchesBindsAndSignsOut) {
  StartBuild("ucstore");
  SocketWorker::IsTracing = true;
  ASSERT_TRUE(WaitFor("Practice store"));
  Picture("channel_sign_in");
  Tap("Let it fail");
  EXPECT_THAT(WaitForBox(), testing::HasSubstr(Says("QUICKSDK_LOGIN_FAILED")));
  Tap("OK");
  SignInAtStore("Anna");
  ASSERT_TRUE(WaitForLobby());
  const int64_t anna = RoleId();

  // The store reports a switch by itself, without a tap in the game, and the game has to restart
  // with the new account.
  StoreSdk::Answer("onSwitchAccountSuccess",
                   {{"userId", "practice_Ben"}, {"userName", "Ben"}, {"userToken", Md5("Ben")}});
  // The order matters: WaitForLobby alone could be content with Anna's lobby, which is still open.
  ASSERT_TRUE(WaitForRestart() && WaitForLobby());
  const int64_t ben = RoleId();
  EXPECT_NE(ben, anna);

  // Anna's account has its role; a fresh one can be bound to Ben's.
  OpenRoleWindow("bt4Account");
  Picture("channel_page");
  Tap("Link");
  SignInAtStore("Anna");
  ASSERT_TRUE(WaitFor("Player" + std::to_string(anna)));
  Picture("channel_taken");
  Tap("Stay");
  Tap("Link");
  SignInAtStore("Cleo");
  ASSERT_TRUE(WaitFor("Linked to GooglePlay"));
  Picture("channel_linked");

  SignOut();
  SignInAtStore("Cleo");
  ASSERT_TRUE(WaitForLobby());
  EXPECT_EQ(RoleId(), ben);
  // The token given for Ben above is the Md5 of his name; no such value may stand in the traced
  // log.
  for (const char* name : {"Anna", "Ben", "Cleo"}) EXPECT_THAT(Logged(), testing::Not(testing::HasSubstr(Md5(name))));
}

TEST_F(StoreChannelTest, PaysOnlyWhatIsConfirmed) {
  StartBuild("ucstore");
  SignInAtStore("Anna");
  ASSERT_TRUE(WaitForLobby());
  Tap(Named("Diamonds"));
  const auto order = [&] {
    WaitFor("Pile of diamonds");
    Settle();
    // Goes from the label up to its card and down again, so that the button belongs to this offer
    // and not to another card.
    Tap(LabelOf("Pile of diamonds")->GetObject().Above<StoreCard>()->GetObject().FindDeep("btn_buy"));
    WaitFor("Practice store");
  };
  order();
  Picture("channel_pay");
  Tap(Says("MsgBox_Cancel"));
  EXPECT_TRUE(WaitFor(Says("PayCode_Error_userCanceled")));
  order();
  Tap("Let it fail");
  EXPECT_TRUE(WaitFor(Says("PayCode_Error_transactionFailed")));
  EXPECT_FALSE(UIManager::IsWaiting());
  order();
  Tap("Confirm");
  ASSERT_TRUE(WaitLong([] { return Shows("Received"); }));
  // Three orders were begun and one was confirmed; a credit for the cancelled or the failed one
  // would show up in this sum.
  OnRole([](server::World&, server::Role& role) { EXPECT_EQ(role.gem, 500 + 600); });
}

}  // namespace
}  // namespace kx
