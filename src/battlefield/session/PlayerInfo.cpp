/*
 * Looks up the player's cities in the lists that PlayerManager fills, and works out which of them
 * are protected and until when. InitCityProtectTime compares the current protections with the ids
 * saved by its last run, so it has to be called after _cities has been replaced.
 */
#include "battlefield/session/PlayerInfo.hpp"

#include <algorithm>

#include "app/session/GameLobbyManager.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "ui/UIManager.hpp"

namespace kx {
namespace {

template <class City>
const City* FindByInstance(const List<City>& cities, int32_t instance) {
  const City* found = std::ranges::find(cities, instance, [](const City& city) { return city.id.instance; });
  return found == cities.end() ? nullptr : found;
}

}  // namespace

void PlayerInfo::_diamond(int32_t count) {
  // The new count is stored before the event is raised, and an unchanged count raises none.
  if (std::exchange(_diamonds, count) != count) OnDiamondChanged(count);
}

const CityAttr* PlayerInfo::TryGetCity(const MapObjId& id) const {
  return id.owner == _id ? FindByInstance(_cities, id.instance) : nullptr;
}

const CityInfo* PlayerInfo::TryGetCityInfo(const MapObjId& id) const {
  return id.owner == _id ? FindByInstance(_cityinfos, id.instance) : nullptr;
}

bool PlayerInfo::HasProtectCity() const {
  const int64_t now = GameLobbyManager::ServerTime();
  return std::ranges::any_of(_cityProtectTimes, [now](const auto& city) { return city.second > now; });
}

void PlayerInfo::InitCityProtectTime() {
  const int64_t now = GameLobbyManager::ServerTime();
  const CityAttr* lost = nullptr;
  _cityProtectTimes.clear();
  for (const CityAttr& city : _cities) {
    if (city.flag == 1) lost = &city;
    const auto* buff = std::ranges::find_if(city.nbuffs, [](const auto& buff) { return buff.ProtectsCity(); });
    // The lifetime is in seconds and the clock in milliseconds: 60 at 1,000,000 ends at 1,060,000.
    if (buff != city.nbuffs.end() && buff->lifetime > 0)
      _cityProtectTimes[city.id.instance] = now + buff->lifetime * 1000;
  }
  // The saved ids matter only if no city carries the flag; they must be read before they are
  // overwritten below.
  if (!lost) lost = FindUnprotected(PlayerManager::GetProtectIds());
  // The box gets its own copy, as the pointer leads into _cities, which the next list replaces.
  if (lost) UIManager::ShowLoseProtectMsgBox(std::make_shared<CityAttr>(*lost));

  std::vector<int32_t> ids;
  for (const auto& [id, end] : _cityProtectTimes) ids.push_back(id);
  PlayerManager::SetProtectIds(ids);
}

/// Only the first one counts, also when that city is gone.
const CityAttr* PlayerInfo::FindUnprotected(const std::vector<int32_t>& formerlyProtected) const {
  // If 4, 7 and 9 were saved and only 4 is still protected, 7 is chosen. Should city 7 be gone,
  // the result is null, although 9 has lost its protection too.
  const auto id =
      std::ranges::find_if(formerlyProtected, [this](int32_t id) { return !_cityProtectTimes.contains(id); });
  return id == formerlyProtected.end() || *id == -1 ? nullptr : FindByInstance(_cities, *id);
}

}  // namespace kx
