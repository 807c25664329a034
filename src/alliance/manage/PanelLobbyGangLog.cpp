/*
 * Shows the alliance's log by type and deletes the ticked entries. Choosing a tab draws what
 * _allData holds for its type and requests it only if nothing is kept yet. Ticks live in _selected
 * as ids and start afresh from _isSelectAll each time UpdateView runs. A deletion is applied to
 * the kept lists from the server's reply, then the current tab is redrawn.
 */
#include "alliance/manage/PanelLobbyGangLog.hpp"

#include "alliance/membership.hpp"
#include "battlefield/logs/PanelLogDetail.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace lobby::protocol::log;

COMPONENT(PanelLobbyGangLog) {
  Bind<&Self::_tabs, &Self::_view, &Self::_none, &Self::OnBtCheckBoxClick, &Self::OnBtSelectAllClick,
       &Self::OnBtDeleteSelectClick, &Self::OnLogDetailClick>(type);
}

void PanelLobbyGangLog::Wake() {
  _entries.Bind(_view, [this](const Ref<Object>& row, const Entry& entry) { SetItemVariableData(row, entry); });
  _tabs->onSelect.Add(this, &Self::RequestData);
}

void PanelLobbyGangLog::RequestData(int type) {
  _isSelectAll = false;
  UpdateView();
  // An empty list counts as kept as well. A failed request stores nothing, so choosing the tab
  // again repeats it.
  if (_allData.contains(type)) return;
  Request<LobbyGangLogListReq, LobbyGangLogListRep>(this, {.gangId = GameLobbyManager::RoleData.gangId, .type = type},
                                                    {.isRepeated = true})
      .Then([this, type](const LobbyGangLogListRep::Data& reply) {
        _allData[type] = reply.logs.Copy();
        // The user may have changed tabs before the reply; the entries are then only stored, and
        // the ticks on the current tab stay.
        if (_tabs->Selected() == type) UpdateView();
      })
      .Else(FollowGangRefusal);
}

void PanelLobbyGangLog::UpdateView() {
  const auto kept = _allData.find(_tabs->Selected());
  _entries.Show(kept == _allData.end() ? List<Entry>() : kept->second);
  SelectAllOrNone();
  // The empty note waits for a reply, so it doesn't show while a type is still loading.
  _none->SetActive(kept != _allData.end() && kept->second.IsEmpty());
}

void PanelLobbyGangLog::SetItemVariableData(const Ref<Object>& row, const Entry& entry) const {
  // The number comes from the entry's position in memory, so entry must be a reference into
  // _entries and not a copy. The first one gives 0 + 1 = 1.
  WriteIn(row, "id", std::to_string(&entry - _entries.Items().begin() + 1));
  WriteIn(row, "title", entry.title.Get());
  WriteIn(row, "time", entry.time.Get());
  WriteIn(row, "param", entry.subhead.Get());
  const bool isSelected = _selected.contains(entry.id);
  const auto box = row->Find("SelectBox");
  StandFor(*box, isSelected);  // a double click sets it once
  box->Get<Button>()->SetSkin(isSelected ? "check.on" : "check");
}

void PanelLobbyGangLog::OnBtCheckBoxClick(Ref<Object> box) {
  const int32_t id = _entries.Of(box).id;
  // The erase returns 0 if the id wasn't ticked, and only then is it inserted, so each press flips
  // the tick.
  if (!_selected.erase(id)) _selected.insert(id);
  _entries.Refresh();
}

void PanelLobbyGangLog::OnBtSelectAllClick(Ref<Object> button) {
  ActOnce(*button);
  _isSelectAll = !_isSelectAll;
  SelectAllOrNone();
}

void PanelLobbyGangLog::SelectAllOrNone() {
  _selected.clear();
  if (_isSelectAll) {
    for (const Entry& entry : _entries.Items()) _selected.insert(entry.id);
  }
  _entries.Refresh();
}

void PanelLobbyGangLog::OnBtDeleteSelectClick() {
  List<int32_t> ids;
  // The ids are collected from the shown entries, in their order, so only the current tab is
  // affected.
  for (const Entry& entry : _entries.Items()) {
    if (_selected.contains(entry.id)) ids.Add(entry.id);
  }
  if (ids.IsEmpty()) return;
  Request<LobbyGangDelLogReq, LobbyGangDelLogRep>(this, {.gangId = GameLobbyManager::RoleData.gangId, .ids = ids})
      .Then([this](const LobbyGangDelLogRep::Data& reply) {
        // Goes by the ids that the server reports as deleted, which may differ from those sent,
        // and clears them from every kept type.
        for (auto& [type, entries] : _allData)
          entries.RemoveIf([&](const Entry& entry) { return reply.ids.Contains(entry.id); });
        _isSelectAll = false;  // or those that were to stay would be ticked for the next press
        UpdateView();
      })
      .Else(FollowGangRefusal);
}

void PanelLobbyGangLog::OnLogDetailClick(Ref<Object> row) {
  PanelLogDetail::Open()->UpdateLogDeitail(_entries.Of(row));
}

}  // namespace kx
