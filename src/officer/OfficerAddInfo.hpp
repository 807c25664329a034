#pragma once

#include <cstdint>
#include <string_view>

namespace kx {

/// The gift bag with an officer that is advertised, and from when to when.
struct OfficerAddInfo {
  /// What can't be read is 0.
  OfficerAddInfo(std::string_view id, std::string_view beginTime, std::string_view endTime);
  bool GetIsInTime() const;

  int32_t _id;
  int64_t _beginTime, _endTime;  ///< dates on the server's wall clock
};

}  // namespace kx
