/*
 * Tests what the game learns from and asks of the device: its id and properties, opening web
 * pages, pausing and quitting, and the storage beneath. Each test builds a World and takes its
 * services from there. Key presses and the results of started programs are followed through
 * World::Step, so tests step the world before they look. Handlers write to variables outside the
 * tests' locals, because they are plain functions.
 */
#include "engine/device/device.hpp"

#include <gmock/gmock.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/core/world.hpp"
#include "engine/data/storage.hpp"
#include "engine/input/input.hpp"
#include "tests/engine/data/temp_folder.hpp"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(DeviceTest, KeepsItsIdAndSaysWhatItIs) {
  TempFolder temp;
  std::string id;
  // The second round is a new start on the same folder and must find the id of the first. Storage
  // is opened before Device is asked for, since the id is kept there.
  for (int start = 0; start < 2; ++start) {
    World world;
    world.Service<Storage>().Open(temp / "data");
    const DeviceInfo& info = world.Service<Device>().info;
    EXPECT_EQ(info.id.size(), 32u);
    if (start == 0) id = info.id;
    EXPECT_EQ(info.id, id);
    EXPECT_NE(info.model, "");
    EXPECT_GT(info.memoryMegabytes, 1750);
    EXPECT_GT(info.processorCount, 0);
    EXPECT_EQ(info.language.size(), 2u);
  }
}

TEST(DeviceTest, OpensNothingButWebPages) {
  World world;
  Device& device = world.Service<Device>();
  std::vector<std::string> opened;
  // Takes the place of the real browser, so only accepted links are recorded. Capitals in "HTTP"
  // are fine, but spaces, line breaks and a leading dash are not, as a started program could read
  // them as further arguments.
  device.browser = [&](const std::string& url) { opened.push_back(url); };
  const char* links[] = {"https://example.com/?a=1&b=坦",
                         "HTTP://example.com",
                         "file:///etc/passwd",
                         "-http://x",
                         "http",
                         "market://details",
                         "http://x\n--help",
                         "http://x y",
                         ""};
  for (const char* url : links) device.OpenUrl(url);
  EXPECT_THAT(opened, ElementsAre("https://example.com/?a=1&b=坦", "HTTP://example.com"));
}

TEST(DeviceTest, TellsWhenNothingOpensAPage) {
  TempFolder temp;
  // The path is copied at once, as setenv may invalidate what getenv returned.
  const std::string path = std::getenv("PATH"), opener = temp / "xdg-open";
  // A lambda that becomes a function pointer can't capture, hence the static list, cleared in case
  // the test is repeated.
  static std::vector<std::string> unopened;
  unopened.clear();
  World world;
  Device& device = world.Service<Device>();
  device.onNoBrowser.Add(+[](const std::string& url) { unopened.push_back(url); });
  // No opener can be found in this folder yet, so the failure is told at once, without a step.
  setenv("PATH", temp.path.c_str(), true);
  device.OpenUrl("http://no.desktop");
  EXPECT_THAT(unopened, ElementsAre("http://no.desktop"));

  // The script needs only commands built into the shell, since PATH leads nowhere else.
  std::ofstream(opener) << "#!/bin/sh\ncase $1 in *none*) exit 3 ;; *pipe*) kill -PIPE $$; esac\n";
  std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
  // The game doesn't end by closed pipes, but what it starts does.
  const auto handler = std::signal(SIGPIPE, SIG_IGN);
  device.OpenUrl("http://some.browser");
  device.OpenUrl("http://none.installed");
  // An ignored signal stays ignored in a started program unless it is reset. Then the script would
  // survive its own signal, end normally, and this failure would go unnoticed.
  device.OpenUrl("http://closed.pipe");
  std::signal(SIGPIPE, handler);
  // The programs end in their own time and order, so this waits for about five seconds at most,
  // and the comparison ignores the order.
  for (int i = 0; i < 500 && unopened.size() < 3; ++i) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    world.Step(0.01f);
  }
  setenv("PATH", path.c_str(), true);
  EXPECT_THAT(unopened, UnorderedElementsAre("http://no.desktop", "http://none.installed", "http://closed.pipe"));
}

std::string heard;
void HearPause(bool isPaused) { heard += isPaused ? "away " : "back "; }
void HearQuit() { heard += "quit"; }

TEST(DeviceTest, IsLeftByKeyAndQuitsOnce) {
  heard.clear();
  World world;
  Device& device = world.Service<Device>();
  device.onPause.Add(HearPause);
  device.onQuit.Add(HearQuit);
  // The first press leaves the game and the second returns to it. A step between down and up lets
  // each change be seen.
  for (int i = 0; i < 2; ++i) {
    world.Service<Input>().KeyDown("Pause");
    world.Step(0.1f);
    world.Service<Input>().KeyUp("Pause");
    world.Step(0.1f);
  }
  device.Quit();
  device.Quit();
  EXPECT_TRUE(device.IsQuitting());
  EXPECT_EQ(heard, "away back quit");
}

TEST(StorageTest, LivesInATemporaryFolderUntilOneIsNamed) {
  std::filesystem::path temporary;
  {
    World world;
    GetPreferences().SetInt("step", 1);
    GetFiles().Write("cache", "x");
    // The parent folder is taken because clearing the files must leave it, and the preferences, in
    // place. It goes only with the World.
    temporary = GetFiles().Root().parent_path();
    GetFiles().Clear();
    EXPECT_EQ(GetPreferences().GetInt("step"), 1);
    EXPECT_TRUE(std::filesystem::exists(temporary));
  }
  EXPECT_FALSE(std::filesystem::exists(temporary));
}

}  // namespace
}  // namespace engine
