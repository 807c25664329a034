#pragma once

#include <limits>

#include "app/kx.hpp"
#include "engine/ui.hpp"

namespace kx {

/// The circle that turns while the objects of a new view are late: grey until they have come, white while they are set
/// up. The tutorial's battle has none.
class PanelMapWaiting : public SceneSingleton<PanelMapWaiting> {
  COMPONENT_CLASS(PanelMapWaiting);

 public:
  /// Made when first asked for.
  static Ref<PanelMapWaiting> Instance();

  /// A view was asked for.
  void BeginTransporting();
  /// It has come, and so many actors are still to be set up.
  void BeginSpawning(int32_t count);
  void EndSpawning();

 private:
  static constexpr double DELAY = 2, DURATION = 1;  ///< seconds before it shows, and that it stays at least
  static constexpr double NEVER = std::numeric_limits<double>::infinity();

  void Frame() override;

  Ref<Object> _disc;
  Ref<SpriteWidget> _circle;
  double _timeToShow = NEVER, _timeToHide = NEVER;
  bool _spawning = false;
};

}  // namespace kx
