#pragma once

#include <cstdint>

namespace kx {

/// Which gift bags and announcements the role has looked at on this device. Red points stand for the others.
struct SeenMarks {
  /// True until new bags come.
  static bool GetAllLobbyGiftReaded();
  static void SetAllLobbyGiftReaded();
  static void SetAllLobbyGiftUnRead();

  // One group of bags, by the `type` of their rows.
  static bool GetLobbyGiftReaded(int32_t group);
  static void SetLobbyGiftReaded(int32_t group);
  static void ResetLobbyGiftUnReaded(int32_t group);

  /// True once the announcement was opened.
  static bool GetAnnouncementChanged(int64_t annoId);
  static void SetAnnouncementChanged(int64_t annoId);
};

}  // namespace kx
