#pragma once

#include <string>
#include <vector>

#include "protocol/ls/globallist.hpp"

/// What happened to the stocks of an alliance's cities, in words.
namespace kx {

struct GangLogShow {
  std::string content;
  int64_t time = 0;  ///< ms since 1970
};

/// The lines of those records that name this city, the newest first.
std::vector<GangLogShow> GangLogOf(const List<ls::protocol::globallist::GangLogInfo>& logs, const Text& cityName);

/// "3 hours ago".
std::string GangLogAge(int64_t milliseconds);

}  // namespace kx
