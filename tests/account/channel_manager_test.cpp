/*
 * Reads two small comma-separated tables into a ChannelManager and checks which app channel and
 * pay channels follow from the "storeChannel" setting. The queries look the setting up when they
 * are called, so one const object gives new answers after each Choose. The last test asks the
 * shared instance about the tables that the program brings along.
 */
#include "account/ChannelManager.hpp"

#include <gtest/gtest.h>

#include "app/CommonConfig.hpp"
#include "engine/core/world.hpp"

namespace kx {
namespace {

struct ChannelManagerTest : testing::Test {
  static void Choose(const std::string& store) { CommonConfig::Instance().Set("storeChannel", store); }

  engine::World world;
  // "single" has two rows, and the first one counts: its pay channel "one" leads to app1, while
  // the second would lead to app2.
  const ChannelManager channels{
      "# a comment, with, so, many, columns, that, it, is, a, row\r\n"
      "two , one|other|missing , id, hd, OfficialAccountChannel, TYPE1, x, more\n"
      "cut, short\n\n"
      "single, one, , , DeviceAccountChannel, , \n"
      "single, other, , , OfficialAccountChannel, , ",
      "one, 7, OnePay, app1\nother, 8, OtherPay, app2"};
};

TEST_F(ChannelManagerTest, KnowsTheStoreOfTheBuild) {
  Choose("two");
  EXPECT_EQ(channels.GetAppChannel()->accountClassName, "OfficialAccountChannel");
  EXPECT_TRUE(channels.GetIsOfficialLogin());
  // The row names one, other and missing; the second table has no entry for missing, so two
  // remain.
  ASSERT_EQ(channels.GetPayChannels().size(), 2u);
  EXPECT_EQ(channels.GetPayChannels()[1].zulPayChannelId, "8");
  EXPECT_EQ(channels.GetPayAppID(), "unknown") << "it isn't known which of them";
  Choose("single");
  EXPECT_EQ(channels.GetPayAppID(), "app1");
  EXPECT_FALSE(channels.GetIsUcStoreOrQuickSDK());
  Choose("my-felnorax-store");
  EXPECT_TRUE(channels.GetIsUcStoreOrQuickSDK());
  EXPECT_EQ(channels.GetAppChannel(), nullptr);
  EXPECT_EQ(channels.GetStoreChannel(), "my-felnorax-store");
  EXPECT_FALSE(channels.GetIsOfficialLogin());
}

TEST_F(ChannelManagerTest, KnowsTheBuildThatComesWithTheProgram) {
  ASSERT_TRUE(ChannelManager::Instance().GetAppChannel());
  EXPECT_EQ(ChannelManager::Instance().GetPayChannels().size(), 1u);
}

}  // namespace
}  // namespace kx
