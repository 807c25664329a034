/*
 * Checks how Options reads the command line: which values it takes, what it refuses with a
 * UsageError, and what it falls back on. The last test runs the built program instead of calling
 * Parse().
 */
#include "app/Options.hpp"

#include <gmock/gmock.h>

namespace kx {
namespace {

TEST(OptionsTest, ReadsTheCommandLine) {
  const Options options = Options::Parse({"--headless", "--until", "lobby", "--size", "1600x900", "--timeout", "2.5"});
  EXPECT_TRUE(options.headless);
  EXPECT_EQ(options.until, "lobby");
  EXPECT_EQ(options.width, 1600);
  EXPECT_EQ(options.timeout, 2.5f);
}

TEST(OptionsTest, RefusesWhatMakesNoSense) {
  // A width below the height is refused, as are an option without its value and a size without its
  // height. No list is empty, so back() is valid.
  for (std::vector<std::string> arguments : {std::vector<std::string>{"--fast"},
                                             {"--until"},
                                             {"--size", "720x1280"},
                                             {"--size", ""},
                                             {"--size", "1280x"},
                                             {"--timeout", "long"}}) {
    EXPECT_THROW(Options::Parse(arguments), UsageError) << arguments.back();
  }
}

TEST(OptionsTest, KeepsTheGameInOneFolderWithoutAHomeInTheEnvironment) {
  const std::string home = std::getenv("HOME") ? std::getenv("HOME") : "";
  // The variable belongs to the whole process, so it is put back before the check.
  setenv("HOME", "", 1);
  const Options options = Options::Parse({});
  setenv("HOME", home.c_str(), 1);
  EXPECT_TRUE(options.data.is_absolute()) << options.data;
}

TEST(OptionsTest, AreToldBeforeTheClientIsBuilt) {
  // Needs ./play in the working directory. `letter` is an int so that EOF differs from every
  // character.
  std::string told;
  FILE* help = popen("./play --help", "r");
  for (int letter; (letter = fgetc(help)) != EOF;) told += static_cast<char>(letter);
  EXPECT_EQ(pclose(help), 0);
  EXPECT_EQ(told, Options::Help);
}

}  // namespace
}  // namespace kx
