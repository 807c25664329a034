/*
 * Shows the privileges of one duty at a time and lets the chief tick, save or reset them. The
 * lobby's table is the source: `ShowDuty` rebuilds the ticks from it as a working copy, and saving
 * or resetting ends in a new request for the table instead of a local change to it. Clicks are
 * traced back by row number to the same maps that filled the rows, so the views must be drawn
 * again whenever the table or the shown duty changes.
 */
#include "alliance/manage/PanelLobbyGangPrivilege.hpp"

#include "alliance/PanelLobbyManageGang.hpp"
#include "resources/Localization.hpp"
#include "ui/Request.hpp"
#include "ui/UIManager.hpp"
#include "ui/lists/FillRows.hpp"

namespace kx {

using namespace lobby::protocol::gang;

COMPONENT(PanelLobbyGangPrivilege) {
  Bind<&Self::_tabBtn, &Self::_btItem, &Self::_funcList, &Self::_funcItem, &Self::_btnSave, &Self::_btnClear,
       &Self::OnTogglePrevilegCatalog, &Self::OnBtCheckBoxClick, &Self::OnShowDetail, &Self::OnBtSaveClick,
       &Self::OnBtClearClick>(type);
}

/// Who takes over the lead begins with what his predecessor has left, or saving would bring withdrawn rights back.
void PanelLobbyGangPrivilege::Init(bool isLeader, int32_t duty) {
  // Without a table there is nothing outdated to replace, and `Shown` requests one anyway.
  const bool takesOver = isLeader && !_isLeader && !_table.IsEmpty();
  _isLeader = isLeader;
  _myDuty = duty;
  if (IsRunning()) {
    takesOver ? RequestTable() : UpdatePrivilegView();
  } else if (takesOver) {
    // The empty table makes the next `Shown` ask the lobby, so nothing is sent while the panel
    // isn't running.
    _table = {};
  }
}

void PanelLobbyGangPrivilege::Shown() {
  UpdatePrivilegView();
  if (_table.IsEmpty()) RequestTable();
}

void PanelLobbyGangPrivilege::RequestTable() {
  Request<LobbyGangPrivilegeReq, LobbyGangPrivilegeRep>(this, {}, {.isRepeated = true})
      .Then([this](const LobbyGangPrivilegeRep::Data& reply) {
        _table = reply.jobPrivilege;
        // Goes through `ShowDuty`, since the ticks have to be rebuilt from the new table. The
        // player stays on the duty he was looking at.
        ShowDuty(_privilegType);
      })
      .Else(FollowGangRefusal);
}

// A duty that the table lacks has no groups, as before the first reply. The order is that of the
// map; the click handlers index a fresh result by row, so it must match what `FillRows` was given.
std::vector<GroupPrivilegeBean> PanelLobbyGangPrivilege::Groups() const {
  std::vector<Group> groups;
  if (const auto* job = _table.Find(_privilegType)) {
    for (const auto& [key, group] : job->groupPrivilege) groups.push_back(group);
  }
  return groups;
}

/// Ticks that weren't saved are dropped.
void PanelLobbyGangPrivilege::ShowDuty(int32_t duty) {
  _privilegType = duty;
  _isChanged = false;
  _ticks = {};
  for (const Group& group : Groups()) {
    for (const auto& [id, privilege] : group.usablePrivilege) _ticks.Set(id, privilege.isOpen == 1);
  }
  UpdatePrivilegView();
}

void PanelLobbyGangPrivilege::UpdatePrivilegView() {
  FillRows(_tabBtn, _btItem, _table, [this](const Ref<Object>& tab, const auto& job) {
    WriteIn(tab, "Label", PanelLobbyManageGang::GetDutyName(job.first));
    tab->Get<Button>()->SetSkin(job.first == _privilegType ? "tab.side.on" : "tab.side");
  });
  FillRows(_funcList, _funcItem, Groups(),
           [this](const Ref<Object>& view, const Group& group) { FillGroup(view, group); });
  // `MayChange` wants a duty number above the chief's own: with `_myDuty` 1, duty 2 can be changed
  // but duty 1 can't. Resetting needs no changed tick, saving does.
  _btnSave->SetEnabled(MayChange() && _isChanged);
  _btnClear->SetEnabled(MayChange());
}

void PanelLobbyGangPrivilege::FillGroup(const Ref<Object>& view, const Group& group) const {
  WriteIn(view, "groupItem", group.groupName.Get());
  const auto boxes = view->Find("funcs");
  FillRows(boxes, boxes->Find("Box"), group.usablePrivilege, [this](const Ref<Object>& box, const auto& entry) {
    const auto& [id, privilege] = entry;
    // The tick can be read without a test because `ShowDuty` has set one for each privilege in the
    // groups of the shown duty.
    const bool isOn = *_ticks.Find(id) == 1, isOpenToChange = MayChange() && privilege.isconfigurable == 1;
    WriteIn(box, "Label", privilege.privilegeName.Get())->SetAlpha(isOn || isOpenToChange ? 1 : 0.5f);
    StandFor(*box, id, isOn);  // a double click sets it once
    const auto mark = box->Find("CheckMark"), fixed = box->Find("Fixed");
    // A box has one of two looks. One that can be changed has the mark, ticked or not; a fixed one
    // has a check if the duty holds the privilege and a minus if it doesn't.
    mark->SetActive(isOpenToChange);
    mark->Get<SpriteWidget>()->SetSkin(isOn ? "check.on" : "check");
    fixed->SetActive(!isOpenToChange);
    fixed->Get<SpriteWidget>()->SetSprite(isOn ? "check" : "minus");
  });
}

void PanelLobbyGangPrivilege::OnTogglePrevilegCatalog(Ref<Object> tab) {
  ShowDuty(std::next(_table.begin(), static_cast<ptrdiff_t>(RowOf(tab).value()))->first);
}

void PanelLobbyGangPrivilege::OnBtCheckBoxClick(Ref<Object> box) {
  // The parent's row gives the group, the box's own row the privilege within it.
  const Group group = Groups().at(RowOf(box->Parent()).value());
  const auto& [id, privilege] = *std::next(group.usablePrivilege.begin(), static_cast<ptrdiff_t>(RowOf(box).value()));
  // The same condition by which `FillGroup` shows a box as fixed. Past it the tick flips between 1
  // and 0, which works because ticks are stored from a bool.
  if (!MayChange() || privilege.isconfigurable != 1) return;
  *_ticks.Find(id) ^= 1;
  _isChanged = true;
  UpdatePrivilegView();
}

void PanelLobbyGangPrivilege::OnShowDetail(Ref<Object> button) {
  const Group group = Groups().at(RowOf(button).value());
  std::string detail;
  for (const auto& [id, privilege] : group.usablePrivilege) {
    detail += Format(Localization::Get("NAMED_VALUE"), privilege.privilegeName, privilege.privilegeDescribe) + "\n";
  }
  UIManager::ShowInfo(detail);
}

/// Without an answer it may have been done, and the next save would set it back.
void PanelLobbyGangPrivilege::OnRefused(int32_t code) {
  FollowGangRefusal(code);
  if (code == NO_ANSWER) RequestTable();
}

void PanelLobbyGangPrivilege::OnBtSaveClick() {
  // The ticks of all the duty's groups are sent, not just the changed ones. `_isChanged` stays set
  // until the new table arrives and `ShowDuty` clears it, so a refused save can be tried again.
  Request<LobbyChangeDutyPrivilegeReq, LobbyChangeDutyPrivilegeRep>(
      this,
      {.gangId = GameLobbyManager::RoleData.gangId, .targetDuty = _privilegType, .targetPrivilege = _ticks.Copy()})
      .Then([this](const LobbyChangeDutyPrivilegeRep::Data&) { RequestTable(); })
      .Else([this](int32_t code) { OnRefused(code); });
}

void PanelLobbyGangPrivilege::OnBtClearClick() {
  // Runs once the player has agreed, and reads the shown duty at that moment. The table that
  // follows also drops unsaved ticks.
  const auto restore = [this] {
    Request<LobbyDefaultDutyPrivilegeReq, LobbyDefaultDutyPrivilegeRep>(
        this, {.gangId = GameLobbyManager::EnterBattleData.gangId, .targetDuty = _privilegType})
        .Then([this](const LobbyDefaultDutyPrivilegeRep::Data&) { RequestTable(); })
        .Else([this](int32_t code) { OnRefused(code); });
  };
  UIManager::Confirm(Localization::Get("GANG_TIPS_PRI"), {this, restore}, Localization::Get("GANG_TIPS"));
}

}  // namespace kx
