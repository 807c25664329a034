/*
 * Announces the level that a card has just reached, as an unlocking or as a raise.
 */
#include "tech/steps/PanelTechAndPolicyUnLock.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(PanelTechAndPolicyUnLock) { Bind<&Self::_heading, &Self::_lbTitle, &Self::_lbDes, &Self::OnClose>(type); }

void PanelTechAndPolicyUnLock::SetData(const CardState& reached) {
  // Level 1 is an unlocking; from 2 on it is a raise, which skips the new mark and
  // UnLockTechAndPolice.
  const bool isUnlock = reached.level < 2;
  _heading->Show(reached, reached.level);
  _lbDes->SetText(reached.GetDesc());
  _lbTitle->SetKey(isUnlock ? "policy_unlocktitle" : "policy_leveluptitle");
  if (!isUnlock) return;
  _heading->Face().MarkNew();
  TechAndPolicyManager::UnLockTechAndPolice(reached.card.id);
}

void PanelTechAndPolicyUnLock::OnClose() { ClosePopup(this); }

}  // namespace kx
