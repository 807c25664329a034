/*
 * Leads the player to the support desk's pages and describes him to the staff. Each way in calls
 * `SetUserInfo` first, so the desk knows the user before a page opens, and then passes on what
 * `GetCustomMetaData` gathers from the session. The desk reports back through
 * `SupportSessionBegan` and `SupportSessionEnded`, and the latter ends the showing state.
 */
#include "analytics/HelpManager.hpp"

#include <cmath>

#include "analytics/LogHandler.hpp"
#include "analytics/services/SupportDesk.hpp"
#include "app/GameUtils.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "base/clock.hpp"
#include "base/text.hpp"
#include "resources/ResourceLoader.hpp"

namespace kx {
namespace {

SupportDesk& TheDesk() { return *World::Current().Service<PlatformSupport>().desk; }

std::vector<std::string> SupportTags(const GameLobbyManager::Role& role) {
  std::vector<std::string> tags;
  if (role.totalPayDollor > 0) tags.push_back("paid");
  // The tags add up: 250 gives "paid" and "dolphin", 1000 gives "paid" and "whale", and 50 just
  // "paid".
  if (role.totalPayDollor >= 200) tags.push_back(role.totalPayDollor < 1000 ? "dolphin" : "whale");
  if (role.totalOnlineHour >= 300) tags.push_back("old");
  return tags;
}

int HoursAheadOfUtc() {
  const int64_t now = Clock::UtcNow();
  // The difference in ticks becomes hours, rounded to whole ones: a zone 5 hours and 45 minutes
  // ahead gives 6.
  return static_cast<int>(std::nearbyint(double(Clock::ToLocal(now) - now) / (3600.0 * TICKS_PER_SECOND)));
}

}  // namespace

void HelpManager::SetUserInfo() {
  // Set before the desk is called and kept until `SupportSessionEnded`.
  _isShowing = true;
  ResourceLoader::IsForceNoPause = true;  // the player may be away in another program
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  TheDesk().Identify(std::to_string(entry.userId), entry.userName.Stored());
}

void HelpManager::ShowFAQs() {
  SetUserInfo();
  TheDesk().ShowFAQs(GetCustomMetaData(false));
}

void HelpManager::ShowSingleFAQ(int32_t id) {
  constexpr int32_t FIRST_QUESTION = 100;
  SetUserInfo();
  // 99 still opens a section, 100 is the first to open a question.
  if (id < FIRST_QUESTION) return TheDesk().ShowSection(id, GetCustomMetaData(false));
  TheDesk().ShowQuestion(id, GetCustomMetaData(false));
}

void HelpManager::ShowContactUs() {
  SetUserInfo();
  TheDesk().ShowConversation(GetCustomMetaData(true));
}

void HelpManager::RegisterDeviceToken(const std::string& token) {
  // The desk gets the token without its dashes: "ab-cd" becomes "abcd".
  TheDesk().RegisterDeviceToken(Replace(token, "-", ""));
}

Json HelpManager::GetCustomMetaData(bool updateLog) {
  const GameLobbyManager::Entry& entry = GameLobbyManager::EnterBattleData;
  const GameLobbyManager::Role& role = GameLobbyManager::RoleData;
  const bool isInBattle = GameUtils::IsInBattle();
  // Outside a battle both battle ids are -1, whatever the entry still holds.
  Json data = {{"user name", entry.userName.Stored()},
               {"device zone", HoursAheadOfUtc()},
               {"role id", std::to_string(entry.roleId)},
               {"lobby level", entry.lobbyRoleLevel},
               {"league id", std::to_string(entry.gangId)},
               {"league name", entry.gangName.Stored()},
               {"battle proto id", isInBattle ? entry.battleId : -1},
               {"battle instance id", isInBattle ? entry.id : -1},
               {"register time", FormatDate(FromUnixMilliseconds(role.registerTime), "yyyy-MM-dd HH:mm:ss")},
               {"rank level", std::to_string(role.rankLevel)},
               {"battle score level", std::to_string(role.battleScoreLevel)}};
  // Comes back without waiting for the upload, so the address may be in the data before the log
  // can be found there; it is empty when there is nothing to send.
  if (updateLog) data[SupportDesk::LOG] = LogHandler::Instance()->UploadLastLog(LogHandleType::hlp);
  if (const auto tags = SupportTags(role); !tags.empty()) data[SupportDesk::TAGS] = tags;
  return data;
}

void HelpManager::SupportSessionBegan(const std::string& message) { Log::Info("{}", message); }

void HelpManager::SupportSessionEnded(const std::string& message) {
  Log::Info("{}", message);
  _isShowing = false;
}

}  // namespace kx
