#pragma once

#include "protocol/ls/army.hpp"

namespace kx {

/// What a row of goods asks of the line that is being loaded. Rows go by their `index` on the tab that is shown.
class ITransportAddHelper {
 public:
  /// What a row has selected, but not added yet.
  virtual void AddSelectWeight(size_t index, double weight) = 0;
  /// How many pieces that weigh `factor` each fit beside what is added, and what the other rows have selected.
  virtual int32_t GetSelectMaxValue(double factor, size_t index) const = 0;
  virtual bool ValidateWeight(double weight) const = 0;
  virtual void AddItem(size_t index, int32_t num) = 0;

 protected:
  ~ITransportAddHelper() = default;
};

}  // namespace kx
