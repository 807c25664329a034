#include "alliance/field/join/panelGangDetail.hpp"

#include "alliance/field/manage/PanelManageGang.hpp"
#include "alliance/field/panelGangDetail_battle.hpp"
#include "alliance/membership.hpp"
#include "alliance/widgets/gang_rows.hpp"
#include "alliance/widgets/panelLobbyGangDetail_myGroup.hpp"
#include "analytics/Monitor.hpp"
#include "battlefield/session/PlayerManager.hpp"
#include "chat/ChatManager.hpp"
#include "friends/PlayerMenu.hpp"
#include "resources/Localization.hpp"
#include "ui/ErrCodeManager.hpp"
#include "ui/OpenPopup.hpp"
#include "ui/Request.hpp"
#include "ui/widgets/TabStrip.hpp"

namespace kx {

using namespace ls::protocol::gang;

COMPONENT(panelGangDetail) {
  Bind<&Self::_tabs, &Self::_panelGangDetail_battle, &Self::_panelLobbyGangDetail_myGroup, &Self::_apply,
       &Self::OnClickApplyButton, &Self::OnClose>(type);
}

void panelGangDetail::Wake() {
  SocketWorker::AddProtListener<ls::protocol::battlearrange::LogicGangMembersRep>(this, &Self::OnLogicGangMembersRep);
  SocketWorker::AddProtListener<BattlefieldJoinGangApplyRes>(this, &Self::OnApplied);
  SocketWorker::AddProtListener<BattlefiedlApproveGangRes>(this, &Self::OnAdmitted);
  SocketWorker::AddProtListener<ls::protocol::common::RequestRes>(this, &Self::OnRefused);
  _tabs->onSelect.Add(this, &Self::OnToggleCatalog);
}

/// The tab that is on at the start asks for the first record.
void panelGangDetail::OnToggleCatalog(int tab) {
  using namespace ls::protocol::battlearrange;
  using namespace lobby::protocol::gang;
  if (tab == 0) {
    Request<LogicGangMembersReq, LogicGangMembersRep>(this, {.gangId = _gangId}, {.isRepeated = true});
  } else {
    Request<LobbySelfGangInfoReq, LobbySelfGangInfoRep>(this, {.gangId = _gangId}, {.isRepeated = true})
        .Then(&Self::OnLobbySelfGangInfoRep);
  }
}

/// News of the player's own alliance come unasked, perhaps before the reply about this one.
void panelGangDetail::OnLogicGangMembersRep(const FieldGangRecord& record) {
  if (record.retCode != 0 || record.myGang != (_gangId == OwnFieldGangId())) return;
  _panelGangDetail_battle->SetLeftVisible(true);
  _panelGangDetail_battle->ClickItem = {this, &Self::OnItemClick};
  _panelGangDetail_battle->SetData(record);
  _apply->SetActive(!record.myGang);
}

void panelGangDetail::OnLobbySelfGangInfoRep(const GangRecord& record) {
  _panelLobbyGangDetail_myGroup->SetData(record);
}

void panelGangDetail::OnItemClick(const FieldMember& member, Ref<Object> row) {
  if (IsMainPlayer(member)) return;
  const auto chat = [this, member] {
    ChatManager::ChatPrivate(member.name.Stored(), -1);  // the lobby tells whether he takes any
    OnClose();
  };
  PlayerMenu(member.roleId, member.name.Stored())
      .Details()
      .Add("POPUP_MENU_PRIVATE_CHAT", {this, chat})
      .AddFriend()
      .AddBlack()
      .Show(row->WorldPosition());
}

/// Either of two replies answers it.
void panelGangDetail::OnClickApplyButton() {
  UIManager::BeginWaiting(this);
  Tell<BattlefieldJoinGangApplyReq>({.gangId = _gangId});
  Monitor::ApplyJoinGang();
}

void panelGangDetail::OnApplied(const BattlefieldJoinGangApplyRes::Data& reply) {
  UIManager::EndWaiting(this);
  if (reply.result != 0) return ErrCodeManager::ShowServerError(reply.result);
  UIManager::ShowErrorMessage(Localization::Get("GANG_APPLICATION_SENT"), true);
  ShowAsApplied(_apply);
}

void panelGangDetail::OnAdmitted(const BattlefiedlApproveGangRes::Data& reply) {
  UIManager::EndWaiting(this);
  if (reply.result != 0) return ErrCodeManager::ShowServerError(reply.result);
  SetFieldGang(reply.gangId);
  OnClose();
  PanelManageGang::Open();
}

/// `ErrCodeManager` has said why.
void panelGangDetail::OnRefused(const ls::protocol::common::RequestRes::Data& result) {
  if (result.reqType == BattlefieldJoinGangApplyReq::PROTOCOL_TYPE) UIManager::EndWaiting(this);
}

void panelGangDetail::OnClose() { ClosePopup(this); }

}  // namespace kx
