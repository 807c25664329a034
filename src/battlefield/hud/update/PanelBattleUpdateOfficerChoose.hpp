#pragma once

#include <set>
#include <vector>

#include "app/Callback.hpp"
#include "protocol/ls/role.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class TabStrip;
namespace path {
struct Officer;
}

/// Chooses which of the role's officers take part in the battle. The server decides whether they are too many.
class PanelBattleUpdateOfficerChoose : public Component {
  COMPONENT_CLASS(PanelBattleUpdateOfficerChoose);

 public:
  struct OfficerData {
    ls::protocol::role::BattleOfficerDetail _data;
    const path::Officer* _proto = nullptr;  ///< never null in the list
  };

  Callback<int32_t> onAdjustOfficerSaved;  ///< gets the number of the chosen ones

 private:
  using AdjustBattleRep = ls::protocol::role::AdjustBattleRep;

  void Start() override;
  void OnAdjustBattleRep(const AdjustBattleRep::Data& reply);
  void OnTabChanged(int tab);
  void RefreshSelectLabel();
  void OnItemClick(Ref<Object> item);
  void OnAutoSelectedAllClick();
  void OnClear();
  void OnCommit();
  void OnClose();

  Ref<TabStrip> _tabs;
  Ref<PanelScrollView> _scrollView;
  Ref<Label> _lbSelected, _limit;
  Ref<Object> _empty;

  std::vector<OfficerData> _officersAll;  ///< as they were sorted when they came
  ShownList<OfficerData> _curShowList;
  std::set<int32_t> _selected;  ///< officers' ids
  int32_t _maxOfficers = 0;
};

/// One officer of that list.
class PanelBattleUpdateOfficerChoose_Item : public Component {
  COMPONENT_CLASS(PanelBattleUpdateOfficerChoose_Item);

 public:
  void SetData(const PanelBattleUpdateOfficerChoose::OfficerData& officer, bool isSelected);

 private:
  Ref<TextureWidget> _icon;
  Ref<Label> _nameLabel, _powerLabel;
  Ref<SpriteWidget> _bgSprite, _serviceTypeSprite, _rankSprite;
  Ref<Object> _historySprite, _usedSprite, _highlightSprite;
};

}  // namespace kx
