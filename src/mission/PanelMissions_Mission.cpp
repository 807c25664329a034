/*
 * Fills a row of a mission list and chooses its buttons by the mission's state. SetData has to
 * come before any tap, since the handlers read the copy it stores. The list above the row decides
 * whether a mission is submitted here or has a way to it, and it carries out the submitting and
 * the going.
 */
#include "mission/PanelMissions_Mission.hpp"

#include "app/GameUtils.hpp"
#include "mission/PanelBaseMission.hpp"
#include "mission/mission_widgets.hpp"
#include "resources/Localization.hpp"
#include "ui/goods/PanelPart_Good.hpp"

namespace kx {

COMPONENT(PanelMissions_Mission) {
  Bind<&Self::_icon, &Self::_titleLabel, &Self::_indexLabel, &Self::_descLabel, &Self::_submitBtnLabel,
       &Self::_starContainer, &Self::_starArr, &Self::_targetLabel, &Self::_uiRewards, &Self::_completeObj,
       &Self::_submitObj, &Self::_battleOps, &Self::_isNewSprite, &Self::_isGangSprite, &Self::OnClick,
       &Self::OnLookClick>(type);
}

Ref<PanelBaseMission> PanelMissions_Mission::Owner() const { return GetObject().Above<PanelBaseMission>(true); }

void PanelMissions_Mission::SetData(const ExtMission& mission) {
  _extMission = mission;
  const path::Mission& row = mission.Proto();
  _titleLabel->SetText(row.name);
  _descLabel->SetText(row.misDesc);
  ShowMissionIcon(*_icon, mission);
  _isNewSprite->SetActive(mission.IsNew);
  // The mark for new missions takes precedence over the gang's.
  _isGangSprite->SetActive(!mission.IsNew && row.misType == ExtMission::BattleGang);
  _indexLabel->GetObject().SetActive(row.misType == ExtMission::Main || mission.IsGoalMission());
  _indexLabel->SetText(fmt::format("{}/{}", row.sortId, Owner()->TotalCount()));
  ShowMissionTargets(_targetLabel, mission, Color());
  _starContainer->SetActive(row.misType == ExtMission::Day);
  SetStar(row.starLevel);
  ShowMissionRewards(_uiRewards, mission, true);
  RefreshState();
}

void PanelMissions_Mission::SetStar(int32_t star) {
  constexpr Color LIT{229 / 255.0f, 197 / 255.0f, 128 / 255.0f}, EmptyStarColor{0, 0, 0, 150 / 255.0f};
  // Lights the first ones: a level of 3 with five sprites lights 0 to 2 and dims 3 and 4.
  for (int32_t i = 0; i < std::ssize(_starArr); ++i) _starArr[i]->SetColor(i < star ? LIT : EmptyStarColor);
}

void PanelMissions_Mission::RefreshState() {
  const ExtMission& mission = *_extMission;
  const bool isUnfinished = mission.State() == MissionState::Unfinished;
  const bool isComplete = mission.State() == MissionState::Completed;
  const bool canSubmit = mission.IsFinished() && Owner()->IsSubmittedHere(mission);
  const bool canLook = isUnfinished && Owner()->HasWayTo(mission);
  const bool canPrompt = isUnfinished && CanShowTipGuide(mission);

  GetObject().Get<SpriteWidget>()->SetSkin(mission.IsFinished() ? "row.on" : isComplete ? "row" : "row.odd");
  _completeObj->SetActive(isComplete);
  _battleOps->SetActive(canLook);
  // An unfinished mission shows either the look button or this one, which is then enabled only if
  // a guide can be started. A finished mission that is submitted elsewhere shows neither.
  _submitObj->SetActive(canSubmit || (isUnfinished && !canLook));
  _submitBtnLabel->SetText(Localization::Get(canPrompt ? "MISSION_OP_PROMPT" : "MISSION_OP_GET_REWARDS"));
  _submitObj->Get<Button>()->SetSkin(canSubmit ? "button.primary" : "button");
  GameUtils::SetButtonState(_submitObj, canSubmit || canPrompt);
}

void PanelMissions_Mission::OnClick() {
  // The same button starts a guide or submits, and the guide is asked about first.
  if (!CanShowTipGuide(*_extMission)) return Owner()->SendSubmitMissionReq(_extMission->Id());
  StartTipGuide(*_extMission);
  Owner()->OnClose();
}

void PanelMissions_Mission::OnLookClick() { Owner()->GoTo(*_extMission); }

}  // namespace kx
