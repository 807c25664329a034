/*
 * Fills one task line of an activity's page and sends the claim when its button is pressed.
 * SetData keeps a copy of the task, which the rewards and a later click work from, while the
 * activity is only read during the call. The caption and the button's enabled state are worked out
 * separately from the same task state and phase, so a change to one has to be matched in the
 * other.
 */
#include "events/activities/DeadlineMissionItem.hpp"

#include "app/GameUtils.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "resources/Localization.hpp"
#include "store/boxes/PanelPart_Reward.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {
namespace {

// The phase is tested before the state: until the start, even a finished task gets the closed
// caption.
std::string ClaimCaption(int32_t state, const DeadlineActiveInfo& activity) {
  if (!activity.GetMissionIsStart()) return Localization::Get("Activity_sale_close");
  if (state == DeadlineMissionInfo::Finished && !activity.GetIsActive()) return Localization::Get("Act_info_btn4");
  if (activity.GetIsInMissionTime())
    return Localization::Get(state == DeadlineMissionInfo::NotFinished ? "Act_info_btn2" : "Act_info_btn1");
  // Its order has to follow the State enum: a finished task, state 1, gets "Act_info_btn1". A
  // state outside the table gives an empty caption instead of a read past its end.
  constexpr const char* AFTERWARDS[] = {"Act_info_btn4", "Act_info_btn1", "Act_info_btn3"};  // by state
  return state >= 0 && state < std::ssize(AFTERWARDS) ? Localization::Get(AFTERWARDS[state]) : "";
}

}  // namespace

COMPONENT(DeadlineMissionItem) {
  Bind<&Self::_progress, &Self::_getBtnLabel, &Self::_itemParent, &Self::_item, &Self::_getObj, &Self::_yilingquObj,
       &Self::OnGetClicked>(type);
}

void DeadlineMissionItem::SetData(const DeadlineMissionInfo& info, const DeadlineActiveInfo& activeInfo) {
  _info = info;
  _yilingquObj->SetActive(info._state == info.GetRewarded);
  _getObj->SetActive(info._state != info.GetRewarded);
  _getBtnLabel->SetText(ClaimCaption(info._state, activeInfo));
  // Mission time is not asked for here, so a finished task can still be claimed after it, for as
  // long as the activity is active.
  GameUtils::SetButtonState(_getObj,
                            info._state == info.Finished && activeInfo.GetMissionIsStart() && activeInfo.GetIsActive());
  _progress->SetText(info.GetProgress());
  ShowRewards();
}

void DeadlineMissionItem::ShowRewards() {
  FillRows<PanelPart_Reward>(_itemParent, _item, _info.GetRewards(),
                             [](PanelPart_Reward& icon, const ShowInfo& reward) {
                               icon.Show(reward);
                               if (reward.num == 0) icon.GetObject().Below<Label>(true)->SetText("--");
                             });
}

void DeadlineMissionItem::OnGetClicked() {
  DeadlineMissionManager::sendGetLobbyRoleActivityGetReward(_info._activeId, _info._taskId);
}

}  // namespace kx
