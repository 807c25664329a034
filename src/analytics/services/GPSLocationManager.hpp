#pragma once

#include "app/kx.hpp"

namespace kx {

/// The device's service that knows where it is. A desktop knows it from the build's setting "location", or not at all.
struct PlatformLocation {
  enum class Status { Stopped, Initializing, Running, Failed };

  explicit PlatformLocation(World&);

  bool isEnabledByUser = false;
  Status status = Status::Stopped;
  Status statusOnceStarted = Status::Running;
  float latitude = 0, longitude = 0;  ///< degrees
};

/// Tells the lobby once where the player is, if he allows it.
class GPSLocationManager : public KeptSingleton<GPSLocationManager> {
  COMPONENT_CLASS(GPSLocationManager);

 public:
  /// Does nothing unless the device's location is switched on.
  void GPSStart();
  Task OnGPSStart();
  /// 0, 0 stands for a place that isn't known, and is not sent.
  static void SendSaveLoaction(float latitude, float longtitude);
  static void StopGPSSever();
};

}  // namespace kx
