// The practice server by itself, for clients that are started apart.

#include "server/practice_server.hpp"
#include "server/battle/rivals/rivals.hpp"

#include <csignal>
#include <cstdio>
#include <cstring>

#include "base/numbers.hpp"
#include "base/terminal.hpp"

static constexpr const char* HELP =
    "practice_server [--port N] [--assets FOLDER] [--memory FILE] [--speed FACTOR]\n"
    "Serves the game on this machine until it is interrupted. FOLDER is what pack_assets made, or the build's own.\n"
    "In FILE the server keeps accounts, roles and battles from one start to the next. With a FACTOR of 2 everything\n"
    "goes twice as fast as by the clock.\n";

// Reads the options, starts the server and then sleeps until SIGINT or SIGTERM arrives.
int main(int count, char** words) {
  server::Options options{.port = 8600};
  // Words are taken in pairs of name and value; a name at the end gets an empty value.
  for (int i = 1; i < count; i += 2) {
    const std::string name = words[i], value = i + 1 < count ? words[i + 1] : "";
    if (name == "--port") {
      options.port = static_cast<uint16_t>(base::ParseOr(value, 0));
    } else if (name == "--assets") {
      options.assets = value;
    } else if (name == "--memory") {
      options.memory = value;
    } else if (name == "--speed") {
      // A factor that can't be read counts as 1, the pace of the clock.
      options.speed = base::ParseOr(value, 1.0);
    } else {
      std::fputs(HELP, name == "--help" ? stdout : stderr);
      return name == "--help" ? 0 : 2;
    }
  }

  base::EndWithTerminal();
  // Blocked before any thread begins, so that only this one gets them.
  sigset_t ends;
  sigemptyset(&ends);
  sigaddset(&ends, SIGINT);
  sigaddset(&ends, SIGTERM);
  // New threads inherit this mask, so it must be set before the server is made. sigwait also needs
  // the signals blocked, or their default action would end the process.
  pthread_sigmask(SIG_BLOCK, &ends, nullptr);
  try {
    server::PracticeServer server(options);
    server.Visit(server::InviteRivals);
    std::printf("gateway: %s\n", server.GatewayUrl().c_str());
    // Output to a pipe is buffered, and sigwait would hold the line back from a waiting reader.
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
