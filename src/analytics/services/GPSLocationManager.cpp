/*
 * Takes the player's position from the settings and sends it to the lobby as text. `GPSStart` runs
 * `OnGPSStart`, which starts the location service, waits for it, sends the position and stops the
 * service again, even if nothing was sent.
 */
#include "analytics/services/GPSLocationManager.hpp"

#include "app/CommonConfig.hpp"
#include "base/text.hpp"
#include "ui/Request.hpp"

namespace kx {

static PlatformLocation& TheLocation() { return World::Current().Service<PlatformLocation>(); }

PlatformLocation::PlatformLocation(World&) {
  const auto degrees = ParseNumbers<float>(CommonConfig::Instance().Location(), ",");
  // Anything but two numbers, as in "48.5,11.25", leaves the location switched off.
  if (degrees.size() != 2) return;
  isEnabledByUser = true;
  latitude = degrees[0];
  longitude = degrees[1];
}

COMPONENT(GPSLocationManager) {}

void GPSLocationManager::GPSStart() {
  if (TheLocation().isEnabledByUser) Run(OnGPSStart());
}

Task GPSLocationManager::OnGPSStart() {
  using enum PlatformLocation::Status;
  PlatformLocation& location = TheLocation();
  if (!location.isEnabledByUser) {
    Log::Info("GPS is not open");
    co_return;
  }
  location.status = location.statusOnceStarted;
  int waits = 20;
  // Looks once a second; after 20 waits the count is 0 and nothing is sent.
  for (; location.status == Initializing && waits > 0; --waits) co_await Seconds(1);
  if (waits > 0 && location.status != Failed) SendSaveLoaction(location.latitude, location.longitude);
  StopGPSSever();
}

void GPSLocationManager::SendSaveLoaction(float latitude, float longtitude) {
  if (latitude == 0 && longtitude == 0) return;
  Tell<lobby::protocol::login::LobbyLBSReq>({.lat = ToText(latitude), .log = ToText(longtitude)});
}

void GPSLocationManager::StopGPSSever() { TheLocation().status = PlatformLocation::Status::Stopped; }

}  // namespace kx
