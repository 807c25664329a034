/*
 * Holds the wording and the city order that the transport windows share.
 */
#include "city/transport/transport_rules.hpp"

#include "base/format.hpp"
#include "resources/Localization.hpp"

namespace kx {

using ls::protocol::army::PlayerCityListItem;

std::string TransportRateText(int32_t hours) {
  // Any negative number reads as a single run, while 0 takes the repeating text.
  if (hours < 0) return Localization::Get("TRANSPORT_LIST_C_SINGLE");
  return Format(Localization::Get("TRANSPORT_LIST_C_REPEAT_TIME"), hours);
}

std::string TransportTimeLeftText(int32_t seconds) {
  constexpr int32_t HALF_AN_HOUR = 1800;
  // Whole half hours are counted and one is added: 0 seconds gives 0.5, and 4000 gives 1.5.
  return fmt::format("{}{}", (seconds / HALF_AN_HOUR + 1) * 0.5, Localization::Get("TRANSPORT_LIST_C_TIME_UNIT"));
}

List<PlayerCityListItem> SortCityList(const List<PlayerCityListItem>& cities,
                                      const protocol::common::MapObjId& capital) {
  List<PlayerCityListItem> sorted = cities.Copy();
  std::ranges::sort(sorted, {}, [&](const PlayerCityListItem& city) {
    // False sorts before true, so the capital leads, then cities with its owner.
    return std::tuple(city.cityId != capital, city.cityId.owner != capital.owner, city.cityId.instance);
  });
  return sorted;
}

}  // namespace kx
