#pragma once

#include <deque>
#include <functional>
#include <set>

#include "app/kx.hpp"
#include "engine/motion/tween.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/push.hpp"
#include "pushes/push_kinds.hpp"

namespace kx {

class PanelPushMessages_Msg;

/// The banner at the top of the screen, which shows new push messages one after the other. Those that ask something are
/// answered in the list.
class PanelPushNotify : public Component {
  COMPONENT_CLASS(PanelPushNotify);

 public:
  static constexpr float NOTIFY_MAX_STAY_TIME = 5;  ///< seconds

  /// Shows nothing of what has just been answered elsewhere.
  static void Withdraw(const std::function<bool(const LobbyPushInfo&)>& isAnswered);
  static void WithdrawApplication(int64_t roleId);
  /// The player has sent troops out of the base at this place, and needn't be told that they are ready.
  static void WithdrawFormed(const Vector2D& base);
  /// He sees to the ruin at this place, and needn't be told to.
  static void WithdrawRuin(const Vector2D& ruin);
  /// This battle has ended: what is still to be told of it, or comes late, can't be acted on any more.
  static void WithdrawBattle(int64_t battleId);

 private:
  enum class State { Idle, Showing, Folding };

  void Wake() override;
  void Frame() override;
  void OnLobbySynPoolRes(const lobby::protocol::common::LobbySynPoolRep::Data& news);
  void OnNewNotifyRes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& reply);
  void OnPushInfoRes(const lobby::protocol::push::LobbyPushInfoRep::Data& reply);
  /// Has the screens know what some of these have changed, once.
  void FollowNews(List<LobbyPushInfo> news);
  void OnLocalizationLoaded();

  void Unfold(const LobbyPushInfo& push);
  void Fold();
  void OnTweenFinished();

  void OnClick();

  Ref<TweenPosition> _tween;
  Ref<PanelPushMessages_Msg> _message;

  std::deque<LobbyPushInfo> _notifyQueue;
  List<LobbyPushInfo> _waittingLocalizationList;  ///< for the texts of their battlefields
  std::set<int64_t> _followed;                    ///< the ids of those that the screens know of
  State _state = State::Idle;
  float _passTime = 0;
  int64_t _endedBattle = 0;  ///< 0 for none
};

}  // namespace kx
