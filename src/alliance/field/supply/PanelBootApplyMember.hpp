#pragma once

#include "protocol/ls/gang.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// One lot of the alliance's spoils, and those who have applied for it.
class PanelBootApplyMember : public Component {
  COMPONENT_CLASS(PanelBootApplyMember);

 public:
  /// Also with what has changed while it is open.
  void InitData(const ls::protocol::gang::BootyApply& applys);

 private:
  void OnClosedClick();

  Ref<Object> _infoView, _none;
  Ref<PanelScrollView> _grid;
  ShownList<ls::protocol::gang::BootyApplyMember> _applicants;
};

}  // namespace kx
