#include "base/terminal.hpp"

#include <unistd.h>

#include <csignal>

namespace base {

void EndWithTerminal() {
  std::signal(SIGPIPE, SIG_IGN);  // in `play | tee log` the reader may be gone first
  if (std::signal(SIGHUP, SIG_IGN) == SIG_IGN) return;
  // To the process: the thread that is interrupted may have SIGTERM blocked, for another one to wait for it.
  std::signal(SIGHUP, [](int) { kill(getpid(), SIGTERM); });
}

}  // namespace base
