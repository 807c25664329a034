/*
 * Asks the player to pay for a card's next level and reports the purchase to analytics once it has
 * gone through. OpenUI hands the card's state over, Fresh writes the labels from it, and
 * OnAnswered reports from the same state.
 */
#include "tech/steps/panelTechAndPolicyDiamondLevelUp.hpp"

#include "analytics/Monitor.hpp"
#include "resources/Localization.hpp"
#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(panelTechAndPolicyDiamondLevelUp) {
  type.Extends<CardStepDialog>();
  Bind<&Self::_curLevel, &Self::_nextLevel>(type);
}

Ref<panelTechAndPolicyDiamondLevelUp> panelTechAndPolicyDiamondLevelUp::OpenUI(const CardState& info) {
  const auto dialog = OpenPopup<panelTechAndPolicyDiamondLevelUp>({.isDimming = false});
  dialog->SetData(info);
  return dialog;
}

void panelTechAndPolicyDiamondLevelUp::Fresh() {
  ShowStep("Levelup_Title");
  _curLevel->SetText(Format("{0} {1}", Localization::Get("Sale_Level1"), _info.level));
  _nextLevel->SetText(std::to_string(_info.level + 1));
}

void panelTechAndPolicyDiamondLevelUp::OnAnswered(bool isDone) {
  // A good answer counts as a purchase only after OnConfirmed has set the flag.
  if (!isDone || !_isConfirmed) return;
  Monitor::DiamondLevelUpTechAndPolicy(_info.card.id, _info.Missing().Price(), _info.level + 1);
  ReportBought("tp_lv_{0}", _info, 1);
}

}  // namespace kx
