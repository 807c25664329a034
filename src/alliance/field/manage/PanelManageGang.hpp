#pragma once

#include "alliance/field/manage/FieldGangPage.hpp"

namespace kx {

class panelGangDetail_battle;
class TabStrip;

/// The window of the player's alliance in a battle. It shows the overview itself; the other pages are components.
class PanelManageGang : public FieldGangPage {
  COMPONENT_CLASS(PanelManageGang);

 public:
  enum SelectType { MyGang = 1, GangMember, Diplomacy, GangApproval, Reinforce };

  /// The one that is open, or else a new one.
  static Ref<PanelManageGang> Open();
  void InitTab(int index);
  void UpdateNewAppleRed();
  void OnClose();

 private:
  void Wake() override;
  void Frame() override { UpdateNewAppleRed(); }
  void UpdateView() override;
  void OnToggleCatalog(int tab);
  void OnItemClick(const FieldMember& member, Ref<Object> row);
  void ConfirmKick(const FieldMember& member);
  void OnChangeAfficheClick() { EditNotice(); }
  /// Leads to the lobby's window of the alliance.
  void OnLeaveGangClick();

  Ref<TabStrip> _tabs;
  Ref<panelGangDetail_battle> _panelGangDetail_battle;
  Ref<Object> _newDip, _newApply;
  Ref<Object> _gangDiplomacyPanel;
};

}  // namespace kx
