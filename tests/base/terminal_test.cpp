/*
 * Checks, each time in a child process, that after EndWithTerminal a hangup ends the program by
 * SIGTERM, a broken pipe does not end it, and an ignored SIGHUP stays ignored.
 */
#include "base/terminal.hpp"

#include <gtest/gtest.h>

#include <csignal>
#include <cstdlib>
#include <thread>

namespace base {
namespace {

TEST(TerminalDeathTest, ClosingItEndsTheProgramAsSigtermDoes) {
  const auto close = [](auto before) {
    std::signal(SIGHUP, SIG_DFL);  // nohup, which may have started the tests, has it ignored
    before();
    EndWithTerminal();
    std::raise(SIGPIPE);
    // A raise reaches the raising thread, so this hangup arrives outside the main one.
    std::thread([] { std::raise(SIGHUP); }).join();
  };
  EXPECT_EXIT(close([] {}), testing::KilledBySignal(SIGTERM), "");
  const auto waitForIt = [&] {
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGTERM);
    // Blocked, SIGTERM stays pending until sigwait fetches it.
    close([&] { pthread_sigmask(SIG_BLOCK, &ends, nullptr); });
    int signal = 0;
    sigwait(&ends, &signal);
    std::_Exit(signal);
  };
  EXPECT_EXIT(waitForIt(), testing::ExitedWithCode(SIGTERM), "");
  const auto outliveIt = [&] {
    close([] { std::signal(SIGHUP, SIG_IGN); });
    std::_Exit(0);
  };
  EXPECT_EXIT(outliveIt(), testing::ExitedWithCode(0), "");
}

}  // namespace
}  // namespace base
