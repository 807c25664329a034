/*
 * Spreads one record over the countdown, the vote and the labels for ranks and score. Its buttons
 * open the help on fast battles and the `panelBattleRebirth` window.
 */
#include "battlefield/targets/panelSituationFastTarget.hpp"

#include "base/format.hpp"
#include "battlefield/areas/panelBattleRebirth.hpp"
#include "battlefield/targets/NewbieBattlefieldManager.hpp"
#include "city/CommonInfoManager.hpp"
#include "resources/Localization.hpp"
#include "ui/time/Countdown.hpp"

namespace kx {

COMPONENT(panelSituationFastTarget) {
  Bind<&Self::_leftTimeLabel, &Self::_gangRank, &Self::_gerenRank, &Self::_gerenJifen, &Self::_vote,
       &Self::OnBattleDesClicked, &Self::OnTouXiangClicked>(type);
}

/// "3/17", or "3" until the server has said how many are left.
static std::string RankAmong(int32_t rank, int32_t left) {
  // The rank is tested first, so a player or alliance without one gets "--" even when the number
  // left is known.
  return rank < 1 ? "--" : left < 1 ? std::to_string(rank) : Format("{0}/{1}", rank, left);
}

void panelSituationFastTarget::InitData(const VictoryVote::Record& data) {
  Countdown::Start(_leftTimeLabel, static_cast<double>(data.battleTime / 1000));
  _vote->InitData(data);
  // The rank is from the record, but the number left is from `CommonInfoManager`, read at this
  // moment. The label therefore changes only with the next call, not when somebody drops out.
  _gangRank->SetText(Format(Localization::Get("panelSituation_battlegoalrank2"),
                            RankAmong(data.selfGangRank, CommonInfoManager::LeftGangNum())));
  _gerenRank->SetText(Format(Localization::Get("panelSituation_battlegoalrank1"),
                             RankAmong(data.selfRank, CommonInfoManager::LeftPlayerNum())));
  _gerenJifen->SetText(Format(Localization::Get("panelSituation_battlegoalmyscore"), data.score));
}

void panelSituationFastTarget::OnBattleDesClicked() { NewbieBattlefieldManager::OnHelp(SituationInfoType::FastTarget); }

void panelSituationFastTarget::OnTouXiangClicked() { panelBattleRebirth::Open(); }

}  // namespace kx
