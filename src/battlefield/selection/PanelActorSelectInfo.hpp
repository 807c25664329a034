#pragma once

#include <vector>

#include "battlefield/selection/PickInfoGroup.hpp"
#include "engine/ui.hpp"
#include "protocol/ls/view.hpp"

namespace kx {

class DiplomacyManager;
class PanelActorDetail_Tooltips;
class PanelScrollView;
class SingleSelectView;

/// The bar that tells what is selected: one object with its figures and effects, or an item for each group of many.
class PanelActorSelectInfo : public Component {
  COMPONENT_CLASS(PanelActorSelectInfo);

 public:
  /// False lists the next selection of many one by one.
  static void SetComineArmy(bool needCombine) { _needCombineArmy = needCombine; }
  /// Selects many and lists them so.
  static void SelectOneByOne(Picks picks);
  /// The family of icons of its service: "army", "navy" or "air", and "noConfig" for any other.
  static std::string_view GetIconByArmyType(int32_t armyType);

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;
  void OnSelChange();
  void OnDiplomacyChange(DiplomacyManager&);

  // One object.
  void FollowAlliance();
  void RequestShortcutInfo(const MapObjId& id);
  void OnShortcutInfoRes(const ls::protocol::view::ShortcutInfoRes::Data& data);
  void ShowBuffs(const List<PNBuff>& buffs);
  void ShowSupplyTip();
  void OnBtnInfoClick();
  void OnBtnResClick();

  // Many.
  void UpdateMultiUI();
  void ShowGroups(bool isFromTheTop);
  void FollowLosses();
  void OnFillData(const Ref<Object>& item, size_t index);
  void RemoveOnePick(const PickInfoGroup& info);
  void OnCmdCombineChange(bool change);

  Ref<Object> _go_singleSelect, _go_multiSelect, _buffGrid, _buffTemplate;
  Ref<Object> _hint;  ///< what the list of the selected is good for
  Ref<SingleSelectView> _single;
  Ref<PanelActorDetail_Tooltips> _tip;
  Ref<PanelScrollView> _go_scrollview;

  std::optional<PickInfo> _selected;  ///< while it is one object
  std::vector<PickInfoGroup> _pgList;
  static inline auto& _needCombineArmy = PerWorld<bool>(true);
};

}  // namespace kx
