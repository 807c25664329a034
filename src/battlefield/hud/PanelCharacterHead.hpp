#pragma once

#include <vector>

#include "app/Callback.hpp"
#include "engine/motion/tween.hpp"
#include "engine/ui.hpp"
#include "events/PanelEvents.hpp"
#include "protocol/client.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/login.hpp"

namespace kx {

class NoticeStrip;
class PanelDailyRewardEntry;
class panelpolicy;
enum class AffarisTab;
enum class DeadlineMissionMsgType;

/// The frame of a battle's screen: the role's figures along the top, and the buttons at the edges of the map. What
/// tells of news is in hud_news.cpp, what the buttons do in hud_buttons.cpp.
class PanelCharacterHead : public SceneSingleton<PanelCharacterHead> {
  COMPONENT_CLASS(PanelCharacterHead);

 public:
  /// The tab of home affairs that the player saw last; at first that of the country.
  static inline auto& curAffarisType = PerWorld<AffarisTab>(AffarisTab{1});

  void ShowAccountBtn(bool isShow);
  /// The buttons at the bottom, which are in the way while a policy's target is chosen.
  void ShowSelectBtn(bool isShow) { _selectBtnTween->GetObject().SetActive(isShow); }
  void PlayTopAndBottomTween(bool isShow);
  /// Puts the left column away, or brings it back.
  void ShowMapAndPos();
  /// For a panel at the side of the screen to call in each frame: calls back when the player presses beside it.
  void AutoHidePanel(const Object& panel, const Callback<>& callback);

  // Red points of the events window's pages.
  const PanelEvents::RedData& LogicGiftRedState() const { return _logicGiftRedState; }
  void RefreshGiftRedUI(int32_t type, bool state);
  void RefreshGiftRedUI();
  /// False lets the notice of the battlefield's packs show once more.
  void SetIsCheckGift(bool isChecked) { _isCheckGift = isChecked; }
  void OnPolicyReadyUpgrade() { OnPolicyAccStateChange(_freePolicyState); }

 private:
  void Wake() override;
  void Start() override;
  void Frame() override;
  void Late() override;
  void AddOtherPanels();
  void PrepareTutorial();
  void PrepareVoteBtn();
  void InitScreen(bool isMin);
  void OnSelectionChange();
  void ShowBarsIfFree();
  void OnFinishTween();

  // Figures.
  void OnSynMainPlayer();
  void OnLobbySynRoleInfoRep(const lobby::protocol::login::LobbySynRoleInfoRep::Data& role);
  void ShowGoldAndDiamonds(int32_t gold, int32_t diamonds);
  void ShowCrystals(int32_t crystals);
  void ShowAvater();

  // News.
  void AskForNews();
  template <class Reply>
  void OnRedSignRes(const Reply& reply);
  template <class Reply>
  void OnLobbyVersionNoticeRes(const Reply& reply);
  template <class News>
  void OnVoteNews(const News&) {}  // the progress strip has the button for votes
  void OnSynPoolRep(const lobby::protocol::common::LobbySynPoolRep::Data& reply);
  void OnTerritoryChanged(const client::protocol::TerritoryChanged::Data& change);
  Task TellTaken(int32_t territory, std::string place);
  void OnRemindMapChange(const Map<int32_t, bool>& remindMap);
  void OnNewAnnouncement() { RefreshGiftRedUI(PanelEvents::Announcement, true); }
  void OnDeadlineMissionUpdate(DeadlineMissionMsgType type, int32_t id);
  void OnPolicyAccStateChange(bool tempState);
  void ShareRedState();
  void HideGiftNotice();
  void FreshTechAndPolicyBlueTishi();
  void FreshRandomShopRed();
  void FreshAffarisBuildPad();

  // Buttons.
  void OnOptionClick(Ref<Object> button);
  void OnCharacterHeadClick();
  void OnChatClick() {}  // the chat has a strip of its own
  void OnVipClick();
  void OnAccountClick();
  void OnBtnPrizePoolShow();
  void OnIntoBattleConfirm(int btIndex);
  void OnAddDiamodClick();
  void OnAddGoldClick();
  void OnSelectAllTroopsClick();
  void OnCityNavigateClick();
  void OnTroopClick();
  void OnCityClick();
  void OnMapClick();
  void OnGiftClick();
  void OnSaleActivityClick();
  void OnVersionNotcieClick();
  void OnGiftNoticeClick();
  void OnSavePosClick();
  void OnSkipClick();
  void OnPolicyClick();
  void OnProjectsClick();
  void OnOfficerClick();
  void OnTechClick();
  void ShowResourcePanel();
  void ShowVotePanel();
  void OnBtnTroopLimit();
  void OnBtnBuildingLimit();
  void OnBtnShopClick();
  Ref<PanelEvents> OpenEvents();

  Ref<Label> _lbRank;  ///< the role's level
  Ref<Label> _lbTroops, _lbLeadPoint, _lbVipLevel;
  Ref<Label> _lbGold, _lbMoney, _lbDiamond, _lbCrystal;
  Ref<Slider> _crystalProcess;
  Ref<TextureWidget> _avater;
  Ref<SpriteWidget> _spExpValue;
  Ref<Object> _vip, _diamod, _btOfficer, _voteBtn;
  Ref<PanelDailyRewardEntry> _rewardEntry;

  Ref<Object> _left, _topLeft, _right, _topRight;  ///< what keeps clear of a notch
  Ref<Object> _backdrop, _missionPlace, _progressPlace;
  Ref<Widget> _bar;  ///< at the top
  std::vector<Ref<Object>> _scaleObjs;
  Ref<TweenPosition> _selectBtnTween, _leftBtnTween, _topTween;
  Ref<Object> _moreBtnBg;
  bool _isShowBtn = true, _isShowMapAndPos = true;

  std::vector<Ref<Object>> TeachBattleDeleteObjs;
  Ref<Object> _boxInfo, _skipBtn, _leftBottom;

  Ref<panelpolicy> _policyPanel;

  Ref<NoticeStrip> _notices;
  Ref<Object> _versionNotcie, _battlePackageNotice;
  Ref<Object> _objGiftRed, _objPolicyRed, _randomShopRedObj, _buildPad;
  Ref<Object> _blueTechQipao, _bluePolicyQipao, _blueSaleActivityQipao;  ///< bubbles
  Ref<Object> _blueTechTishi, _bluePolicyTishi, _blueSaleActivityTishi;  ///< points, where there is no red one
  PanelEvents::RedData _logicGiftRedState;
  bool _freePolicyState = false;
  bool _isCheckGift = false;
};

}  // namespace kx
