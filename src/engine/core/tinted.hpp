#pragma once

#include "engine/core/math.hpp"

namespace engine {

/// Whatever has a colour that can be faded and tinted: widgets, panels, models.
class Tinted {
 public:
  virtual ~Tinted() = default;
  virtual Color GetColor() const = 0;
  virtual void SetColor(const Color& color) = 0;
};

}  // namespace engine
