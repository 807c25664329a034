#pragma once

#include "app/Callback.hpp"
#include "protocol/lobby/drill.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;

/// Picks the commanders that go to a drill.
class panelMTOfficerChoose : public Component {
  COMPONENT_CLASS(panelMTOfficerChoose);

 public:
  using Officer = lobby::protocol::officer::LobbyOfficerDetail;
  using Chosen = Callback<const std::vector<Officer>&>;

  /// The officers in `ids` are selected at first. `onChosen` gets the selected ones, in the order of their selection.
  void InitData(int32_t nMaxNum, const std::vector<int32_t>& ids, Chosen onChosen);

 private:
  void ShowOfficerList(const List<Officer>& officers, const std::vector<int32_t>& ids);
  /// The tabs stand in the order of the services, after the one for all.
  void OnLabelClick(int tab);
  bool IsChosen(const Officer& officer) const;
  /// Does nothing when he is selected already, or the drill is full.
  void Choose(const Officer& officer);
  void ValidateCount();

  void OnItemClick(Ref<Object> item);
  void OnAutoSelectedAllClick();
  void OnClear();
  void OnCommit();
  void OnCancel();

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _scrollView;
  Ref<Label> _lbSelected;
  Ref<Object> _empty;

  int32_t _maxOfficers = 0;
  Chosen _ItemOfficerData;  ///< set when the list of officers has arrived
  std::vector<Officer> _officersAll, _officersSelected;
  ShownList<Officer> _shown;
};

}  // namespace kx
