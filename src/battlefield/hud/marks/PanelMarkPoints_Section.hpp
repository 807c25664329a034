#pragma once

#include <map>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/globallist.hpp"

namespace kx {

using ls::protocol::globallist::PointMark;

/// The bookmarks of one kind, the player's own or his alliance's, and the line that adds one.
class PanelMarkPoints_Section : public Component {
  COMPONENT_CLASS(PanelMarkPoints_Section);

 public:
  static constexpr size_t MAX_COUNT = 20;

  std::map<int32_t, PointMark> points;  ///< by id; `Refresh` after a change
  void Refresh();

 private:
  void OnToggleChange();
  void OnAddClick();
  void OnPointClick(Ref<Object> line);
  void OnOptionBtnClick(Ref<Object> button);

  bool _isGang = false;
  Ref<Toggle> _toggle;
  Ref<Object> _arrow, _addLine, _lines, _line;
  Ref<Label> _countLabel;

  bool _isOpen = true;
  std::vector<PointMark> _shown;  ///< by tag, then by id
};

}  // namespace kx
