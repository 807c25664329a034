/*
 * Hands one record to the countdown and to the vote, then picks the goals and the hint by the kind
 * of vote. The help button makes the same choice when it is pressed.
 */
#include "battlefield/targets/panelSituationCommonTarget.hpp"

#include "base/text.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "battlefield/targets/situation_rows.hpp"
#include "resources/Localization.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelSituationCommonTarget) {
  Bind<&Self::_leftTimeLabel, &Self::_battle_des_bottom, &Self::_descParent, &Self::_descItem, &Self::_vote,
       &Self::OnBattleDesClicked>(type);
}

void panelSituationCommonTarget::InitData(const VictoryVote::Record& data) {
  // The record counts in milliseconds, the countdown in seconds.
  Countdown::Start(_leftTimeLabel, static_cast<double>(data.battleTime / 1000));
  _vote->InitData(data);
  // Must follow the vote's `InitData`: `IsOfAlliances` reads the record stored there, and would
  // otherwise answer for the former one.
  FreshDesc(_vote->IsOfAlliances());
}

void panelSituationCommonTarget::FreshDesc(bool isGangBattle) {
  _battle_des_bottom->SetKey(isGangBattle ? "panelSituation_info_GoalwintipsForGang"
                                          : "panelSituation_info_GoalwintipsForNewplayer");
  const std::string goals =
      Localization::Get(isGangBattle ? "panelSituation_info_GoaldescForGang" : "panelSituation_info_Goaldesc");
  // One localized text holds all goals, parted by semicolons: "a;b;c" fills three rows.
  FillRows<panelSituationDescItem>(_descParent, _descItem, Split(goals, ";"),
                                   [](auto& row, const std::string& goal) { row.InitData(goal); });
}

void panelSituationCommonTarget::OnBattleDesClicked() {
  using enum SituationInfoType;
  NewbieBattlefieldManager::OnHelp(_vote->IsOfAlliances() ? CommonBattleGang : CommonBattle);
}

}  // namespace kx
