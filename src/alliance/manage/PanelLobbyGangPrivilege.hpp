#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/gang.hpp"

namespace kx {

/// What each duty may do in the role's alliance. The lobby names the privileges; the chief may change them.
class PanelLobbyGangPrivilege : public Component {
  COMPONENT_CLASS(PanelLobbyGangPrivilege);

 public:
  void Init(bool isLeader, int32_t duty);

 private:
  using Group = lobby::protocol::gang::GroupPrivilegeBean;

  void Shown() override;
  void RequestTable();
  void ShowDuty(int32_t duty);
  void UpdatePrivilegView();
  void FillGroup(const Ref<Object>& view, const Group& group) const;
  bool MayChange() const { return _isLeader && _myDuty < _privilegType; }
  std::vector<Group> Groups() const;

  void OnTogglePrevilegCatalog(Ref<Object> tab);
  void OnBtCheckBoxClick(Ref<Object> box);
  void OnShowDetail(Ref<Object> button);
  void OnBtSaveClick();
  void OnBtClearClick();
  void OnRefused(int32_t code);

  Ref<Object> _tabBtn, _btItem, _funcList, _funcItem;
  Ref<Button> _btnSave, _btnClear;

  Map<int32_t, lobby::protocol::gang::JobPrivilegeBean> _table;  ///< by duty
  int32_t _privilegType = protocol::common::GangDuty::Chief;     ///< the duty that is shown
  Map<int32_t, int32_t> _ticks;                                  ///< its privileges as they are shown: 1 or 0
  bool _isChanged = false;
  bool _isLeader = false;
  int32_t _myDuty = 0;
};

}  // namespace kx
