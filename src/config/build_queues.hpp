#pragma once

#include "base/text.hpp"
#include "config/battlefield.hpp"

namespace kx::path {

/// How many works can go on at once around a centre of this kind. 0 where the settings name none, or are null.
inline int32_t CountBuildQueues(const InitGConfig* settings, int32_t centreKind) {
  if (!settings) return 0;
  for (const std::vector<int32_t>& entry :
       base::ParseRows<int32_t>(settings->eDistrictBuildNum.Stored(), ",", "|", 0)) {
    if (entry.size() == 2 && entry[0] == centreKind) return entry[1];
  }
  return 0;
}

}  // namespace kx::path
