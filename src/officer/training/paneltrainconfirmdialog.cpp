/*
 * Keeps a drill's id and a callback, and passes the id on only if the player agrees; cancelling
 * closes the window without calling anything.
 */
#include "officer/training/paneltrainconfirmdialog.hpp"

#include "ui/OpenPopup.hpp"

namespace kx {

COMPONENT(paneltrainconfirmdialog) { Bind<&Self::OnLearnBtnClick, &Self::OnCancel>(type); }

void paneltrainconfirmdialog::InitData(int32_t nBattleId, Callback<int32_t> onLearnAction) {
  m_nBattleId = nBattleId;
  _onLearnAction = std::move(onLearnAction);
}

void paneltrainconfirmdialog::OnLearnBtnClick() {
  _onLearnAction(m_nBattleId);
  OnCancel();
}

void paneltrainconfirmdialog::OnCancel() { ClosePopup(this); }

}  // namespace kx
