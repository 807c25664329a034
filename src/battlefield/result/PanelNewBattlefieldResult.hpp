#pragma once

#include "app/Callback.hpp"
#include "battlefield/result/BattleResultData.hpp"
#include "engine/ui.hpp"

namespace kx {

class PanelNewBattlefieldResult_Page1;
class PanelNewBattlefieldResult_Page1_Gang;
class PanelNewBattlefieldResult_Page2;
class PanelNewBattlefieldResult_Page3;
class PanelNewBattlefieldResult_Page4;
class PanelNewBattlefieldResult_Page5;
class PanelPageView;

/// How a battle ended for the player, on up to six pages, and its reward. At the end of a battle closing it leads back
/// to the lobby; there the history and the battle's card open it again.
///
///     PanelNewBattlefieldResult::Open()->Init(notice);
class PanelNewBattlefieldResult : public Component {
  COMPONENT_CLASS(PanelNewBattlefieldResult);

 public:
  using Data = BattleResultData;

  static Ref<PanelNewBattlefieldResult> Open();
  /// Asks the lobby for the result of this run of the battlefield `battleID`.
  void Init(int32_t instanceId, int32_t battleID);
  void Init(const lobby::protocol::battle::LobbyBattlefieldHistoryDetailRes::Data& data);
  void Init(const ls::protocol::battlefield::NotifyBattlefieldClose::Data& data);
  void CollectReward();
  void OnClose();

  Callback<int32_t> onCollectReward;  ///< brings the id of the run

 private:
  void Wake() override;
  void Show(Data data);
  void ChoosePages();
  void Refresh();
  void AddGuide();
  /// Only a battle's own server has its rank lists.
  bool HasRankLists() const;
  void OnSwitchPage(int curPageIdx);
  void CheckReward();
  void ShowCollected();
  void OnReceiveRewardRes(const lobby::protocol::battle::LobbyCollectBattlefiledRewardRes::Data& reply);

  Ref<PanelNewBattlefieldResult_Page1> _page1;
  Ref<PanelNewBattlefieldResult_Page1_Gang> _page1_gang;
  Ref<PanelNewBattlefieldResult_Page2> _page2;
  Ref<PanelNewBattlefieldResult_Page3> _page3;
  Ref<PanelNewBattlefieldResult_Page4> _page4;
  Ref<PanelNewBattlefieldResult_Page5> _page5;
  Ref<PanelPageView> _pageView;
  Ref<Object> _closeBtn;

  Data _data{._isInLobby = true};  ///< closing it before there is a result only closes it
  int32_t _battleID = 0;
  double _shownAt = 0;
};

}  // namespace kx
