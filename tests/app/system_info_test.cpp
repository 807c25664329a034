/*
 * Checks what the game reports about its device and account, and how it treats screen lock and
 * notch. The tests write into the world's Device, the current account or a cheat value and then
 * ask SystemInfoConfig, which must answer from the new state without a frame between.
 */
#include "app/device/SystemInfoConfig.hpp"

#include <gtest/gtest.h>

#include "account/AccountManager.hpp"
#include "app/testers/Cheater.hpp"
#include "base/clock.hpp"
#include "engine/device/device.hpp"

namespace kx {
namespace {

struct SystemInfoTest : testing::Test {
  // Must stand before `device`, which refers to a service that this world owns.
  World world;
  Device& device = world.Service<Device>();
};

TEST_F(SystemInfoTest, TellsServersAboutTheDevice) {
  // Half hours become whole ones: -3.5 gives "-0400" and 5.5 gives "+0600". Zero is written with a
  // minus.
  const std::pair<double, const char*> offsets[] = {
      {-5, "-0500"}, {-3.5, "-0400"}, {0, "-0000"}, {5.5, "+0600"}, {8, "+0800"}};
  for (const auto& [hours, text] : offsets) {
    EXPECT_EQ(SystemInfoConfig::TimezoneOffset(static_cast<int64_t>(hours * 3600 * TICKS_PER_SECOND)), text);
  }
  const std::pair<const char*, const char*> systems[] = {
      {"iOS 12.1", "IOS"}, {"Android OS 8", "ANDROID"}, {"Windows 10", "WINDOWS"}, {"Linux 6.1", "UNKNOWN"}};
  for (const auto& [system, name] : systems) {
    device.info.operatingSystem = system;
    EXPECT_EQ(SystemInfoConfig::GetOperatingSystem(), name);
  }
  device.info.country = "us";
  EXPECT_EQ(SystemInfoConfig::UserLocale(), "en_US");
  device.info.country = "cn";
  EXPECT_EQ(SystemInfoConfig::UserLocale(), "zh_CN");
  // The letters before the "@" decide the number, and having no account gives 5.
  const std::pair<const char*, int32_t> accounts[] = {{"D@1", 1}, {"GC@1", 2}, {"QV@1", 6}, {"", 5}};
  for (const auto& [account, way] : accounts) {
    AccountManager::SetCurrentAccount(account);
    EXPECT_EQ(SystemInfoConfig::GetLoginType(), way);
  }
}

TEST_F(SystemInfoTest, KeepsTheScreenOnUnlessThePlayerMindsIt) {
  EXPECT_TRUE(SystemInfoConfig::AutoLock());
  SystemInfoConfig::SetAutoLock(false);
  EXPECT_FALSE(SystemInfoConfig::AutoLock());
  // The setting reaches the device within the call.
  EXPECT_EQ(device.sleepTimeout, -2);
}

TEST_F(SystemInfoTest, LeavesRoomForANotch) {
  EXPECT_EQ(SystemInfoConfig::GetiPhoneXHomeSize(), Vec2());
  Cheater::SetValue("iPhoneX", true);
  EXPECT_EQ(SystemInfoConfig::GetiPhoneXHomeSize(), Vec2(430, 30));
  EXPECT_EQ(SystemInfoConfig::GetiPhoneXBangsSize(), Vec2(60, 430));
}

}  // namespace
}  // namespace kx
