#pragma once

#include "app/Callback.hpp"
#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "officer/OfficerAssignment.hpp"

namespace kx {

class OfficerLine;
class TabStrip;
class UIPageScroll;

/// Lets the player assign officers to the troops in a city or a base. Nothing is sent until he commits.
class PanelDistributOfficer : public Component {
  COMPONENT_CLASS(PanelDistributOfficer);

 public:
  void SetData(const MapObjId& id, Callback<> notifyCloseAction);

  bool _bAutoDistribute = false;  ///< the player has used the automatic assignment; a guide waits for it

 private:
  void Wake() override;
  void OnOfficerDistributeInfoRep(const ls::protocol::officer::OfficerDistributeInfoRep::Data& reply);
  /// The tabs stand in the order of the services.
  void OnLabelClick(int tab);
  void Refresh();

  void OnAutoSelectOfficer();
  void OnClear();
  void OnItemRemoveClick(Ref<Object> button);
  void OnCommit();
  void OnConfirm();
  void OnCancel();

  Ref<TabStrip> _tabs;
  Ref<UIPageScroll> _pages;
  Ref<Label> _lbSelected;
  Ref<Object> _empty;

  std::optional<OfficerAssignment> _assignment;  ///< once the server has answered
  std::vector<OfficerAssignment::Troop*> _thisTroops;
  Callback<> _notifyCloseAction;
};

/// A troop and its officer.
class PanelDistributOfficerItem : public Component {
  COMPONENT_CLASS(PanelDistributOfficerItem);

 public:
  void SetData(const OfficerAssignment::Troop& troop, const OfficerAssignment& assignment);

 private:
  Ref<TextureWidget> _texArmyIcon;
  Ref<SpriteWidget> _spArmyLevel;
  Ref<Label> _lbArmyName, _lbArmyHp, _lbDisStatus;
  Ref<OfficerLine> _officer;
  Ref<Object> _objOfficer, _objOfficerNo, _goIsLocal, _spLevelHigher;
};

}  // namespace kx
