#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/kx.hpp"
#include "app/session/GameLobbyManager.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "events/DeadlineMissionManager.hpp"
#include "lobby/PanelGameLobbyHornor.hpp"
#include "protocol/auth.hpp"

namespace kx {

/// The player's home between battles: who he is, what he has, and the way to everything else.
///
/// Each button of `_homeBtns` is named after what it does: "1_btMission" calls `OnMissionClick`. Red points go by parts
/// of these names.
class PanelGameLobby : public SceneSingleton<PanelGameLobby> {
  COMPONENT_CLASS(PanelGameLobby);

 public:
  // For others. Nothing happens while the home screen isn't there.
  /// Shows the role's record as it is now.
  static void UpdateRoleInfo();
  /// Shows or hides the red point of the first button whose name contains `type`.
  static void ShowNewRedTip(std::string_view type, bool isShow);
  /// Sets the red point of a page of the events window.
  static void RefreshGiftRedUI(int32_t type, bool state);
  static void RefreshGiftRedUI();
  /// Opens the alliance's window once the lobby has said which alliance the role is in.
  static void OnGang();
  /// The space that the buttons at the left take, as seen from an object; none while nobody sees them.
  static std::optional<Rect> LeftButtonsFrom(const Object& space);

 private:
  using LobbySynRoleInfoRep = lobby::protocol::login::LobbySynRoleInfoRep;
  using LobbyRedSignRes = lobby::protocol::login::LobbyRedSignRes;
  using PhoneBindRep = protocol::auth::PhoneBindRep;
  using RemindMap = Map<int32_t, bool>;

  void Wake() override;
  void Start() override;
  void InitScreen(bool isMin);

  // The role.
  void ShowRole();
  void OnLobbySynRoleInfoRep(const LobbySynRoleInfoRep::Data& reply, int64_t oldGang);
  void TellOfGang(bool hasJoined);
  void ShowGangPanel();

  // What is new.
  void ShowRedPoint(std::string_view type, bool isShow);
  void OnRemindMapChange(const RemindMap& map);
  void OnRecvLobbyRedStateChange(const LobbyRedSignRes::Data& reply);
  void OnLobbyVersionNoticeRes(const PanelEvents::Notices& notices);
  void OnNewAnnouncement();
  void OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t id);
  void ShowGiftRed();
  void ShowBlueHints();
  void ShowSevenDays();
  void ShowVersionNotcie(const std::string& text);
  void FreshRandomShopRed();
  void OnPolicyUnLock() { ShowRedPoint("btPolicy", true); }
  void OnLobbyBind(const PhoneBindRep::Data& reply);
  void OnBindState();
  void RecvRegister();

  // What else can take the middle of the screen.
  void OnEnterSelectBattle();
  void OnLeaveSelectBattle();
  void OnEnterGangScene();
  void OnLeaveGangScene();
  void OnReturnLabbyBtnClick();
  void OnReturn(bool isInGangScene);

  // Buttons.
  void InitButtonMessage();
  void OnHistoryClick();
  void OnGiftCodeClick();
  void OnTutorialClick();
  void OnAddDiamodClick();
  void OnAddMoneyClick();
  void OnMissionClick();
  void OnPolicyClick();
  void OnOfficerClick();
  void OnGiftClick();
  void OnSaleActivityClick();
  void OnBagClick();
  void OnRoleInfoClick(Ref<Object> button);
  void OnAccountClick();
  void OnVipClick();
  void OnLobbyRankClick();
  void OnAchievementClick();
  void OnGangClick() { ShowGangPanel(); }
  void OnTechClick();
  void OnSettingClick();
  void OnFAQClick();
  void OnContactClick();
  void OnFaceBookClick(Ref<Object> button);
  void OnOptionClick(Ref<Object> button);
  void OnTwitterClick();
  void OnRewardClick();
  void OnForumClick();
  void OnMailClick();
  void OnPushMessageClick();
  void OnMessageNoticClick();
  void OnFriendsClick();
  void OnPanelFriendsHide();
  void OnGameStoreClick();
  void OnBtnAd();
  void OnReLogin();
  void OnVersionNotcieClick();
  void OnBindCliced();
  void OnSevenDayClicked();

  Ref<Object> returnBtn;  ///< leads back from the alliance's base
  Ref<Object> _mask, _center, _left;
  Ref<Object> _reLogin;

  // The header.
  Ref<Label> _lbRoleName, _lbLevel, _lbVipLevel, _lbExpCur;
  Ref<SpriteWidget> _levelIcon;
  Ref<Slider> _expSlider;
  Ref<TextureWidget> _icon;
  Ref<Label> _lbMoney, _lbGem, _lbRoleContribition, _lbCryStale;
  Ref<Slider> _cryStaleProcess;
  Ref<PanelGameLobbyHornor> _hornor;
  Ref<Object> _gangCall;  ///< invites roles without an alliance to join one
  Ref<Label> _lbGangName;

  // The buttons.
  std::vector<Ref<Object>> _homeBtns;
  Ref<Grid> _leftBtnGrid;
  Ref<Object> _bindBtn, _sevenDayActive, _messageNotice;
  Ref<Object> _redSevenDayTishi, _randomShopRedObj;
  Ref<Object> _transFriends;
  Ref<Object> _versionNotcie;  ///< a line from the operators

  // Hints: a bubble while there is something free or on sale, and a blue point unless a red one says more.
  Ref<Object> _blueTechQipao, _bluePolicyQipao, _blueSaleActivityQipao;
  Ref<Object> _blueTechTishi, _bluePolicyTishi, _blueSaleActivityTishi;
  Ref<Object> _redTechTishi, _redPolicyTishi, _redSaleActivityTishi;

  // What becomes larger on small screens.
  std::vector<Ref<Object>> _scaleObjs;
  float minScale = 1.1f, maxScale = 1;

  Map<int32_t, bool> _lobbyGiftRedState;  ///< red points by pages of the events window
  bool _fromLobbyReq = false;             ///< the alliance's window opens with the next answer
};

}  // namespace kx
