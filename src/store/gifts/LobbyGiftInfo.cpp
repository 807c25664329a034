/*
 * Works out how long gift bags stay on sale. ById makes a map of the lobby's list; the constructor
 * looks up once whether a sale counts as endless, while the time left is computed anew at each
 * call.
 */
#include "store/gifts/LobbyGiftInfo.hpp"

#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "config/store.hpp"
#include "protocol/lobby/shop.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

bool IsSoldForever(int32_t id) {
  constexpr int32_t TIMED_FOR_EACH_ROLE = 2;
  // 300 days, in the ticks of the parsed dates: a sale from January 1 to December 1 of one year
  // counts, half a year doesn't.
  constexpr int64_t FOREVER = 300 * 24 * 3600 * TICKS_PER_SECOND;
  const auto* bag = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>().Get(id);
  if (!bag || bag->status != TIMED_FOR_EACH_ROLE) return false;
  const auto start = TryParseDate(bag->limitTimeStartTime.Stored()), end = TryParseDate(bag->limitTimeEndTime.Stored());
  return start && end && *end - *start >= FOREVER;
}

}  // namespace

LobbyGiftInfo::LobbyGiftInfo(int32_t id, int64_t endTime)
    : _id(id), _endTime(endTime), _isForeverLibao(IsSoldForever(id)) {}

LobbyGiftInfos LobbyGiftInfo::ById(const List<lobby::protocol::shop::RoleGiftInfoBean>& gifts) {
  LobbyGiftInfos infos;
  for (const auto& gift : gifts) infos.Set(gift.id, {gift.id, gift.time});
  return infos;
}

int64_t LobbyGiftInfo::GetLeftTime() const { return _endTime - GameLobbyManager::ServerTime(); }

}  // namespace kx
