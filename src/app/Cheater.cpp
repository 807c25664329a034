/*
 * Keeps the switches as integer preferences, where only the value 1 counts as on.
 */
#include "app/Cheater.hpp"

#include "engine/data/storage.hpp"

namespace kx {

bool Cheater::GetValue(std::string_view key) { return engine::GetPreferences().GetInt(key) == 1; }
void Cheater::SetValue(std::string_view key, bool value) { engine::GetPreferences().SetInt(key, value); }
bool Cheater::HasValue(std::string_view key) { return engine::GetPreferences().Has(key); }

void Cheater::Init() {
  // Writes only a missing key, so a switch turned off stays off.
  if (!HasValue(KEY_UseMonitor)) SetValue(KEY_UseMonitor, true);
}

}  // namespace kx
