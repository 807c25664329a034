/*
 * Opens a popup that lists what a card still needs, worded for an unlock while the card is locked
 * and for a higher level otherwise. Its one button handler closes it, and no request is sent from
 * here.
 */
#include "tech/steps/panelTechAndPolicyLevelUpLock.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(panelTechAndPolicyLevelUpLock) {
  Bind<&Self::_needs, &Self::_titleLabel, &Self::_contentLabel, &Self::_btnLabel, &Self::OnCloseClicked>(type);
}

void panelTechAndPolicyLevelUpLock::OpenUI(const CardState& info) {
  OpenPopup<panelTechAndPolicyLevelUpLock>({.isDimming = false})->SetData(info);
}

void panelTechAndPolicyLevelUpLock::SetData(const CardState& info) {
  _needs->Show(info);
  _titleLabel->SetKey(info.IsLock() ? "Sale_levelup_title1" : "Sale_levelup_title");
  _contentLabel->SetKey(info.IsLock() ? "Sale_Need_unlock" : "Sale_Need_levelup");
  _btnLabel->SetKey(info.IsLock() ? "Sale_btn1" : "Sale_levelup_btn");
}

void panelTechAndPolicyLevelUpLock::OnCloseClicked() { ClosePopup(this); }

}  // namespace kx
