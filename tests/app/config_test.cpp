/*
 * Checks how settings are read from `key:value` lines, how the game's JSON settings go before
 * them, how tester switches keep their state and how byte counts are printed. The configuration
 * and switch tests each hold an engine world while they run. Those about sizes need none.
 */
#include <gtest/gtest.h>

#include "app/CommonConfig.hpp"
#include "app/GameUtils.hpp"
#include "app/testers/Cheater.hpp"
#include "engine/core.hpp"
#include "engine/core/world.hpp"
#include "engine/data/storage.hpp"

namespace kx {
namespace {

struct CommonConfigTest : testing::Test {
  engine::World world;
};

TEST_F(CommonConfigTest, ReadsKeysAndValues) {
  // Only the first colon divides key from value, so the address keeps its own. The line with `#`
  // sets nothing, `\r` is dropped, and of two equal keys the later one counts.
  const CommonConfig config(
      "\n# urlAssets:no\r\nurlAssets:http://x:80/\r\nbundleVersion:1\nbundleVersion:2\nbAssetLocal:true\nbRelease: "
      "True\nno colon\n");
  EXPECT_EQ(config.URLAssets(), "http://x:80/");
  EXPECT_EQ(config.Version(), "2");
  // Neither `true` nor ` True` with its leading blank is taken for a yes.
  EXPECT_FALSE(config.AssetLocal());
  EXPECT_FALSE(config.BRelease());
  EXPECT_EQ(config.StoreChannel(), "");
  EXPECT_FALSE(CommonConfig::Instance().Version().empty());
}

TEST_F(CommonConfigTest, FollowsTheGameSettings) {
  const CommonConfig config("displayVersion:1.0\nbRelease:False");
  EXPECT_EQ(config.DisplayVersion(), "1.0");
  GameUtils::SetGameJson(R"({"buildConfig_displayVersion": "2.0", "buildConfig_release": true, "pauseTime": 30})");
  EXPECT_EQ(config.DisplayVersion(), "2.0");
  EXPECT_TRUE(config.BRelease());
  EXPECT_EQ(GameUtils::TryGetValueInGameJson<int64_t>("pauseTime"), 30);
  EXPECT_FALSE(GameUtils::TryGetValueInGameJson<double>("pauseTime")) << "a whole number is of another kind";
  // Both keys are given, true and false. The one that begins with the store channel wins.
  const std::string own = CommonConfig::Instance().StoreChannel() + "_buildConfig_release";
  GameUtils::SetGameJson(R"({"buildConfig_release": true, ")" + own + R"(": false})");
  EXPECT_FALSE(config.BRelease());
  GameUtils::SetGameJson("{");
  EXPECT_FALSE(config.BRelease()) << "what is no JSON changes nothing";
}

TEST(Cheater, KeepsSwitches) {
  engine::World world;
  EXPECT_FALSE(Cheater::GetValue(Cheater::KEY_UseMonitor));
  Cheater::Init();
  EXPECT_TRUE(Cheater::GetValue(Cheater::KEY_UseMonitor));
  Cheater::SetValue(Cheater::KEY_UseMonitor, false);
  Cheater::Init();
  EXPECT_FALSE(Cheater::GetValue(Cheater::KEY_UseMonitor)) << "a tester's choice stays";
  engine::GetPreferences().SetInt("iPhoneX", 2);
  // A stored 2 doesn't count as switched on.
  EXPECT_FALSE(Cheater::GetValue("iPhoneX"));
}

TEST(GameUtils, WritesSizesForPeople) {
  // Fractions are cut, not rounded: 1'048'575 / 1024 is 1023.999, shown as 1023, and 1'101'004
  // bytes are 1.04999 MB, shown as 1.04.
  const std::pair<int64_t, const char*> cases[] = {{-5, "-5B"},           {1023, "1023B"},
                                                   {1024, "1KB"},         {1'048'575, "1023KB"},
                                                   {1'101'004, "1.04MB"}, {1'610'612'736, "1.50GB"}};
  for (const auto& [size, text] : cases) EXPECT_EQ(GameUtils::GetComputeSize(size), text);
}

}  // namespace
}  // namespace kx
