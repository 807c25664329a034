#pragma once

#include <set>

#include "battlefield/logs/LogManager.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// The battle's journal in the message centre: the role's entries or its alliance's, with a tab for each type. An entry
/// can be read, followed to its place on the map, and deleted.
class PanelLog : public Component {
  COMPONENT_CLASS(PanelLog);

 public:
  enum class Catalog { Role, Gang };

  /// On the tab that was last chosen in it.
  void OnToggleCatalog(Catalog catalog);

 private:
  void Wake() override;
  void OnToggleRoleLog(int tab);
  void OnToggleGangLog(int tab);
  void SelectType(int32_t type);
  void RequestGangLogs();
  void UpdataList(const List<LogEntry>& logs);
  void SetItemVariableData(const Ref<Object>& row, const LogEntry& log) const;

  void OnDetailClick(Ref<Object> row);
  void OnTraceBattleClick(Ref<Object> button);
  void OnBtCheckBoxClick(Ref<Object> box);
  void OnBtSelectAllClick();
  void OnBtDeleteSelectClick();
  void RefreshSelection();

  int32_t _selectType = LogType::RoleAttack;
  int32_t _lastSelectRoleType = LogType::RoleAttack, _lastSelectGangType = LogType::GangResource;
  ShownList<LogEntry> _logData;
  std::set<int32_t> _selected;  ///< ids

  Ref<TabStrip> _roleTabs, _gangTabs;
  Ref<PanelScrollView> _scrollView;
  Ref<Toggle> _selectAll;
  Ref<Button> _delete;
  Ref<Object> _none;
};

}  // namespace kx
