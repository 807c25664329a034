#pragma once

#include "app/kx.hpp"
#include "mail/PanelMessages.hpp"
#include "protocol/lobby/common.hpp"
#include "protocol/lobby/push.hpp"

namespace kx {

/// A button that opens the message centre. It has a red point while mail, rewards of past battles or push messages
/// wait, and a second mark for a fresh notice.
class PanelPushMsgBtn : public Component {
  COMPONENT_CLASS(PanelPushMsgBtn);

 public:
  /// Shows the red point with a number in it; 0 hides it.
  void SetPushMsgCount(int num);
  /// The player has seen a notice, of whatever kind: the mark for fresh ones stays away for a while.
  static void OnNoticeClosed() { _closeNoticeTime = World::Current().GameTime(); }

 private:
  void Wake() override;
  void Start() override { UpdateRedPoint(); }
  void OnLobbySynPoolRep(const lobby::protocol::common::LobbySynPoolRep::Data& reply);
  void OnPushInfoRes(const lobby::protocol::push::LobbyPushInfoRep::Data&);
  void OnMailRedPointChanged(bool hasNew) { _mailRedPoint = hasNew; }
  void UpdateRedPoint();

  Ref<PanelMessages> OpenMessages();
  void OnClick() { OpenMessages(); }
  void OnMessageNoticeClick() { OpenMessages()->SelectTab(PanelMessages::Tab::PushMsg); }

  Ref<Object> _numObj, _newMessageRed;
  static inline auto& _closeNoticeTime = PerWorld<double>(-300);  ///< game time
  bool _battleHistoryRedPoint = false, _mailRedPoint = false, _pushMsgRedPoint = false, _showNewMessageRed = false;
};

}  // namespace kx
