#pragma once

#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/army.hpp"

namespace kx {

/// The research of a battle: the year, the running project and the points of each aspect, with a tab for each tree.
/// The component is disabled while another tab than the overview is shown.
class PanelTechnology : public Component {
  COMPONENT_CLASS(PanelTechnology);

 public:
  static void Open();
  static void Close();
  /// Brings it back from behind a tree that was opened as a window of its own. It always asks the server anew.
  static void Restore();

 private:
  using Overview = ls::protocol::army::TechOverViewRes::Data;

  void Wake() override;
  void Shown() override;
  void RequestOverview();
  void RequestSoon();
  void OnTechOverViewRes(const Overview& overview);
  void ShowAspects(const Map<int32_t, int32_t>& techPoints);
  void ShowEra(const protocol::common::TechStudyBean& era);
  void ShowProject(const protocol::common::TechStudyState& project);

  void OnToggleCatalog();
  void OnAspect(Ref<Object> button);
  void OnCancelProject();
  void OnConfirm();
  void OnClose();

  static inline auto& _panel = PerWorld<Ref<PanelTechnology>>();

  Ref<Object> _content, _contentTree, _contentInfo, _aspectPrototype, _aspectBtPrototype, _projectNow, _projectNone;
  Ref<Label> _lbStart, _lbEnd, _lbProgress, _lbLevel, _lbFunds, _lbMan, _lbEfficiency;
  Ref<Label> _projectName, _projectPoints, _projectTotalPoints, _projectAge, _projectTimeLeft, _projectDiff;
  Ref<SpriteWidget> _projectIcon;
  std::vector<int32_t> _aspects;  ///< in the order of their lines and tabs
  int32_t _projectId = 0;
};

}  // namespace kx
