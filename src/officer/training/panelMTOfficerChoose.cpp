/*
 * Lets the player tick officers in a popup and hands the ticked ones to a callback on commit.
 * `InitData` asks for the list, `ShowOfficerList` sorts it and restores the earlier selection, and
 * the tabs filter only what is shown, so a selection outlives a change of tab. The handlers that
 * alter `_officersSelected` end in `ValidateCount`, which brings the counter and the marks up to
 * date.
 */
#include "officer/training/panelMTOfficerChoose.hpp"

#include "officer/GameLobbyOfficerManager.hpp"
#include "officer/OfficerLine.hpp"
#include "officer/officer_looks.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

COMPONENT(panelMTOfficerChoose) {
  Bind<&Self::_tabs, &Self::_scrollView, &Self::_lbSelected, &Self::_empty, &Self::OnItemClick,
       &Self::OnAutoSelectedAllClick, &Self::OnClear, &Self::OnCommit, &Self::OnCancel>(type);
}

void panelMTOfficerChoose::InitData(int32_t nMaxNum, const std::vector<int32_t>& ids, Chosen onChosen) {
  using lobby::protocol::drill::LobbyDrillOfficerListRes;
  _maxOfficers = nMaxNum;
  // The marks are read from `IsChosen` whenever a row is drawn, so a redraw is enough to move
  // them.
  _shown.Bind(_scrollView, [this](const Ref<Object>& item, const Officer& officer) {
    item->Below<OfficerLine>(true)->Show(officer.prototypeId, officer.rank, officer.enhance_level, officer.power);
    item->FindDeep("used")->SetActive(IsChosen(officer));
    item->Find("focus")->SetActive(IsChosen(officer));
  });
  Request<lobby::protocol::drill::LobbyDrillOfficerListReq, LobbyDrillOfficerListRes>(this, {}, {.isRepeated = true})
      .Then([this, ids, onChosen](const LobbyDrillOfficerListRes::Data& reply) {
        _ItemOfficerData = onChosen;
        ShowOfficerList(reply.officers, ids);
      });
}

// Selects before the first `OnLabelClick`, so that the rows are drawn with their marks. `ids` only
// tells who is selected: the selection starts in the sorted order, and ids that the reply lacks
// drop out.
void panelMTOfficerChoose::ShowOfficerList(const List<Officer>& officers, const std::vector<int32_t>& ids) {
  _officersAll.assign(officers.begin(), officers.end());
  std::ranges::stable_sort(_officersAll, [](const Officer& x, const Officer& y) {
    return GameLobbyOfficerManager::CompareOfficer({x.prototypeId, x.rank, x.power}, {y.prototypeId, y.rank, y.power}) <
           0;
  });
  for (const Officer& officer : _officersAll) {
    if (std::ranges::count(ids, officer.officerId) > 0) _officersSelected.push_back(officer);
  }
  _tabs->onSelect.Add(this, &Self::OnLabelClick);
  OnLabelClick(_tabs->Selected());
  ValidateCount();
}

void panelMTOfficerChoose::OnLabelClick(int tab) {
  List<Officer> shown;
  for (const Officer& officer : _officersAll) {
    // An officer without a row has no service to compare, so he appears only when all are shown.
    const path::Officer* row = FindOfficerRow(officer.prototypeId);
    if (tab < 1 || (row && row->serviceType == tab)) shown.Add(officer);
  }
  _shown.Show(shown);
  _empty->SetActive(shown.IsEmpty());
}

bool panelMTOfficerChoose::IsChosen(const Officer& officer) const {
  return std::ranges::count(_officersSelected, officer.officerId, &Officer::officerId) > 0;
}

void panelMTOfficerChoose::Choose(const Officer& officer) {
  if (!IsChosen(officer) && std::ssize(_officersSelected) < _maxOfficers) _officersSelected.push_back(officer);
}

void panelMTOfficerChoose::ValidateCount() {
  _lbSelected->SetText(Format("{0}/{1}", _officersSelected.size(), _maxOfficers));
  if (!_shown.Items().IsEmpty()) _shown.Refresh();
}

void panelMTOfficerChoose::OnItemClick(Ref<Object> item) {
  const Officer& officer = _shown.Of(item);
  // When nothing was erased he wasn't selected, so the click adds him, if there is room.
  if (std::erase_if(_officersSelected, [&](const Officer& one) { return one.officerId == officer.officerId; }) == 0)
    Choose(officer);
  ValidateCount();
}

void panelMTOfficerChoose::OnAutoSelectedAllClick() {
  // Walks the whole sorted list, whatever tab is open. With a limit of 5 and 2 selected, the first
  // 3 of the others are added.
  for (const Officer& officer : _officersAll) Choose(officer);
  ValidateCount();
}

void panelMTOfficerChoose::OnClear() {
  _officersSelected.clear();
  ValidateCount();
}

void panelMTOfficerChoose::OnCommit() {
  _ItemOfficerData(_officersSelected);
  OnCancel();
}

void panelMTOfficerChoose::OnCancel() { ClosePopup(this); }

}  // namespace kx
