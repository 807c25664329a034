#pragma once

namespace base {

/// From now on the program ends when its terminal is closed as it does at SIGTERM, with all that it has to save. One
/// that was started to outlive the terminal, as by nohup, goes on. Neither ends because nobody reads what it writes.
void EndWithTerminal();

}  // namespace base
