#pragma once

#include "app/kx.hpp"

namespace kx {

namespace lobby::protocol::shop {
struct RoleGiftInfoBean;
}

/// Until when a gift bag of the lobby is on sale for this role.
class LobbyGiftInfo {
 public:
  LobbyGiftInfo() = default;
  /// `endTime` in milliseconds of the server's clock.
  LobbyGiftInfo(int32_t id, int64_t endTime);
  /// The lobby's list by bag. Of two entries for one bag the later counts.
  static Map<int32_t, LobbyGiftInfo> ById(const List<lobby::protocol::shop::RoleGiftInfoBean>& gifts);

  int32_t Id() const { return _id; }
  int64_t EndTime() const { return _endTime; }
  bool GetIsActive() const { return GetLeftTime() > 0; }
  /// Milliseconds; negative once the sale is over.
  int64_t GetLeftTime() const;
  /// Its sale lasts so long that no end is shown.
  bool IsForeverLibao() const { return _isForeverLibao; }

 private:
  int32_t _id = 0;
  int64_t _endTime = 0;
  bool _isForeverLibao = false;
};

using LobbyGiftInfos = Map<int32_t, LobbyGiftInfo>;

}  // namespace kx
