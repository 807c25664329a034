#pragma once

#include <optional>

#include "protocol/ls/globallist.hpp"
#include "ui/lists/PanelScrollView.hpp"

namespace kx {

/// The player's six groups of troops, or the members of one. Group 0 holds the troops that are in no other.
class PanelCityListTroop : public Component {
  COMPONENT_CLASS(PanelCityListTroop);

 public:
  static constexpr int32_t ALL_INDEX = -1;  ///< stands for all groups

  static void RequestArmyListGroupList();
  void RequestArmyListGroupArmyList(int32_t group);

  /// Asks anew for what it shows.
  void Refresh();
  /// Leaves so much room below the list.
  void ResizePanel(int32_t downHeight);
  /// Selects the group's troops on the battlefield.
  void QuickSelectGroup(int32_t group);
  /// The drawer has come to rest. Unless a group is open, the one that was open last is opened.
  void NotifyIsShow(bool isShow);
  /// The lines of the groups.
  void ShowGroup(bool isShow) { _groupGrid->GetObject().SetActive(isShow); }
  bool IsChoosingGroup() const { return _chooseGroup->IsActive(); }

  /// On buttons that are named by groups. Empty groups have grey ones.
  void ShowPennants(const Object& buttons) const;
  Event<> OnGroupsChange;

 private:
  using ArmyListArmyToGroupRes = ls::protocol::globallist::ArmyListArmyToGroupRes;
  using ArmyListGroupArmyListRes = ls::protocol::globallist::ArmyListGroupArmyListRes;
  using ArmyListGroupListRes = ls::protocol::globallist::ArmyListGroupListRes;
  using GroupArmy = ls::protocol::globallist::GroupArmy;

  void Wake() override;
  void OnArmyListGroupListRes(const ArmyListGroupListRes::Data& reply);
  void OnArmyListGroupArmyListRes(const ArmyListGroupArmyListRes::Data& reply);
  void OnArmyListArmyToGroupRes(const ArmyListArmyToGroupRes::Data& reply);
  void OpenGroup(int32_t group);
  void UpdateLayer();
  void RequestArmyToGroup(const GroupArmy& troop, int32_t group);

  void OnLayer1ItemClick(Ref<Object> line);
  void OnLayer1Click(Ref<Object> button);
  void OnLayer2ItemClick(Ref<Object> line);
  void OnChooseGroup(Ref<Object> button);
  void OnChooseGroupClick(Ref<Object> button);
  void OnChooseNothing() { _chooseGroup->SetActive(false); }

  Ref<Object> _groupPage, _item_1;
  Ref<Grid> _groupGrid;
  Ref<Object> _layer1;  ///< the header: the open group
  Ref<PanelScrollView> _panelScrollView;
  Ref<Object> _empty;
  Ref<Object> _chooseGroup, _groupChoices;

  List<ls::protocol::globallist::ArmyGroup> _layer1Data;  ///< by number
  ArmyListGroupArmyListRes::Data _layer2Data{.id = ALL_INDEX};
  bool _isOpenGroup = false;
  bool _isNeedInit = false;             ///< a group is to be opened as soon as they are known
  std::optional<int32_t> _selectGroup;  ///< the one whose troops are to be selected when they come
  GroupArmy _chosenTroop;               ///< whose new group the player is asked for
  static inline auto& _selectGroupIndex = PerWorld<int32_t>();  ///< the group that is open, or was so last
};

}  // namespace kx
