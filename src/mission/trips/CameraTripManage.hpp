#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"

namespace kx {

namespace path {
struct CameraTripBean;
}

class PanelCameraTrip;

/// Plays the camera trips of the map. Meanwhile the player has neither commands nor panels.
///
///     CameraTripManage::Instance()->PlayCameraTripByID(mission.startAnim, {this, &Self::OnTripEnd});
class CameraTripManage : public SceneSingleton<CameraTripManage> {
  COMPONENT_CLASS(CameraTripManage);

 public:
  /// False also where the scene has no trips.
  static bool IsAnyPlaying() { return Instance() && Instance()->IsPlayingTrip(); }
  /// Still true while the callback of a trip runs.
  bool IsPlayingTrip() const { return _isPlaying; }
  static bool HasTrip();

  /// `callBack` runs when the trip ends or was skipped, and at once when the map has no such trip.
  void PlayCameraTripByID(int32_t id, Callback<> callBack);
  void SkipCameraTrip();
  /// Called by the trip's panel.
  void EndCameraTrip();

  /// Puts the camera where the map's first trip begins.
  static void InitCameraPos();
  /// The point that the camera looked at when the last trip ended; before any trip, the one that it looks at now.
  Vec3 GetTripLastPoint() const;

  int32_t AnimId = -1;  ///< -1 while none plays
  float AnimTime = 0;   ///< seconds since its flight began

 private:
  void Frame() override;
  /// Of several with this id the one that ends nearest to the goal, which lies elsewhere for each player.
  static const path::CameraTripBean* FindTrip(int32_t id);
  static Vec3 EndOf(const path::CameraTripBean& trip);
  Task StartPlay(const path::CameraTripBean* trip);

  Ref<PanelCameraTrip> _pct;
  bool _isPlaying = false;
  int32_t _animId = 0;  ///< of the last trip
  Callback<> _callback;
};

}  // namespace kx
