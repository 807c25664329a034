#pragma once

#include <cstdint>
#include <string_view>

namespace kx {

/// An advertised gift bag that contains an officer, and the time for which it is advertised.
struct OfficerAddInfo {
  /// Values that can't be parsed become 0.
  OfficerAddInfo(std::string_view id, std::string_view beginTime, std::string_view endTime);
  bool GetIsInTime() const;

  int32_t _id;
  int64_t _beginTime, _endTime;  ///< dates on the server's wall clock
};

}  // namespace kx
