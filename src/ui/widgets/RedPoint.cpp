/*
 * Shows `_point` while at least one of the reminders named in `keys` is on. `Shown` turns the
 * names into numbers once, and `Frame` then looks these up in `GameLobbyManager::RemindMap`. All
 * red points share that map, so a change made through `Set` reaches them at their next `Frame`
 * without a message to each.
 */
#include "ui/widgets/RedPoint.hpp"

#include <algorithm>
#include <map>

#include "app/session/GameLobbyManager.hpp"
#include "protocol/lobby/common.hpp"

namespace kx {

using lobby::protocol::common::RemindKey;

COMPONENT(RedPoint) { Bind<&Self::keys, &Self::_point>(type); }

void RedPoint::Shown() {
  // Built at the first call and shared by all instances. A new reminder needs an entry here before
  // `keys` can name it.
  static const std::map<std::string, int32_t, std::less<>> Ids = {{"Gang", RemindKey::Gang},
                                                                  {"Mission", RemindKey::Mission},
                                                                  {"Officer", RemindKey::Officer},
                                                                  {"Achievement", RemindKey::Achievement},
                                                                  {"GangApproval", RemindKey::GangApproval},
                                                                  {"Bag", RemindKey::Bag},
                                                                  {"Mail", RemindKey::Mail},
                                                                  {"BattleHistory", RemindKey::BattleHistory},
                                                                  {"MissionReward", RemindKey::MissionReward},
                                                                  {"DailyReward", RemindKey::DailyReward},
                                                                  {"Tech", RemindKey::Tech},
                                                                  {"BindAccount", RemindKey::BindAccount},
                                                                  {"LikePage", RemindKey::LikePage},
                                                                  {"Policy", RemindKey::Policy},
                                                                  {"MessageNotice", RemindKey::MessageNotice},
                                                                  {"ActivityReward", RemindKey::ActivityReward},
                                                                  {"TechSale", RemindKey::TechSale},
                                                                  {"PolicySale", RemindKey::PolicySale},
                                                                  {"SevenDayReward", RemindKey::SevenDayReward},
                                                                  {"Push", RemindKey::Push}};
  // `Shown` may run more than once; without this the numbers would pile up.
  _ids.clear();
  for (const std::string& key : keys) {
    const auto found = Ids.find(key);
    // An unknown name is logged and left out, and the other names of the same button still work.
    if (found == Ids.end())
      Log::Error("{}: nothing reminds of \"{}\"", GetObject().Path(), key);
    else
      _ids.push_back(found->second);
  }
  // Sets the point at once, so that it doesn't keep an outdated state until the next frame.
  Frame();
}

// With no valid names `any_of` is false, and the point stays hidden.
void RedPoint::Frame() { _point->SetActive(std::any_of(_ids.begin(), _ids.end(), &RedPoint::IsOn)); }

bool RedPoint::IsOn(int32_t remindKey) { return RemindKey::IsOn(GameLobbyManager::RemindMap, remindKey); }

void RedPoint::Set(int32_t remindKey, bool isOn) {
  GameLobbyManager::RemindMap.Set(remindKey, isOn);
  // Called after the map was changed, so that listeners find the new value in it.
  GameLobbyManager::OnRemindMapChange(GameLobbyManager::RemindMap);
}

}  // namespace kx
