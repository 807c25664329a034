#pragma once

#include <map>
#include <set>

#include "protocol/lobby/log.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The log of the role's alliance. Each type is asked for once while the window is open.
class PanelLobbyGangLog : public Component {
  COMPONENT_CLASS(PanelLobbyGangLog);

 private:
  using Entry = lobby::protocol::log::LobbyLog;

  void Wake() override;
  /// The tabs stand in the order of the types.
  void RequestData(int type);
  void UpdateView();
  void SetItemVariableData(const Ref<Object>& row, const Entry& entry) const;
  void OnBtCheckBoxClick(Ref<Object> box);
  void OnBtSelectAllClick(Ref<Object> button);
  void SelectAllOrNone();
  void OnBtDeleteSelectClick();
  void OnLogDetailClick(Ref<Object> row);

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _view;
  Ref<Object> _none;
  std::map<int32_t, List<Entry>> _allData;  ///< by type
  ShownList<Entry> _entries;
  std::set<int32_t> _selected;  ///< ids
  bool _isSelectAll = false;    ///< what the list begins with whenever it is drawn anew
};

}  // namespace kx
