/*
 * Holds the window of the officers for hire together: in a battle it opens the tab used last, and
 * in the lobby it shows the store alone with the commanders.
 */
#include "officer/staff/PanelOfficerFrame.hpp"

#include "app/GameUtils.hpp"
#include "officer/staff/PanelOfficerModify.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(PanelOfficerFrame) {
  Bind<&Self::_tabs, &Self::_store, &Self::_modify, &Self::_commanders, &Self::ToggleStore, &Self::OnClose>(type);
}

void PanelOfficerFrame::Open() { OpenPopup("panelOfficer"); }

void PanelOfficerFrame::Wake() {
  const bool isInBattle = GameUtils::IsInBattle();
  _tabs->GetObject().SetActive(isInBattle);
  _commanders->SetActive(!isInBattle);
  if (!isInBattle) return _store->SetActive(true);
  _tabs->Select(_lastTabIndex);
  _tabs->onSelect.Add(this, &Self::OnTabToggleChanged);
}

void PanelOfficerFrame::OnTabToggleChanged(int tab) { _lastTabIndex = tab; }

void PanelOfficerFrame::ToggleStore() { _tabs->Select(0); }

void PanelOfficerFrame::OnClose() {
  // Saves before the window goes; PanelOfficerModify::Gone may save again, but an unchanged choice
  // isn't sent twice.
  _modify->SaveChoice();
  ClosePopup(this);
}

}  // namespace kx
