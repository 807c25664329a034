/*
 * Declares the window for deciding on applications. Both buttons of a row lead to
 * SendApprovalProtocol, and the id comes from the row that holds the pressed button.
 */
#pragma once

#include "protocol/lobby/gang.hpp"
#include "protocol/lobby/push.hpp"
#include "ui/AnswerOrder.hpp"
#include "ui/lists/ShownList.hpp"

namespace kx {

/// The applications to the role's alliance, the newest first.
class PanelLobbyGangApproval : public Component {
  COMPONENT_CLASS(PanelLobbyGangApproval);

 private:
  using LobbyNewPushInfoRep = lobby::protocol::push::LobbyNewPushInfoRep;

  void Wake() override;
  void Shown() override;
  void RequestList();
  void OnNewPushes(const LobbyNewPushInfoRep::Data& news);
  void OnLobbyGangApprovalInfoRep(const lobby::protocol::gang::LobbyGangApprovalInfoRep::Data& reply);
  // The result isn't looked at, since the list has to be reloaded after a refusal too: another
  // member may have handled the application already.
  void OnLobbyGangApplyHandleRep(const lobby::protocol::gang::LobbyGangApplyHandleRep::Data&) { RequestList(); }
  void OnItemBtYesClick(Ref<Object> button) { SendApprovalProtocol(true, _applications.Of(button).id); }
  void OnItemBtNoClick(Ref<Object> button) { SendApprovalProtocol(false, _applications.Of(button).id); }
  void SendApprovalProtocol(bool isAgree, int64_t id);
  void OnClickItem(Ref<Object> row);

  Ref<PanelScrollView> _view;
  Ref<Object> _none;
  ShownList<lobby::protocol::gang::LobbyMemberApply> _applications;
  // Asked before each list reply is used, to drop late ones.
  AnswerOrder _order;
};

}  // namespace kx
