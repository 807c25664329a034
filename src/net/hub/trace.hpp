#pragma once

#include <string>

#include "net/shared_record.hpp"

namespace kxio {

/// A record as JSON on one line, for developers. What signs a player in is left out, and long lists are cut.
std::string Trace(const SharedRecord& record);

}  // namespace kxio
