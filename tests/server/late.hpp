#pragma once

#include <chrono>
#include <cstdlib>
#include <random>
#include <thread>

#include "server/desk.hpp"

namespace server {

/// A busy machine: `LATE=60 ./test` holds each request up for a random time, up to so many milliseconds by the clock on
/// the wall, before the practice server reads it.
inline void HoldUp() {
  static const int most = std::getenv("LATE") ? std::atoi(std::getenv("LATE")) : 0;
  thread_local std::minstd_rand chance(std::random_device{}());
  if (most > 0) std::this_thread::sleep_for(std::chrono::milliseconds(chance() % most));
}

inline const Feature late = {When(RequestComes, HoldUp)};

}  // namespace server
