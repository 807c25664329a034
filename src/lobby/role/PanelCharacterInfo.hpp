#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/lobby/login.hpp"
#include "protocol/lobby/role.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

class PanelBindAccountOption;
class PanelBindOfficialAccountOption;
class PanelGameLobbyHornor;
class PanelVipView;
class RoleCard;
class SpecialDragContainer;
class TabStrip;

/// The window about a role, the player's own or another: its record, medals and titles, and for his own the VIP level
/// and the account. `CharacterInfoManger` opens it. The tabs of medals and titles are in role_medals.cpp.
class PanelCharacterInfo : public Component {
  COMPONENT_CLASS(PanelCharacterInfo);

 public:
  /// Begins with the first tab that is there for this role and has `tabBtnName` in its name.
  void Init(int64_t targetId, const std::string& roleName, const std::string& tabBtnName);
  /// Asks the lobby for the role. The player only waits for the first reply.
  void RequestRoleInfo();
  /// No profile that is under way counts a VIP bag that was ordered. When it isn't certain that it was sold, the player
  /// waits for the next one.
  void OnBagOrdered(bool isSold);
  void OnClose();

 private:
  using Profile = lobby::protocol::role::LobbyRoleInfoRep::Data;
  using MedalBean = lobby::protocol::role::MedalBean;
  enum Tab { Info, Medals, Designations, Vip, Account, OfficialAccount };

  void Start() override;
  void BeginNextDay();
  void AskForRole(bool isMasked);
  void OnLobbyRoleInfoRep(const Profile& data);
  void OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& data);
  void RequestBattleRoleInfo();
  void OnToggleCatalog(int) { UpdateView(); }
  void UpdateView();

  // The record.
  void UpdateInfoView();
  void UpdateArmy();
  void UpdateGang();
  void InitPages();
  void OnSelectBattleChanged(int selectIdx);
  void OnLeftBtnClick() { TurnPage(-1); }
  void OnRightBtnClick() { TurnPage(1); }
  void TurnPage(int step);
  void OnChangeNameClick();
  void OnChangeName(const std::string& name);
  void OnRoleIconClick();
  void OnIconChanged(const std::string& name);
  void OnChangeArmyClick();
  void OnInviteClick();
  void ShowGangPanel();
  void MedalViewClick();

  // Medals and titles.
  void UpdateMedalView();
  void OnToggleCatalogMedal(int);
  List<MedalBean> MedalsOfTab() const;
  void FillMedal(const Ref<Object>& cell, const MedalBean& medal) const;
  bool IsActieveMedal(int32_t id) const;
  void OnMedalClick(Ref<Object> item);
  void OnRefreshMetalView(int32_t medalId, int state);
  void UpdateDesignationView();

  Ref<Label> _title;
  Ref<TabStrip> _tabs;
  std::vector<Ref<Object>> _views;  ///< by `Tab`

  Ref<RoleCard> _card;
  Ref<PanelGameLobbyHornor> _hornor;
  Ref<Label> _army, _gangName, _gangLevel, _gangPrompt;
  Ref<Object> _btChangeName, _btChangeIcon, _btChangeArmy, _btInvite, _btJoinGang;
  Ref<SpecialDragContainer> _container;
  Ref<Object> _battlePage, _left, _right;
  std::vector<Ref<SpriteWidget>> _dots;

  Ref<TabStrip> _medalTabs;
  Ref<PanelScrollView> _medalView, _designationView;
  Ref<Object> _noMedals;
  ShownList<MedalBean> _medalList;

  Ref<PanelVipView> _vipView;
  Ref<PanelBindAccountOption> _accountView;
  Ref<PanelBindOfficialAccountOption> _officialView;

  int64_t _roleId = 0;
  std::string _roleName;
  bool _isMyInfo = false;
  std::optional<Profile> _roleData;
  AnswerOrder _order;     ///< of the profiles that the lobby sends
  Any _battleData;        ///< a `RoleInfoBean`, once the battle has told it, or why it doesn't
  int _pageCount = 0;     ///< 0 until the pages are filled, which happens once
  bool _needLock = true;  ///< the VIP view has yet to turn to the role's level
  bool _isInvited = false;
};

}  // namespace kx
