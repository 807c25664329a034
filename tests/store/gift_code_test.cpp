/*
 * Types gift codes into the window and checks the outcome in the client's texts, the clipboard and
 * the role's gems on the server. The fixture signs in the friend before it opens the window, so
 * his code exists by the time a test redeems it.
 */
#include "engine/device/device.hpp"
#include "server/world.hpp"
#include "store/PanelGiftCode.hpp"
#include "tests/ui/online.hpp"

namespace kx {
namespace {

/// The player has opened the window, and a friend, who plays without a client, has a code for him.
struct GiftCodeTest : OnlineTest {
  GiftCodeTest() {
    friendOfHis.SignIn("D@2");
    OpenPopup<PanelGiftCode>({.isDimming = false});
    WaitForAnswers();
    input = world.First<TextInput>();
  }
  void Redeem(const std::string& code) {
    // Selecting all makes the new code replace the previous one.
    Tap(&input->GetObject());
    Key("Left Ctrl+A");
    Type(code);
    Tap("Redeem");
  }
  std::string CodeOf(const server::Player& somebody) { return "IRON-" + std::to_string(somebody.roleId); }

  server::Player friendOfHis{server};
  Ref<TextInput> input;
};

TEST_F(GiftCodeTest, ShowsTheOwnCodeAndCopiesIt) {
  EXPECT_TRUE(Shows(CodeOf(player)) && Shows("50"));
  Tap("Copy");
  ASSERT_TRUE(WaitFor("Copied"));
  EXPECT_GT(PixelsOf(LabelOf("Copied")->GetObject()).y, PixelsOf(input->GetObject()).y) << "it covers nothing";
  EXPECT_EQ(GetWindow().GetClipboard(), CodeOf(player));
  Picture("gift_code");
}

TEST_F(GiftCodeTest, RedeemsCodesAlsoWithBlanksAround) {
  // The order counts: the friend's code pays 50 at first and is refused the second time. The
  // appended 0 makes a code that nobody has.
  const std::pair<std::string, std::string> cases[] = {
      {" " + CodeOf(friendOfHis) + " ", "err_description_920"},
      {CodeOf(friendOfHis), "err_description_922"},
      {CodeOf(player), "err_description_923"},
      {CodeOf(friendOfHis) + "0", "err_description_921"},
  };
  for (const auto& [code, answer] : cases) {
    Redeem(code);
    EXPECT_TRUE(WaitFor(Text(answer))) << code;
  }
  // 500 + 50: one of the four attempts has paid.
  server.Visit([&](server::World& world) { EXPECT_EQ(world.roles.at(player.roleId).gem, 550); });
  EXPECT_THAT(Text("err_description_920"), testing::HasSubstr("50"));
}

TEST_F(GiftCodeTest, TellsTheDeviceToSupportWithoutAskingTheServer) {
  // A request would now stay unanswered and leave the client waiting, which the last check would
  // notice.
  server.Break("LobbyUseCdkeyReq", {.isSilent = true});
  Redeem("");
  Redeem("/DeviceID");
  EXPECT_EQ(GetWindow().GetClipboard(), world.Service<Device>().info.id);
  Tap("Copy");
  EXPECT_FALSE(UIManager::IsWaiting());
}

}  // namespace
}  // namespace kx
