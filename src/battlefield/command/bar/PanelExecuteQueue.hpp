#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/kx.hpp"
#include "engine/ui.hpp"
#include "protocol/client.hpp"
#include "protocol/ls/eventList.hpp"

namespace kx {

using client::protocol::ExecuteListBean;
struct PayFinishedEventArgs;

/// The orders that the selected troops carry out one after the other, and the switch that makes further orders join
/// them instead of replacing them. It is a part of the command bar, and sells further places.
class PanelExecuteQueue : public SceneSingleton<PanelExecuteQueue> {
  COMPONENT_CLASS(PanelExecuteQueue);

 public:
  /// The commands that can be queued.
  static constexpr std::array REACHABLE_EXE_ORDERS = {ExecuteListBean::Move, ExecuteListBean::Enter,
                                                      ExecuteListBean::Attack, ExecuteListBean::Hold,
                                                      ExecuteListBean::Capture};
  static inline auto& MaxQueueNum = PerWorld<int32_t>(3);  ///< the places that the player has in a queue

  bool IsSettingQueue() const { return _isSettingQueue; }
  void ChangeOperationState(bool isSetting);
  Event<bool> OnOperationStateChange;
  /// Whether the next order is to join a queue. The first one never does.
  static bool CanAddToQueue();
  /// Where the latest order of the setting leads, while the server may not have told the queue with it yet.
  static std::optional<Vector2D> LatestGoal();

  /// The queue that all of the selection have in common, the running order first; empty when they differ.
  static List<ExecuteListBean> GetCurExecuteList();
  /// Shows it at the end of the frame, so that the replies for hundreds of troops cost one look. `needReset` ends the
  /// setting.
  void RefreshUI(bool needReset);
  Event<> OnQueueShown;

  void OnClickSetQueueBtn();
  void OnClickItem(Ref<Object> slot);

 private:
  static constexpr int32_t GOODS_ID = 9;  ///< the store's product for a further place

  void Start() override;
  void Late() override;
  void OnOrdered();
  void ShowQueueUI(const List<ExecuteListBean>& eventList);
  void TryPurchaseExtraQueue();
  void OnPayFinished(const PayFinishedEventArgs& ea);
  void OnRecvLogicSycRet(const ls::protocol::eventList::LogicSycBuyArmyEventRep::Data& reply);

  Ref<Object> _btnChangeState;
  Ref<Label> _lblCurrQueueNum;
  Ref<Object> _slots;
  Ref<Object> _afterRunning;  ///< shown while further orders have to wait for one
  Vector2D _latestGoal;
  double _latestTime = 0;  ///< in game time; 0 before the first order of the setting
  bool _isSettingQueue = false;
  bool _isStale = true;
};

}  // namespace kx
