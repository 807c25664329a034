#pragma once

#include "battlefield/overhead/FloatingWidget.hpp"

namespace kx {

/// Lines that rise over a unit that was hit. Widgets and their lines are used again and again.
///
///     if (PanelDropText::HasRoomAt(place)) PanelDropText::Take()->Init({{"-3", true}}, place);
class PanelDropText : public RisingLines {
  COMPONENT_CLASS(PanelDropText);

 public:
  static constexpr const char* POOL = "panelDropText";  ///< of `PoolManager`
  using Lines = OrderedMap<std::string, bool>;          ///< true for a number, false for a text
  /// In a great battle more numbers than these couldn't be read, and would hide it.
  static constexpr int32_t MOST_AT_ONCE = 24;

  /// Whether one more may rise, and would be seen there.
  static bool HasRoomAt(const Vec3& worldPos);
  /// From the pool, or a new one.
  static Ref<PanelDropText> Take();

  void Init(const Lines& drops, const Vec3& worldPos);
  const Lines& Drops() const { return _drops; }

 private:
  void OnRisen() override;
  void Shown() override { ++_rising; }
  void Hidden() override { --_rising; }

  static inline auto& _rising = PerWorld<int32_t>();
  Ref<Object> _go_grid, _go_item;
  Lines _drops;
};

}  // namespace kx
