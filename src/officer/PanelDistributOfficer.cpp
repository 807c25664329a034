/*
 * Runs the window in which a player gives officers to a city's troops. SetData asks the server,
 * and the answer fills an OfficerAssignment; until then the buttons for choosing and clearing do
 * nothing. The buttons change that local copy and then redraw the list or the counter from it.
 * Only a commit sends the result, after a question if an officer of another city was taken off.
 */
#include "officer/PanelDistributOfficer.hpp"

#include "analytics/Monitor.hpp"
#include "battlefield/detail/unit_looks.hpp"
#include "officer/OfficerLine.hpp"
#include "resources/Localization.hpp"
#include "troops/TroopRow.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/lists/FillRows.hpp"
#include "ui/lists/UIPageScroll.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using ls::protocol::officer::OfficerDistributeInfoRep;

COMPONENT(PanelDistributOfficer) {
  Bind<&Self::_tabs, &Self::_pages, &Self::_lbSelected, &Self::_empty, &Self::OnAutoSelectOfficer, &Self::OnClear,
       &Self::OnItemRemoveClick, &Self::OnCommit, &Self::OnCancel>(type);
}

void PanelDistributOfficer::Wake() {
  _tabs->onSelect.Add(this, &Self::OnLabelClick);
  SocketWorker::AddProtListener<OfficerDistributeInfoRep>(this, &Self::OnOfficerDistributeInfoRep);
}

void PanelDistributOfficer::SetData(const MapObjId& id, Callback<> notifyCloseAction) {
  _notifyCloseAction = std::move(notifyCloseAction);
  Request<ls::protocol::officer::OfficerDistributeInfoReq, OfficerDistributeInfoRep>(this, {id}, {.isRepeated = true});
}

void PanelDistributOfficer::OnOfficerDistributeInfoRep(const OfficerDistributeInfoRep::Data& reply) {
  // Replaces the former assignment, which leaves the pointers in _thisTroops dangling until the
  // next line fills them again.
  _assignment.emplace(reply);
  OnLabelClick(_tabs->Selected());
}

void PanelDistributOfficer::OnLabelClick(int tab) {
  constexpr int COUNT_PER_PAGE = 5;
  if (!_assignment) return;
  // The tab's number is used as the service type, so tab 0 is ALL_SERVICES and shows every troop.
  _thisTroops = _assignment->TroopsOf(tab);
  _empty->SetActive(_thisTroops.empty());
  // Runs for a row when the pages need it, so it reads _thisTroops by index at that time and must
  // not outlive the panel.
  const auto fill = [this](Ref<Object> row, int index) {
    NumberRow(row, index);
    row->Get<PanelDistributOfficerItem>()->SetData(*_thisTroops[index], *_assignment);
  };
  _pages->Init({}, {}, static_cast<int>(_thisTroops.size()), COUNT_PER_PAGE, fill, 0);
  _pages->ResetPage();
  Refresh();
}

void PanelDistributOfficer::Refresh() {
  const auto [assigned, all] = _assignment->Count();
  _lbSelected->SetText(Format("{0}/{1}", assigned, all));
  _pages->Refresh();
}

void PanelDistributOfficer::OnAutoSelectOfficer() {
  if (!_assignment) return;
  _assignment->Distribute(_tabs->Selected());
  _bAutoDistribute = true;
  // Goes through the tab again to fill the list anew and return to its start, whereas removing a
  // single officer only calls Refresh.
  OnLabelClick(_tabs->Selected());
}

void PanelDistributOfficer::OnClear() {
  if (!_assignment) return;
  _assignment->Clear();
  OnLabelClick(_tabs->Selected());
}

void PanelDistributOfficer::OnItemRemoveClick(Ref<Object> button) {
  // The row's number is an index into _thisTroops, so that list must be the one the rows were
  // filled from.
  _assignment->Relieve(*_thisTroops[RowOf(button).value()]);
  Refresh();
}

void PanelDistributOfficer::OnCommit() {
  if (!_assignment) return OnCancel();
  // Relieving a stranger is remembered by the assignment, so the question comes even if the player
  // has chosen again since.
  if (!_assignment->HasRelievedStranger()) return OnConfirm();
  UIManager::Confirm(Localization::Get("OFFICER_DISTRIBUTE_HAS_NOT_LOCAL"), {this, &Self::OnConfirm});
}

// The server only answers when it refuses, and `ErrCodeManager` shows that.
void PanelDistributOfficer::OnConfirm() {
  Monitor::AppointOfficer();
  // The request lists all troops of the city, not only those of the open tab; troops without an
  // officer go with an empty id.
  Tell<ls::protocol::officer::OfficerDistributeReq>(_assignment->ToRequest());
  OnCancel();
}

void PanelDistributOfficer::OnCancel() {
  // Commit ends here too, so whoever opened the window is told of its closing in either case.
  _notifyCloseAction();
  ClosePopup(this);
}

COMPONENT(PanelDistributOfficerItem) {
  Bind<&Self::_texArmyIcon, &Self::_spArmyLevel, &Self::_lbArmyName, &Self::_lbArmyHp, &Self::_lbDisStatus,
       &Self::_officer, &Self::_objOfficer, &Self::_objOfficerNo, &Self::_goIsLocal, &Self::_spLevelHigher>(type);
}

void PanelDistributOfficerItem::SetData(const OfficerAssignment::Troop& troop, const OfficerAssignment& assignment) {
  _texArmyIcon->SetTexture(PortraitOf(ActorKinds::FindWeapon(troop.beanId)));
  ShowTroopLevel(*_spArmyLevel, troop.armyLevel);
  _lbArmyName->SetText(NameToShow(troop.name));
  _lbArmyHp->SetText(Format("{0}/{1}", troop.currHp, troop.maxHp));

  const OfficerAssignment::Officer* officer = assignment.OfficerOf(troop);
  _objOfficer->SetActive(officer);
  _objOfficerNo->SetActive(!officer);
  _lbDisStatus->SetKey(officer ? "OFFICER_DISTRIBUTE_STATUS_YES" : "OFFICER_DISTRIBUTE_STATUS_NO");
  // An equal level counts as well: for a troop of level 5, an officer with directionLevel 5 shows
  // the sign and one with 4 doesn't.
  _spLevelHigher->SetActive(officer && officer->directionLevel >= troop.armyLevel);
  // Shown for officers of another city, the opposite of what the field's name says.
  _goIsLocal->SetActive(officer && !assignment.IsLocal(*officer));
  if (officer) _officer->Show(officer->beanId, officer->rankId, officer->plusLevel, officer->power);
}

}  // namespace kx
