#pragma once

#include <stdexcept>
#include <string>
#include <vector>

namespace pack {

/// Something in the assets that can't be packed. The text names the file and the place.
struct PackError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct Packed {
  std::vector<std::string> made;      ///< what was made anew, by path below the output
  std::vector<std::string> warnings;  ///< what players would stumble over, such as a text that isn't there
};

}  // namespace pack
