#pragma once

#include <set>

#include "app/kx.hpp"
#include "protocol/lobby/push.hpp"
#include "pushes/push_kinds.hpp"
#include "ui/AnswerOrder.hpp"

namespace kx {

class TabStrip;
class UIScrollView;

/// The role's push messages by their groups: a page of the message centre, or a window by itself. A group counts as
/// read when the player leaves its tab; the lobby isn't told of that.
class PanelPushMessages : public Component {
  COMPONENT_CLASS(PanelPushMessages);

 public:
  /// Asks for the list, until it comes; as soon as it is seen.
  void SendPushInfoReq();

 private:
  void Start() override;
  void Shown() override;
  void OnFriendsOnlineCountChange(int32_t) { SendPushInfoReq(); }
  void OnNewPushes(const lobby::protocol::push::LobbyNewPushInfoRep::Data& reply);
  void OnPushInfoRes(const lobby::protocol::push::LobbyPushInfoRep::Data& reply);
  void OnAnswered(uint32_t request);
  void SetData(const List<LobbyPushInfo>& list);
  bool HasMessages() const { return _curMsgGroup != PushMsgGroup::None; }

  void OnTabChanged(int tab);
  void SetGroupReaded(PushMsgGroup group);
  void RefreshUnreadTips();
  void RefreshMsgList();

  void OnLookBtnClick(Ref<Object> button);
  void OnAcceptBtnClick(Ref<Object> button) { OnChoiceMaked(button, true); }
  void OnRefuseBtnClick(Ref<Object> button) { OnChoiceMaked(button, false); }
  void OnChoiceMaked(const Ref<Object>& button, bool accept);
  /// What was answered here, or in another message centre: a look at a gift opens a second one.
  void Drop(int64_t id);
  void OnSettingsBtnClick();
  void OnClose();

  Ref<TabStrip> _tabs;  ///< in the order of the groups
  Ref<UIScrollView> _scrollView;
  Ref<Object> _none;

  List<LobbyPushInfo> _msgList;
  List<LobbyPushInfo> _arrived;  ///< the latest ones, until their texts are there
  // By their ids.
  std::set<int64_t> _calledNew;  ///< all that came as new, also in a list that wasn't shown
  std::set<int64_t> _read;       ///< in this window
  AnswerOrder _order;
  bool _isOutdated = false;                        ///< the list is to be asked for when it is seen again
  uint32_t _lastChoice = 0;                        ///< the request that brings it to the lobby
  PushMsgGroup _curMsgGroup = PushMsgGroup::None;  ///< none until the messages have come
};

}  // namespace kx
