/*
 * Keeps each mark as a stored preference whose key contains the role's id, so roles on one device
 * don't share their marks. The helpers build the preference anew at each call from the role in
 * `EnterBattleData`; reading it gives the mark and assigning to it stores one.
 */
#include "events/SeenMarks.hpp"

#include "app/Preference.hpp"
#include "app/session/GameLobbyManager.hpp"

namespace kx {
namespace {

using Mark = Preference<bool>;

// Starts as true: a role for which nothing is stored has no unread gifts until news of bags lowers
// the mark.
Mark AllGiftsMark() { return Mark("{0}_GiftStore", true).For(GameLobbyManager::EnterBattleData.roleId); }
Mark GiftGroupMark(int32_t group) {
  return Mark("{0}_GiftStore_{1}").For(GameLobbyManager::EnterBattleData.roleId, group);
}
Mark AnnouncementMark(int64_t id) {
  return Mark("{0}_Announcement_{1}").For(GameLobbyManager::EnterBattleData.roleId, id);
}

}  // namespace

bool SeenMarks::GetAllLobbyGiftReaded() { return AllGiftsMark(); }
void SeenMarks::SetAllLobbyGiftReaded() { AllGiftsMark() = true; }
void SeenMarks::SetAllLobbyGiftUnRead() { AllGiftsMark() = false; }

bool SeenMarks::GetLobbyGiftReaded(int32_t group) { return GiftGroupMark(group); }
void SeenMarks::SetLobbyGiftReaded(int32_t group) { GiftGroupMark(group) = true; }
void SeenMarks::ResetLobbyGiftUnReaded(int32_t group) { GiftGroupMark(group) = false; }

bool SeenMarks::GetAnnouncementChanged(int64_t annoId) { return AnnouncementMark(annoId); }
void SeenMarks::SetAnnouncementChanged(int64_t annoId) { AnnouncementMark(annoId) = true; }

}  // namespace kx
