/*
 * Parses an advertisement's texts once, then compares its span with the server's clock: the begin
 * belongs to it, the end doesn't, so equal dates never match.
 */
#include "officer/OfficerAddInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/numbers.hpp"

namespace kx {

OfficerAddInfo::OfficerAddInfo(std::string_view id, std::string_view beginTime, std::string_view endTime)
    : _id(ParseOr(id, 0)),
      _beginTime(TryParseDate(beginTime).value_or(0)),
      _endTime(TryParseDate(endTime).value_or(0)) {}

bool OfficerAddInfo::GetIsInTime() const {
  const int64_t now = GameLobbyManager::ServerDateTimeNow();
  return _beginTime <= now && now < _endTime;
}

}  // namespace kx
