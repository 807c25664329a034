#pragma once

#include <vector>

#include "net/type.hpp"

namespace kxio {

/// What walking a record needs beyond its description: where the fields stand, and how small it can be on the wire.
struct Plan {
  struct Field {
    const Type* type;
    size_t offset;
  };
  std::vector<Field> fields;
  size_t leastSize = 0;
};

const Plan& PlanOf(const Type& record);

}  // namespace kxio
