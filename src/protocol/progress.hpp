#pragma once

#include <optional>
#include <string_view>

#include "protocol/common.hpp"

namespace kx {

/// The text key that names a process; "--" for those without a name. `process` is the number of the state that it
/// carries out.
std::string_view ProcessTitle(int32_t process, bool isSubBuilding = false);

/// What the bar over a map object tells. It runs while `total` is above 0.
struct Progress {
  std::string_view title;
  double current = 0;  ///< seconds
  double total = 0;    ///< seconds
};

/// What an object is at, if anything: its deployment before all, else the first of its processes. The server told of
/// it `age` seconds ago.
std::optional<Progress> ProgressOf(const MapObjAttr& attr, double age, bool isSubBuilding = false);

}  // namespace kx
