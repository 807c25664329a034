/*
 * Holds two lists of activities, the ordinary ones and the seven days, and turns each server reply
 * into a new list, updated flags and a notice on `UpdateFunc`. Static methods send the requests,
 * the listeners set up in `Wake` take the replies, and other screens read the lists through the
 * getters. A claim changes the stored task at once and outdates its list, so an answer that was
 * already under way is asked for anew instead of bringing back the old state. The poll raises the
 * reward flags before the lists know of the reward; recounting a list can raise or lower them.
 */
#include "events/DeadlineMissionManager.hpp"

#include "analytics/Monitor.hpp"
#include "app/GameUtils.hpp"
#include "base/clock.hpp"
#include "config/store.hpp"
#include "events/SeenMarks.hpp"
#include "events/activities/PanelSevenDayActive.hpp"
#include "resources/Localization.hpp"
#include "resources/ResourceLoader.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"

namespace kx {
namespace {

using namespace lobby::protocol::role;
using lobby::protocol::common::LobbySynPoolRep;
using lobby::protocol::common::RemindKey;
using Activities = std::vector<DeadlineActiveInfo>;

// `firstDay` goes to every entry, though only the kinds of the first week reckon their times from
// it.
Activities ReadActivities(const List<ActivityData>& list, const DeadlineActiveInfo::FirstDay& firstDay) {
  Activities activities;
  for (const ActivityData& activity : list) activities.emplace_back(activity, firstDay);
  return activities;
}

// Points into the vector itself, so a change made through the result is a change of the stored
// list. Null when no entry has the id.
DeadlineActiveInfo* FindActivity(Activities& activities, int32_t id) {
  const auto found = std::ranges::find(activities, id, &DeadlineActiveInfo::activityId);
  return found == activities.end() ? nullptr : &*found;
}

bool HasReward(const Activities& activities) {
  return std::ranges::any_of(activities, &DeadlineActiveInfo::GetHaveActiveCanGet);
}

// The flag is stored before the notice goes out, so a listener that reads it sees the new value.
// Going from false to true sends one notice with id 0; a second true sends none, which lets the
// poll repeat itself without redrawing anything.
void SetFlag(bool& flag, bool value, DeadlineMissionMsgType notice) {
  if (std::exchange(flag, value) != value) DeadlineMissionManager::UpdateFunc(notice, 0);
}

// News without gifts must leave the marks as they are. Otherwise the mark for the whole store
// falls first, then that of each bag's group. An id without a row is skipped, but it still counts
// for the store's mark and the red point.
void MarkGiftsUnread(const List<int32_t>& giftIds) {
  if (giftIds.IsEmpty()) return;
  SeenMarks::SetAllLobbyGiftUnRead();
  for (const int32_t id : giftIds) {
    const auto* bag = ResourceLoader::ConfigSets().GetConfig<path::TLobbyGiftbag>().Get(id);
    if (bag) SeenMarks::ResetLobbyGiftUnReaded(bag->type);
  }
  PanelEvents::TryUpdateRedOnMainUI(PanelEvents::GiftStore, true);
}

}  // namespace

COMPONENT(DeadlineMissionManager) {}

void DeadlineMissionManager::Wake() {
  SocketWorker::AddProtListener<LobbyRoleActivityListRep>(this, &Self::OnLobbyRoleActivityListRep);
  SocketWorker::AddProtListener<LobbyRoleActivityRewardRep>(this, &Self::OnLobbyRoleActivityRewardRep);
  SocketWorker::AddProtListener<LobbySynPoolRep>(this, &Self::OnLobbySynPoolRep);
  SocketWorker::AddProtListener<LobbyRoleSevenActivityListRep>(this, &Self::OnLobbyRoleSevenActivityListRep);
}

// The lists.

Activities DeadlineMissionManager::GetActiveMissions() {
  // A copy is filtered, so the stored list keeps the activities that haven't begun or are over,
  // and `GetActiveInfoById` still finds them.
  Activities running = Instance()->_activeMissions;
  std::erase_if(running, [](const auto& activity) { return !activity.GetIsActive(); });
  return running;
}

Activities DeadlineMissionManager::GetSevenDayMissions() {
  Activities days = Instance()->_sevenDayMissions;
  // A day to come is inactive too, so being inactive isn't enough to drop it; it must also have
  // begun. On the third day this removes days 1 and 2 and keeps 3 and later ones.
  std::erase_if(days, [](const auto& day) { return !day.GetIsActive() && day.GetMissionIsStart(); });
  return days;
}

const DeadlineActiveInfo* DeadlineMissionManager::GetActiveInfoById(int32_t id) {
  return FindActivity(Instance()->_activeMissions, id);
}

const DeadlineActiveInfo* DeadlineMissionManager::GetSevenDayActiveInfoById(int32_t id) {
  return FindActivity(Instance()->_sevenDayMissions, id);
}

bool DeadlineMissionManager::GetActiveCanGetById(int32_t id) {
  const DeadlineActiveInfo* activity = GetActiveInfoById(id);
  // An unknown id counts as having no reward.
  return activity && activity->GetHaveActiveCanGet();
}

void DeadlineMissionManager::sendLobbyRoleActivityListReq() {
  Request<LobbyRoleActivityListReq, LobbyRoleActivityListRep>(Instance().Get(), {},
                                                              {.isMasked = false, .isRepeated = true});
}

void DeadlineMissionManager::OnLobbyRoleActivityListRep(const ActivityList& reply) {
  // A late list is dropped whole, without touching flags or listeners, and a fresh one is
  // requested. The same holds for the list that `PanelEvents` passes in from its page.
  if (_activeOrder.IsLate()) return sendLobbyRoleActivityListReq();
  _activeMissions = ReadActivities(reply.activityList, {reply.firstDayStartTime, reply.firstDayEndTime});
  // Recounted before the notice below, so that listeners to `GetInfos` already find the right
  // flag.
  FreshAndGetActiveCanGet();
  UpdateFunc(DeadlineMissionMsgType::GetInfos, 0);
}

// With `needWait` the screen is masked, as when the player has asked for the window; refreshes in
// the background pass false. A failure also drops the wish to open the window, or a later list
// that was asked for in the background would open it unexpectedly.
void DeadlineMissionManager::sendLobbyGetSevenDayActivitys(bool needWait) {
  Request<LobbyRoleSevenActivityListReq, LobbyRoleSevenActivityListRep>(Instance().Get(), {},
                                                                        {.isMasked = needWait, .isRepeated = !needWait})
      .Else([](int32_t) { Instance()->_needOpenPanelAfterGetInfos = false; });
}

void DeadlineMissionManager::OnLobbyRoleSevenActivityListRep(const SevenDayList& reply) {
  // The wish to open the window is still set here, so the repeated request masks the screen again
  // and its answer will open the window.
  if (_sevenDayOrder.IsLate()) return sendLobbyGetSevenDayActivitys(_needOpenPanelAfterGetInfos);
  _sevenDayMissions = ReadActivities(reply.sevenActivityList, {reply.firstDayStartTime, reply.firstDayEndTime});
  FreshAndGetSevenDayCanGet();
  // Must follow the new list, because an empty list hides the icon whatever the end time is.
  SetFlag(_hasSevenDayIcon, GetHasSevendayActive(), DeadlineMissionMsgType::UpdateSevenIcon);
  UpdateFunc(DeadlineMissionMsgType::GetSevenDayInfos, 0);
  // Taken and cleared in one step, so the next list, for instance after a failed claim, doesn't
  // open the window once more. It comes last because the window should find the list and the flags
  // ready.
  if (std::exchange(_needOpenPanelAfterGetInfos, false)) TrueOpenSevenDayActive();
}

// Rewards.

void DeadlineMissionManager::sendGetLobbyRoleActivityGetReward(int32_t activtyId, int32_t taskId) {
  Request<LobbyRoleActivityGetRewardReq, LobbyRoleActivityRewardRep>(Instance().Get(),
                                                                     {.activityId = activtyId, .taskId = taskId})
      .Else([activtyId](int32_t) {
        // After a failed claim the stored states may be wrong, so the list that holds the activity
        // is fetched again. An id that isn't among the seven days goes to the ordinary list.
        GetSevenDayActiveInfoById(activtyId) ? sendLobbyGetSevenDayActivitys(true) : sendLobbyRoleActivityListReq();
      });
}

// The id alone doesn't say which list it belongs to, so both are searched. The new state is
// written before anything is shown or counted, as `AllIsComplete` and the red flags below depend
// on it. A reply in another state than `GetRewarded` still updates the task, but shows and reports
// no reward.
void DeadlineMissionManager::OnLobbyRoleActivityRewardRep(const Claim& reply) {
  const bool isPaid = reply.state == DeadlineMissionInfo::GetRewarded;
  DeadlineActiveInfo* activity = FindActivity(_activeMissions, reply.activityId);
  DeadlineActiveInfo* day = FindActivity(_sevenDayMissions, reply.activityId);
  if (activity) activity->UpdateTask(reply);
  if (day) day->UpdateTask(reply);
  (day ? _sevenDayOrder : _activeOrder).Outdate();  // an older list would offer the reward again
  if (isPaid && (activity || day)) (activity ? activity : day)->ShowGetTask(reply.taskId);
  if (isPaid && activity) {
    Monitor::GetDeadlineReward(reply.activityId, reply.taskId,
                               FormatDate(GameLobbyManager::ServerDateTimeNow(), "yyyy-MM-dd HH:mm:ss"));
  }
  if (isPaid && day) {
    Monitor::SevenDayGetReward(day->GetStrRewards(reply.taskId));
    // Seconds become whole minutes: 5400 seconds left are reported as 90, and 59 as 0.
    if (day->AllIsComplete()) Monitor::SevenDayOneDayFinished(std::to_string(day->GetMissionEndLeftTime() / 60));
  }
  // Claiming the last waiting reward lowers a flag here, before listeners hear of the changed
  // task.
  FreshAndGetActiveCanGet();
  FreshAndGetSevenDayCanGet();
  UpdateFunc(day ? DeadlineMissionMsgType::UpdateSevenDayInfo : DeadlineMissionMsgType::UpdateInfo, reply.activityId);
}

void DeadlineMissionManager::FreshAndGetActiveCanGet() {
  SetFlag(lobbyActiveCanGetReward, HasReward(_activeMissions), DeadlineMissionMsgType::UpdateRed);
}

void DeadlineMissionManager::FreshAndGetSevenDayCanGet() {
  SetFlag(sevenDayCanGet, HasReward(_sevenDayMissions), DeadlineMissionMsgType::UpdateSevenDayRed);
}

/// A window that is open shows the new reward at once.
void DeadlineMissionManager::OnLobbySynPoolRep(const News& news) {
  // First, since it may lower a flag by a list that is older than this news.
  if (GameUtils::IsInLobby()) FreshSevendayIcon();
  // A key that is off doesn't lower the flag; that is left to the lists.
  if (RemindKey::IsOn(news.remindMap, RemindKey::ActivityReward)) {
    SetFlag(lobbyActiveCanGetReward, true, DeadlineMissionMsgType::UpdateRed);
    // The list is fetched only if it doesn't show the reward yet and the events window is open.
    // With the window closed the flag is enough, since `PanelEvents::Start` asks for the whole
    // page anyway.
    if (!HasReward(_activeMissions) && PanelEvents::Instance()) sendLobbyRoleActivityListReq();
  }
  if (RemindKey::IsOn(news.remindMap, RemindKey::SevenDayReward)) {
    SetFlag(sevenDayCanGet, true, DeadlineMissionMsgType::UpdateSevenDayRed);
    if (!HasReward(_sevenDayMissions) && World::Current().First<PanelSevenDayActive>()) {
      sendLobbyGetSevenDayActivitys(false);
    }
  }
  MarkGiftsUnread(news.giftIds);
}

// The seven days.

bool DeadlineMissionManager::GetHasSevendayActive() {
  const DeadlineMissionManager& self = *Instance();
  // The end time is -1 until it is set, which keeps the icon hidden. After that the icon needs a
  // time still ahead and at least one stored day.
  return self._sevenDayAllEndTime > 0 && GameLobbyManager::ServerTime() < self._sevenDayAllEndTime &&
         !self._sevenDayMissions.empty();
}

void DeadlineMissionManager::SetSevenDayAllEndTime(int64_t time) {
  Instance()->_sevenDayAllEndTime = time;
  Instance()->FreshSevendayIcon();
}

void DeadlineMissionManager::FreshSevendayIcon() {
  SetFlag(_hasSevenDayIcon, GetHasSevendayActive(), DeadlineMissionMsgType::UpdateSevenIcon);
  // Starts as true, so the first call turns it false and skips the red point, the second turns it
  // true and recounts, and so on. The recount is needed even without a new list, because whether a
  // reward can be claimed also depends on the clock.
  _isSecondRefresh = !_isSecondRefresh;
  if (_isSecondRefresh) FreshAndGetSevenDayCanGet();
}

void DeadlineMissionManager::OpenSevenDayActive() {
  // Only noted here; the reply's handler opens the window once the days are stored.
  Instance()->_needOpenPanelAfterGetInfos = true;
  sendLobbyGetSevenDayActivitys(true);
}

void DeadlineMissionManager::TrueOpenSevenDayActive() {
  // Closing the events window also runs the callback it was given for its close.
  if (const auto events = PanelEvents::Instance()) events->OnBtnClose();
  OpenPopup<PanelSevenDayActive>({.isDimming = false});
}

// Badges of tabs.

std::string DeadlineMissionManager::GetSuperscriptSpriteName(PanelEvents::TabSuperscript type) {
  using enum PanelEvents::TabSuperscript;
  // `None` falls through to the last name as well; `EventTab::Show` hides the badge in that case.
  return type == Hot ? "huodong_hot" : type == DeadLine ? "huodong_deadline" : "huodong_new";
}

std::string DeadlineMissionManager::GetSuperscriptLabelName(PanelEvents::TabSuperscript type) {
  using enum PanelEvents::TabSuperscript;
  if (type == Hot) return Localization::Get("Act_info_superscript1");
  return type == DeadLine ? Localization::Get("Act_info_superscript2") : Localization::Get("Act_info_superscript3");
}

}  // namespace kx
