#pragma once

#include <string>

namespace kx {

/// The officer who is advertised, and from when to when.
struct OfficerAddInfo {
  std::string id, beginTime, endTime;
};

}  // namespace kx
