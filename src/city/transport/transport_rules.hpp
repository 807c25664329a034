#pragma once

#include <string>

#include "protocol/ls/army.hpp"

/// What the windows of transport lines have in common.
namespace kx {

/// Hours between two runs of a line that runs only once.
constexpr int32_t SINGLE_TRANSPORT = -1;

/// "Once", or "Every 3 h".
std::string TransportRateText(int32_t hours);
/// Counts in half hours, and never says 0.
std::string TransportTimeLeftText(int32_t seconds);

/// The player's capital, then his other cities, then those of others; each group by instance.
List<ls::protocol::army::PlayerCityListItem> SortCityList(const List<ls::protocol::army::PlayerCityListItem>& cities,
                                                          const protocol::common::MapObjId& capital);

}  // namespace kx
