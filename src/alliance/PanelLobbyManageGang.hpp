#pragma once

#include <optional>
#include <string>

#include "alliance/membership.hpp"
#include "engine/ui.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

class PanelGangMessageBox;
class PanelLobbyGangMember;
class PanelLobbyGangPrivilege;
class TabStrip;
class panelLobbyGangDetail_myGroup;

/// The window of the role's own alliance. Its pages ask for what only they show.
class PanelLobbyManageGang : public LatestInstance<PanelLobbyManageGang> {
  COMPONENT_CLASS(PanelLobbyManageGang);

 public:
  enum SelectType { MyGang = 1, GangMember, MyGangLog, GangApproval, Privilege, GangBattle };

  /// Unless it is open.
  static void Open();
  static bool IsOpened() { return static_cast<bool>(Instance()); }
  /// Brings an open one up to date and shows it again.
  static void Restore();
  /// The page that it begins with, right after it was opened.
  void InitTab(SelectType index);
  void OnClose();

  static std::string GetDutyName(int32_t type);
  /// Lights up to three stars for an alliance's score level: the sprites in `stars` that are called `name` and 0 to 2.
  static void UpdateScoreLevelView(const Ref<Object>& stars, int32_t scoreLevel, const std::string& name);

 private:
  void Wake() override;
  void OnToggleCatalog(int tab);
  void RequestRecord(bool isMasked);
  void OnLobbySelfGangInfoRep(const GangRecord& record);
  void UpdateMyGangDetail();
  bool IsDisbanding() const;

  void OnLeaveGangClick();
  void OnConfireLeaveGang();
  void OnLeft();

  void WriteIfAllowed(int32_t right, const char* refusal, void (Self::*write)());
  void EditPresent(void (Self::*edit)());
  void OnChangeAfficheClick();
  void EditNotice() { EditPresent(&Self::ShowNotice); }
  void ShowNotice();
  void OnConfireChangeAffiche();
  void OnChangeBadgeClick() { EditPresent(&Self::ShowBadges); }
  void ShowBadges();
  void BadgeChanged(const std::string& name);
  void OnSetGangApplyClick() { EditPresent(&Self::ShowJoinRule); }
  void ShowJoinRule();
  void OnSetGangAnonymousClick();
  void OnSendMailClick();
  void WriteMail();
  void OnRankClick();
  void OnBaseClick();
  void OnLevelClick();
  void OnChestsClick();

  Ref<TabStrip> _tabBtns;
  Ref<panelLobbyGangDetail_myGroup> _panelLobbyGangDetail_myGroup;
  Ref<PanelLobbyGangMember> _gangMember;
  Ref<PanelLobbyGangPrivilege> _gangPrivilegPanel;
  Ref<Object> _actions;  ///< there once the record is
  Ref<Object> _baseBtn;
  Ref<Label> _leaveLabel, _leftTime;
  Ref<PanelGangMessageBox> _messageBox;

  std::optional<GangRecord> _myGangData;
  AnswerOrder _order;
  bool _isGangLead = false;
  int32_t _myDuty = 0;
};

}  // namespace kx
