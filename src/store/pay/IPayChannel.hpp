#pragma once

#include <string>

#include "app/kx.hpp"

namespace kx {

/// A way to pay with money.
class IPayChannel : public Component {
 public:
  /// Its name, as the lobby knows it.
  virtual std::string GetPayChannel() const = 0;
};

}  // namespace kx
