#pragma once

#include "app/kx.hpp"

namespace kx {

/// Lines that rise over a unit that was hit. It shows nothing yet.
class PanelDropText : public Component {
  COMPONENT_CLASS(PanelDropText);

 public:
  static constexpr const char* POOL = "panelDropText";  ///< of `PoolManager`
  using Lines = OrderedMap<std::string, bool>;          ///< true for a number, false for a text

  void Init(const Lines& drops, const Vec3& worldPos);
  const Lines& Drops() const { return _drops; }

 private:
  Lines _drops;
};

}  // namespace kx
