/*
 * Puts a recorder in place of the device's browser, to check which pages reach it and that the
 * panel left behind can open the page again or close.
 */
#include "engine/device/device.hpp"
#include "tests/ui/fixture.hpp"

namespace kx {
namespace {

using WebView = PanelTest;

TEST_F(WebView, OpensPagesInTheBrowserAndStaysBehindThem) {
  std::vector<std::string> opened;
  world.Service<Device>().browser = [&](const std::string& url) { opened.push_back(url); };
  UIManager::ShowWebView("https://example.com/forum");
  Frame();
  Tap("Open again");
  EXPECT_THAT(opened, testing::ElementsAre("https://example.com/forum", "https://example.com/forum"));
  Tap("Back to the game");
  EXPECT_FALSE(UIManager::Popuping());

  UIManager::ShowWebView("file:///etc/passwd");
  // The file URL adds nothing to the two pages.
  EXPECT_EQ(opened.size(), 2u);
}

}  // namespace
}  // namespace kx
